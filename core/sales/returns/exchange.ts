import { liveDoc, upsertDoc } from '../../database/documents/documents.ts'
import { type Refused, refuse } from '../../database/refusal.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundMoney } from '../../formats/rounding.ts'
import { isPositive } from '../../formats/tolerances.ts'
import { checkBlockingLimit } from '../../khata/creditLimit.ts'
import { customerToBill } from '../../khata/customerWrites.ts'
import { giveBackExchangedUnit, keepExchangedUnit } from '../../serials/exchangedUnit.ts'
import { type ImeiRecord, imeiUnits } from '../../serials/imeiRecord.ts'
import { billedNumber, returnedUnitsOf, returnImeiUnits, unitsOfSale } from '../../serials/imeiUnits.ts'
import { billAddOns, billAddOnsUid, paidByBank } from '../billAddOns.ts'
import { udhaarNeedsName } from '../billFigures.ts'
import { withImeis } from '../billLine.ts'
import { storeBill } from '../checkout/storeBill.ts'
import { positiveAmounts } from '../namedAmount.ts'
import { isWalkInName, type Sale, saleItems, sales } from '../sale.ts'
import { firstExchange, type SaleExtras, saleExtras, saleExtrasUid } from '../saleExtras.ts'
import { returnSale } from '../saleWrites.ts'
import { type CreditNote, createCreditNote, creditNotes } from './creditNote.ts'
import {
  type ExchangeBill,
  type ExchangeChoice,
  type ExchangeFigures,
  endsBill,
  exchangeFigures,
} from './exchangeFigures.ts'
import { storedWaysBack } from './returnBill.ts'
import { readSoldBill, recordsIn } from './soldBill.ts'

export interface ExchangeInput extends ExchangeChoice {
  /** the new bill's key, made before the user presses */
  uid: string
  oldSaleId: number
  /** whose khata it is, where the old bill has only a name */
  customerName?: string
  /** how money is given back */
  refundMode: 'cash' | 'credit'
  /** what the customer pays now or gets back does not go through the drawer */
  byBank?: boolean
  /** the phones or laptops that come back, where a line is returned in part */
  returnedUnits?: readonly string[]
  /** of the phones or laptops that are taken new */
  warrantyMonths?: number
}

export interface ExchangeResult {
  /** none when everything came back and nothing new was taken */
  newSaleId?: number
  toPay: number
  cashBack: number
  /** the phone that the customer had given for the bill */
  phoneBack?: ImeiRecord
  creditNote?: CreditNote
}

/**
 * Ends an old bill and puts a new one in its place with what the customer keeps and takes. The difference is paid, goes
 * on the khata, or comes back as cash or as a credit note.
 */
export function completeExchange(tx: Tx, input: ExchangeInput): ExchangeResult | Refused {
  const done = tx.find(sales, 'uid', input.uid)
  if (done) return storedResult(tx, done)
  const stored = tx.get(sales, input.oldSaleId)
  if (!stored) refuse('Ye bill nahi mila.')
  const old = { ...stored, customerName: (!stored.customerUid && input.customerName) || stored.customerName }
  if (old.isReturned) refuse('Ye bill pehle hi wapas ho chuka hai.')
  const items = tx.list(saleItems, 'saleId', old.id)
  const units = old.uid ? unitsOfSale(tx, old.uid) : []
  const records = recordsIn(tx)
  const figures = exchangeFigures(records, readSoldBill(records, old, items, units), input)
  if (!figures.isChosen) refuse('Wapas aane wali ya nayi cheez chunein.')
  if (input.onKhata && figures.toPay > 0 && isWalkInName(old.customerName)) refuse(udhaarNeedsName)
  checkAddedUdhaar(tx, old, figures)

  const back = returnedUnitsOf(units, items, figures.kept, input.returnedUnits ?? [])
  if (!back) refuse('Wapas aane wale IMEI / serial chunein.')
  returnSale(tx, old.id)
  if (back.length > 0) returnImeiUnits(tx, back, items)

  const sale = newBill(tx, input, old, figures, back)
  if (sale) {
    keepUnits(tx, units, back, sale.uid)
    keepExchangedUnit(tx, old, sale)
  }
  for (const follow of tx.families.afterReturn) follow(tx, old, sale)
  const phone = sale ? undefined : giveBackExchangedUnit(tx, old)
  const refund = roundMoney(figures.refund - (phone?.paidCash ?? 0))
  return {
    ...settle(tx, input, old, sale, { ...figures, refund }),
    ...(phone && { phoneBack: phone }),
  }
}

/** Goods taken on khata count against a blocking limit as a sale does. What the old bill left unpaid is owed already. */
function checkAddedUdhaar(tx: Tx, old: Sale, figures: ExchangeFigures): void {
  const name = old.customerName
  const customer = customerToBill(tx, old.customerUid, name)
  checkBlockingLimit(tx, { name, customer, amount: roundMoney(figures.balanceDue - old.balanceDue) })
}

function newBill(
  tx: Tx,
  input: ExchangeInput,
  old: Sale,
  figures: ExchangeFigures,
  back: readonly ImeiRecord[],
): Sale | undefined {
  const { bill, amountPaid, balanceDue } = figures
  if (endsBill(bill)) return undefined
  const kept = new Set(figures.kept.values())
  const isHere = (imei: string) => !back.some((unit) => billedNumber(unit) === imei)
  const sale = storeBill(
    tx,
    {
      uid: input.uid,
      totalAmount: bill.subtotal,
      discountAmount: bill.discount,
      grandTotal: bill.grandTotal,
      paymentMethod: isPositive(balanceDue) ? 'Udhaar' : 'Exchange',
      cashReceived: amountPaid,
      amountPaid,
      balanceDue,
      customerName: old.customerName,
      customerPhone: old.customerPhone,
      customerUid: old.customerUid,
      totalCost: bill.cost,
      totalProfit: roundMoney(bill.subtotal - bill.discount - bill.cost),
    },
    bill.lines.map((line) => (kept.has(line) ? withImeis(line, isHere) : line)),
    { negativeStockAllowed: true, warrantyMonths: input.warrantyMonths },
  )
  const salesman = liveDoc(tx, billAddOns, billAddOnsUid(old.uid))?.salesman
  const charges = positiveAmounts(bill.charges)
  const values = {
    ...(salesman && { salesman }),
    ...(charges.length && { charges }),
    ...(bill.gst && { gst: bill.gst }),
    ...(input.byBank && isPositive(figures.paidNow) && { pays: paidByBank(figures.paidNow) }),
  }
  if (Object.keys(values).length > 0) {
    upsertDoc(tx, billAddOns.write({ k: 'bx', ...values }, billAddOnsUid(sale.uid)))
  }
  return sale
}

/** What the customer keeps stays sold, now on the new bill, with its warranty as it was. */
function keepUnits(tx: Tx, units: readonly ImeiRecord[], back: readonly ImeiRecord[], saleUid: string): void {
  for (const unit of units) if (!back.includes(unit)) upsertDoc(tx, imeiUnits.write({ saleUid }, unit.uid))
}

function settle(
  tx: Tx,
  input: ExchangeInput,
  old: Sale,
  sale: Sale | undefined,
  { toPay, refund, keptValue, charges, bill }: ExchangeFigures,
): ExchangeResult {
  const oldExtras = liveDoc(tx, saleExtras, saleExtrasUid(old.uid))
  const { bank, note } = storedWaysBack(tx, old)
  const creditNote =
    isPositive(refund) && input.refundMode === 'credit'
      ? createCreditNote(tx, {
          amount: refund,
          cashPart: Math.min(Math.max(refund - note, 0), refund),
          customer: old.customerName,
          fromBill: old.billNumber,
          phone: old.customerPhone,
        })
      : undefined
  const cashBack = creditNote ? 0 : refund
  const refundByBank = isPositive(cashBack) && input.byBank === true
  const exchange = {
    exFrom: old.billNumber,
    exCredit: old.amountPaid,
    exBank: Math.max(roundMoney(bank - (refundByBank ? cashBack : 0)), 0),
    exNoteAmt: Math.min(Math.max(roundMoney(note - (creditNote?.amount ?? 0)), 0), sale?.amountPaid ?? 0),
    exNote: oldExtras?.cnUsed || oldExtras?.exNote || '',
    exKept: roundMoney(keptValue + charges),
    refund: cashBack,
    refundByBank,
    cnIssued: creditNote?.code ?? '',
  }
  const values = sale ? { ...exchange, ...discountsOf(oldExtras, bill) } : { ...firstExchange(oldExtras), ...exchange }
  upsertDoc(tx, saleExtras.write(values, saleExtrasUid((sale ?? old).uid)))
  return { newSaleId: sale?.id, toPay, cashBack, creditNote }
}

/** What was taken off the goods that stay and off the new ones, and by which offers. */
function discountsOf(old: SaleExtras | undefined, bill: ExchangeBill): Partial<SaleExtras> {
  if (!isPositive(bill.discount)) return {}
  const offer = [...new Set([old?.offer, ...bill.offers])].filter(Boolean).join(', ')
  return { offer, offerAmt: offer ? bill.discount : 0, discountOn: { ...bill.discountOn } }
}

/** A repeated press gets the result of the first one. */
function storedResult(tx: Tx, sale: Sale): ExchangeResult {
  const extras = liveDoc(tx, saleExtras, saleExtrasUid(sale.uid))
  const note = extras?.cnIssued && tx.listDocs('offers', 'cn_').find((doc) => doc.data.code === extras.cnIssued)
  return {
    newSaleId: sale.id,
    toPay: Math.max(roundMoney(sale.grandTotal - (extras?.exCredit ?? 0)), 0),
    cashBack: extras?.refund ?? 0,
    creditNote: note ? creditNotes.read(note) : undefined,
  }
}
