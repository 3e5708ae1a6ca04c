import { useCallback } from 'react'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { useSlicedWork } from '#kit/shapes/useSlicedWork.ts'

/** A calculation over the shop's history. It yields wherever the page may do something else first. */
export type Work<T> = Generator<void, T>

/**
 * Works out a report without blocking the page, and again whenever the shop's data changes. `choices` are what the user
 * has set, such as the period. Undefined while the history loads and until the figures are those of these choices.
 */
export function useFigures<T>(work: (shop: ShopController) => Work<T>, choices: readonly unknown[]): T | undefined {
  const shop = useShopController()
  const lists = [
    useShop((shop) => shop.sales),
    useShop((shop) => shop.saleItems),
    useShop((shop) => shop.expenses),
    useShop((shop) => shop.products),
    useShop((shop) => shop.customers),
    useShop((shop) => shop.suppliers),
  ]
  const docs = useShop((shop) => shop.docs)
  // biome-ignore lint/correctness/useExhaustiveDependencies: `work` depends on nothing but the lists and the choices
  const start = useCallback(
    function* (): Work<{ choices: readonly unknown[]; figures?: T }> {
      return { choices, figures: lists.every((list) => list.loaded) ? yield* work(shop) : undefined }
    },
    [...lists, docs, ...choices],
  )
  const { result } = useSlicedWork(start)
  return result?.choices.every((choice, index) => choice === choices[index]) ? result.figures : undefined
}
