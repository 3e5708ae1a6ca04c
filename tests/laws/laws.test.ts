import { expect, test } from 'vitest'
import { broken } from './broken.ts'
import { NotForThisKind } from './Counter.ts'
import { kinds } from './kinds.ts'
import { laws } from './laws.ts'
import { lawsOfTwoCounters } from './lawsOfTwoCounters.ts'
import { openShop } from './openShop.ts'

const isBroken = (law: string, kind: string) => broken[law]?.includes(kind) ?? false

/** Plays a law against every kind. One that asks for what the kind does not have is passed by. */
function play(law: string, run: (shop: Awaited<ReturnType<typeof openShop>>) => Promise<void>): void {
  for (const [kind, described] of Object.entries(kinds))
    test(`${kind}: ${law}`, { fails: isBroken(law, kind) }, async ({ skip }) => {
      await run(await openShop(described, { backsUp: law.includes('backup') })).catch((error) => {
        if (!(error instanceof NotForThisKind)) throw error
        // what is on the list has to fail
        if (!isBroken(law, kind)) skip(error.message)
      })
    })
}

for (const [law, holds] of Object.entries(laws)) play(law, ({ shop }) => holds(shop))

for (const [law, holds] of Object.entries(lawsOfTwoCounters))
  play(law, async ({ shop, another, meet }) => holds(shop, await another(law.includes('clock') ? 20 : 0), meet))

test('every law and kind on the list of broken ones exists', () => {
  expect(Object.keys({ ...laws, ...lawsOfTwoCounters })).toEqual(expect.arrayContaining(Object.keys(broken)))
  expect(Object.keys(kinds)).toEqual(expect.arrayContaining(Object.values(broken).flat()))
})
