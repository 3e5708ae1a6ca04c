import type { Tx } from '../Tx.ts'
import type { Doc, DocFamily } from './docFamily.ts'

// What an operation changes of money that is stored already reaches the log by itself: the family names it once, and whoever
// writes the log's entry takes it from here.

/** What a log says of a document, by the names that it uses: its sums, and whose they are. Empty where there is nothing. */
export type Telling = Record<string, string>

/** Notes what has changed; without `after` what is lost with a deleted document. */
export function noteChange<V>(tx: Tx, family: DocFamily<V>, before: Doc<V>, after?: Doc<V>): void {
  tellChange(tx, family.tells?.(before, tx), after && family.tells?.(after, tx))
  tellChange(tx, family.tellsCost?.(before, tx), after && family.tellsCost?.(after, tx), true)
}

/** The same for what is no document, or does not stand in it. */
export function tellChange(tx: Tx, was: Telling = {}, is?: Telling, isCost = false): void {
  for (const [name, text] of Object.entries(was)) {
    if (!is && text && text !== '0') tx.told.push({ text: `${name} ${text}`, isCost })
    if (is && is[name] !== text) tx.told.push({ text: `${name} ${text || '-'} > ${is[name] || '-'}`, isCost })
  }
}

/** Adds a cost to what the next entry says. */
export const tellCost = (tx: Tx, text: string): void => void tx.told.push({ text, isCost: true })

/** What was noted since it was last taken. `costs` is only for those who may see what things cost. */
export function takeTold(tx: Tx): { changes: string; costs: string } {
  const told = tx.told.splice(0)
  const textOf = (wanted: boolean) =>
    [...new Set(told.filter(({ isCost }) => isCost === wanted).map(({ text }) => text))].join(', ')
  return { changes: textOf(false), costs: textOf(true) }
}
