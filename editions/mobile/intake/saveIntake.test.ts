import { expect, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { phoneShop } from '../testPhoneShop.ts'
import { intakeValues, nextIntake, saveIntake } from './saveIntake.ts'

vi.mock('#kit/overlays/notice.ts')

test("what was paid for one phone counts once, and not beyond its price, where it would be in nobody's khata", async () => {
  const data = phoneShop()
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  const bought = { model: 'Nova 5', imei: '356789012345672', supplier: 'Bashir', purchasePrice: '30000' }
  const first = { ...intakeValues(undefined, false), ...bought, isPurchase: true, payment: 'part', paidNow: '50000' }
  await expect(saveIntake(shop, first)).rejects.toThrow('Payment dein')
  const paid = { ...first, paidNow: '20000' }
  expect(await saveIntake(shop, paid)).toBe(true)
  expect(await saveIntake(shop, { ...nextIntake(paid), imei: '356789012345680' })).toBe(true)
  expect(data.owed()).toBe(40_000)
})
