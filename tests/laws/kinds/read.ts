import type { LabelValue, ReceiptData } from '#core/receipts/receipt.ts'
import type { Work } from '#editions/generalStore/reports/useFigures.ts'
import { NotForThisKind, type Terms } from '../Counter.ts'

const amountIn = (row?: LabelValue): number => Number(row?.[1].replace(/[^\d.-]/g, '') ?? 0)

/** What a paper still asks for, without the older debts that it names. */
export const dueOn = ({ dueRow, paidRows }: ReceiptData): number =>
  amountIn(dueRow) - amountIn(paidRows.find(([label]) => label === 'Pichla baqi'))

/** Ends a law whose bill has what is on no bill of this kind. */
export function none(terms: Terms, ...names: (keyof Terms)[]): void {
  for (const name of names) if (terms[name] !== undefined) throw new NotForThisKind(`no ${name}`)
}

/** Ends a law that sells by weight what comes in whole pieces. */
export function whole(pieces: number): void {
  if (!Number.isInteger(pieces)) throw new NotForThisKind('no loose weight')
}

/** The result of a report that is worked out in pieces. */
export function result<T>(work: Work<T>): T {
  for (;;) {
    const step = work.next()
    if (step.done) return step.value
  }
}
