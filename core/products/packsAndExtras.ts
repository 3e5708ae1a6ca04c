import { changedValues } from '../database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '../database/documents/documents.ts'
import type { Tx } from '../database/Tx.ts'
import { isSameRate } from '../formats/tolerances.ts'
import type { ShopController } from '../shop/ShopController.ts'
import type { Product } from './product.ts'
import { extras, hasExtras, noExtras, onlyExtras, type ProductExtras, sameExtras } from './productExtras.ts'
import { isUsablePack, type ProductPack, packRateAfter, packs } from './productPack.ts'
import { changeRateByPercent, type RateRounding } from './productRates.ts'

export const packOf = (shop: ShopController, product: Pick<Product, 'uid'>): ProductPack | undefined =>
  shop.docs.get(packs, `pk_${product.uid}`)

export const extrasOf = (shop: ShopController, product: Pick<Product, 'uid'>): ProductExtras | undefined =>
  shop.docs.get(extras, `px_${product.uid}`)

/** Stores a product's carton. A missing or unusable one removes it. */
export function saveProductPacks(tx: Tx, productUid: string, pack?: Omit<ProductPack, 'productUid'>): void {
  if (!productUid) return
  const uid = `pk_${productUid}`
  const stored = liveDoc(tx, packs, uid)
  const wanted = pack && { ...pack, productUid }
  if (isUsablePack(wanted)) {
    const { name, size, rate, wsRate } = wanted
    // Writes are merged, so the `deleted` flag of an earlier removal has to be reset.
    upsertDoc(tx, packs.write({ k: 'pack', productUid, name, size, rate, wsRate, deleted: false }, uid))
  } else if (stored) upsertDoc(tx, packs.write({ k: 'pack', deleted: true }, uid))
}

/** A pack that is sold at one rate to everybody goes on with one. */
const withPackRate = (pack: ProductPack, rate: number): ProductPack => ({
  ...pack,
  rate,
  wsRate: isSameRate(pack.rate, pack.wsRate) ? rate : pack.wsRate,
})

/** A carton's rate goes up and down with that of its pieces, or it would soon sell below cost. */
export function changePackRates(
  tx: Tx,
  productUid: string,
  changed: 'sale' | 'wholesale',
  percent: number,
  rounding: RateRounding,
): void {
  const pack = productUid ? liveDoc(tx, packs, `pk_${productUid}`) : undefined
  if (!pack) return
  const newRate = (old: number) => changeRateByPercent(old, percent, rounding)
  const { rate, wsRate } = pack
  const newPack = changed === 'sale' ? withPackRate(pack, newRate(rate)) : { ...pack, wsRate: newRate(wsRate) }
  saveProductPacks(tx, productUid, newPack)
}

/** For a new sale rate of the pieces: a carton whose rate fitted the old one changes by as much. */
export function changePackWithSaleRate(
  tx: Tx,
  { uid, salePrice }: Pick<Product, 'uid' | 'salePrice'>,
  newRate: number,
): void {
  const pack = uid ? liveDoc(tx, packs, `pk_${uid}`) : undefined
  if (!pack) return
  const rate = packRateAfter(pack, salePrice, newRate)
  if (rate !== pack.rate) saveProductPacks(tx, uid, withPackRate(pack, rate))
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
