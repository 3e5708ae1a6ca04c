import { changedValues } from '#core/database/documents/docFamily.ts'
import { savedMeanwhile, withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { present } from '#core/formats/present.ts'
import { roundMoney, roundTo3Decimals } from '#core/formats/rounding.ts'
import { isOtherPrice } from '#editions/shopTemplate/purchases/purchase.ts'
import { priceText } from '#kit/formats/money.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { type Doubt, doubted } from '#kit/overlays/doubted.tsx'
import { changeShared, type SharedValue } from '#kit/sharedValue.ts'
import { type PharmacyStore, pharmacyCalls } from '../kind.ts'
import { type Medicine, saleUnits, unitFactor } from '../medicines/medicine.ts'
import { batchKey } from '../stock/batches.ts'
import { expiryProblem, expiryText, parseExpiry } from '../stock/expiry.ts'
import { linePieces, type Purchase, type PurchaseLine, purchases } from './purchase.ts'
import { lineProblem } from './purchaseWrites.ts'

/** The line that is being typed. */
export interface LineEntry extends Record<'batch' | 'expiry' | 'qty' | 'bonus' | 'tpUnit' | 'disc' | 'rate', string> {
  med: string
  unit: string
  /** the place of the line that it will replace; -1 for a new one */
  at: number
}

export interface PurchaseDraft extends Pick<Purchase, 'uid' | 'dist' | 'billNo' | 'date' | 'method' | 'note'> {
  /** 0 for the moment at which it is saved: the menu's page may stand open for days */
  date: number
  /** the stored bill that is being changed, as the form last took it in */
  stored?: Purchase
  lines: PurchaseLine[]
  paid: string
  photo: string
  entry?: LineEntry
  /** the lines of the stored bill that is being changed */
  before: readonly PurchaseLine[]
}

export interface PurchaseOpening {
  med?: string
  dist?: string
  stored?: Purchase
}

export function openDraft(books: PharmacyStore, { med = '', dist, stored }: PurchaseOpening = {}): PurchaseDraft {
  const medicine = books.medicines.get(med)
  const { uid = purchases.newId(), billNo = '', date = 0, method = 'cash', note = '', lines = [] } = stored ?? {}
  return {
    uid,
    stored,
    billNo,
    date,
    method,
    note,
    lines,
    photo: '',
    before: lines,
    dist: books.suppliers.get(stored?.dist || dist || medicine?.dist || '')?.uid ?? '',
    paid: numberFieldText(roundMoney(stored?.paid ?? 0)),
    entry: medicine && newEntry(medicine),
  }
}

const priceEntry = (price: number) => numberFieldText(roundTo3Decimals(price))

export function newEntry(medicine: Medicine): LineEntry {
  const { uid, tp, rate } = medicine
  const unit = saleUnits(medicine).at(-1)!
  const prices = { tpUnit: priceEntry(tp * unitFactor(medicine, unit)), rate: priceEntry(rate) }
  return { med: uid, unit, at: -1, batch: '', expiry: '', qty: '1', bonus: '', disc: '', ...prices }
}

export function entryOfLine({ med, unit, batch, exp, ...line }: PurchaseLine, at: number): LineEntry {
  const [qty, bonus, tpUnit, disc, rate] = [line.qty, line.bonus, line.tpUnit, line.disc, line.rate].map(
    numberFieldText,
  )
  return { med, unit, at, batch, expiry: exp > 0 ? expiryText(exp) : '', qty, bonus, tpUnit, disc, rate }
}

/** The trade price follows the unit; the quantity stays as it was typed. */
export function inUnit(entry: LineEntry, medicine: Medicine, unit: string): LineEntry {
  const perPiece = numberIn(entry.tpUnit) / unitFactor(medicine, entry.unit)
  return { ...entry, unit, tpUnit: priceEntry(perPiece * unitFactor(medicine, unit)) }
}

/** A line that is changed keeps the packing that it was bought in. */
export function lineOfEntry(entry: LineEntry, medicine: Medicine, before?: PurchaseLine): PurchaseLine {
  const { med, unit } = entry
  const [qty, bonus, tpUnit, disc, rate] = [entry.qty, entry.bonus, entry.tpUnit, entry.disc, entry.rate].map(numberIn)
  const size = before?.unit === unit ? before.factor : unitFactor(medicine, unit)
  const batch = { batch: batchKey(entry.batch), exp: parseExpiry(entry.expiry) }
  return { med, name: medicine.name, ...batch, unit, factor: size, qty, bonus, tpUnit, disc, rate }
}

/** The bill's lines with the typed one among them, or why it cannot stand there. */
function withEntry(books: PharmacyStore, { entry, lines }: PurchaseDraft): PurchaseLine[] | string {
  const medicine = books.medicines.get(entry?.med ?? '')
  if (!entry || !medicine) return 'Pehle dawai chunein'
  const line = lineOfEntry(entry, medicine, lines[entry.at])
  if (linePieces(line) <= 0) return 'Tadaad likhein'
  const problem = expiryProblem(entry.expiry) ?? lineProblem(line)
  return problem ?? (entry.at < 0 ? [...lines, line] : lines.with(entry.at, line))
}

/** Moves the typed line onto the bill, or answers why it cannot. */
export function addEntry(books: PharmacyStore, draft: SharedValue<PurchaseDraft>): string | undefined {
  const lines = withEntry(books, draft.get())
  if (typeof lines === 'string') return lines
  changeShared(draft, { lines, entry: undefined })
}

/** "Rs. 5.50 → Rs. 6" for a line that changes its medicine's retail rate. One that the bill had `before` changes nothing. */
export function rateChange(books: PharmacyStore, { med, rate }: PurchaseLine, before: readonly PurchaseLine[]): string {
  const old = books.medicines.get(med)?.rate ?? 0
  const known = before.find((line) => line.med === med)?.rate
  return old > 0 && isOtherPrice(rate, old, known) ? `${priceText(old)} → ${priceText(rate)}` : ''
}

/** Asks what has to be asked and stores the bill. Answers why it refuses, or true. */
export async function saveDraft(books: PharmacyStore, draft: SharedValue<PurchaseDraft>): Promise<string | true> {
  const { dist, entry } = draft.get()
  if (!dist) return 'Distributor chunein'
  const waiting = books.medicines.get(entry?.med ?? '')
  if (entry && waiting) {
    const together = withEntry(books, draft.get())
    if (typeof together === 'string') return together
    const question = { title: 'Ye line bhi add karein?', text: waiting.name, yes: 'Haan, add', no: 'Nahi' }
    // a line that is being changed is saved as it stands in the fields
    if (entry.at >= 0 || (await confirm(question))) addEntry(books, draft)
  }
  const { uid, lines, date, method, photo, stored, before, ...typed } = draft.get()
  if (lines.length === 0) return 'Kam se kam 1 dawai add karein'
  const wrong = await doubted(...lineDoubts(books, lines, before))
  if (wrong) return wrong
  const values = {
    dist,
    date,
    method,
    lines,
    billNo: typed.billNo.trim(),
    note: typed.note.trim(),
    paid: numberIn(typed.paid),
  }
  const calls = pharmacyCalls(books)
  const answer = stored
    ? calls.changePurchase(uid, changedValues(stored, values), photo, stored)
    : calls.addPurchase(uid, values, photo)
  const refusal = refusalOf(await answer)
  if (refusal === savedMeanwhile) takeInNewer(books, draft)
  return refusal ?? true
}

function takeInNewer(books: PharmacyStore, draft: SharedValue<PurchaseDraft>): void {
  const { stored } = draft.get()
  const newer = stored && books.purchases.get(stored.uid)
  if (newer)
    draft.set({
      ...withNewer(draft.get(), openDraft(books, { stored }), openDraft(books, { stored: newer })),
      stored: newer,
    })
}

function lineDoubts(books: PharmacyStore, lines: readonly PurchaseLine[], before: readonly PurchaseLine[]): Doubt[] {
  const undated = lines.filter(({ exp }) => exp <= 0).length
  const texts = lines.map((line) => ({ name: line.name, change: rateChange(books, line, before) }))
  const changes = [...new Set(texts.flatMap(({ name, change }) => (change ? `${name}: ${change}` : [])))]
  return present(
    undated > 0 && {
      title: 'Expiry nahi likhi',
      text: `${undated} line(s) ki expiry khali hai. Expiry alert in par kaam nahi karega. Phir bhi save?`,
      yes: 'Save',
    },
    changes.length > 0 && {
      title: 'Retail rate badla',
      text: `${changes.slice(0, 6).join('\n')}\n\nNaya rate sab stock par lag jayega.`,
      yes: 'Theek hai',
    },
  )
}
