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

/** A document that is read when it is shown, and again when its family changes. `doc` is missing when there is none. */
export function useFetchedDoc<V>(family: DocFamily<V>, uid: string): { doc?: Doc<V>; loaded: boolean } {
  const shop = useShopController()
  const list = useDocs(family)
  const [fetched, setFetched] = useState<{ uid: string; doc?: Doc<V> }>()
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new handle means that the family has changed
  useEffect(() => {
    let isWanted = true
    void fetchDoc(shop, family, uid).then((doc) => isWanted && setFetched({ uid, doc }))
    return () => {
      isWanted = false
    }
  }, [shop, family, uid, list])
  return fetched?.uid === uid ? { doc: fetched.doc, loaded: true } : { loaded: false }
}
