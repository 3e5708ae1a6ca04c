/*
 * Turns key hints into a definition list, leaving out those whose keys are empty; the keys also
 * identify the rows, so no two hints may share a combination.
 */
import { KeyCap } from './KeyCap.tsx'
import css from './KeyList.module.css'
import type { KeyHint } from './keyHints.ts'

/** Keys one under the other, with what each does. */
export function KeyList({ hints }: { hints: readonly KeyHint[] }) {
  return (
    <dl className={css.list}>
      {hints
        .filter(([keys]) => keys !== '')
        .map(([keys, text]) => (
          <div key={keys}>
            <dt>
              <KeyCap keys={keys} />
            </dt>
            <dd>{text}</dd>
          </div>
        ))}
    </dl>
  )
}
