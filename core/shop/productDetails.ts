/*
 * Finds the documents that belong to a product by keys made from its uid.
 */
import type { Product } from '../records/product.ts'
import { extras, type ProductExtras } from '../records/productExtras.ts'
import { type ProductPack, packs } from '../records/productPack.ts'
import type { ShopController } from './ShopController.ts'

/**
 * The pack of product `a1` is stored under `pk_a1`; undefined without one.
 */
export const packOf = (shop: ShopController, product: Pick<Product, 'uid'>): ProductPack | undefined =>
  shop.docs.get(packs, `pk_${product.uid}`)

export const extrasOf = (shop: ShopController, product: Pick<Product, 'uid'>): ProductExtras | undefined =>
  shop.docs.get(extras, `px_${product.uid}`)
