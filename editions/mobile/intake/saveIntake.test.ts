import { expect, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import type { Supplier } from '#core/khata/party.ts'
import type { Product } from '#core/products/product.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { sameGoods } from '#generalStore/purchases/sameGoods.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { phoneShop } from '../testPhoneShop.ts'
import { emptyBill, saveBulk } from './BulkImeiEntryScreen.tsx'
import { intakeValues, nextIntake, saveIntake } from './saveIntake.ts'

vi.mock('#kit/overlays/notice.ts')
vi.mock('#kit/overlays/confirm.tsx')
vi.mock('#kit/overlays/chooseOption.tsx')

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
  const isDoubt = (supplier: Supplier) => sameGoods(shop, { uid: 'q', supplier, billNo: '', lines }).some(Boolean)
  expect([bashir, noor].map(isDoubt)).toEqual([true, false])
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

test('a supplier is not paid again what he has had in advance for his phones', async () => {
  const data = phoneShop()
  data.do.addSupplier({ name: 'Bashir', balanceToGive: -50_000 })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  const bought = { model: 'Nova 5', supplier: 'bashir', purchasePrice: '30000', isPurchase: true }
  const one = { ...intakeValues(undefined, false), ...bought, imei: '356789012345672' }
  const scanned = ['356789012345680', '356789012345698'].map((imei) => ({ uid: imei, imei }))
  const two = { ...emptyBill(), ...bought, scanned }
  const paid = (uid: string) => data.bill(uid)?.paid
  vi.mocked(chooseOption).mockReset().mockResolvedValueOnce(undefined).mockResolvedValue('advance')
  expect([await saveIntake(shop, one), data.owed()]).toEqual([false, -50_000])
  expect([await saveIntake(shop, one), data.owed(), paid(one.uid)]).toEqual([true, -20_000, 0])
  expect([await saveBulk(shop, two), data.owed(), paid(two.billUid)]).toEqual([true, 0, 40_000])
  expect(chooseOption).toHaveBeenCalledTimes(3)
  // nothing is left of it: no question, and what is not paid now is owed
  const more = { ...emptyBill(), ...bought, scanned: scanned.map(({ uid }) => ({ uid: `${uid}b`, imei: `${uid}b` })) }
  const part = { ...more, payment: 'part', paidNow: '45000' }
  await expect(saveBulk(shop, { ...part, paidNow: '450000' })).rejects.toThrow('Payment dein')
  expect([await saveBulk(shop, part), data.owed(), paid(part.billUid)]).toEqual([true, 15_000, 45_000])
  expect(chooseOption).toHaveBeenCalledTimes(3)
})

test('phones whose bill stands in the khata as an amount are asked about before they are owed as well', async () => {
  const data = phoneShop()
  data.source.time = Date.now()
  const { id } = data.do.addSupplier({ name: 'Bashir' })
  data.do.recordSupplierBill({ uid: 'sum', supplierId: id, bill: 60_000, payment: 0, note: '' })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  const scanned = ['356789012345680', '356789012345698'].map((imei) => ({ uid: imei, imei }))
  const bought = { model: 'Nova 5', supplier: 'Bashir', isPurchase: true, payment: 'udhaar', scanned }
  vi.mocked(confirm).mockReset().mockResolvedValue(false)
  expect(await saveBulk(shop, { ...emptyBill(), ...bought, purchasePrice: '30000' })).toBe(false)
  expect(await saveBulk(shop, { ...emptyBill(), ...bought, purchasePrice: '31000' })).toBe(true)
})
