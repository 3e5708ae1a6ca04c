import type { DocOf } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, oneOf, paperNumber, type ValuesOf } from '#core/database/field.ts'
import { type AgencyBooks, agencyRecords, findRecord, sumIn } from '../access/record.ts'
import { accounts } from '../posting/accounts.ts'
import { expectPostings, expectPurchase } from '../posting/expectedPostings.ts'
import { type Posting, postings } from '../posting/postings.ts'

export const suppliers = agencyRecords(
  'jd_cfg',
  'sup_',
  {
    name: looseText(),
    company: looseText(),
    sup_type: looseText('FAM Supplier'),
    service_type: looseText(),
    code: looseText(),
    contact: looseText(),
    email: looseText(),
    address: looseText(),
    city: looseText(),
    notes: looseText(),
    /** days of credit */
    terms: looseInteger(),
    opening_payable: looseDecimal(),
    /** base64 */
    photo: looseText(),
    /** the party that is the same business */
    cli_link: looseText(),
  },
  {
    // The opening has been posted, and a restore leaves ledger lines alone.
    keptOnRestore: ['opening_payable'],
    post: ({ uid, opening_payable }, post) => expectPurchase(post, uid, uid, opening_payable),
  },
)

export type Supplier = DocOf<typeof suppliers>

/** The `service_type` of each category. */
export const serviceTypes: Record<string, string> = {
  'FAM Supplier': 'FAM/Visa',
  Airline: 'Airline',
  Hotel: 'Hotel',
  Transport: 'Transport',
  'Visa Provider': 'FAM/Visa',
  Other: 'Other',
}

/** Units on hand, by inventory item. */
export const stockBook = 'jd.stock'
const boughtBook = 'jd.supplierBought'
const paidBook = 'jd.supplierPaid'

const purchaseFields = {
  supplier_id: looseText(),
  package_title: looseText(),
  details: looseText(),
  /** below 0 for what the supplier refunds */
  cost_amount: looseDecimal(),
  purchase_date: looseText(),
  source_type: oneOf('', 'opening', 'group', 'ticket', 'doc', 'ev', 'inv'),
  /** the group, ticket or item; of a document "<document id>|<supplier id>" */
  source_id: looseText(),
  /** the document, entry voucher or manual entry that wrote it */
  src: looseText(),
  /** the account that an entry voucher or manual entry debited */
  acc: looseText(),
  /** 2 on an opening payable that was posted against the owner's capital */
  v: looseInteger(),
  // of a stock buy
  qty: looseDecimal(),
  rate: looseDecimal(),
  sale_rate: looseDecimal(),
  kind: looseText(),
}

/** What the agency owes a supplier for. */
export const supplierPurchases = agencyRecords('jd_log', 'spur_', purchaseFields, {
  lookups: ['supplier_id', 'source_id', 'src'],
  post: (purchase, post) => {
    const { uid, supplier_id, cost_amount, source_type, source_id } = purchase
    post(boughtBook, supplier_id, cost_amount)
    // It only repeats a line of a document, voucher or manual entry.
    if (purchase.src) return
    expectPostings(post, uid, [purchasePosting(purchase)])
    if (source_type === 'inv') post(stockBook, source_id, purchase.qty)
    else expectPurchase(post, source_type === 'opening' ? supplier_id : source_id, supplier_id, -cost_amount)
  },
})

export type SupplierPurchase = DocOf<typeof supplierPurchases>

/** Older opening payables were posted as a cost. */
export const openingAgainstCapital = 2

export function purchasePosting({
  supplier_id,
  cost_amount,
  source_type,
  kind,
  v,
}: ValuesOf<typeof purchaseFields>): Posting {
  if (source_type === 'opening' && v >= openingAgainstCapital) return postings.openingPayable(supplier_id, cost_amount)
  const isGoods = source_type === 'inv' && kind !== 'service'
  return postings.supplierCost(supplier_id, cost_amount, isGoods ? accounts.stock : accounts.supplierCost)
}

export const supplierPayments = agencyRecords(
  'jd_log',
  'spay_',
  {
    supplier_id: looseText(),
    purchase_id: looseText(),
    amount_paid: looseDecimal(),
    payment_date: looseText(),
    paid_by: looseText(),
    notes: looseText(),
    mode: looseText('Cash'),
    /** the account that was credited */
    pay_acc: looseText(),
    pv: paperNumber(),
    /** the entry voucher or manual entry that wrote it */
    src: looseText(),
  },
  {
    lookups: ['supplier_id', 'pv', 'src'],
    post: (payment, post) => post(paidBook, payment.supplier_id, payment.amount_paid),
  },
)

export type SupplierPayment = DocOf<typeof supplierPayments>

export const supplierName = (books: AgencyBooks, id: string): string => findRecord(books, suppliers, id)?.name ?? ''
export const supplierPayableTotal = (books: AgencyBooks, id: string): number => sumIn(books, boughtBook, id)
export const supplierPaidTotal = (books: AgencyBooks, id: string): number => sumIn(books, paidBook, id)

/** Below 0 when he was paid too much. */
export const remainingPayable = (books: AgencyBooks, id: string): number =>
  supplierPayableTotal(books, id) - supplierPaidTotal(books, id)
