import type { DocOf, Post } from '#core/database/documents/docFamily.ts'
import {
  asMap,
  type DataMap,
  type Field,
  looseDecimal,
  looseInteger,
  looseText,
  mapsIn,
  strictFlag,
} from '#core/database/field.ts'
import { type BooksBill, type BooksBillLine, billFamily } from '#editions/shopTemplate/bills/bill.ts'
import { type BatchAlloc, postPieces } from '../stock/batches.ts'

const [text, unit, decimal, whole] = [looseText(), looseText('goli'), looseDecimal(), looseInteger()]

// The same ids and names stand on hundreds of thousands of lines; each pair is kept in memory once.
const knownMedicines = new Map<string, { med: string; name: string }>()

function sharedTexts(med: string, name: string): { med: string; name: string } {
  const known = knownMedicines.get(med)
  if (known?.name === name) return known
  const texts = { med: known?.med ?? med, name }
  knownMedicines.set(texts.med, texts)
  return texts
}

const readAlloc = ({ b, e, q }: DataMap): BatchAlloc => ({ b: text.read(b), e: whole.read(e), q: whole.read(q) })

/** A line as it is stored. The getters give it the names by which the template reads every kind's lines. */
export class MedicineLine implements BooksBillLine {
  med: string
  name: string
  unit: string
  qty: number
  /** of one unit */
  price: number
  /** the quantity in pieces */
  base: number
  /** the medicine's trade price at the sale, of a piece */
  tp: number
  alloc: BatchAlloc[]
  /** stored only for a medicine that needs a prescription */
  sch?: true

  constructor(value: unknown) {
    const stored = asMap(value)
    const { med, name } = sharedTexts(text.read(stored.med), text.read(stored.name))
    this.med = med
    this.name = name
    this.unit = unit.read(stored.unit)
    this.qty = decimal.read(stored.qty)
    this.price = decimal.read(stored.price)
    this.base = whole.read(stored.base)
    this.tp = decimal.read(stored.tp)
    this.alloc = mapsIn(stored.alloc).map(readAlloc)
    this.sch = stored.sch === true || undefined
  }

  get item(): string {
    return this.med
  }

  get f(): number {
    return this.qty > 0 && this.base > 0 ? this.base / this.qty : 1
  }

  get cost(): number {
    return this.tp
  }
}

/** Where a line's pieces came from. Without stored batches they came from the one that has no number. */
export const takenFrom = ({ alloc, base }: MedicineLine): BatchAlloc[] =>
  alloc.length > 0 ? alloc : [{ b: '', e: 0, q: base }]

/** "B12+B14" */
export const batchTexts = (alloc: readonly BatchAlloc[], between = '+'): string =>
  alloc.flatMap(({ b }) => b || []).join(between)

const lines: Field<MedicineLine[]> = { read: (value) => mapsIn(value).map((line) => new MedicineLine(line)) }

const ownFields = {
  lines,
  /** the percentage that `disc` was made from */
  discPct: looseDecimal(),
  /** the prescription was seen */
  parchi: strictFlag(),
  doctor: looseText(),
}

function postGoods(bill: BooksBill, post: Post): void {
  for (const line of bill.lines as MedicineLine[])
    for (const { b, e, q } of takenFrom(line)) postPieces(post, line.med, b, e, -q)
}

export const bills = billFamily('md', ownFields, postGoods, undefined, 2)

export type PharmacyBill = DocOf<typeof bills>

export const linesOf = (bill: { lines: readonly BooksBillLine[] }) => bill.lines as readonly MedicineLine[]
