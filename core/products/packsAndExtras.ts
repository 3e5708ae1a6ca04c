import { changedValues } from '../database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '../database/documents/documents.ts'
import type { Tx } from '../database/Tx.ts'
import type { ShopController } from '../shop/ShopController.ts'
import type { Product } from './product.ts'
import { extras, hasExtras, noExtras, onlyExtras, type ProductExtras, sameExtras } from './productExtras.ts'
import { isUsablePack, type ProductPack, packs, packUid } from './productPack.ts'

export const packOf = (shop: ShopController, product: Pick<Product, 'uid'>): ProductPack | undefined =>
  shop.docs.get(packs, packUid(product.uid))

export const extrasOf = (shop: ShopController, product: Pick<Product, 'uid'>): ProductExtras | undefined =>
  shop.docs.get(extras, `px_${product.uid}`)

/** Stores a product's carton. A missing or unusable one removes it. */
export function saveProductPacks(tx: Tx, productUid: string, pack?: Omit<ProductPack, 'productUid'>): void {
  if (!productUid) return
  const uid = packUid(productUid)
  const stored = liveDoc(tx, packs, uid)
  const wanted = pack && { ...pack, productUid }
  if (isUsablePack(wanted)) {
    const { name, size, rate, wsRate } = wanted
    // Writes are merged, so the `deleted` flag of an earlier removal has to be reset.
    upsertDoc(tx, packs.write({ k: 'pack', productUid, name, size, rate, wsRate, deleted: false }, uid))
  } else if (stored) upsertDoc(tx, packs.write({ k: 'pack', deleted: true }, uid))
}

/**
 * Stores the extra fields that are given beside those already there. Only what changes is written, so that what another
 * device changes of the same product at the same time stays.
 */
export function saveProductExtras(tx: Tx, productUid: string, edited: Partial<ProductExtras>): void {
  if (!productUid) return
  const uid = `px_${productUid}`
  const known = liveDoc(tx, extras, uid)
  const stored = onlyExtras(known ?? noExtras)
  const wanted = onlyExtras({ ...stored, ...edited })
  if (sameExtras(wanted, stored)) return
  // An emptied record that is filled again has nothing of before.
  const isFilledAgain = !known && tx.getDoc(extras.collection, uid) !== undefined
  const changes = isFilledAgain ? wanted : changedValues(stored, wanted)
  const values = hasExtras(wanted) ? { ...changes, deleted: false } : { deleted: true }
  upsertDoc(tx, extras.write({ k: 'px', ...values }, uid))
}

/** The same extra fields for several products, such as all colours and sizes of a garment article. */
export function updateProductExtrasForGroup(
  tx: Tx,
  productUids: readonly string[],
  edited: Partial<ProductExtras>,
): void {
  for (const uid of productUids) saveProductExtras(tx, uid, edited)
}
