import { expect, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import type { Supplier } from '#core/khata/party.ts'
import type { Product } from '#core/products/product.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { agreesToSameGoods } from '#generalStore/purchases/agreesToSameGoods.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { phoneShop } from '../testPhoneShop.ts'
import { intakeValues, nextIntake, saveIntake } from './saveIntake.ts'

vi.mock('#kit/overlays/notice.ts')
vi.mock('#kit/overlays/confirm.tsx')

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

test("phones that came on their supplier's bill are not bought again with their numbers, nor the other way round, unasked", async () => {
  const data = phoneShop()
  data.source.time = Date.now()
  const [bashir, noor] = ['Bashir', 'Noor'].map((name) => data.do.addSupplier({ name }))
  const { uid: nova } = data.do.saveProductEntry({ product: { name: 'Nova 5', salePrice: 35_000 } }) as Product
  const lines = [{ u: nova, n: 'Nova 5', q: 1, r: 30_000, p: '', pq: 0 }]
  data.do.savePurchaseBill({ uid: 'p', supplierUid: bashir.uid, paid: 0, lines })
  data.source.time++
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  const typed = { ...intakeValues(undefined, false), model: 'nova 5', imei: '356789012345672', purchasePrice: '30000' }
  const isAsked = async (question: () => Promise<boolean>) => {
    vi.mocked(confirm).mockReset().mockResolvedValue(false)
    return !(await question())
  }
  const buy = (supplier: string) => isAsked(() => saveIntake(shop, { ...typed, supplier, isPurchase: true }))
  expect([await buy('Bashir'), await buy('')]).toEqual([true, true])
  expect(await isAsked(() => saveIntake(shop, { ...typed, isPurchase: false }))).toBe(false)
  // the one of the bill has its number now
  const next = { ...nextIntake(typed), imei: '356789012345680', supplier: 'Bashir', isPurchase: true }
  expect(await isAsked(() => saveIntake(shop, next))).toBe(false)
  const bill = (supplier: Supplier) => isAsked(() => agreesToSameGoods(shop, { uid: 'q', supplier, billNo: '', lines }))
  expect([await bill(bashir), await bill(noor)]).toEqual([true, false])
  expect(data.model().stockQuantity).toBe(2)
  // of several that come beside those of a bill only the first is asked about
  data.source.time++
  await shop.db.savePurchaseBill({ uid: 'r', supplierUid: bashir.uid, paid: 0, lines: [{ ...lines[0], q: 5 }] })
  vi.mocked(confirm).mockReset().mockResolvedValue(true)
  for (const imei of ['356789012345698', '356789012345706']) {
    data.source.time++
    await saveIntake(shop, { ...nextIntake(next), imei })
  }
  expect(confirm).toHaveBeenCalledTimes(1)
})
