import { savedMeanwhile, withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refusalOf } from '#core/database/refusal.ts'
import type { Crew } from './Crew.ts'

/**
 * A form is open for a while and then saves its list of lines. When somebody else has changed them meanwhile, the form
 * takes in the newer ones, as the program's own forms do, and the user saves again.
 */
export async function editInForm<R extends { lines: readonly unknown[] }>(
  crew: Crew,
  find: () => R | undefined,
  change: (lines: R['lines']) => R['lines'],
  save: (lines: R['lines'], seen: R) => Promise<unknown>,
): Promise<void> {
  let seen = find()
  if (!seen) return
  await crew.wait(10 + crew.random.below(30))
  let lines = change(seen.lines)
  while (seen && refusalOf((await save(lines, seen)) as object) === savedMeanwhile) {
    const newer = find()
    if (newer) lines = withNewer(lines, seen.lines, newer.lines)
    seen = newer
    await crew.wait(3)
  }
}
