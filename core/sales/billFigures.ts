import { roundMoney } from '../formats/rounding.ts'
import { exceeds, fallsShort, floatError, isPositive } from '../formats/tolerances.ts'
import { type NamedAmount, positiveAmounts, sumOfAmounts } from './namedAmount.ts'
import { isWalkInName, type Sale } from './sale.ts'
import type { SaleExtras } from './saleExtras.ts'

/** The amounts from which a bill's figures are calculated. */
export interface BillAmounts {
  subtotal: number
  discount: number
  charges: readonly NamedAmount[]
  gst: number
  /** what the goods cost the shop */
  cost: number
  paymentMethod: string
  /** 0: the exact amount, unless the bill goes on udhaar. What goes to the bank is always exact */
  cashReceived: number
  /** parts paid into bank or wallet accounts */
  pays: readonly NamedAmount[]
  /** what is left on the credit note to be spent */
  noteRemaining: number
}

export interface BillFigures {
  subtotal: number
  discount: number
  afterDiscount: number
  charges: number
  gst: number
  grandTotal: number
  cost: number
  profit: number
  isUdhaar: boolean
  /** what the credit note pays */
  note: number
  /** what the split payments pay */
  split: number
  /** what is left to pay in cash, by card or online */
  toPay: number
  cashReceived: number
  amountPaid: number
  balanceDue: number
  change: number
  /** what is missing from the cash typed; 0 for udhaar */
  short: number
}

export const isUdhaarMethod = (method: string): boolean => ['udhaar', 'credit'].includes(method.trim().toLowerCase())

/** Paid into the bank: nothing of it passes through the drawer. */
const bankMethods = ['Card', 'Online'] as const

export const isBankMethod = (method: string): boolean =>
  bankMethods.some((name) => name.toLowerCase() === method.trim().toLowerCase())

export const paymentMethods = ['Cash', 'Udhaar', ...bankMethods] as const

/** The parts of a bill paid into accounts; a card or online bill is paid there whole and has none. */
export const countedPays = (bill: Pick<BillAmounts, 'paymentMethod' | 'pays'>): NamedAmount[] =>
  isBankMethod(bill.paymentMethod) ? [] : positiveAmounts(bill.pays)

/** All figures of a bill: what the checkout shows, what is checked and what is stored. */
export function billFigures(bill: BillAmounts): BillFigures {
  const subtotal = roundMoney(bill.subtotal)
  const discount = Math.min(Math.max(roundMoney(bill.discount), 0), subtotal)
  const afterDiscount = roundMoney(subtotal - discount)
  const charges = sumOfAmounts(positiveAmounts(bill.charges))
  const gst = roundMoney(bill.gst)
  const grandTotal = roundMoney(afterDiscount + charges + gst)
  const isUdhaar = isUdhaarMethod(bill.paymentMethod)
  const note = roundMoney(Math.min(Math.max(bill.noteRemaining, 0), grandTotal))
  const split = sumOfAmounts(countedPays(bill))
  const toPay = roundMoney(grandTotal - note - split)
  const typed = isBankMethod(bill.paymentMethod) ? 0 : Math.max(bill.cashReceived, 0)
  const cashReceived = isUdhaar || typed > 0 ? typed : Math.max(toPay, 0)
  const given = cashReceived + note + split
  const amountPaid = isUdhaar ? roundMoney(Math.min(given, grandTotal)) : grandTotal
  return {
    subtotal,
    discount,
    afterDiscount,
    charges,
    gst,
    grandTotal,
    cost: roundMoney(bill.cost),
    profit: roundMoney(afterDiscount - bill.cost),
    isUdhaar,
    note,
    split,
    toPay,
    cashReceived,
    amountPaid,
    balanceDue: Math.max(roundMoney(grandTotal - amountPaid), 0),
    change: Math.max(roundMoney(given - grandTotal), 0),
    short: isUdhaar || !fallsShort(given, grandTotal) ? 0 : roundMoney(grandTotal - given),
  }
}

/** The figures as a sale stores them. */
export const saleFigures = (figures: BillFigures): Partial<Sale> => ({
  totalAmount: figures.subtotal,
  discountAmount: figures.discount,
  grandTotal: figures.grandTotal,
  cashReceived: figures.cashReceived,
  changeGiven: figures.change,
  amountPaid: figures.amountPaid,
  balanceDue: figures.balanceDue,
  totalCost: figures.cost,
  totalProfit: figures.profit,
})

/** Why a bill cannot be made as it stands; nothing when it can. */
export function billRefusal(
  figures: BillFigures,
  bill: { customer: string; currency: string; discountWithinProfit: boolean },
): string | undefined {
  const margin = roundMoney(figures.subtotal - figures.cost)
  if (bill.discountWithinProfit && isPositive(figures.discount) && exceeds(figures.discount, margin)) {
    return `Discount munafe se zyada hai (munafa ${bill.currency} ${margin}). Kam karein.`
  }
  if (exceeds(figures.split, figures.grandTotal - figures.note)) {
    return 'Bank / wallet ki raqam bill se zyada hai. Kam karein.'
  }
  if (figures.isUdhaar && isWalkInName(bill.customer)) return udhaarNeedsName
  if (figures.short > 0) return `Raqam kam hai: ${bill.currency} ${figures.short} aur lein, ya Udhaar chunein.`
  return undefined
}

export const udhaarNeedsName = 'Udhaar ke liye customer ka naam likhein.'

/** A discount as somebody typed it. It is worked out anew when the bill changes. */
export interface DiscountTerms {
  /** missing until somebody types it: the running offers give theirs */
  readonly discount?: number
  /** it is a percent of the goods */
  readonly inPercent?: boolean
  /** the bill is rounded down besides */
  readonly roundsOff?: boolean
}

/** The discount in rupees. */
export function discountOn(subtotal: number, { discount, inPercent, roundsOff }: DiscountTerms, offered = 0): number {
  const typed = discount && inPercent ? roundMoney((subtotal * discount) / 100) : discount
  const taken = typed ?? offered
  return roundsOff ? roundMoney(taken + roundOff(roundMoney(subtotal - taken))) : taken
}

/** The extra discount that rounds a bill down to a multiple of 10; none below 10. */
export const roundOff = (afterDiscount: number): number => (afterDiscount >= 10 ? roundMoney(afterDiscount % 10) : 0)

const notes = [10, 50, 100, 500, 1000, 5000]

/** What a customer is likely to hand over for an amount: the exact sum and the next rounder ones. */
export function suggestedCashAmounts(toPay: number): number[] {
  if (toPay <= 0) return []
  const exact = Math.ceil(toPay - floatError)
  const rounder = new Set(notes.map((note) => Math.ceil(exact / note) * note))
  rounder.delete(exact)
  return [exact, ...[...rounder].slice(-5)]
}

/** How a stored bill was paid: into the drawer, into accounts, and by a credit note. */
export function paidParts(
  sale: Pick<Sale, 'amountPaid' | 'paymentMethod'>,
  pays: readonly NamedAmount[] = [],
  note = 0,
): Record<'cash' | 'bank' | 'note', number> {
  const rest = roundMoney(Math.max(sale.amountPaid - note, 0))
  if (isBankMethod(sale.paymentMethod)) return { cash: 0, bank: rest, note }
  const bank = Math.min(sumOfAmounts(pays), rest)
  return { cash: roundMoney(rest - bank), bank, note }
}

/**
 * How the money for a whole bill goes back: the way it came, also before an exchange made the bill. Beside a phone that the
 * customer had given for it, all goes the way that most of it came.
 */
export function waysBack(
  sale: Pick<Sale, 'amountPaid' | 'paymentMethod'>,
  pays: readonly NamedAmount[] = [],
  extras?: Pick<SaleExtras, 'cnAmt' | 'exBank' | 'exNoteAmt'>,
  phone?: { paidCash: number },
): ReturnType<typeof paidParts> {
  const { cnAmt = 0, exBank = 0, exNoteAmt = 0 } = extras ?? {}
  const ways = paidParts(sale, [...pays, { n: '', a: exBank }], cnAmt + exNoteAmt)
  if (!phone) return ways
  const money = roundMoney(ways.cash + ways.bank - phone.paidCash)
  return { ...ways, ...(ways.bank > money / 2 ? { cash: 0, bank: money } : { cash: money, bank: 0 }) }
}
