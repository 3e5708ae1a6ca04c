import { currencyIn } from '../../database/currencyIn.ts'
import { liveDoc, upsertDoc } from '../../database/documents/documents.ts'
import { type Refused, refuse } from '../../database/refusal.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundMoney } from '../../formats/rounding.ts'
import { sumsBy } from '../../formats/sumOf.ts'
import { isPhoneNumber, sameName } from '../../formats/texts.ts'
import { exceeds, isPositive, isSettled, onePaisa } from '../../formats/tolerances.ts'
import { checkBlockingLimit } from '../../khata/creditLimit.ts'
import { customerByName } from '../../khata/customerWrites.ts'
import type { Customer } from '../../khata/party.ts'
import { type BillAddOns, billAddOns, billAddOnsUid } from '../billAddOns.ts'
import { type BillFigures, billRefusal, countedPays, saleFigures } from '../billFigures.ts'
import { type Estimate, estimates } from '../estimates/estimate.ts'
import { positiveAmounts } from '../namedAmount.ts'
import { type CreditNote, creditNoteIn, creditNoteRemaining, creditNotes } from '../returns/creditNote.ts'
import { isWalkInName, type Sale, sales } from '../sale.ts'
import { type SaleExtras, saleExtras, saleExtrasUid } from '../saleExtras.ts'
import { type CounterBill, counterBillFigures } from './counterBill.ts'
import { storeBill } from './storeBill.ts'

/** Stores the counter's bill with all that belongs to it: stock, khata, units, add-ons, credit note and estimate. */
export function checkout(tx: Tx, bill: CounterBill): Sale | Refused {
  const stored = tx.find(sales, 'uid', bill.uid)
  if (stored) return stored
  if (bill.lines.length === 0) refuse('Cart khali hai.')
  const figures = counterBillFigures(bill)
  const refusal = billRefusal(figures, { ...bill, currency: currencyIn(tx) })
  if (refusal) refuse(refusal)
  const note = bill.creditNote && spendableNote(tx, bill.creditNote, figures.note)
  const customer = isWalkInName(bill.customer) ? undefined : customerByName(tx, bill.customer)
  checkBlockingLimit(tx, { name: bill.customer, customer, amount: figures.balanceDue })
  const estimate = bill.estimate ? liveDoc(tx, estimates, bill.estimate) : undefined
  const sale = storeBill(tx, saleOf(bill, figures, customer, estimate), bill.lines, bill)
  writeAddOns(tx, sale, bill, figures)
  writeExtras(tx, sale, bill, figures, customer, note)
  if (note && figures.note > 0) spendNote(tx, note, sale, figures.note)
  if (estimate) upsertDoc(tx, estimates.write({ billNo: sale.billNumber }, estimate.uid))
  return sale
}

/** The credit note's balance is read again here: another device may have spent it meanwhile. */
function spendableNote(tx: Tx, shown: { uid: string; remaining: number }, amount: number): CreditNote {
  const note = creditNoteIn(tx, shown.uid)
  if (!note) refuse('Ye credit note ab maujood nahi.')
  const left = creditNoteRemaining(note)
  if (exceeds(amount, left))
    refuse(`Credit Note ${note.code} par ab ${currencyIn(tx)} ${left} baqi hain. Bill dobara dekhein.`)
  return note
}

function saleOf(bill: CounterBill, figures: BillFigures, customer?: Customer, estimate?: Estimate): Partial<Sale> {
  // an estimate may be billed to somebody else
  const quoted = estimate && sameName(estimate.customer || bill.customer, bill.customer) ? estimate.phone : ''
  return {
    ...saleFigures(figures),
    uid: bill.uid,
    paymentMethod: bill.paymentMethod,
    customerName: bill.customer,
    customerPhone: customer?.phone || quoted || (isPhoneNumber(bill.customer) ? bill.customer : ''),
    customerUid: customer?.uid ?? '',
  }
}

function writeAddOns(tx: Tx, sale: Sale, bill: CounterBill, figures: BillFigures): void {
  const values: Partial<BillAddOns> = {
    charges: positiveAmounts(bill.charges),
    remarks: bill.remarks.trim(),
    salesman: bill.salesman.trim(),
    pays: countedPays(bill),
    mrpSave: bill.mrpSave,
    gst: figures.gst,
    est: bill.estimate,
  }
  const present = Object.entries(values).filter(([, value]) => (Array.isArray(value) ? value.length > 0 : !!value))
  if (present.length === 0) return
  upsertDoc(tx, billAddOns.write({ k: 'bx', ...Object.fromEntries(present) }, billAddOnsUid(sale.uid)))
}

function writeExtras(
  tx: Tx,
  sale: Sale,
  bill: CounterBill,
  figures: BillFigures,
  customer?: Customer,
  note?: CreditNote,
): void {
  // who rounds the bill off, or types a higher discount over the offer's, gives the rest besides
  const isCovered = bill.offer.discount > 0 && figures.discount > bill.offer.discount - onePaisa
  const tookOffer = isCovered && figures.discount < bill.offer.discount + onePaisa
  const prevDue = roundMoney(customer?.balanceToGet ?? 0)
  if (!isCovered && figures.note <= 0 && isSettled(prevDue)) return
  const values: Partial<SaleExtras> = {
    offer: tookOffer ? bill.offer.titles.join(', ') : '',
    offerAmt: tookOffer ? figures.discount : 0,
    ...(isCovered && {
      discountOn: sumsBy(bill.lines.map(({ productUid }, at) => [productUid, bill.offer.amounts[at]])),
    }),
    cnUsed: figures.note > 0 ? (note?.code ?? '') : '',
    cnAmt: figures.note,
    exFrom: '',
    exCredit: 0,
    refund: 0,
    cnIssued: '',
    prevDue: isPositive(prevDue) ? prevDue : 0,
  }
  upsertDoc(tx, saleExtras.write(values, saleExtrasUid(sale.uid)))
}

function spendNote(tx: Tx, note: CreditNote, sale: Sale, amount: number): void {
  const uses = [...note.uses, { bill: sale.billNumber, amount, at: tx.now }]
  upsertDoc(tx, creditNotes.write({ uses }, note.uid))
}
