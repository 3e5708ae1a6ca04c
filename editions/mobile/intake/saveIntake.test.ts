import { expect, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { phoneShop } from '../testPhoneShop.ts'
import { emptyBill, saveBulk } from './BulkImeiEntryScreen.tsx'
import { intakeValues, nextIntake, saveIntake } from './saveIntake.ts'

vi.mock('#kit/overlays/notice.ts')

test('what was paid for one phone counts once, and never beyond its price', async () => {
  const data = phoneShop()
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  const bought = { model: 'Nova 5', imei: '356789012345672', supplier: 'Bashir', purchasePrice: '30000' }
  const first = { ...intakeValues(undefined, false), ...bought, payment: 'part', paidNow: '20000' }
  expect(await saveIntake(shop, first)).toBe(true)
  expect(await saveIntake(shop, { ...nextIntake(first), imei: '356789012345680' })).toBe(true)
  expect(data.owed()).toBe(40_000)
  await saveIntake(shop, { ...nextIntake(first), imei: '356789012345698', paidNow: '50000' })
  expect(data.owed()).toBe(40_000)
})

test('what is paid for several phones at once is for the first ones, whatever their supplier has in advance', async () => {
  const data = phoneShop()
  data.do.addSupplier({ name: 'Bashir', balanceToGive: -50_000 })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  const scanned = ['356789012345680', '356789012345698'].map((imei) => ({ uid: imei, imei }))
  const bought = { model: 'Nova 5', supplier: 'bashir', purchasePrice: '30000', scanned }
  const bill = { ...emptyBill(), ...bought, payment: 'part', paidNow: '45000' }
  await saveBulk(shop, bill)
  expect([data.owed(), data.bill(bill.billUid)?.paid]).toEqual([-35_000, 45_000])
})
