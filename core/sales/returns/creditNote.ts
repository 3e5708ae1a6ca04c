import { type DocOf, docFamily, newestFirst } from '../../database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '../../database/documents/documents.ts'
import { docsWhere } from '../../database/documents/lookups.ts'
import { integer, listOf, looseDecimal, oneOf, text } from '../../database/field.ts'
import type { Tx } from '../../database/Tx.ts'
import { seriesText } from '../../formats/numberText.ts'
import { roundMoney } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { isPositive } from '../../formats/tolerances.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { isWalkInName, type Sale, sales } from '../sale.ts'
import { type SaleExtras, saleExtras } from '../saleExtras.ts'

/** A voucher given at an exchange instead of cash, spent on later bills by telling its code. */
export const creditNotes = docFamily(
  'offers',
  'cn_',
  {
    kind: oneOf('credit_note'),
    code: text(),
    customer: text(),
    phone: text(),
    amount: looseDecimal(),
    fromBill: text(),
    createdAt: integer(),
    /** the part of the amount that the customer had paid in money */
    cashPart: looseDecimal(),
    /** as one device knew them; two counters may spend a note at the same moment, so the bills are what counts */
    uses: listOf({ bill: text(), amount: looseDecimal(), at: integer() }),
  },
  { order: newestFirst('createdAt') },
)

export type CreditNote = DocOf<typeof creditNotes>

export const creditNoteRemaining = ({ amount, uses }: Pick<CreditNote, 'amount' | 'uses'>): number =>
  roundMoney(uses.reduce((left, use) => left - use.amount, amount))

export const isOpenCreditNote = (note: Pick<CreditNote, 'amount' | 'uses'>): boolean =>
  isPositive(creditNoteRemaining(note))

/** What customers can still spend. A note that two counters have spent takes nothing off the others. */
export const owedOnNotes = (notes: readonly CreditNote[]): number =>
  roundMoney(sumOf(notes, (note) => Math.max(creditNoteRemaining(note), 0)))

/** A note with what the shop's bills have taken from it; none when there is no such note. */
export function creditNoteIn(tx: Tx, uid: string): CreditNote | undefined {
  const note = liveDoc(tx, creditNotes, uid)
  if (!note) return undefined
  const uses = usesBy(docsWhere(tx, saleExtras, 'cnUsed', note.code), (uid) => tx.find(sales, 'uid', uid))
  return { ...note, uses }
}

/** The same on the page. Until the bills are loaded, the note's own list has to do. */
export function creditNoteOf(shop: ShopController, uid: string): CreditNote | undefined {
  const note = shop.docs.get(creditNotes, uid)
  return note && withUses(shop, note)
}

const withUses = (shop: ShopController, note: CreditNote): CreditNote =>
  shop.sales.loaded
    ? { ...note, uses: usesBy(shop.docs.of(saleExtras).where('cnUsed', note.code), (uid) => shop.sales.byUid(uid)) }
    : note

/** A bill that came back whole has given back what it took, or what was left of it after an exchange. */
const usesBy = (bills: readonly SaleExtras[], saleOf: (uid: string) => Sale | undefined): CreditNote['uses'] =>
  bills
    .map(({ uid, cnAmt, cnBack, exNoteAmt }) => {
      const { billNumber: bill = '', timestamp = 0, returnedAt = 0 } = saleOf(uid.slice(saleExtras.prefix.length)) ?? {}
      return cnBack ? { bill, amount: -exNoteAmt, at: returnedAt } : { bill, amount: cnAmt, at: timestamp }
    })
    .filter(({ amount }) => amount !== 0)
    .sort((a, b) => a.at - b.at)

/** "CN-004217" from 4217. */
export const creditNoteCode = (number: number): string => seriesText('CN-', number, 6)

/** The code that a typed text means: letter case, blanks, the dash, the letters and leading zeros may be left out. */
export function readCreditNoteCode(typed: string): string {
  const digits = /^(?:CN)?(\d{1,6})$/.exec(typed.toUpperCase().replace(/[\s-]/g, ''))?.[1]
  return digits ? creditNoteCode(Number(digits)) : typed.trim()
}

type NewNote = Pick<CreditNote, 'amount' | 'cashPart' | 'customer' | 'fromBill' | 'phone'>

/** Gives a customer a credit note with a code that no other note has. */
export function createCreditNote(tx: Tx, note: NewNote): CreditNote {
  let at = tx.now
  while (tx.getDoc('offers', `cn_${at}`)) at++
  const uid = `cn_${at}`
  const values = {
    kind: 'credit_note' as const,
    code: freeCode(tx),
    customer: isWalkInName(note.customer) ? '' : note.customer.trim(),
    phone: note.phone.trim(),
    amount: roundMoney(note.amount),
    fromBill: note.fromBill,
    createdAt: tx.now,
    cashPart: roundMoney(note.cashPart),
    uses: [],
  }
  upsertDoc(tx, creditNotes.write(values, uid))
  return liveDoc(tx, creditNotes, uid)!
}

function freeCode(tx: Tx): string {
  const taken = new Set(tx.listDocs('offers', 'cn_').map((doc) => doc.data.code))
  let number = tx.now % 1_000_000
  while (taken.has(creditNoteCode(number))) number = (number + 7) % 1_000_000
  return creditNoteCode(number)
}

/** The shop's credit notes, newest first. */
export const creditNotesOf = (shop: ShopController): readonly CreditNote[] =>
  shop.docs.of(creditNotes).rows.map((note) => withUses(shop, note))

/** The note that a customer names by its code. */
export function findCreditNoteByCode(shop: ShopController, typed: string): CreditNote | undefined {
  const code = readCreditNoteCode(typed)
  const [note] = code ? shop.docs.of(creditNotes).where('code', code) : []
  return note && withUses(shop, note)
}
