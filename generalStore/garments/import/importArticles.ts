import type { Tx } from '#core/database/Tx.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { saveProductExtras } from '#core/products/packsAndExtras.ts'
import { products } from '#core/products/product.ts'
import { updateProduct } from '#core/products/productWrites.ts'
import { type ArticleProduct, combinationKey } from '#core/products/variants.ts'
import { type ArticleInput, createArticle, variantsOf } from '../articles/articleWrites.ts'
import { knownSpelling } from '../articles/garmentSizes.ts'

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
  const made = articles.map((imported) => {
    const stored = variantsOf(tx, imported.article)
    const added = createArticle(tx, articleInput(imported, stored))
    takeDetails(tx, imported.rows, [...stored, ...added])
    return added.length
  })
  return { articles: made.filter((count) => count > 0).length, variants: sumOf(made, (count) => count) }
}

function articleInput(
  { article, category, rows: written }: ImportedArticle,
  known: readonly ArticleProduct[],
): ArticleInput {
  // "black" and "Black" are one colour: the stored spelling is kept, else the file's first
  const stored = known.map(({ variant }) => variant)
  const colours = [...stored.map(({ color }) => color), ...written.map(({ colour }) => colour)]
  const sizes = [...stored, ...written].map(({ size }) => size)
  const rows = written.map((row) => ({
    ...row,
    colour: knownSpelling(row.colour, colours),
    size: knownSpelling(row.size, sizes),
  }))
  return {
    ...{ article, category },
    colors: [...new Set(rows.map(({ colour }) => colour))],
    sizes: [...new Set(rows.map(({ size }) => size))],
    onlyCombos: rows.map(({ colour, size }) => combinationKey(colour, size)),
    grid: Object.fromEntries(rows.map(({ colour, size, qty }) => [`${colour}|${size}`, qty])),
    // reversed, because the first row of a combination names its barcode
    barcodes: Object.fromEntries(rows.toReversed().map(({ colour, size, barcode }) => [`${colour}|${size}`, barcode])),
    costBySize: Object.fromEntries(rows.map(({ size, purchase }) => [size, purchase])),
    priceBySize: Object.fromEntries(rows.map(({ size, sale }) => [size, sale])),
    purchasePrice: rows[0].purchase,
    salePrice: rows[0].sale,
    ...{ qtyEach: 0, wholesale: 0, image: '', lowAlert: 1 },
  }
}

/** Barcodes, brands and seasons go onto new and stored products alike. A barcode that is taken is passed over. */
function takeDetails(tx: Tx, rows: readonly ArticleImportRow[], variants: readonly ArticleProduct[]): void {
  const rowsOf = Map.groupBy(rows, ({ colour, size }) => combinationKey(knownSpelling(colour), knownSpelling(size)))
  for (const { product, variant } of variants) {
    const row = rowsOf.get(combinationKey(variant.color, variant.size))?.[0]
    if (!row) continue
    const { barcode, brand, season } = row
    if (barcode && barcode !== product.barcode && !tx.find(products, 'barcode', barcode))
      updateProduct(tx, product.id, { barcode })
    saveProductExtras(tx, product.uid, { ...(brand && { brand }), ...(season && { season }) })
  }
}
