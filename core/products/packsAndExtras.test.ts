import { expect, it } from 'vitest'
import { liveDoc } from '../database/documents/documents.ts'
import { testShop } from '../database/testShop.ts'
import { saveProductExtras, saveProductPacks } from './packsAndExtras.ts'
import { extras } from './productExtras.ts'
import { packs } from './productPack.ts'

const carton = { name: 'Peti', size: 12, rate: 700, wsRate: 0 }

it('shows a carton again that was removed and saved anew', () => {
  const shop = testShop()
  const stored = () => shop.tx((tx) => liveDoc(tx, packs, 'pk_p'))
  shop.tx((tx) => saveProductPacks(tx, 'p', carton))
  shop.tx((tx) => saveProductPacks(tx, 'p', { ...carton, size: 1 }))
  expect(stored()).toBeUndefined()
  shop.tx((tx) => saveProductPacks(tx, 'p', carton))
  expect(stored()).toMatchObject(carton)
})

it('writes extra fields only when they change, and removes an emptied record', () => {
  const shop = testShop()
  const stored = () => shop.tx((tx) => liveDoc(tx, extras, 'px_p'))
  shop.tx((tx) => saveProductExtras(tx, 'p', {}))
  expect(shop.tx((tx) => tx.getDoc('offers', 'px_p'))).toBeUndefined()
  shop.tx((tx) => saveProductExtras(tx, 'p', { rack: 'A1', mrp: 90 }))
  const first = stored()
  shop.source.time += 1000
  shop.tx((tx) => saveProductExtras(tx, 'p', { rack: 'A1' }))
  expect(stored()).toEqual(first)
  shop.tx((tx) => saveProductExtras(tx, 'p', { rack: '', mrp: 0 }))
  expect(stored()).toBeUndefined()
  shop.tx((tx) => saveProductExtras(tx, 'p', { brand: 'Noor' }))
  expect(stored()).toMatchObject({ brand: 'Noor', rack: '', mrp: 0 })
})

it('reads numbers that were stored as text, and a pack without a name', () => {
  const doc = { collection: 'offers', uid: 'pk_p', updatedAt: 0, data: { size: '12', name: '', rate: 'x' } }
  expect(packs.read(doc)).toMatchObject({ size: 12, name: 'Carton', rate: 0 })
})
