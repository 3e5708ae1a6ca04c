import { quantityText } from '../../formats/numberText.ts'
import { roundMoney, roundTo3Decimals } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { isPositive } from '../../formats/tolerances.ts'
import type { Product } from '../../products/product.ts'
import { isUsablePack, type ProductPack } from '../../products/productPack.ts'
import { rateOf } from '../../products/productRates.ts'
import type { ImeiRecord } from '../../serials/imeiRecord.ts'

/** One product in the cart. */
export interface CartLine {
  readonly product: Product
  /**
   * In the product's units, also when it is sold by packs. Loose goods that were asked for by money have more decimals than
   * the bill and the scale, so that they cost exactly that.
   */
  readonly quantity: number
  readonly wholesale: boolean
  /** a rate per unit typed by the user, in place of the product's */
  readonly rate?: number
  readonly pack?: ProductPack
  /** of a line sold by packs: the units beside them, which have the rate of a unit; else what no pack holds */
  readonly loose?: number
  /** uids of the phones or laptops that were scanned for it: the checkout has them chosen */
  readonly scanned?: readonly string[]
  /** the phones or laptops that were chosen for it */
  readonly units?: readonly ImeiRecord[]
}

const packRate = ({ pack, wholesale }: CartLine) => (pack ? (wholesale && pack.wsRate) || pack.rate : 0)

/** The product's or pack's own rate of one unit. */
export function lineUnitRate(line: CartLine): number {
  if (line.pack) return packRate(line) / line.pack.size
  return rateOf(line.product, line.wholesale)
}

/** What one unit is sold for. */
export const lineRate = (line: CartLine): number => line.rate ?? lineUnitRate(line)

/** The packs of a line and the units beside them, as they are priced and billed. */
export function lineParts(line: CartLine): CartLine[] {
  const { pack, product, wholesale, rate } = line
  const { packs, loose } = packsAndLoose(line)
  if (!pack || loose === 0) return [line]
  const units = { product, wholesale, rate, quantity: loose }
  return packs > 0 ? [{ ...line, quantity: packs * pack.size, loose: 0 }, units] : [units]
}

/**
 * The line by what its chosen phones or laptops had cost, so that each can come back for itself. Together they sell for what the
 * line does, to the paisa.
 */
export function unitParts(line: CartLine, units: readonly ImeiRecord[] = []): CartLine[] {
  if (units.length === 0) return [line]
  const price = line.wholesale ? 'wholesalePrice' : 'salePrice'
  let [left, total] = [line.quantity, lineTotal(line)]
  const part = (quantity: number, purchasePrice = line.product.purchasePrice): CartLine => {
    const share = roundMoney((total * quantity) / left)
    ;[left, total] = [left - quantity, total - share]
    const each = share / quantity
    const product = { ...line.product, purchasePrice }
    const priced = line.rate === undefined ? { product: { ...product, [price]: each } } : { product, rate: each }
    return { ...line, ...priced, quantity, pack: undefined }
  }
  const alike = Map.groupBy(units, ({ purchasePrice }) => purchasePrice)
  const chosen = [...alike].map(([cost, own]) => ({ ...part(own.length, cost), units: own }))
  return left > 0 ? [...chosen, part(left)] : chosen
}

export const lineTotal = (line: CartLine): number => roundMoney(sumOf(lineParts(line), partTotal))

/** Packs are multiplied before they are divided, so that whole packs cost exactly their rate. */
const partTotal = (part: CartLine): number =>
  roundMoney(
    part.pack && part.rate === undefined
      ? (packRate(part) * part.quantity) / part.pack.size
      : lineRate(part) * part.quantity,
  )

/** A line's quantity as whole packs and the loose units beside them. */
export function packsAndLoose({ pack, quantity, loose = 0 }: CartLine): { packs: number; loose: number } {
  if (!pack) return { packs: 0, loose: quantity }
  const packs = Math.max(Math.floor((quantity - loose) / pack.size + 1e-9), 0)
  return { packs, loose: roundTo3Decimals(quantity - packs * pack.size) || 0 }
}

/** "2 Carton", "2 Carton + 1 Pcs", "1.5 kg" */
export function lineQuantityText(line: CartLine): string {
  const { packs, loose } = packsAndLoose(line)
  const parts = [packs > 0 && quantityText(packs, line.pack?.name), loose > 0 && quantityText(loose, line.product.unit)]
  return parts.filter(Boolean).join(' + ')
}

export const lineShownName = (line: CartLine): string =>
  line.pack ? `${line.product.name} (${lineQuantityText(line)})` : line.product.name

export const cartSubtotal = (lines: readonly CartLine[]): number => roundMoney(sumOf(lines, (line) => lineTotal(line)))

export const cartQuantity = (lines: readonly CartLine[]): number =>
  roundTo3Decimals(sumOf(lines, (line) => line.quantity))

/** The part of the goods' price that a bill discount takes off, from 0 to 1. */
export const discountShare = (subtotal: number, discount: number): number =>
  subtotal > 0 ? Math.min(Math.max(discount, 0), subtotal) / subtotal : 0

/** What the customer saves against the printed retail prices, the bill's discount included. */
export function cartMrpSavings(
  lines: readonly CartLine[],
  discount: number,
  mrpOf: (product: Product) => number,
): number {
  if (!lines.some((line) => mrpOf(line.product) > 0)) return 0
  const subtotal = cartSubtotal(lines)
  const onLines = lines
    .flatMap(lineParts)
    .reduce((sum, line) => sum + (line.pack ? 0 : Math.max(mrpOf(line.product) - lineRate(line), 0) * line.quantity), 0)
  const saved = onLines + subtotal * discountShare(subtotal, discount)
  return isPositive(saved) ? roundMoney(saved) : 0
}

/** Whether this much of a product is in stock, as far as the counter knows. */
export const isInStock = (product: Product, quantity: number): boolean =>
  product.isRental || roundTo3Decimals(quantity) <= roundTo3Decimals(product.stockQuantity)

/** The pack of a line that is loaded again: only while the product still has a usable one. */
export const usablePack = (pack: ProductPack | undefined): ProductPack | undefined =>
  isUsablePack(pack) ? pack : undefined
