import { currencyIn } from '../../database/currencyIn.ts'
import { type Refused, refuse } from '../../database/refusal.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundMoney } from '../../formats/rounding.ts'
import { checkBlockingLimit } from '../../khata/creditLimit.ts'
import { customerByName } from '../../khata/customerWrites.ts'
import { billFigures, billRefusal, saleFigures } from '../billFigures.ts'
import { type Sale, sales } from '../sale.ts'
import { storeBill } from './storeBill.ts'

interface QuickBillInput {
  uid: string
  description: string
  amount: number
  cost: number
  customer: string
  phone: string
  onUdhaar: boolean
  /** counts for an udhaar bill; any other is paid in full */
  paidNow: number
  /** it does not go into the drawer */
  byBank?: boolean
}

/** A bill of one amount without goods: a service, a repair, an advance. */
export function quickBill(tx: Tx, bill: QuickBillInput): Sale | Refused {
  const stored = tx.find(sales, 'uid', bill.uid)
  if (stored) return stored
  const amount = roundMoney(bill.amount)
  const figures = billFigures({
    subtotal: amount,
    discount: 0,
    charges: [],
    gst: 0,
    cost: bill.cost,
    paymentMethod: bill.onUdhaar ? 'Udhaar' : 'Cash',
    cashReceived: bill.onUdhaar ? Math.min(Math.max(bill.paidNow, 0), amount) : 0,
    pays: [],
    noteRemaining: 0,
  })
  const { customer: name } = bill
  const refusal = billRefusal(figures, { customer: name, currency: currencyIn(tx), discountWithinProfit: false })
  if (refusal) refuse(refusal)
  checkBlockingLimit(tx, { name, customer: customerByName(tx, name), amount: figures.balanceDue })
  const sale = {
    ...saleFigures(figures),
    uid: bill.uid,
    paymentMethod: bill.onUdhaar ? 'Udhaar' : bill.byBank ? 'Online' : 'Cash',
    customerName: bill.customer,
    customerPhone: bill.phone.trim(),
  }
  const line = {
    productId: 0,
    productUid: '',
    productName: bill.description,
    quantity: 1,
    salePrice: amount,
    purchasePrice: bill.cost,
    totalPrice: amount,
  }
  return storeBill(tx, sale, [line], { negativeStockAllowed: true, byBank: bill.byBank })
}
