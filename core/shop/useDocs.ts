import { useEffect, useState } from 'react'
import { type Doc, type DocFamily, isLive } from '../database/documents/docFamily.ts'
import type { FamilyView } from './lists/FamilyList.ts'
import type { ShopController } from './ShopController.ts'
import { useShop, useShopController } from './useShop.ts'

/** The list of a family. The screen draws again only when this family changes. */
export const useDocs = <V, Index extends string>(family: DocFamily<V, Index>): FamilyView<Doc<V>, Index> =>
  useShop((shop) => shop.docs.of(family))

/** One live document straight from the database: a photo, or a document whose family is still being read. */
export async function fetchDoc<V>(
  shop: ShopController,
  family: DocFamily<V>,
  uid: string,
): Promise<Doc<V> | undefined> {
  const doc = await shop.db.storedDoc(family.collection, uid)
  return doc && isLive(doc) && family.has(doc) ? family.read(doc) : undefined
}

/**
 * What `read` answers for a key, such as the photos of a record, which no list holds. It is read when it is shown and
 * again when the family changes. Nothing until the first answer for this key, and nothing without a key.
 */
export function useFetched<V, Answer>(
  family: DocFamily<V>,
  key: string | undefined,
  read: (shop: ShopController, key: string) => Promise<Answer>,
): Answer | undefined {
  const shop = useShopController()
  const list = useDocs(family)
  const [fetched, setFetched] = useState<{ key: string; answer: Answer }>()
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new handle means that the family has changed
  useEffect(() => {
    if (!key) return
    let isWanted = true
    void read(shop, key).then((answer) => isWanted && setFetched({ key, answer }))
    return () => {
      isWanted = false
    }
  }, [shop, key, list])
  return fetched?.key === key ? fetched?.answer : undefined
}
