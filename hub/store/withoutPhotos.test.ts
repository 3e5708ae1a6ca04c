import { expect, test } from 'vitest'
import { photoToCome } from '#core/products/product.ts'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { syncJson } from './changesJson.ts'
import { commit } from './commit.ts'
import { HubStore } from './HubStore.ts'

const photo = `data:image/jpeg;base64,${'A'.repeat(100_000)}`

const put = (store: HubStore, id: string, set: object) => commit(store, [{ col: 'products', id, set } as SyncWrite], '')

function goods(store: HubStore) {
  const { withoutPhotos = false, cols } = JSON.parse(syncJson(store, 0, { products: 0 }, 1000, true))
  const docs: { id: string; data: { imageUrl?: string } }[] = cols.products.docs
  return [withoutPhotos, ...docs.map(({ id, data }) => `${id} ${data.imageUrl?.slice(0, 10) ?? ''}`)]
}

test('a new device gets the goods without their photos', () => {
  const store = new HubStore(':memory:', { forwards: false })
  for (const id of ['a', 'b', 'c']) put(store, id, { name: id, imageUrl: photo })
  put(store, 'd', { name: 'd' })
  expect(goods(store)).toEqual([true, `a ${photoToCome}`, `b ${photoToCome}`, `c ${photoToCome}`, 'd '])
  put(store, 'a', { imageUrl: '' })
  put(store, 'b', { deleted: true })
  put(store, 'd', { imageUrl: photo })
  expect(goods(store)).toEqual([true, `c ${photoToCome}`, 'a ', 'b ', `d ${photoToCome}`])
  for (const id of ['c', 'd']) put(store, id, { deleted: true })
  expect(goods(store)).toEqual([false, 'a ', 'b ', 'c ', 'd '])
  store.close()
})
