import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { photoToCome } from '#core/products/product.ts'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { syncJson } from './changesJson.ts'
import { commit } from './commit.ts'
import { HubStore } from './HubStore.ts'
import { keepWithoutPhotos } from './withoutPhotos.ts'

const photo = `data:image/jpeg;base64,${'A'.repeat(100_000)}`

const put = (store: HubStore, id: string, set: object) => commit(store, [{ col: 'products', id, set } as SyncWrite], '')

function goods(store: HubStore) {
  const { withoutPhotos = false, cols } = JSON.parse(syncJson(store, 0, { products: 0 }, 1000, true))
  const docs: { id: string; data: { imageUrl?: string } }[] = cols.products.docs
  return [withoutPhotos, ...docs.map(({ id, data }) => `${id} ${data.imageUrl?.slice(0, 10) ?? ''}`)]
}

/** As an earlier version has left it. */
function forgetGoodsWithoutPhotos({ database }: HubStore): void {
  for (const name of ['TRIGGER keep_without_photo', 'TRIGGER remove_without_photo', 'TABLE without_photo'])
    database.exec(`DROP ${name}`)
}

test('a new device gets the goods without their photos, also those that an earlier version has stored', () => {
  const folder = mkdtempSync(join(tmpdir(), 'store-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const open = () => new HubStore(join(folder, 'documents.sqlite'), { forwards: false })
  const earlier = open()
  for (const id of ['a', 'b', 'c']) put(earlier, id, { name: id, imageUrl: photo })
  forgetGoodsWithoutPhotos(earlier)
  put(earlier, 'd', { name: 'd' })
  earlier.close()
  const store = open()
  expect(goods(store)).toEqual([true, `a ${photoToCome}`, `b ${photoToCome}`, `c ${photoToCome}`, 'd '])
  put(store, 'a', { imageUrl: '' })
  put(store, 'b', { deleted: true })
  put(store, 'd', { imageUrl: photo })
  expect(goods(store)).toEqual([true, `c ${photoToCome}`, 'a ', 'b ', `d ${photoToCome}`])
  for (const id of ['c', 'd']) put(store, id, { deleted: true })
  expect(goods(store)).toEqual([false, 'a ', 'b ', 'c ', 'd '])
  store.close()
})

test('while the disk is full, the devices of a shop that an earlier version has stored can still read it', () => {
  const store = new HubStore(':memory:', { forwards: false })
  put(store, 'a', { name: 'a', imageUrl: photo })
  forgetGoodsWithoutPhotos(store)
  store.database.exec('VACUUM; PRAGMA max_page_count = 1')
  keepWithoutPhotos(store.database)
  expect(goods(store)).toEqual([false, 'a data:image'])
  store.close()
})
