import { currencyIn } from '#core/database/currencyIn.ts'
import { docFamily } from '#core/database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { text } from '#core/database/field.ts'
import { accepted, type Refused, refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { checkBlockingLimit } from '#core/khata/creditLimit.ts'
import { customerByName } from '#core/khata/customerWrites.ts'
import { type InstallmentPlan, installmentPlans } from '#core/khata/installmentPlan.ts'
import { products } from '#core/products/product.ts'
import { type BillFigures, billFigures, billRefusal, saleFigures } from '#core/sales/billFigures.ts'
import { type BillLine, linesCost, linesTotal } from '#core/sales/billLine.ts'
import { storeBill } from '#core/sales/checkout/storeBill.ts'
import { type Sale, sales } from '#core/sales/sale.ts'
import { getUnit } from '#core/serials/imeiUnits.ts'
import { stockImeiUnits, type UnitIntake } from '../stock/phoneStock.ts'

/** The buyer's CNIC, keyed by the sale's uid. */
export const saleCnics = docFamily('imei', 'mcnic_', { kind: text('mcnic'), cnic: text() }, { load: 'history' })

export interface PhoneSaleInput {
  /** the sale's key, made by the page, so that the same press twice stores one bill */
  uid: string
  customer: string
  phone: string
  units: readonly { uid: string; price: number }[]
  /** accessories sold with them */
  lines: readonly { productId: number; quantity: number; rate: number }[]
  discount: number
  onUdhaar: boolean
  /** counts for udhaar, an exchanged phone's value included; any other bill is paid in full */
  paidNow: number
  /** the money that comes now does not go into the drawer */
  byBank?: boolean
  /** the payment's name on the bill, such as "Qist"; none gives "Cash", "Online" or "Udhaar" */
  method?: string
  warrantyDays: number
  warrantyMonths: number
  /** a phone taken in exchange */
  tradeIn?: UnitIntake
  /** the rest is paid in months */
  plan?: Pick<InstallmentPlan, 'months' | 'cnic' | 'guarantor'>
  /** the number of the buyer's identity card */
  cnic?: string
}

/** Stores the phone counter's bill with its units, the phone taken in exchange and the installment plan. */
export function sellImeiUnits(tx: Tx, bill: PhoneSaleInput): Sale | Refused {
  const stored = tx.find(sales, 'uid', bill.uid)
  if (stored) return stored
  if (bill.units.length === 0 && bill.lines.length === 0) refuse('Bill mein kuch nahi.')
  const lines = [...bill.units.map((unit) => unitLine(tx, unit)), ...bill.lines.map((line) => goodsLine(tx, line))]
  const figures = billFigures({
    subtotal: linesTotal(lines),
    discount: bill.discount,
    charges: [],
    gst: 0,
    cost: linesCost(lines),
    paymentMethod: bill.onUdhaar ? 'Udhaar' : 'Cash',
    cashReceived: bill.onUdhaar ? bill.paidNow : 0,
    pays: [],
    noteRemaining: 0,
  })
  const { customer: name } = bill
  const refusal = billRefusal(figures, { customer: name, currency: currencyIn(tx), discountWithinProfit: false })
  if (refusal) refuse(refusal)
  checkBlockingLimit(tx, { name, customer: customerByName(tx, name), amount: figures.balanceDue })
  const { warrantyDays, warrantyMonths, byBank } = bill
  const paidWithPhone = bill.tradeIn?.purchasePrice
  const options = { warrantyDays, warrantyMonths, byBank, paidWithPhone, negativeStockAllowed: true }
  const sale = storeBill(tx, saleOf(bill, figures), lines, options)
  if (bill.tradeIn) {
    accepted(stockImeiUnits(tx, [{ ...bill.tradeIn, source: 'tradein', note: `Exchange - bill ${sale.id}` }]))
  }
  if (bill.plan) storePlan(tx, bill, sale, lines)
  if (bill.cnic) upsertDoc(tx, saleCnics.write({ kind: 'mcnic', cnic: bill.cnic }, saleCnics.keyOf(sale.uid)))
  return sale
}

function saleOf(bill: PhoneSaleInput, figures: BillFigures): Partial<Sale> {
  return {
    ...saleFigures(figures),
    uid: bill.uid,
    paymentMethod: bill.method || (bill.onUdhaar ? 'Udhaar' : bill.byBank ? 'Online' : 'Cash'),
    cashReceived: figures.amountPaid,
    changeGiven: 0,
    customerName: bill.customer,
    customerPhone: bill.phone.trim(),
  }
}

function unitLine(tx: Tx, { uid, price }: PhoneSaleInput['units'][number]): BillLine {
  const unit = getUnit(tx, uid) ?? refuse('Ye mobile ab stock mein nahi hai.')
  return {
    productId: (unit.productUid && tx.find(products, 'uid', unit.productUid)?.id) || 0,
    productUid: unit.productUid,
    productName: `${unit.model} (IMEI ${unit.imei})`,
    quantity: 1,
    salePrice: price,
    purchasePrice: unit.purchasePrice,
    totalPrice: price,
    units: [uid],
  }
}

function goodsLine(tx: Tx, { productId, quantity, rate }: PhoneSaleInput['lines'][number]): BillLine {
  const product = tx.get(products, productId) ?? refuse('Aik item ab products mein nahi. Bill dobara dekhein.')
  return {
    productId,
    productUid: product.uid,
    productName: product.name,
    quantity,
    salePrice: rate,
    purchasePrice: product.purchasePrice,
    totalPrice: roundMoney(rate * quantity),
  }
}

function storePlan(tx: Tx, bill: PhoneSaleInput, sale: Sale, lines: readonly BillLine[]): void {
  const models = bill.units.map(({ uid }) => getUnit(tx, uid)!.model)
  const plan = {
    ...bill.plan,
    customerName: bill.customer.trim(),
    phone: bill.phone.trim(),
    item: [...models, ...lines.slice(models.length).map((line) => line.productName)].join(', '),
    imeiUid: bill.units[0]?.uid ?? '',
    saleUid: sale.uid,
    total: sale.grandTotal,
    down: sale.amountPaid,
    startAt: tx.now,
    payments: [],
    note: '',
  }
  upsertDoc(tx, installmentPlans.write(plan, installmentPlans.keyOf(sale.uid)))
}

/** The bill that an exchange puts in the place of another has the same buyer. */
export function keepSaleCnic(tx: Tx, returned: Sale, replacement?: Sale): void {
  const known = replacement && liveDoc(tx, saleCnics, saleCnics.keyOf(returned.uid))
  if (known) upsertDoc(tx, saleCnics.write({ kind: 'mcnic', cnic: known.cnic }, saleCnics.keyOf(replacement.uid)))
}
