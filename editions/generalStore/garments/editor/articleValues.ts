import { changedValues } from '#core/database/documents/docFamily.ts'
import { quantityOrNothing, quantityText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { isSameRate } from '#core/formats/tolerances.ts'
import { compareSizes } from '#core/products/garmentSizes.ts'
import { noExtras, type ProductExtras } from '#core/products/productExtras.ts'
import { type ArticleProduct, combinationKey } from '#core/products/variants.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { type OpeningStock, openingPurchase, openingStock, openingStockProblem } from '../../products/openingStock.ts'
import type { ArticleEdit } from '../articles/articleWrites.ts'
import { photoOf } from '../articles/useArticles.ts'
import type { ArticleEntry } from './saveArticle.ts'

/** The optional fields in the form's order, each with the switch that shows it. */
export const optionalFields = [
  { name: 'brand', switch: 'brand', label: 'Company / Brand' },
  { name: 'season', switch: 'season', label: 'Season (Eid 2026, Summer)' },
  { name: 'design', switch: 'design', label: 'Design no. / Fabric' },
  { name: 'mrp', switch: 'mrp', label: 'Tag price (MRP)', isNumber: true },
  { name: 'wholesale', switch: 'gws', label: 'Wholesale / dozen rate', isNumber: true },
  { name: 'wsQty', switch: 'gws', label: 'WS kitne pcs par', isNumber: true },
  { name: 'minRate', switch: 'minrate', label: 'Kam se kam rate', isNumber: true },
  { name: 'rack', switch: 'rack', label: 'Rack / jagah' },
  { name: 'urdu', switch: 'urdu', label: 'Urdu naam' },
] as const

export interface SizeRates {
  purchase: string
  sale: string
}

/** An article as its form holds it. */
export interface ArticleValues extends SizeRates, Record<(typeof optionalFields)[number]['name'], string> {
  name: string
  category: string
  photo: string
  /** the pieces of a combination whose own field is empty */
  qtyEach: string
  lowAlert: string
  sizes: readonly string[]
  colours: readonly string[]
  /** typed, and not added yet */
  newColour: string
  hasSizeRates: boolean
  sizeRates: Readonly<Record<string, SizeRates>>
  /** pieces by "<colour>|<size>" */
  grid: Readonly<Record<string, string>>
  stock: OpeningStock
}

/** The form as it was opened. */
export interface OpenedArticle {
  values: ArticleValues
  /** the stored article's products; none for a new one */
  variants: readonly ArticleProduct[]
  isNew: boolean
}

function extraTexts({ brand, season, design, rack, urdu, mrp, wsQty, minRate }: ProductExtras) {
  return {
    brand,
    season,
    design,
    rack,
    urdu,
    mrp: quantityOrNothing(mrp),
    wsQty: quantityOrNothing(wsQty),
    minRate: quantityOrNothing(minRate),
  }
}

export const newArticleValues = (category: string): ArticleValues => ({
  ...extraTexts(noExtras),
  ...{ name: '', photo: '', purchase: '', sale: '', wholesale: '', newColour: '' },
  category,
  qtyEach: '1',
  lowAlert: '1',
  sizes: ['S', 'M', 'L', 'XL'],
  colours: [],
  hasSizeRates: false,
  sizeRates: {},
  grid: {},
  stock: openingStock,
})

export function storedArticleValues(
  name: string,
  variants: readonly ArticleProduct[],
  extras = noExtras,
): ArticleValues {
  const first = variants[0]?.product
  if (!first) return { ...newArticleValues(''), name, sizes: [] }
  const ratesOf = (product = first) => ({
    purchase: quantityOrNothing(product.purchasePrice),
    sale: quantityOrNothing(product.salePrice),
  })
  const sizes = [...new Set(variants.map(({ variant }) => variant.size))].sort(compareSizes)
  const colours = [...new Set(variants.map(({ variant }) => variant.color).filter(Boolean))]
  return {
    ...newArticleValues(first.category),
    ...extraTexts(extras),
    ...ratesOf(first),
    name,
    photo: photoOf(variants),
    lowAlert: quantityText(first.lowStockAlert),
    wholesale: isSameRate(first.wholesalePrice, first.salePrice) ? '' : quantityOrNothing(first.wholesalePrice),
    sizes,
    colours,
    hasSizeRates: variants.some(
      ({ product }) => product.salePrice !== first.salePrice || product.purchasePrice !== first.purchasePrice,
    ),
    sizeRates: Object.fromEntries(variants.map(({ product, variant }) => [variant.size, ratesOf(product)])),
  }
}

/** A size that has no rates of its own yet starts with the common ones. */
export const ratesOfSize = (values: ArticleValues, size: string): SizeRates =>
  values.hasSizeRates && Object.hasOwn(values.sizeRates, size)
    ? values.sizeRates[size]
    : { purchase: values.purchase, sale: values.sale }

export const gridKey = (colour: string, size: string): string => `${colour}|${size}`

export const gridColours = ({ colours }: ArticleValues): readonly string[] => (colours.length > 0 ? colours : [''])

/**
 * The colours and sizes that have no product, each with its usual pieces. What a stored article does not come in has none: it
 * is made only when its pieces are typed.
 */
export function missingCombinations(values: ArticleValues, { variants }: OpenedArticle) {
  const known = new Set(variants.map(({ variant }) => combinationKey(variant.color, variant.size)))
  const [colours, sizes] = (['color', 'size'] as const).map(
    (name) => new Set(variants.map(({ variant }) => variant[name])),
  )
  return gridColours(values).flatMap((colour) =>
    values.sizes
      .filter((size) => !known.has(combinationKey(colour, size)))
      .map((size) => {
        const usual = colours.has(colour) && sizes.has(size) ? '' : values.qtyEach || '0'
        return { key: gridKey(colour, size), size, usual }
      }),
  )
}

/** The colours and sizes that the save will make, with their pieces. */
export const newCombinations = (values: ArticleValues, opened: OpenedArticle) =>
  missingCombinations(values, opened)
    .map(({ key, size, usual }) => ({ key, size, typed: values.grid[key] || usual }))
    .filter(({ typed }) => typed)
    .map(({ key, size, typed }) => ({ key, size, pieces: numberIn(typed) }))

/** The pieces that the save brings into stock, and what they cost. */
export function newStock(values: ArticleValues, opened: OpenedArticle): { pieces: number; total: number } {
  let [pieces, total] = [0, 0]
  for (const combination of newCombinations(values, opened)) {
    pieces += combination.pieces
    total += combination.pieces * numberIn(ratesOfSize(values, combination.size).purchase)
  }
  return { pieces, total: roundMoney(total) }
}

/** Why the article cannot be saved as it is typed. `switches` are the optional fields that are on. */
export function articleProblem(values: ArticleValues, opened: OpenedArticle, switches: readonly string[]) {
  const { sizes } = values
  const saleOf = (size: string) => numberIn(ratesOfSize(values, size).sale)
  if (!values.name.trim()) return 'Article ka naam / number likhein.'
  if (sizes.length === 0) return 'Kam az kam aik size chunein.'
  const unpriced = sizes.find((size) => saleOf(size) <= 0)
  if (unpriced !== undefined)
    return values.hasSizeRates ? `Size ${unpriced} ki sale qeemat likhein.` : 'Sale qeemat likhein.'
  if (switches.includes('minrate') && sizes.some((size) => numberIn(values.minRate) > saleOf(size))) {
    return 'Kam se kam rate, sale qeemat se zyada nahi ho sakta.'
  }
  if (values.newColour.trim()) return `Color "${values.newColour.trim()}" add karein, ya us ka khana khali karein.`
  const { pieces, total } = newStock(values, opened)
  return openingStockProblem(values.stock, pieces, total)?.text
}

const ratesBySize = (values: ArticleValues, sizes: readonly string[], rate: keyof SizeRates) =>
  Object.fromEntries(sizes.map((size) => [size, numberIn(ratesOfSize(values, size)[rate])]))

const extrasIn = (values: ArticleValues, switches: readonly string[]): Partial<ProductExtras> =>
  Object.fromEntries(
    optionalFields
      .filter((field) => field.name !== 'wholesale' && switches.includes(field.switch))
      .map((field) => [field.name, 'isNumber' in field ? numberIn(values[field.name]) : values[field.name].trim()]),
  )

/** `billUid` is made when the form opens. */
export function articleEntry(
  values: ArticleValues,
  opened: OpenedArticle,
  switches: readonly string[],
  billUid: string,
): ArticleEntry {
  const { name, category, sizes, colours } = values
  const wholesale = switches.includes('gws') ? numberIn(values.wholesale) : undefined
  const extras = extrasIn(values, switches)
  return {
    article: {
      ...{ category, sizes },
      article: name.trim(),
      colors: colours,
      purchasePrice: numberIn(values.purchase),
      salePrice: numberIn(values.sale),
      costBySize: ratesBySize(values, sizes, 'purchase'),
      priceBySize: ratesBySize(values, sizes, 'sale'),
      wholesale: wholesale ?? 0,
      grid: Object.fromEntries(newCombinations(values, opened).map(({ key, pieces }) => [key, pieces])),
      image: values.photo,
      lowAlert: numberIn(values.lowAlert),
    },
    extras,
    edit: opened.isNew
      ? undefined
      : {
          ...changesOf(values, opened.values, wholesale),
          extras: changedValues(extrasIn(opened.values, switches), extras),
        },
    purchase: openingPurchase(values.stock, newStock(values, opened).total, billUid),
  }
}

/** Only what the user has changed: a purchase bill may have given one colour its own rate, or come in meanwhile. */
function changesOf(values: ArticleValues, before: ArticleValues, wholesale?: number): ArticleEdit {
  const isLevelled = before.hasSizeRates && !values.hasSizeRates
  const changedRates = (rate: keyof SizeRates) => {
    const isChanged = (size: string) =>
      isLevelled || ratesOfSize(values, size)[rate] !== ratesOfSize(before, size)[rate]
    return ratesBySize(values, values.sizes.filter(isChanged), rate)
  }
  const priceBySize = changedRates('sale')
  const retyped = values.wholesale === before.wholesale ? [] : values.sizes
  // a wholesale rate that the form does not show ends with the sale rate that it was made for
  const changed = wholesale === undefined ? Object.keys(priceBySize) : retyped
  return {
    article: before.name,
    newArticle: values.name,
    category: values.category === before.category ? '' : values.category,
    costBySize: changedRates('purchase'),
    priceBySize,
    wholesaleBySize: Object.fromEntries(changed.map((size) => [size, wholesale ?? 0])),
    ...(values.photo !== before.photo && { image: values.photo }),
    ...(values.lowAlert !== before.lowAlert && { lowAlert: numberIn(values.lowAlert) }),
  }
}
