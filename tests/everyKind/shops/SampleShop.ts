import type { ShopController } from '#core/shop/ShopController.ts'

/** A small shop of one kind with its main operation, for the tests that every kind has to pass. */
export interface SampleShop {
  /** Gives an empty shop its demo data, its regular customer and what he buys. */
  fill(shop: ShopController): Promise<void>
  /** The main operation: one sale to the regular customer, partly or wholly on credit. The same key is the same press. */
  sell(shop: ShopController, key: string): Promise<unknown>
  /** A new product, a bill of it with odd amounts, a payment, and where the kind has them a return and a stock count. */
  trade(shop: ShopController, key: string): Promise<void>
  /** The uids of the records of those sales. */
  sales(shop: ShopController): string[]
  /** Everything else that such a sale changes, each as the number of sales that would explain it. */
  traces(shop: ShopController): Record<string, number>
}

export const regular = 'Chaudhry Mukhtar'
export const firstStock = 100_000

export const uidsOf = (rows: readonly { uid: string }[]): string[] => rows.map(({ uid }) => uid)
