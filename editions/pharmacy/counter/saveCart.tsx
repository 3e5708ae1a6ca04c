import { accepted } from '#core/database/refusal.ts'
import { fetchDoc } from '#core/shop/useDocs.ts'
import { linesSince } from '#editions/shared/counter/linesSince.ts'
import { stockShort } from '#editions/shopTemplate/counter/stockShort.ts'
import { pickCustomer } from '#editions/shopTemplate/parties/pickCustomer.ts'
import { numberProblem, typedNumber } from '#kit/formats/typedNumber.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { type Doubt, doubted } from '#kit/overlays/doubted.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { type PharmacyStore, pharmacyCalls } from '../kind.ts'
import { needsPrescription, piecesText } from '../medicines/medicine.ts'
import { isExpired } from '../stock/expiry.ts'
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
  if (await doubted(shortDoubt(books, lines))) return undefined
  if (!(await hasSeenPrescription(counter, lines))) return undefined
  const { uid, cust, discPct, parchi } = cart.get()
  const sale: Sale = {
    cust,
    method,
    discPct,
    parchi,
    given: typedNumber(handedOver(cart.get())),
    by: books.shop.account.email,
    lines: lines.map(({ med, unit, qty, price }) => ({ med, unit, qty, price })),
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

function shortDoubt(books: PharmacyStore, lines: readonly PricedLine[]): Doubt | false {
  const short = lines.filter((line) => line.short > 0)
  const hasExpired = ({ med }: PricedLine) => batchesInStock(books, med).some(({ exp }) => isExpired(exp, Date.now()))
  const isHeldBack = books.settings.blockExpired && short.some(hasExpired)
  const rows = short.map(
    ({ med, medicine }) => `${medicine.name}: ${piecesText(medicine, sellableStock(books, med))} bachi hai`,
  )
  return stockShort(rows, isHeldBack)
}

async function hasSeenPrescription(counter: Counter, lines: readonly PricedLine[]): Promise<boolean> {
  const names = new Set(lines.flatMap(({ medicine }) => (needsPrescription(medicine) ? medicine.name : [])))
  if (!counter.books.settings.scheduleWarn || names.size === 0 || counter.cart.get().parchi) return true
  const text = `${[...names].join(', ')} schedule dawai hai (antibiotic / narcotic). Kya customer ki parchi dekh li?`
  const parchi = await confirm({ title: 'Doctor ki parchi?', text, yes: 'Haan, parchi dekhi', no: 'Nahi' })
  changeCart(counter, { parchi })
  return parchi
}
