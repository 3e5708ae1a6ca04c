import type { Tx } from '#core/database/Tx.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { knownSpelling } from '#core/products/garmentSizes.ts'
import { saveProductExtras } from '#core/products/packsAndExtras.ts'
import { productWithBarcode, updateProduct } from '#core/products/productWrites.ts'
import { combinationKey } from '#core/products/variants.ts'
import { addVariant, variantsOf } from '../articles/articleWrites.ts'

/** One size and colour of an article, as a file gives it. */
export interface ArticleImportRow {
  article: string
  category: string
  size: string
  colour: string
  barcode: string
  brand: string
  season: string
  qty: number
  purchase: number
  sale: number
}

export interface ImportedArticle {
  article: string
  category: string
  rows: readonly ArticleImportRow[]
}

/** Makes the combinations that the articles lack; stored ones keep their stock and rates. Gives what was made. */
export function importArticles(tx: Tx, articles: readonly ImportedArticle[]): { articles: number; variants: number } {
  const made = articles.map((article) => importArticle(tx, article))
  return { articles: made.filter((count) => count > 0).length, variants: sumOf(made, (count) => count) }
}

/** Gives the number of new products. Barcodes, brands and seasons go onto stored ones, too. */
function importArticle(tx: Tx, { article, category, rows }: ImportedArticle): number {
  const known = variantsOf(tx, article)
  const stored = new Map(known.map((one) => [combinationKey(one.variant.color, one.variant.size), one]))
  // "black" and "Black" are one colour: the stored spelling is kept, else the file's first
  const colours = [...known.map(({ variant }) => variant.color), ...rows.map(({ colour }) => colour)]
  const sizes = [...known.map(({ variant }) => variant.size), ...rows.map(({ size }) => size)]
  const spelled = rows.map((row) => ({
    ...row,
    color: knownSpelling(row.colour, colours),
    size: knownSpelling(row.size, sizes),
  }))
  // a later row of one combination wins
  const combinations = new Map(spelled.map((row) => [combinationKey(row.color, row.size), row]))
  for (const [key, { color, size, qty, purchase, sale, barcode, brand, season }] of combinations) {
    const rates = { purchasePrice: purchase, salePrice: sale, wholesalePrice: sale }
    const values = { ...rates, category, barcode, stockQuantity: qty, lowStockAlert: 1 }
    const { product } = stored.get(key) ?? addVariant(tx, { article, size, color }, values)
    if (barcode && !productWithBarcode(tx, barcode)) updateProduct(tx, product.id, { barcode })
    saveProductExtras(tx, product.uid, { ...(brand && { brand }), ...(season && { season }) })
  }
  return [...combinations.keys()].filter((key) => !stored.has(key)).length
}
