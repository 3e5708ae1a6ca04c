import { type DocOf, newestFirst } from '#core/database/documents/docFamily.ts'
import { listOf, looseDecimal, looseInteger, looseText, strictFlag } from '#core/database/field.ts'
import { roundMoney, roundRupees } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { accountsOf, booksFamily } from '#editions/shopTemplate/records.ts'
import { refundsFor } from '#editions/shopTemplate/returns/refund.ts'
import { type BooksReturn, returnedKey, returnFields } from '#editions/shopTemplate/returns/return.ts'
import { batchKey, postArrival, postPieces, sources } from '../stock/batches.ts'

const lineFields = {
  med: looseText(),
  name: looseText(),
  batch: looseText(),
  exp: looseInteger(),
  /** pieces */
  base: looseInteger(),
  value: looseDecimal(),
}

const fields = {
  ...returnFields,
  lines: listOf(lineFields),
  reason: looseText('wapsi'),
  /** the distributor has made the claim good */
  settled: strictFlag(),
}

const { receivable, payable, returned } = accountsOf('md')

/** The key in the tally of what came back from one batch of a bill. */
const returnedBatchKey = (bill: string, med: string, batch: string): string =>
  returnedKey(bill, `${med}/${batchKey(batch)}`)

/** What customers bring back, and claims: what goes back to a distributor. */
export const returns = booksFamily('md_log', 'ret_', [fields, {}], {
  tag: 'ret',
  order: newestFirst('date'),
  lookups: ['bill'],
  postVersion: 2,
  post: (goods, post) => {
    for (const { med, batch, exp, base } of goods.lines) {
      postPieces(post, med, batch, exp, isClaim(goods) ? -base : base)
      if (!isClaim(goods)) postArrival(post, med, [sources.returned, 0, batch, exp, 0, ''])
      if (goods.bill) post(returned, returnedBatchKey(goods.bill, med, batch), base)
    }
    if (isSetOff(goods) && goods.party) post(isClaim(goods) ? payable : receivable, goods.party, -returnTotal(goods))
  },
})

export type PharmacyReturn = DocOf<typeof returns>
export type ReturnLine = PharmacyReturn['lines'][number]

export const isClaim = ({ kind }: Pick<BooksReturn, 'kind'>): boolean => kind === 'dist'

export const isPendingClaim = (goods: PharmacyReturn): boolean => isClaim(goods) && !goods.settled

/** A claim lowers what the shop owes from the day it is made. */
export const isSetOff = (goods: Pick<BooksReturn, 'kind' | 'refund'>): boolean =>
  isClaim(goods) || goods.refund === 'khata'

export const returnTotal = ({ lines }: { lines: readonly ReturnLine[] }): number => sumOf(lines, ({ value }) => value)

/** What came back from a bill with these returns, for `refundsOf`. */
export const cameBack = (earlier: readonly PharmacyReturn[]) => ({
  goods: earlier.flatMap(({ lines }) => lines.map(({ med, base }) => ({ item: med, qty: base, f: 1 }))),
  paid: sumOf(earlier, returnTotal),
})

/** What is paid back for these goods. It is whole rupees, as on the bill: the last goods take the paisa. */
export function refundsOf(...[bill, back, earlier]: Parameters<typeof refundsFor>): number[] {
  // exact until they are added up: the screen has them by line, and the stored return by batch
  const exact = refundsFor(bill, back, earlier, (refund) => refund)
  const refunds = exact.map(roundMoney)
  const [total, sum] = [exact, refunds].map((amounts) => sumOf(amounts, (amount) => amount))
  const last = refunds.findLastIndex((refund) => refund > 0)
  return refunds.map((refund, at) => (at === last ? roundMoney(refund + roundRupees(total) - sum) : refund))
}

export const returnReasons = [
  { value: 'wapsi', label: 'Wapsi' },
  { value: 'damage', label: 'Kharab' },
  { value: 'expiry', label: 'Expiry' },
]

export const returnReasonLabel = (reason: string): string =>
  returnReasons.find(({ value }) => value === reason)?.label ?? 'Wapsi'
