import { type Refused, refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { updateProductExtrasForGroup } from '#core/products/packsAndExtras.ts'
import type { ProductExtras } from '#core/products/productExtras.ts'
import type { ProductEntry } from '#core/products/saveProduct.ts'
import { purchaseLineOf } from '#core/purchases/purchaseBill.ts'
import { savePurchaseBill } from '#core/purchases/purchaseWrites.ts'
import {
  type ArticleEdit,
  type ArticleInput,
  createArticle,
  editArticle,
  variantsOf,
} from '../articles/articleWrites.ts'

/** What the article's form holds when it is saved. */
export interface ArticleEntry {
  /** the combinations that the article does not have yet are made from these two */
  article: ArticleInput
  extras: Partial<ProductExtras>
  /** what changes on a stored article; none for a new one */
  edit?: ArticleEdit
  /** the pieces of a new article were bought just now */
  purchase?: ProductEntry['purchase']
}

export const articleExists = 'Yeh article pehle se hai. Usay "Edit" kar ke naya size / color add karein.'

/** An article with its extra fields and the bill it came with: all of it or nothing. Gives the number of new products. */
export function saveArticle(tx: Tx, { article, edit, extras, purchase }: ArticleEntry): number | Refused {
  const isStored = variantsOf(tx, (edit ?? article).article).length > 0
  if (edit && !isStored) refuse('Ye article ab list mein nahi.')
  if (!edit && isStored) refuse(articleExists)
  if (edit) editArticle(tx, edit)
  const made = createArticle(tx, article).map(({ product }) => product)
  updateProductExtrasForGroup(
    tx,
    made.map(({ uid }) => uid),
    extras,
  )
  if (purchase) {
    const lines = made
      .filter(({ stockQuantity }) => stockQuantity > 0)
      .map((product) => purchaseLineOf(product, product.stockQuantity, product.purchasePrice))
    savePurchaseBill(tx, { ...purchase, lines, stockAlreadyIn: true })
  }
  return made.length
}
