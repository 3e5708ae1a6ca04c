import type { DocOf } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, type ValuesOf } from '#core/database/field.ts'
import { type AgencyBooks, agencyRecords, receiptFields, sumIn } from '../../access/record.ts'
import { expectPurchase } from '../../posting/expectedPostings.ts'
import { postProfit } from '../../posting/profit.ts'
import { groupMembers } from '../pilgrims/pilgrim.ts'

const groupFields = {
  name: looseText(),
  /** who pays for the group */
  leader: looseText(),
  /** a label only; empty is shown as "Active" */
  status: looseText(),
  /** as planned */
  total_pax: looseInteger(),
  code: looseText(),
  posting_date: looseText(),
  departure_date: looseText(),
  return_date: looseText(),
  description: looseText(),
  supplier_id: looseText(),
  buy_price: looseDecimal(),
  sale_price: looseDecimal(),
}

export type GroupValues = ValuesOf<typeof groupFields>

/** Pilgrims who travel together, bought and sold as one package. */
export const groups = agencyRecords('jd_ord', 'grp_', groupFields, {
  post: (group, post) => {
    postProfit(post, 'groups', groupDate(group), group.sale_price - group.buy_price)
    expectPurchase(post, group.uid, group.supplier_id, group.buy_price)
  },
})

export type Group = DocOf<typeof groups>

const paidBook = 'jd.groupPaid'

export const groupPayments = agencyRecords(
  'jd_log',
  'gpay_',
  {
    group_id: looseText(),
    ...receiptFields,
  },
  {
    lookups: ['group_id'],
    post: (payment, post) => post(paidBook, payment.group_id, payment.amount_received),
  },
)

export type GroupPayment = DocOf<typeof groupPayments>

/** The day under which the group counts in profit and reports. */
export const groupDate = (group: { posting_date: string; created_at: string }): string =>
  group.posting_date || group.created_at.slice(0, 10)

export const groupPaidAmount = (books: AgencyBooks, group: Group): number => sumIn(books, paidBook, group.uid)

/** Below 0 when the group has paid too much. */
export const groupBalance = (books: AgencyBooks, group: Group): number =>
  group.sale_price - groupPaidAmount(books, group)

export const groupProfit = ({ sale_price, buy_price }: Group): number => sale_price - buy_price

/** As planned, until more than that have joined. */
export const groupPax = (books: AgencyBooks, group: Group): number =>
  Math.max(groupMembers(books, group.uid).length, group.total_pax)
