import { expect, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { accepted } from '#core/database/refusal.ts'
import { testShop } from '#core/database/testShop.ts'
import { quickAdd } from '#core/sales/cart/cart.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { shopSettings, shopSettingsUid } from '#core/shop/shopSettings.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { confirmSale } from './confirmSale.ts'

vi.mock('#kit/overlays/confirm.tsx')

/** Ali has 200 in advance, and a limit of 500 that only warns. Soap of 1,000 is on the bill. */
async function soapOnBill() {
  const { do: press, store } = testShop()
  press.saveProductEntry({ product: { name: 'Soap', salePrice: 1000, stockQuantity: 9 } })
  press.addCustomer({ name: 'Ali', balanceToGet: -200 })
  press.upsertDoc(shopSettings.write({ defaultLimit: 500 }, shopSettingsUid))
  const shop = new ShopController(localLink(store), { playBeep: () => {} } as Ports)
  await shop.readLists().all
  quickAdd(shop, shop.products.rows[0])
  vi.mocked(confirm).mockReset().mockResolvedValue(true)
  return shop
}

test.each([
  ['in cash', { paymentMethod: 'Cash' }, -200, 0],
  ['on udhaar with cash, which came in now', { paymentMethod: 'Udhaar', cashReceived: 900 }, -100, 0],
  ['on udhaar, which his advance settles', { paymentMethod: 'Udhaar' }, 800, 1],
])('who has an advance buys %s', async (_how, typed, balanceToGet, questions) => {
  const shop = await soapOnBill()
  expect(await confirmSale(shop, { customer: 'Ali', ...typed })).toMatchObject({ grandTotal: 1000 })
  expect(shop.customers.rows).toMatchObject([{ name: 'Ali', balanceToGet }])
  expect(confirm).toHaveBeenCalledTimes(questions)
})

test('what is scanned during a question is asked about, too', async () => {
  const shop = await soapOnBill()
  const cover = accepted(
    await shop.db.saveProductEntry({ product: { name: 'Cover', salePrice: 300, stockQuantity: 1 } }),
  )
  vi.mocked(confirm).mockImplementationOnce(async () => {
    quickAdd(shop, cover)
    return true
  })
  expect(await confirmSale(shop, { customer: 'Ali', paymentMethod: 'Udhaar' })).toMatchObject({ balanceDue: 1300 })
  expect(confirm).toHaveBeenLastCalledWith(expect.objectContaining({ text: expect.stringContaining('1100') }))
})
