import { changedValues } from '#core/database/documents/docFamily.ts'
import { savedMeanwhile } from '#core/database/documents/savedMeanwhile.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { exceeds, isDue } from '#core/formats/tolerances.ts'
import { linesSince } from '#editions/shared/counter/linesSince.ts'
import { money } from '#kit/formats/money.ts'
import { numberProblem } from '#kit/formats/typedNumber.ts'
import { type Doubt, doubted } from '#kit/overlays/doubted.tsx'
import { notice } from '#kit/overlays/notice.ts'
import type { BooksBill } from '../bills/bill.ts'
import type { BooksQuotation } from '../quotations/quotation.ts'
import { type Counter, optionsOf } from './Counter.ts'
import { type CartFigures, cartFigures, nextCart, shortItems, withNewerQuotation } from './cart.ts'
import { hasPartyIfNeeded } from './counterDialogs.tsx'
import { stockShort } from './stockShort.ts'

/** Asks what has to be asked, stores the bill and empties the counter. Nothing when the user did not go on. */
export async function saveCartAsBill(counter: Counter): Promise<BooksBill | undefined> {
  const { books } = counter
  if (!hasLines(counter) || !hasNumbers(counter) || !(await hasPartyIfNeeded(counter))) return undefined
  // The customer may have brought other rates, so the figures are taken only now.
  const cart = counter.cart.get()
  const figures = cartFigures(books, cart)
  if (await doubted(overLimit(counter, figures), short(counter, figures))) return undefined
  const { cust, site, rate, delivery, method, note, quote, loc, salesman } = cart
  const { lines, disc, tax, paid, given } = figures
  const smPct = optionsOf(counter).salesmen?.find(({ n }) => n === salesman)?.pct
  const sale = { cust, site, rate, lines, disc, delivery, note, tax, method, paid, given, quote, loc }
  const people = { by: books.shop.account.email, salesman: salesman || undefined, smPct }
  const bill = accepted(await books.db.saveBill(cart.uid, { ...sale, ...people }))
  const scanned = linesSince(cart.lines, counter.cart.get().lines)
  counter.cart.set({ ...nextCart(books, cart), lines: scanned, changeBefore: figures.change })
  return bill
}

export async function saveCartAsQuotation(counter: Counter): Promise<BooksQuotation | undefined> {
  const { books } = counter
  if (!hasLines(counter)) return undefined
  const cart = counter.cart.get()
  const { uid, makes, seen, cust, site, rate, discPct, delivery, note, validDays } = cart
  const { lines, disc } = cartFigures(books, cart)
  const typed = { cust, site, rate, lines, disc, discPct, delivery, note, validDays }
  const answer =
    makes === 'edit'
      ? books.db.changeQuotation(
          uid,
          { ...(seen ? changedValues<Partial<BooksQuotation>>(seen, typed) : typed), lines },
          seen,
        )
      : books.db.addQuotation(uid, typed)
  if (refusalOf(await answer) === savedMeanwhile) counter.cart.set(withNewerQuotation(books, cart))
  const quotation = accepted(await answer)
  counter.opening.onQuoted?.()
  counter.cart.set(nextCart(books, cart))
  return quotation
}

function hasLines({ books, cart }: Counter): boolean {
  const has = cartFigures(books, cart.get()).lines.length > 0
  if (!has) notice(`Pehle ${books.kind.words.item.toLowerCase()} add karein`, true)
  return has
}

/** A phone hides the field for money while goods are searched for. */
function hasNumbers({ cart }: Counter): boolean {
  const { method, given, paidNow } = cart.get()
  const problem = numberProblem(method === 'udhaar' ? paidNow : method === 'cash' ? given : '')
  if (problem) notice(problem, true)
  return !problem
}

function overLimit({ books, cart }: Counter, { unpaid, balanceAfter }: CartFigures): Doubt | undefined {
  const customer = books.customers.get(cart.get().cust)
  if (!customer || customer.limit <= 0 || !isDue(unpaid) || !exceeds(balanceAfter, customer.limit)) return undefined
  return {
    title: 'Udhaar limit se upar!',
    text: `${customer.name} ki limit ${money(customer.limit)} hai.\nIs bill ke baad baqi ${money(balanceAfter)} ho jaye ga.\n\nPhir bhi udhaar par dein?`,
    yes: 'Haan, dein',
  }
}

const short = ({ books, cart }: Counter, figures: CartFigures) =>
  stockShort(
    shortItems(books, figures, cart.get().loc).map(
      ({ item, available }) =>
        `${books.kind.lineName(item)}: ${quantityText(Math.max(available, 0), item.base)} bacha hai`,
    ),
  )
