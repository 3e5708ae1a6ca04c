import { type DocRow, docArticle, readDocRow } from '#core/database/documents/docQueries.ts'
import { deleteDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc, liveDocs } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { sameName } from '#core/formats/texts.ts'
import { saveProductExtras } from '#core/products/packsAndExtras.ts'
import { type Product, products } from '#core/products/product.ts'
import type { ProductExtras } from '#core/products/productExtras.ts'
import { withSaleRate } from '#core/products/productRates.ts'
import {
  addProduct,
  adjustStock,
  deleteProduct,
  generateBarcode,
  productWithBarcode,
  updateProduct,
} from '#core/products/productWrites.ts'
import {
  type ArticleProduct,
  combinationKey,
  type GarmentVariant,
  garmentVariants,
  variantName,
} from '#core/products/variants.ts'
import { offers } from '#core/sales/offers/offer.ts'

export interface ArticleInput {
  article: string
  category: string
  colors: readonly string[]
  sizes: readonly string[]
  /** rates for all sizes, and those of single sizes that differ */
  purchasePrice: number
  salePrice: number
  costBySize: Readonly<Record<string, number>>
  priceBySize: Readonly<Record<string, number>>
  /** 0 or less: the sale rate */
  wholesale: number
  /** the pieces of each combination that the article is to have, by "<colour>|<size>" */
  grid: Readonly<Record<string, number>>
  image: string
  lowAlert: number
}

/** The sizes and colours of an article, also of products that were deleted one by one: reports still tell what they sold. */
function everyVariantOf(tx: Tx, article: string): GarmentVariant[] {
  const rows = tx.query<DocRow>(
    `SELECT * FROM docs INDEXED BY index_docs_article WHERE col = 'variants' AND ${docArticle} = ? ORDER BY rowid`,
    article.trim(),
  )
  return rows.map((row) => garmentVariants.read(readDocRow(row)))
}

export function variantsOf(tx: Tx, article: string): ArticleProduct[] {
  return everyVariantOf(tx, article).flatMap((variant) => {
    const product = tx.find(products, 'uid', variant.uid)
    return product ? [{ product, variant }] : []
  })
}

/** Makes a product for each colour and size of the grid that the article does not have yet; gives the new ones. */
export function createArticle(tx: Tx, input: ArticleInput): ArticleProduct[] {
  const article = input.article.trim()
  const colors = input.colors.map((color) => color.trim()).filter(Boolean)
  const known = new Set(variantsOf(tx, article).map(({ variant }) => combinationKey(variant.color, variant.size)))
  const made: ArticleProduct[] = []
  for (const color of colors.length > 0 ? colors : ['']) {
    for (const size of input.sizes) {
      const key = combinationKey(color, size)
      const stockQuantity = input.grid[`${color}|${size}`]
      if (stockQuantity === undefined || known.has(key)) continue
      known.add(key)
      const salePrice = input.priceBySize[size] ?? input.salePrice
      const values = {
        category: input.category,
        purchasePrice: input.costBySize[size] ?? input.purchasePrice,
        salePrice,
        wholesalePrice: input.wholesale > 0 ? input.wholesale : salePrice,
        stockQuantity,
        imageUrl: input.image,
        lowStockAlert: input.lowAlert,
      }
      made.push(addVariant(tx, { article, size, color }, values))
    }
  }
  return made
}

/** Makes the product of one size and colour. Without a barcode, or with one that is taken, it gets a new one. */
export function addVariant(
  tx: Tx,
  names: Pick<GarmentVariant, 'article' | 'size' | 'color'>,
  values: Partial<Product>,
): ArticleProduct {
  const { barcode, category } = values
  const product = addProduct(tx, {
    ...values,
    uid: clusteredUid(tx),
    name: variantName(names.article, names.color, names.size),
    category: category?.trim() || 'Garments',
    barcode: barcode && !productWithBarcode(tx, barcode) ? barcode : generateBarcode(tx),
  })
  upsertDoc(tx, garmentVariants.write(names, product.uid))
  return { product, variant: { uid: product.uid, ...names } }
}

/**
 * A random key whose first digits are the same throughout a transaction. Its products then share a few pages of each
 * index by key; with scattered keys every slice of an import would write most pages of those indexes again.
 */
function clusteredUid(tx: Tx): string {
  const start = (tx.now % 16 ** 3).toString(16).padStart(3, '0')
  return start + tx.newUid().slice(start.length)
}

/** New pieces of an article's products, by product id; gives the number of products. */
export function saveArticleStock(tx: Tx, pieces: Readonly<Record<number, number>>, note: string): number {
  const counted = Object.entries(pieces).filter(([, quantity]) => quantity > 0)
  const text = note.trim() ? `Article stock in: ${note.trim()}` : 'Article stock in'
  for (const [id, quantity] of counted) {
    if (!tx.get(products, Number(id))) refuse('Is article ka aik size / color ab list mein nahi.')
    adjustStock(tx, Number(id), quantity, text)
  }
  return counted.length
}

export interface ArticleEdit {
  article: string
  newArticle: string
  category: string
  costBySize: Readonly<Record<string, number>>
  priceBySize: Readonly<Record<string, number>>
  /** 0: the sale rate */
  wholesaleBySize: Readonly<Record<string, number>>
  /** without it, as without what follows, each product keeps its own */
  image?: string
  lowAlert?: number
  extras?: Partial<ProductExtras>
}

/** Changes all products of an article together. */
export function editArticle(tx: Tx, edit: ArticleEdit): void {
  const old = edit.article.trim()
  const article = edit.newArticle.trim() || old
  const variants = variantsOf(tx, old)
  if (article !== old) refuseDoubles(tx, article, variants)
  for (const { product, variant } of variants) {
    const rates = withSaleRate(product, edit.priceBySize[variant.size] ?? product.salePrice)
    const wholesale = edit.wholesaleBySize[variant.size]
    const edited = {
      name: variantName(article, variant.color, variant.size),
      category: edit.category.trim() || product.category,
      purchasePrice: edit.costBySize[variant.size] ?? product.purchasePrice,
      ...rates,
      ...(wholesale !== undefined && { wholesalePrice: wholesale || rates.salePrice }),
      imageUrl: edit.image ?? product.imageUrl,
      lowStockAlert: edit.lowAlert ?? product.lowStockAlert,
    }
    const differs = Object.entries(edited).some(([key, value]) => product[key as keyof Product] !== value)
    if (differs) updateProduct(tx, product.id, edited)
    saveProductExtras(tx, product.uid, edit.extras ?? {})
  }
  for (const variant of everyVariantOf(tx, old)) {
    if (variant.article !== article) upsertDoc(tx, garmentVariants.write({ article }, variant.uid))
  }
  if (article !== old) renameInOffers(tx, old, article)
}

function renameInOffers(tx: Tx, old: string, article: string): void {
  for (const { uid, articles } of liveDocs(tx, offers))
    if (articles.some((name) => sameName(name, old)))
      changeDoc(tx, offers, uid, { articles: articles.map((name) => (sameName(name, old) ? article : name)) })
}

/** Two products of one article, colour and size could not be told apart any more. */
function refuseDoubles(tx: Tx, article: string, renamed: readonly ArticleProduct[]): void {
  const taken = new Set(variantsOf(tx, article).map(({ variant }) => combinationKey(variant.color, variant.size)))
  const double = renamed.find(({ variant }) => taken.has(combinationKey(variant.color, variant.size)))
  if (!double) return
  const name = variantName(article, double.variant.color, double.variant.size)
  refuse(`${name} pehle se hai. Article ka koi aur naam likhein.`)
}

/** Deletes an article's products; old bills keep their lines. Gives the number of products. */
export function deleteArticle(tx: Tx, article: string): number {
  const variants = variantsOf(tx, article)
  for (const { product } of variants) deleteProduct(tx, product.id)
  for (const { uid } of everyVariantOf(tx, article)) deleteDoc(tx, 'variants', uid)
  return variants.length
}
