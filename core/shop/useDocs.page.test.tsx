/*
 * Draws a component on `useFetched` with a real `ShopController` over a stubbed database link. The
 * steps build on each other in one root: a first read, a change, a read without an answer, and a
 * missing document.
 */
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { coreData } from '../data.ts'
import type { DatabaseLink } from '../database/DatabaseLink.ts'
import { Families } from '../database/documents/Families.ts'
import { imeiTags } from '../serials/imeiRecord.ts'
import type { Ports } from './ports.ts'
import { ShopController } from './ShopController.ts'
import { fetchDoc, useFetched } from './useDocs.ts'
import { ShopContext } from './useShop.ts'

function Photo({ uid }: { uid: string }) {
  const data = useFetched(imeiTags, uid, async (shop) => (await fetchDoc(shop, imeiTags, uid))?.data ?? 'none')
  return data ?? 'waiting'
}

test('a photo is read when shown and again when it changes, and never stands in for another', async () => {
  let stored = 'first'
  const run: DatabaseLink['run'] = async (operation, [, uid]) => {
    // The reported row is how the shop learns that the family changed, which makes the effect read
    // again.
    const rows = operation === 'upsertDoc' ? [{ table: imeiTags.name, key: 'mph_1' }] : []
    const result = uid === 'mph_1' ? { collection: 'imei', uid, data: { data: stored } } : undefined
    // This promise never settles, so the key stays without an answer. `useFetched` compares keys,
    // otherwise 'second' would still stand there under the new key.
    if (uid === 'mph_slow') await new Promise(() => {})
    return { result, changes: { rows, again: [], queued: false } }
  }
  const shop = new ShopController({ run, families: new Families([coreData]) } as DatabaseLink, {} as Ports)
  const place = document.createElement('div')
  const root = createRoot(place)
  onTestFinished(() => root.unmount())
  const shows = (uid: string) => {
    root.render(
      <ShopContext value={shop}>
        <Photo uid={uid} />
      </ShopContext>,
    )
    return expect.poll(() => place.textContent)
  }

  await shows('mph_1').toBe('first')
  stored = 'second'
  await shop.db.upsertDoc(imeiTags.write({ data: stored }, 'mph_1'))
  await expect.poll(() => place.textContent).toBe('second')
  await shows('mph_slow').toBe('waiting')
  // 'none' means that the database answered without a document, 'waiting' that it has not
  // answered.
  await shows('mph_2').toBe('none')
})
