import { quantityText } from '../../formats/numberText.ts'
import { roundMoney, roundTo3Decimals } from '../../formats/rounding.ts'
import { fallsShort } from '../../formats/tolerances.ts'
import { isLooseUnit } from '../../products/looseUnit.ts'
import { extrasOf, packOf } from '../../products/packsAndExtras.ts'
import type { Product } from '../../products/product.ts'
import type { ProductPack } from '../../products/productPack.ts'
import { rateOf } from '../../products/productRates.ts'
import { productsByBarcode } from '../../products/productSearch.ts'
import { daysToExpiry } from '../../products/stock/daysToExpiry.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { hasProductField, traitsOf } from '../../shop/shopOptions.ts'
import type { DiscountTerms } from '../billFigures.ts'
import type { NamedAmount } from '../namedAmount.ts'
import { walkInCustomer } from '../sale.ts'
import { type CartLine, isInStock, lineTotal, packsAndLoose, usablePack } from './cartLine.ts'

/** The bill that the counter is making. It is never changed, only replaced. */
export interface Cart extends DiscountTerms {
  /** at most one for each product, in the order in which they were first added */
  readonly lines: readonly CartLine[]
  readonly customer: string
  readonly paymentMethod: string
  readonly cashReceived: number
  readonly charges: readonly NamedAmount[]
  /** parts paid into bank or wallet accounts */
  readonly pays: readonly NamedAmount[]
  readonly remarks: string
  readonly salesman: string
  /** uids of the credit note to be spent and of the estimate being billed */
  readonly creditNote: string
  readonly estimate: string
  readonly wholesaleMode: boolean
  /** it was put aside at wholesale rates, and goes on at them */
  readonly isWholesale?: boolean
  /** a bill or an estimate is being stored */
  readonly saving: boolean
  /** uid of the coming bill; kept until the cart is emptied, so that a repeated press stores no second bill */
  readonly saleUid: string
}

export const createCart = (kept: Partial<Cart> = {}): Cart => ({
  lines: [],
  customer: walkInCustomer,
  paymentMethod: 'Cash',
  cashReceived: 0,
  charges: [],
  pays: [],
  remarks: '',
  salesman: '',
  creditNote: '',
  estimate: '',
  wholesaleMode: false,
  saving: false,
  saleUid: '',
  ...kept,
})

/** Sets any of the cart's values: what the checkout types, the charges, the credit note. */
export function changeCart(shop: ShopController, values: Partial<Cart>): void {
  shop.cart = { ...shop.cart, ...values }
  shop.changed()
}

/** Empties the cart for the next customer; the wholesale mode and the salesman stay as the user left them. */
export function clearCart(shop: ShopController, kept: Partial<Cart> = {}): void {
  const { wholesaleMode, salesman, saving } = shop.cart
  const isWholesale = kept.lines?.some((line) => line.wholesale && !isWholesaleNow(shop, line.product, line.quantity))
  shop.cart = createCart({ wholesaleMode, isWholesale, salesman, saving, ...kept })
  shop.changed()
}

/**
 * Empties the cart after it was stored, quoted or put aside as `taken`. What was scanned while that went on is the next
 * customer's and stays.
 */
export function clearTakenCart(shop: ShopController, taken: Cart, kept?: Partial<Cart>): void {
  const before = new Map(taken.lines.map(({ product, quantity }) => [product.id, quantity]))
  const { lines } = shop.cart
  clearCart(shop, kept)
  for (const { product, quantity } of lines)
    addToCart(shop, shop.products.get(product.id) ?? product, quantity - (before.get(product.id) ?? 0))
}

export const cartLineOf = (shop: ShopController, productId: number) =>
  shop.cart.lines.find(({ product }) => product.id === productId)

function putLine(shop: ShopController, line: CartLine): void {
  const { lines } = shop.cart
  const isNew = !cartLineOf(shop, line.product.id)
  changeCart(shop, {
    lines: isNew ? [...lines, line] : lines.map((old) => (old.product.id === line.product.id ? line : old)),
  })
}

/** Takes a product off the bill. After the last one the next customer begins: nothing that was agreed stays. */
export function removeCartLine(shop: ShopController, productId: number): void {
  const lines = shop.cart.lines.filter(({ product }) => product.id !== productId)
  if (lines.length > 0) changeCart(shop, { lines })
  else clearCart(shop)
}

/** Whether the counter's mode or the quantity brings the wholesale rate. */
function isWholesaleNow(shop: ShopController, product: Product, quantity: number): boolean {
  if (shop.cart.wholesaleMode) return true
  const { hasFullCounter, hasVariants } = traitsOf(shop)
  if (!hasFullCounter || !hasProductField(shop, hasVariants ? 'gws' : 'wsqty')) return false
  const from = extrasOf(shop, product)?.wsQty ?? 0
  return from > 0 && quantity >= from
}

/** Whether a line of this quantity sells at the wholesale rate. */
export const wholesaleFlagFor = (shop: ShopController, product: Product, quantity: number): boolean =>
  shop.cart.isWholesale || isWholesaleNow(shop, product, quantity)

export function toggleWholesaleMode(shop: ShopController): void {
  shop.cart = { ...shop.cart, wholesaleMode: !shop.cart.wholesaleMode, isWholesale: false }
  changeCart(shop, {
    lines: shop.cart.lines.map((line) =>
      withQuantity(shop, line, line.quantity, isWholesaleNow(shop, line.product, line.quantity)),
    ),
  })
}

/** Whether the stock covers a line of this quantity; tells the user when it does not. */
function checkStock(shop: ShopController, product: Product, quantity: number): boolean {
  const stored = shop.products.get(product.id) ?? product
  if (shop.prefs.allowNegativeStock || isInStock(stored, quantity)) return true
  const { name, unit } = stored
  const stock = roundTo3Decimals(stored.stockQuantity)
  const isOut = stock <= 0
  const left = quantityText(stock, unit)
  if (!shop.prefs.animations)
    shop.ports.notice(isOut ? `${name}: out of stock!` : `${name}: only ${left} in stock`, true)
  else if (isOut) {
    const note = 'Stock: 0 • pehle purchase karein'
    shop.ports.feedback({ kind: 'stockOut', title: 'Stock khatam', detail: name, note })
  } else {
    shop.ports.feedback({ kind: 'stockShort', title: 'Itna stock nahi', detail: name, note: `Sirf ${left} baqi` })
  }
  return false
}

/**
 * Adds to the product's line or begins one; false when nothing was added. Of goods that are weighed or measured out, a new
 * line takes what is left when more is wanted.
 */
export function addToCart(shop: ShopController, product: Product, quantity: number): boolean {
  const wanted = roundTo3Decimals(quantity)
  if (wanted <= 0) return false
  refreshCartLines(shop)
  const line = cartLineOf(shop, product.id)
  const total = roundTo3Decimals((line?.quantity ?? 0) + wanted)
  if (!checkStock(shop, product, total)) {
    const left = shop.products.get(product.id)?.stockQuantity ?? 0
    return !line && isLooseUnit(product.unit) && addToCart(shop, product, left)
  }
  if (line) {
    const loose = line.pack && roundTo3Decimals(packsAndLoose(line).loose + wanted)
    putLine(shop, { ...withQuantity(shop, line, total), loose })
  } else {
    warnIfExpired(shop, product)
    putLine(shop, newLine(shop, product, total, wholesaleFlagFor(shop, product, total)))
  }
  return true
}

/** So much of a product at the rate that the counter has for it. */
export function newLine(
  shop: ShopController,
  product: Product,
  quantity: number,
  wholesale = isWholesaleNow(shop, product, quantity),
): CartLine {
  return { product, quantity, wholesale, rate: wholesale ? undefined : discountedRate(shop, product) }
}

/** Remembers which phone or laptop was scanned for the line. */
export function noteScanned(shop: ShopController, productId: number, unitUid: string): void {
  const line = cartLineOf(shop, productId)
  if (line) putLine(shop, { ...line, scanned: [...(line.scanned ?? []), unitUid] })
}

/** One unit more. */
export const quickAdd = (shop: ShopController, product: Product): boolean => addToCart(shop, product, 1)

function warnIfExpired(shop: ShopController, product: Product): void {
  if ((daysToExpiry(product) ?? 0) < 0) {
    shop.ports.warn(`Dhyan dein: ${product.name} expire ho chuka hai (${product.expiryDate})`)
  }
}

/** The general store may give an item a discount of its own. */
function discountedRate(shop: ShopController, product: Product): number | undefined {
  if (!traitsOf(shop).hasProductOptions || !hasProductField(shop, 'tax')) return undefined
  const discount = extrasOf(shop, product)?.disc ?? 0
  return discount > 0 && discount < product.salePrice ? roundMoney(product.salePrice - discount) : undefined
}

/** Whether a line is sold at the rate of the shelf, neither bargained nor wholesale. */
export const isAtShelfRate = (shop: ShopController, line: CartLine): boolean =>
  (line.rate === undefined || line.rate === discountedRate(shop, line.product)) &&
  (!line.wholesale || lineTotal(line) >= lineTotal({ ...line, wholesale: false }))

/**
 * The line with another quantity, at the rate that this quantity has when it is added at once: the item's discount is for
 * retail alone. A typed rate stays.
 */
function withQuantity(
  shop: ShopController,
  line: CartLine,
  quantity: number,
  wholesale = wholesaleFlagFor(shop, line.product, quantity),
): CartLine {
  const changed = { ...line, quantity, wholesale }
  if (wholesale === line.wholesale || line.pack) return changed
  const discounted = discountedRate(shop, line.product)
  const isTyped = line.rate !== (line.wholesale ? undefined : discounted)
  return isTyped ? changed : { ...changed, rate: wholesale ? undefined : discounted }
}

/** The product that a stored line means: by its key, and by its id only where there was no key. */
export const currentProduct = (shop: ShopController, uid: string, id: number): Product | undefined =>
  uid ? shop.products.byUid(uid) : shop.products.get(id)

/**
 * The goods of the bill as the shop has them now: a price that is corrected while the bill is open holds for it, unless
 * somebody typed another on the line.
 */
export function refreshCartLines(shop: ShopController): void {
  const { lines } = shop.cart
  const current = lines.map((line) => {
    const product = currentProduct(shop, line.product.uid, line.product.id)
    if (!product || product === line.product) return line
    const ownRate = (goods: Product) => (line.wholesale ? undefined : discountedRate(shop, goods))
    const rate = line.rate === ownRate(line.product) ? ownRate(product) : line.rate
    return { ...line, product, rate, pack: line.pack && (usablePack(packOf(shop, product)) ?? line.pack) }
  })
  if (current.some((line, place) => line !== lines[place])) changeCart(shop, { lines: current })
}

/** How much of loose goods a sum buys, at the rate that so much of them has; nothing without a rate. */
export function quantityForMoney(
  shop: ShopController,
  product: Product,
  money: number,
  rate?: number,
): number | undefined {
  const rateFor = (quantity: number) => rate ?? rateOf(product, wholesaleFlagFor(shop, product, quantity))
  const quantity = money / rateFor(money / rateFor(0))
  return quantity > 0 && quantity < Infinity ? quantity : undefined
}

/** Sets a line's quantity; 0 or less takes the line out. Only a higher quantity is checked against the stock. */
export function setCartQty(shop: ShopController, productId: number, quantity: number): boolean {
  const line = cartLineOf(shop, productId)
  const wanted = roundTo3Decimals(quantity)
  if (!line || (wanted > line.quantity && !checkStock(shop, line.product, wanted))) return false
  // what was asked for by money stays so when its quantity is confirmed as it is shown
  if (wanted === roundTo3Decimals(line.quantity)) return true
  if (wanted <= 0) removeCartLine(shop, productId)
  else {
    const { loose } = packsAndLoose(line)
    // units come and go beside the packs; a line of whole packs is set in packs
    const left = loose > 0 ? Math.max(roundTo3Decimals(loose + wanted - line.quantity), 0) : undefined
    putLine(shop, { ...withQuantity(shop, line, wanted), loose: left })
  }
  return true
}

interface LineEdit {
  /** in units, also for a pack line */
  quantity: number
  /** per unit; without it the product's own rate applies */
  rate?: number
  pack?: ProductPack
  /** the units beside the packs */
  loose?: number
}

/** Replaces a line with the values from the line editor; false when it was refused. */
export function updateCartLine(
  shop: ShopController,
  productId: number,
  { quantity, rate, pack, loose }: LineEdit,
): boolean {
  const line = cartLineOf(shop, productId)
  if (!line) return false
  const { product } = line
  if (quantity <= 0) {
    removeCartLine(shop, productId)
    return true
  }
  if (quantity > line.quantity && !checkStock(shop, product, quantity)) return false
  const least = minimumRate(shop, product)
  if (rate !== undefined && least > 0 && fallsShort(rate, least)) {
    shop.ports.notice(`${product.name}: ${least.toFixed(2)} se kam rate par nahi bech sakte`, true)
    return false
  }
  putLine(shop, { ...line, quantity, wholesale: wholesaleFlagFor(shop, product, quantity), rate, pack, loose })
  return true
}

const minimumRate = (shop: ShopController, product: Product): number =>
  traitsOf(shop).hasFullCounter && hasProductField(shop, 'minrate') ? (extrasOf(shop, product)?.minRate ?? 0) : 0

/** Adds the product with this barcode; gives the product, also when the stock refused it. */
export function scanToCart(shop: ShopController, code: string): Product | undefined {
  const [product] = productsByBarcode(shop, code)
  if (product && quickAdd(shop, product)) {
    shop.ports.playBeep()
    shop.ports.notice(`Added ${product.name} to Cart!`)
  }
  return product
}
