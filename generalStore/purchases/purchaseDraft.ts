import { quantityOrNothing, quantityText } from '#core/formats/numberText.ts'
import { halfPaisa, isPositive } from '#core/formats/tolerances.ts'
import type { Product } from '#core/products/product.ts'
import type { ProductPack } from '#core/products/productPack.ts'
import { lastRateOf } from '#core/purchases/lastPurchaseByProduct.ts'
import { type PurchaseLine, purchaseLineOf, purchaseTotal } from '#core/purchases/purchaseBill.ts'
import type { PurchaseInput } from '#core/purchases/purchaseWrites.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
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
  lines: readonly DraftLine[]
  paid: string
  method: string
  updateRates: boolean
  note: string
}

/** The rate of one unit, or of a pack: that was a round one, though its pieces cost so many paisas. */
function rateText(unitRate: number, pack: ProductPack | undefined): string {
  if (!pack) return quantityOrNothing(unitRate)
  const rate = unitRate * pack.size
  const isRound = Math.abs(Math.round(rate) - rate) <= pack.size * halfPaisa
  return quantityOrNothing(isRound ? Math.round(rate) : rate)
}

/** The lines of a draft that was left, with the goods as the shop has them now. */
export const currentLines = (shop: ShopController, lines: readonly DraftLine[] = []): DraftLine[] =>
  lines.flatMap((line) => {
    const product = shop.products.byUid(line.product.uid)
    return product ? { ...line, product } : []
  })

/** Adds goods to the lines: a product keeps its one line. A `rate` above 0 is that of one loose unit. */
export function withGoods(lines: readonly DraftLine[], product: Product, quantity: number, rate = 0): DraftLine[] {
  const fresh = { product, quantity: '', rate: quantityOrNothing(product.purchasePrice), saleRate: '' }
  const all = lines.some((line) => line.product.id === product.id) ? lines : [...lines, fresh]
  return all.map((line: DraftLine) => {
    if (line.product.id !== product.id) return line
    return {
      ...line,
      quantity: quantityText(numberIn(line.quantity) + quantity),
      rate: rateText(rate, line.pack) || line.rate,
    }
  })
}

/** Counts a line in packs, or loose again. The rate follows, so that a carton is not bought at the rate of one piece. */
export const withPack = (line: DraftLine, pack: ProductPack | undefined): DraftLine => ({
  ...line,
  pack,
  rate: rateText(numberIn(line.rate) / (line.pack?.size ?? 1), pack),
})

/** The draft with another supplier. Goods go back to him for what he had asked, whatever others ask; a typed rate stays. */
export function withSupplier(shop: ShopController, draft: PurchaseDraft, supplierUid: string): Partial<PurchaseDraft> {
  const rateOf = ({ product, pack }: DraftLine, supplier: string) =>
    rateText(lastRateOf(shop, product, supplier) || product.purchasePrice, pack)
  const isProposed = (line: DraftLine) => draft.isReturn && line.rate === rateOf(line, draft.supplierUid)
  const lines = draft.lines.map((line) => (isProposed(line) ? { ...line, rate: rateOf(line, supplierUid) } : line))
  return { supplierUid, lines }
}

export const lineAmount = (line: DraftLine): number => numberIn(line.quantity) * numberIn(line.rate)

const storedLines = (lines: readonly DraftLine[]): PurchaseLine[] =>
  lines
    .filter((line) => numberIn(line.quantity) > 0)
    .map((line) => purchaseLineOf(line.product, numberIn(line.quantity), numberIn(line.rate), line.pack))

export const draftTotal = (draft: PurchaseDraft): number => purchaseTotal(storedLines(draft.lines))

export const draftRest = (draft: PurchaseDraft): number => Math.max(0, draftTotal(draft) - numberIn(draft.paid))

/** What the supplier keeps for the shop when more is paid than the bill comes to. */
export const draftAdvance = (draft: PurchaseDraft): number =>
  draft.isReturn ? 0 : Math.max(0, purchaseInput(draft).paid - draftTotal(draft))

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

export function purchaseInput(draft: PurchaseDraft): PurchaseInput {
  const paid = numberIn(draft.paid)
  return {
    ...draft,
    lines: storedLines(draft.lines),
    saleRates: Object.fromEntries(draft.lines.map((line) => [line.product.uid, numberIn(line.saleRate)])),
    // without a khata to hold an advance, what was handed over beyond the total came back as change
    paid: draft.supplierUid ? paid : Math.min(paid, draftTotal(draft)),
    ref: draft.ref.trim(),
    note: draft.note.trim(),
  }
}
