import { useRef, useState } from 'react'
import { isRefused } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { extrasOf, packOf } from '#core/products/packsAndExtras.ts'
import type { Product } from '#core/products/product.ts'
import { type ProductFieldKey, productFieldPresets } from '#core/products/productFields.ts'
import { productFieldsOf, traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { dismissNotices, notice } from '#kit/overlays/notice.ts'
import { changedKeys } from '#kit/shapes/usePageForm.ts'
import { leavesByNumber } from './leavesByNumber.ts'
import { type OpeningStock, openingPurchase, openingStock, openingStockProblem } from './openingStock.ts'
import {
  changedProductEntry,
  newProductEntry,
  type ProductProblem,
  type ProductValues,
  productProblem,
  productValues,
} from './productValues.ts'

export interface ProductDefaults {
  category?: string
  brand?: string
  name?: string
  barcode?: string
  /** made inside a purchase bill, which brings its stock in */
  inBill?: boolean
}

export interface ProductForm {
  isNew: boolean
  /** whether the form asks for the stock */
  asksStock: boolean
  values: ProductValues
  set: (change: Partial<ProductValues>) => void
  stock: OpeningStock
  setStock: (change: Partial<OpeningStock>) => void
  /** what the first stock costs */
  total: number
  /** why the last save was refused */
  problem?: ProductProblem
  /** whether the shop wants this group of fields */
  has: (group: ProductFieldKey) => boolean
  isChanged: boolean
  /** gives the product as it was stored, nothing when that was refused */
  save: () => Promise<Product | undefined>
}

/** The state of the product form, and saving it. */
export function useProductForm(product: Product | undefined, defaults: ProductDefaults): ProductForm {
  const shop = useShopController()
  const groups = useShop(productFieldsOf)
  const { hasProductOptions } = useShop(traitsOf)
  const [opened] = useState(() => {
    const details = product && { extras: extrasOf(shop, product), pack: packOf(shop, product) }
    return productValues({ product, ...details, ...defaults })
  })
  const [values, setValues] = useState(opened)
  const [stock, setStock] = useState(openingStock)
  const [problem, setProblem] = useState<ProductProblem>()
  // fixed uids, so that a repeated press stores only one product and one bill
  const [uid] = useState(systemSource.newUid)
  const saving = useRef(false)
  const has = (group: ProductFieldKey) => (hasProductOptions ? groups : productFieldPresets.saada).includes(group)
  const quantity = numberIn(values.stock)
  const total = quantity * numberIn(values.purchase)

  async function store(): Promise<Product | ProductProblem> {
    const wrong =
      productProblem(values, hasProductOptions && has('minrate')) ?? openingStockProblem(stock, quantity, total)
    if (wrong) return wrong
    const isNumbered = product && values.stock && leavesByNumber(shop, product, numberIn(opened.stock) - quantity)
    if (isNumbered) return { field: 'stock', text: isNumbered }
    const answer = await shop.db.saveProductEntry(
      product
        ? changedProductEntry(values, opened, product.id)
        : { ...newProductEntry(values, uid), purchase: openingPurchase(stock, total, uid) },
    )
    return isRefused(answer) ? { field: 'barcode', text: answer.refused } : answer
  }

  async function save(): Promise<Product | undefined> {
    if (saving.current) return
    saving.current = true
    try {
      const answer = await store()
      if ('field' in answer) {
        setProblem(answer)
        return
      }
      setProblem(undefined)
      // remove the notice of an earlier refusal
      dismissNotices()
      notice(savedText(stock.isPurchase ? stock.supplier.trim() : ''))
      return answer
    } finally {
      saving.current = false
    }
  }

  function savedText(supplier: string): string {
    if (product) return 'Product updated'
    return supplier ? `Product added • purchase bill ${supplier} ke khate mein` : 'Product added'
  }

  return {
    isNew: !product,
    asksStock: !defaults.inBill,
    values,
    set: (change) => setValues((now) => ({ ...now, ...change })),
    stock,
    setStock: (change) => setStock({ ...stock, ...change }),
    total,
    problem,
    has,
    isChanged: changedKeys(opened, values).length > 0 || stock !== openingStock,
    save,
  }
}
