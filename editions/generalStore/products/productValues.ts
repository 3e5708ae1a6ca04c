import { changedValues } from '#core/database/documents/docFamily.ts'
import { quantityOrNothing, quantityText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { type Product, products } from '#core/products/product.ts'
import { noExtras, type ProductExtras } from '#core/products/productExtras.ts'
import type { ProductPack } from '#core/products/productPack.ts'
import type { ProductEntry } from '#core/products/saveProduct.ts'
import { numberIn, numberProblem, typedNumber } from '#kit/formats/typedNumber.ts'

/** The values of the product form; numbers are kept as typed. */
export interface ProductValues {
  photo: string
  name: string
  urdu: string
  category: string
  unit: string
  brand: string
  purchase: string
  sale: string
  /** profit on the purchase rate in percent */
  margin: string
  dealer: string
  mrp: string
  minRate: string
  /** empty: the same as `sale` */
  wholesale: string
  stock: string
  lowAlert: string
  expiry: string
  rack: string
  maxStock: string
  hasPack: boolean
  packName: string
  packSize: string
  packRate: string
  packWholesale: string
  wsQty: string
  gst: string
  discount: string
  barcode: string
  description: string
  isRental: boolean
}

interface Known {
  product?: Product
  extras?: ProductExtras
  pack?: ProductPack
  /** for a new product: carried over from the previous one */
  category?: string
  brand?: string
  /** from a search that found nothing */
  name?: string
  barcode?: string
}

/** The form as it opens. */
export function productValues({ product, extras = noExtras, pack, brand = '', ...known }: Known = {}): ProductValues {
  const from = product ?? products.read(known)
  const { salePrice, wholesalePrice } = from
  const typed = (stored: number) => (product ? quantityText(stored) : '')
  return withMargin({
    photo: from.imageUrl,
    name: from.name,
    urdu: extras.urdu,
    category: from.category || 'General',
    unit: from.unit || 'Pcs',
    brand: extras.brand || brand,
    purchase: typed(from.purchasePrice),
    sale: typed(salePrice),
    margin: '',
    dealer: quantityOrNothing(extras.dealer),
    mrp: quantityOrNothing(extras.mrp),
    minRate: quantityOrNothing(extras.minRate),
    wholesale: wholesalePrice === salePrice ? '' : quantityText(wholesalePrice),
    stock: typed(from.stockQuantity),
    lowAlert: quantityText(from.lowStockAlert),
    expiry: from.expiryDate,
    rack: extras.rack,
    maxStock: quantityOrNothing(extras.maxStock),
    hasPack: pack !== undefined,
    packName: pack?.name ?? 'Carton',
    packSize: pack ? quantityText(pack.size) : '',
    packRate: pack ? quantityText(pack.rate) : '',
    packWholesale: quantityOrNothing(pack?.wsRate ?? 0),
    wsQty: quantityOrNothing(extras.wsQty),
    gst: quantityOrNothing(extras.gst),
    discount: quantityOrNothing(extras.disc),
    barcode: from.barcode,
    description: extras.desc,
    isRental: from.isRental,
  })
}

/** The margin that the rates give. */
export function withMargin(values: ProductValues): ProductValues {
  const [purchase, sale] = [numberIn(values.purchase), numberIn(values.sale)]
  const percent = ((sale - purchase) / purchase) * 100
  return { ...values, margin: purchase > 0 && sale > 0 ? percent.toFixed(1) : '' }
}

/** The selling rate that a typed margin gives. */
export function withSaleByMargin(values: ProductValues, margin: string): ProductValues {
  const purchase = numberIn(values.purchase)
  const sale = purchase > 0 && margin ? quantityText(roundMoney(purchase * (1 + numberIn(margin) / 100))) : values.sale
  return { ...values, margin, sale }
}

/** The profit on one unit, and its share of the selling rate. */
export function profitOf(values: ProductValues): { amount: number; percent: number } | undefined {
  const [purchase, sale] = [numberIn(values.purchase), numberIn(values.sale)]
  if (purchase <= 0 || sale <= 0) return undefined
  return { amount: sale - purchase, percent: ((sale - purchase) / sale) * 100 }
}

export interface ProductProblem {
  field: keyof ProductValues | 'supplier'
  text: string
}

/** The number fields. An invalid number in one of them is refused, never stored as 0. */
const amounts = [
  'purchase',
  'dealer',
  'mrp',
  'minRate',
  'wholesale',
  'stock',
  'lowAlert',
  'maxStock',
  'wsQty',
  'gst',
  'discount',
] as const

/** Why the form cannot be saved as it stands. */
export function productProblem(values: ProductValues, hasMinRate: boolean): ProductProblem | undefined {
  const sale = numberIn(values.sale)
  if (!values.name.trim()) return { field: 'name', text: 'Product name likhein' }
  for (const field of amounts) {
    const text = numberProblem(values[field])
    if (text) return { field, text }
  }
  if (sale <= 0) return { field: 'sale', text: numberProblem(values.sale) ?? 'Selling rate likhein' }
  if (values.hasPack && (numberIn(values.packSize) <= 1 || numberIn(values.packRate) <= 0)) {
    const field = numberIn(values.packSize) <= 1 ? 'packSize' : 'packRate'
    return { field, text: 'Carton mein kitne pieces aur carton ki rate likhein' }
  }
  if (hasMinRate && numberIn(values.minRate) > sale) {
    return { field: 'minRate', text: 'Kam se kam rate, sale rate se zyada nahi ho sakta' }
  }
  return undefined
}

/** What to store of a new product: everything that stands in the form. */
export const newProductEntry = (values: ProductValues, uid: string): ProductEntry => ({
  product: { ...productOf(values), uid, stockQuantity: numberIn(values.stock) },
  pack: packOf(values),
  extras: extrasOf(values),
})

/** What to store of an existing product: only what differs from the form as it was `opened`. */
export function changedProductEntry(values: ProductValues, opened: ProductValues, id: number): ProductEntry {
  const [pack, openedPack] = [packOf(values), packOf(opened)]
  return {
    product: { ...changedValues(productOf(opened), productOf(values)), id },
    // an emptied field leaves the stock as it is; zero has to be typed
    stockChange: (typedNumber(values.stock) ?? numberIn(opened.stock)) - numberIn(opened.stock),
    pack: JSON.stringify(pack) === JSON.stringify(openedPack) ? undefined : pack,
    extras: changedValues(extrasOf(opened), extrasOf(values)),
  }
}

// The types name what the form does not hold, so that no other field of a product can be forgotten here.

type FormProduct = Omit<Product, 'id' | 'uid' | 'stockQuantity' | 'corrected' | 'createdAt' | 'updatedAt'>
type FormExtras = Omit<ProductExtras, 'season' | 'design'>

const productOf = (values: ProductValues): FormProduct => ({
  name: values.name.trim(),
  category: values.category.trim() || 'General',
  purchasePrice: numberIn(values.purchase),
  salePrice: numberIn(values.sale),
  wholesalePrice: numberIn(values.wholesale.trim() || values.sale),
  imageUrl: values.photo,
  isRental: values.isRental,
  unit: values.unit.trim() || 'Pcs',
  lowStockAlert: typedNumber(values.lowAlert) ?? 5,
  expiryDate: values.expiry,
  barcode: values.barcode.trim(),
})

const packOf = (values: ProductValues): ProductEntry['pack'] =>
  values.hasPack
    ? {
        name: values.packName.trim() || 'Carton',
        size: numberIn(values.packSize),
        rate: numberIn(values.packRate),
        wsRate: numberIn(values.packWholesale),
      }
    : null

const extrasOf = (values: ProductValues): FormExtras => ({
  urdu: values.urdu.trim(),
  brand: values.brand.trim(),
  dealer: numberIn(values.dealer),
  mrp: numberIn(values.mrp),
  minRate: numberIn(values.minRate),
  rack: values.rack.trim(),
  maxStock: numberIn(values.maxStock),
  gst: numberIn(values.gst),
  disc: numberIn(values.discount),
  wsQty: numberIn(values.wsQty),
  desc: values.description.trim(),
})
