import { localLink } from '#core/database/localLink.ts'
import type { Data } from '#core/database/operations.ts'
import { testShop } from '#core/database/testShop.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import type { BooksKind } from './BooksKind.ts'
import { booksStore } from './BooksStore.ts'

/** An empty shop of a kind for tests, with its page: `await books.db.addItem(…)` stores, and `books` shows it. */
export async function testBooks<K extends BooksKind>(kind: K, data: Data) {
  const { store, source, tx } = testShop(data)
  const shop = new ShopController(localLink(store), { notice: () => {} } as unknown as Ports)
  await shop.readLists().all
  return { books: booksStore(shop, kind), source, tx }
}
