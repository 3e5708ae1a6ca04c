import type { DocOf } from '#core/database/documents/docFamily.ts'
import { listOf, looseDecimal, looseText, paperNumber } from '#core/database/field.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { type AgencyBooks, agencyRecords, receiptFields, sumIn } from '../../access/record.ts'
import { partyOfBill } from '../../parties/party.ts'
import { stockBook } from '../../parties/supplier.ts'
import { postProfit } from '../../posting/profit.ts'
import { itemKind } from '../inventory/item.ts'

export const counterModes = ['Cash', 'Bank', 'EasyPaisa', 'Udhaar'] as const

export const noWalkInCredit = 'Walk-in ko udhaar nahi — poori raqam lein ya Agent / Customer chunein.'

export const posSales = agencyRecords(
  'jd_ord',
  'pos_',
  {
    dt: looseText(),
    posting_date: looseText(),
    /** empty for a walk-in sale */
    client_id: looseText(),
    walk_name: looseText(),
    lines: listOf({
      item_id: looseText(),
      name: looseText(),
      sku: looseText(),
      qty: looseDecimal(),
      rate: looseDecimal(),
      /** of one unit, at the time of the sale */
      cost: looseDecimal(),
      kind: itemKind,
    }),
    subtotal: looseDecimal(),
    discount: looseDecimal(),
    total: looseDecimal(),
    cost_total: looseDecimal(),
    profit: looseDecimal(),
    paid_now: looseDecimal(),
    /** as lists show it: "Cash", "Cash + Udhaar", "Udhaar" */
    mode: looseText(),
    pay_mode: looseText('Cash'),
    acc: looseText(),
    due_date: looseText(),
    note: looseText(),
    /** a return is a sale with a minus, made on the day on which the goods of another one came back */
    return_of: looseText(),
    returned_as: looseText(),
  },
  {
    lookups: ['client_id'],
    post: (sale, post) => {
      postProfit(post, 'counter', sale.posting_date, sale.profit)
      for (const line of sale.lines) if (line.kind === 'stock') post(stockBook, line.item_id, -line.qty)
    },
  },
)

export type PosSale = DocOf<typeof posSales>

const paidLaterBook = 'jd.counterPaid'

/** What an account pays for a counter sale afterwards. */
export const posReceipts = agencyRecords(
  'jd_log',
  'ppay_',
  {
    pos_id: looseText(),
    client_id: looseText(),
    ...receiptFields,
    rv: paperNumber(),
  },
  {
    lookups: ['pos_id', 'rv'],
    post: (receipt, post) => post(paidLaterBook, receipt.pos_id, receipt.amount_received),
  },
)

export type PosReceipt = DocOf<typeof posReceipts>

/** Whether its goods are still with the customer, so that it can be returned and is owed for. */
export const isStanding = ({ return_of, returned_as }: PosSale): boolean => !return_of && !returned_as

export const posSaleNumber = ({ no }: Pick<PosSale, 'no'>): string => seriesText('POS-', no)

export const posSalePaid = (books: AgencyBooks, sale: PosSale): number =>
  sale.paid_now + sumIn(books, paidLaterBook, sale.uid)

export const posSaleCustomerName = (books: AgencyBooks, sale: PosSale): string =>
  partyOfBill(books, sale.client_id)?.name ?? (sale.walk_name || 'Walk-in')
