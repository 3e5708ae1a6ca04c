import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { fetchDoc } from '#core/shop/useDocs.ts'
import { linesSince } from '#editions/shared/counter/linesSince.ts'
import { stockShort } from '#editions/shopTemplate/counter/stockShort.ts'
import { pickCustomer } from '#editions/shopTemplate/parties/pickCustomer.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberProblem, typedNumber } from '#kit/formats/typedNumber.ts'
import { type Doubt, doubted } from '#kit/overlays/doubted.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Text } from '#kit/typography/Text.tsx'
import { type PharmacyStore, pharmacyCalls } from '../kind.ts'
import { needsPrescription, piecesText } from '../medicines/medicine.ts'
import { expiryText, isExpired } from '../stock/expiry.ts'
import { batchesInStock, sellableStock } from '../stock/stock.ts'
import { bills, type PharmacyBill } from './bill.ts'
import { type Cart, type Counter, cartFigures, changeCart, emptyCart, handedOver, type PricedLine } from './cart.ts'
import type { Sale } from './sellMedicines.ts'

export async function chooseCustomer(counter: Counter, title?: string): Promise<void> {
  const cust = await pickCustomer(counter.books, title)
  if (cust) changeCart(counter, { cust })
}

/** Udhaar stands in somebody's khata, so without a customer it asks for one. */
export async function chooseMethod(counter: Counter, method: string): Promise<void> {
  const { method: before } = counter.cart.get()
  changeCart(counter, { method })
  if (!(await hasCustomerIfNeeded(counter))) changeCart(counter, { method: before })
}

/** Asks what has to be asked, stores the bill and empties the counter. Nothing when the user did not go on. */
export async function saveCart(
  counter: Counter,
  method = counter.cart.get().method,
): Promise<PharmacyBill | undefined> {
  const { books, cart } = counter
  changeCart(counter, { method })
  const sold = cart.get().lines
  const { lines, change } = cartFigures(books, cart.get())
  if (lines.length === 0) return void notice('Pehle dawai add karein', true)
  // a phone hides the field for money while goods are searched for
  const problem = numberProblem(handedOver(cart.get()))
  if (problem) return void notice(problem, true)
  if (!(await hasCustomerIfNeeded(counter))) return undefined
  const short = lines.filter((line) => line.short > 0)
  const expired = lines.filter((line) => line.expired > 0)
  if (await doubted(shortDoubt(books, short), expiredDoubt(expired))) return undefined
  if (!(await hasSeenPrescription(counter, lines))) return undefined
  const { uid, cust, discPct, parchi, doctor, patient, salesman } = cart.get()
  const sale: Sale = {
    cust,
    method,
    discPct,
    parchi,
    doctor,
    patient,
    salesman,
    given: typedNumber(handedOver(cart.get())),
    by: books.shop.account.email,
    lines: lines.map(({ med, unit, qty, price }) => ({ med, unit, qty, price })),
    agreed: { short: short.map(({ med }) => med), expired: expired.map(({ med }) => med) },
  }
  accepted(await pharmacyCalls(books).sellMedicines(uid, sale))
  const scanned = linesSince(sold, cart.get().lines)
  emptyCart(counter)
  changeCart(counter, { lines: scanned, changeBefore: change })
  return books.bills.get(uid) ?? fetchDoc(books.shop, bills, uid)
}

async function hasCustomerIfNeeded(counter: Counter): Promise<boolean> {
  const isMissing = ({ method, cust }: Cart) => method === 'udhaar' && !counter.books.customers.get(cust)
  if (!isMissing(counter.cart.get())) return true
  await chooseCustomer(counter, 'Udhaar ke liye customer chunein')
  return !isMissing(counter.cart.get())
}

function shortDoubt(books: PharmacyStore, short: readonly PricedLine[]): Doubt | false {
  const hasExpired = ({ med }: PricedLine) => batchesInStock(books, med).some(({ exp }) => isExpired(exp, Date.now()))
  const isHeldBack = books.settings.blockExpired && short.some(hasExpired)
  const rows = short.map(
    ({ med, medicine }) => `${medicine.name}: ${piecesText(medicine, sellableStock(books, med))} bachi hai`,
  )
  return stockShort(rows, isHeldBack)
}

/** Only in a pharmacy that has switched the block off. */
function expiredDoubt(lines: readonly PricedLine[]): Doubt | false {
  const rows = lines.flatMap(({ medicine, alloc }) =>
    alloc
      .filter(({ e }) => isExpired(e, Date.now()))
      .map(({ b, e }) => `• ${dotted(medicine.name, b && `Batch ${b}`, `Exp ${expiryText(e)}`)}`),
  )
  const text = `${rows.join('\n')}\n\nYe dawai expire ho chuki hai. Phir bhi bechein?`
  return lines.length > 0 && { title: 'Expired batch!', text, yes: 'Haan, bechein' }
}

async function hasSeenPrescription(counter: Counter, lines: readonly PricedLine[]): Promise<boolean> {
  const names = new Set(lines.flatMap(({ medicine }) => (needsPrescription(medicine) ? medicine.name : [])))
  if (!counter.books.settings.scheduleWarn || names.size === 0 || counter.cart.get().parchi) return true
  const text = `${[...names].join(', ')} schedule dawai hai (antibiotic / narcotic). Kya customer ki parchi dekh li?`
  const customer = counter.books.customers.get(counter.cart.get().cust)
  const written = await openForm({
    title: 'Doctor ki parchi?',
    width: 420,
    saveLabel: 'Haan, parchi dekhi',
    values: { doctor: customer?.doctor ?? '', patient: customer?.name ?? '' },
    fields: (form) => (
      <>
        <Text>{text}</Text>
        <TextField label="Doctor" {...bound(form, 'doctor')} />
        <TextField label="Mareez" {...bound(form, 'patient')} />
      </>
    ),
    save: () => undefined,
    closesAtOnce: true,
  })
  if (written) changeCart(counter, { parchi: true, doctor: written.doctor.trim(), patient: written.patient.trim() })
  return !!written
}
