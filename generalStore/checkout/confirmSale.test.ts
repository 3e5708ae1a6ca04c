import { expect, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { accepted } from '#core/database/refusal.ts'
import { testShop } from '#core/database/testShop.ts'
import { type Product, products } from '#core/products/product.ts'
import { quickAdd } from '#core/sales/cart/cart.ts'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { confirmSale, lineRateDoubts } from './confirmSale.ts'

vi.mock('#kit/frame/openPage.ts')
vi.mock('#kit/overlays/chooseOption.tsx')
vi.mock('#kit/overlays/confirm.tsx')
vi.mock('#kit/overlays/notice.ts')

test('who sells a little below cost is asked once, or never when it was bargained, and still about a lost digit', () => {
  const product = products.make({ name: 'Sugar', purchasePrice: 50, salePrice: 45 })
  const doubts = (rate?: number) =>
    lineRateDoubts({} as ShopController, [{ product, quantity: 2, wholesale: false, rate }])
  // bargained, and a gift
  expect([doubts(40), doubts(0)]).toEqual([[], []])
  const [loss] = doubts()
  expect(loss.text).toContain('Sugar: Rs 90 (khareed Rs 100)')
  loss.agreed?.()
  expect([doubts().length, doubts(6).length]).toEqual([0, 1])
})

/** A counter with a phone of 500 on the bill, which sells for 1,000 as its model does, or for a price of its own. */
async function phoneOnBill(ownPrice: number, salePrice = 1000) {
  const { do: press, store } = testShop()
  const { id, uid } = press.saveProductEntry({
    product: { name: 'Nova 5', purchasePrice: 500, salePrice, stockQuantity: 1 },
  }) as Product
  const unit = { status: 'stock', productUid: uid, imei: '1', purchasePrice: 500, salePrice: ownPrice }
  press.upsertDoc(imeiUnits.write(unit, 'nova'))
  press.addCustomer({ name: 'Ali', balanceToGet: -200 })
  const shop = new ShopController(localLink(store), { playBeep: () => {} } as Ports)
  await shop.readLists().all
  quickAdd(shop, shop.products.rows[0])
  vi.mocked(confirm).mockReset().mockResolvedValue(true)
  const choosesPhone = () => vi.mocked(openPage).mockResolvedValue({ units: { [id]: shop.docs.of(imeiUnits).rows } })
  return { shop, choosesPhone }
}

test('an advance pays its part of what the chosen phone costs, and without a bill the next customer pays cash', async () => {
  const { shop, choosesPhone } = await phoneOnBill(1100)
  vi.mocked(chooseOption).mockResolvedValue('advance')
  expect(await confirmSale(shop, { customer: 'Ali', paymentMethod: 'Udhaar' })).toBeUndefined()
  expect(shop.cart.paymentMethod).toBe('Cash')
  choosesPhone()
  expect(await confirmSale(shop, { customer: 'Ali' })).toMatchObject({ grandTotal: 1100, cashReceived: 900 })
  expect(shop.customers.rows[0].balanceToGet).toBe(0)
})

test('what is scanned during the question about an advance is asked for, too', async () => {
  const { shop, choosesPhone } = await phoneOnBill(1000)
  const cover = accepted(
    await shop.db.saveProductEntry({ product: { name: 'Cover', salePrice: 300, stockQuantity: 1 } }),
  )
  choosesPhone()
  vi.mocked(chooseOption).mockImplementationOnce(async () => {
    quickAdd(shop, cover)
    return 'advance'
  })
  expect(await confirmSale(shop, { customer: 'Ali' })).toMatchObject({ grandTotal: 1300, cashReceived: 1100 })
})

test('who is picked for a name that begins like his is not asked for the phones again, and his advance pays', async () => {
  const { shop, choosesPhone } = await phoneOnBill(1000)
  accepted(await shop.db.addCustomer({ name: 'Bilal Ahmed', balanceToGet: -100 }))
  choosesPhone()
  vi.mocked(openPage).mockClear()
  vi.mocked(chooseOption).mockReset().mockResolvedValueOnce('is Bilal Ahmed').mockResolvedValueOnce('advance')
  const sale = await confirmSale(shop, { customer: 'Bilal', paymentMethod: 'Udhaar', cashReceived: 950 })
  expect(sale).toMatchObject({ customerName: 'Bilal Ahmed', amountPaid: 900, changeGiven: 50 })
  expect(openPage).toHaveBeenCalledOnce()
})

test.each([
  ['that the advance could pay', 150],
  ['above the advance', 300],
])('who presses "Cash" for a bill %s cannot undo it by an Enter too many', async (_which, salePrice) => {
  const { shop, choosesPhone } = await phoneOnBill(salePrice, salePrice)
  choosesPhone()
  vi.mocked(chooseOption).mockReset().mockResolvedValue('cash')
  expect(await confirmSale(shop, { customer: 'Ali' })).toMatchObject({ paymentMethod: 'Cash' })
  expect(chooseOption).toHaveBeenCalledWith(expect.objectContaining({ asksForChoice: true }))
})

test('a phone below its cost is asked about once', async () => {
  const { shop, choosesPhone } = await phoneOnBill(400, 400)
  choosesPhone()
  expect(await confirmSale(shop, {})).toMatchObject({ grandTotal: 400 })
  expect(confirm).toHaveBeenCalledOnce()
})

test('who gives more for an udhaar bill than it comes to is told where the rest is written; a few rupees are only rounded', async () => {
  const { shop, choosesPhone } = await phoneOnBill(1000)
  choosesPhone()
  const sell = (cashReceived: number) =>
    confirmSale(shop, { customer: 'Bilal', paymentMethod: 'Udhaar', cashReceived, remarks: 'kal' })
  expect(await sell(5000)).toBeUndefined()
  expect(notice).toHaveBeenLastCalledWith(expect.stringMatching('Sirf Rs 1,000 lene hain.*Udhaar wasool'), true)
  expect(shop.cart).toMatchObject({ saving: false, lines: [{}], remarks: 'kal' })
  expect(await sell(1005)).toMatchObject({ amountPaid: 1000, balanceDue: 0 })
})
