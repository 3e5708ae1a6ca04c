import { expect, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { products } from '#core/products/product.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { anothersKhata } from '../forms/anothersKhata.ts'
import { phoneShop } from '../testPhoneShop.ts'
import { makeMobileBill } from './makeMobileBill.ts'
import { emptyMobileBill, withAccessory } from './mobileBill.ts'

vi.mock('#kit/overlays/chooseOption.tsx')
vi.mock('#kit/overlays/confirm.tsx')

test.each([
  ['another Ali, who buys on installments', 'ali', '0311-2222222', 900, true],
  ['another Ali, who pays in cash', 'Ali', '0311-2222222', 0, false],
  ['another Bilal, who pays in cash while the known one has an advance', 'Bilal', '0311-2222222', 0, true],
  ['Ali, his number written in another way', 'Ali', '+92 300 1111111', 900, false],
  ['Ali, whose second number is on an earlier udhaar', 'Ali', '0333-3333333', 900, false],
  ['Ali without his number', 'Ali', '', 900, false],
  ['another Sana, while the one without a number owes', 'Sana', '0311-2222222', 900, true],
  ['Zain, whose khata has neither a number nor money', 'Zain', '0311-2222222', 900, false],
  ['a khata under the number alone', '03112222222', '0311-2222222', 900, false],
  ['somebody new', 'Usman', '0311-2222222', 900, false],
  ['nobody in particular', '', '0311-2222222', 0, false],
])('%s', async (_who, customerName, phone, udhaar, isAsked) => {
  const data = phoneShop()
  data.do.addCustomer({ name: 'Ali', phone: '0300-1111111' })
  data.do.addCustomer({ name: 'Bilal', phone: '0344-4444444', balanceToGet: -500 })
  for (const name of ['Sana', '03112222222']) data.do.addCustomer({ name, balanceToGet: 300 })
  data.do.addCustomer({ name: 'Zain' })
  data.takeIn(undefined, { imei: '1' }, { imei: '2' })
  const sold = { warrantyMonths: 0, customer: 'Ali' }
  data.sell({ ...sold, uid: 'a', phone: '0333-3333333', units: [{ uid: '1', price: 500 }], onUdhaar: true })
  data.sell({ ...sold, uid: 'b', phone: '0311-2222222', units: [{ uid: '2', price: 500 }] })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  vi.mocked(confirm).mockReset().mockResolvedValue(false)
  expect(!!anothersKhata(shop, { customerName, phone }, udhaar)).toBe(isAsked)
  const bill = { ...emptyMobileBill(), customerName, phone, payment: udhaar > 0 ? 'udhaar' : 'cash' }
  const sale = await makeMobileBill(
    shop,
    withAccessory(bill, products.make({ id: shop.products.rows[0].id, salePrice: 900 })),
  )
  expect(sale === undefined).toBe(isAsked)
})

test('udhaar under a part of a name goes on the khata that is pressed, with its number', async () => {
  const data = phoneShop()
  data.do.addCustomer({ name: 'Bilal Ahmed', phone: '0344-4444444' })
  data.do.saveProductEntry({ product: { name: 'Cover', stockQuantity: 1 } })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  vi.mocked(chooseOption).mockReset().mockResolvedValue('is Bilal Ahmed')
  const bill = { ...emptyMobileBill(), customerName: 'Bilal', payment: 'udhaar' }
  const sale = await makeMobileBill(shop, withAccessory(bill, { ...shop.products.rows[0], salePrice: 900 }))
  expect(sale).toMatchObject({ customerName: 'Bilal Ahmed', customerPhone: '0344-4444444', balanceDue: 900 })
  expect(shop.customers.rows).toMatchObject([{ balanceToGet: 900 }])
})

test.each(['udhaar', 'qist'])('more than a bill comes to is not taken unseen: %s', async (payment) => {
  const data = phoneShop()
  data.do.saveProductEntry({ product: { name: 'Cover', stockQuantity: 1 } })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  const cover = { ...shop.products.rows[0], salePrice: 900 }
  const bill = { ...emptyMobileBill(), customerName: 'Ali', phone: '0300-1111111', payment, paidNow: '1000' }
  await expect(makeMobileBill(shop, withAccessory(bill, cover))).rejects.toThrow('Udhaar wasool')
  // a few rupees are only rounded
  const sale = await makeMobileBill(shop, withAccessory({ ...bill, paidNow: '905' }, cover))
  expect(sale?.amountPaid).toBe(900)
})

test.each(['cash', 'bank'])('an Enter too many does not undo that the price has come by %s', async (method) => {
  const data = phoneShop()
  data.do.addCustomer({ name: 'Ali', balanceToGet: -1000 })
  data.do.saveProductEntry({ product: { name: 'Cover', stockQuantity: 1 } })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  vi.mocked(chooseOption).mockReset()
  const cover = { ...shop.products.rows[0], salePrice: 900 }
  await makeMobileBill(shop, withAccessory({ ...emptyMobileBill(), customerName: 'Ali', method }, cover))
  expect(chooseOption).toHaveBeenCalledWith(expect.objectContaining({ asksForChoice: true }))
})
