import { quantityOrNothing, quantityText } from '#core/formats/numberText.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { Product } from '#core/products/product.ts'
import type { ProductPack } from '#core/products/productPack.ts'
import { type PurchaseLine, purchaseLineOf, purchaseTotal } from '#core/purchases/purchaseBill.ts'
import type { PurchaseInput } from '#core/purchases/purchaseWrites.ts'
import { numberIn, numberProblem } from '#kit/formats/typedNumber.ts'

/** One product of a bill that is being typed. */
export interface DraftLine {
  product: Product
  /** set while the line is counted in packs */
  pack?: ProductPack
  quantity: string
  rate: string
  saleRate: string
}

export interface PurchaseDraft {
  /** the bill's key, so that a repeated press stores only one */
  uid: string
  isReturn: boolean
  /** empty for none */
  supplierUid: string
  ref: string
  /** none for now */
  at?: number
  lines: readonly DraftLine[]
  paid: string
  method: string
  updateRates: boolean
  note: string
}

/** Adds goods to the lines: a product keeps its one line. A `rate` above 0 is that of one loose unit. */
export function withGoods(lines: readonly DraftLine[], product: Product, quantity: number, rate = 0): DraftLine[] {
  const fresh = { product, quantity: '', rate: quantityOrNothing(product.purchasePrice), saleRate: '' }
  const all = lines.some((line) => line.product.id === product.id) ? lines : [...lines, fresh]
  return all.map((line: DraftLine) => {
    if (line.product.id !== product.id) return line
    return {
      ...line,
      quantity: quantityText(numberIn(line.quantity) + quantity),
      rate: quantityOrNothing(rate * (line.pack?.size ?? 1)) || line.rate,
    }
  })
}

/** Counts a line in packs, or loose again. The rate follows, so that a carton is not bought at the rate of one piece. */
export const withPack = (line: DraftLine, pack: ProductPack | undefined): DraftLine => ({
  ...line,
  pack,
  rate: quantityOrNothing((numberIn(line.rate) * (pack?.size ?? 1)) / (line.pack?.size ?? 1)),
})

export const lineAmount = (line: DraftLine): number => numberIn(line.quantity) * numberIn(line.rate)

const storedLines = (lines: readonly DraftLine[]): PurchaseLine[] =>
  lines
    .filter((line) => numberIn(line.quantity) > 0)
    .map((line) => purchaseLineOf(line.product, numberIn(line.quantity), numberIn(line.rate), line.pack))

export const draftTotal = (draft: PurchaseDraft): number => purchaseTotal(storedLines(draft.lines))

export const draftRest = (draft: PurchaseDraft): number => Math.max(0, draftTotal(draft) - numberIn(draft.paid))

/** Why the bill cannot be saved as it is typed. */
export function draftProblem(draft: PurchaseDraft): string | undefined {
  if (draft.lines.length === 0) return 'Pehle maal add karein'
  for (const { product, quantity, rate, saleRate } of draft.lines) {
    const problem = [quantity, rate, saleRate].map(numberProblem).find(Boolean)
    if (problem) return `${product.name}: ${problem}`
  }
  if (numberProblem(draft.paid)) return numberProblem(draft.paid)
  if (draft.supplierUid || !isPositive(draftRest(draft))) return undefined
  return draft.isReturn
    ? 'Bina supplier wapsi = poore paise wapas. Ya supplier chunein.'
    : 'Baqi (udhaar) ke liye supplier chunein.'
}

export const purchaseInput = (draft: PurchaseDraft): PurchaseInput => ({
  ...draft,
  lines: storedLines(draft.lines),
  saleRates: Object.fromEntries(draft.lines.map((line) => [line.product.uid, numberIn(line.saleRate)])),
  // without a supplier nobody has the rest of a large note on his khata
  paid: Math.min(numberIn(draft.paid), draft.supplierUid ? Number.POSITIVE_INFINITY : draftTotal(draft)),
  ref: draft.ref.trim(),
  note: draft.note.trim(),
})
