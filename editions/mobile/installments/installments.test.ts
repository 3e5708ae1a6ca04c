import { expect, it } from 'vitest'
import { liveDoc } from '#core/database/documents/documents.ts'
import { localLink } from '#core/database/localLink.ts'
import { installmentPlans } from '#core/khata/installmentPlan.ts'
import { billNow } from '#core/khata/openBills.ts'
import { customers } from '#core/khata/party.ts'
import { planStates } from '#core/khata/planFigures.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { mobileCalls } from '../phoneShop.ts'
import { phoneShop } from '../testPhoneShop.ts'

/** Ali owes 900 on a plan of three months for a phone, and perhaps more. */
async function shopWithPlan({ udhaar = 0 } = {}) {
  const shop = phoneShop()
  shop.takeIn(undefined, { imei: '1' }, { imei: '2' })
  if (udhaar > 0) shop.sell({ uid: 'before', units: [{ uid: '2', price: udhaar }], onUdhaar: true })
  const plan = { months: 3, cnic: '', guarantor: '' }
  shop.sell({ units: [{ uid: '1', price: 1300 }], onUdhaar: true, paidNow: 400, plan })
  const page = new ShopController(localLink(shop.store), {} as Ports)
  await page.readLists().all
  const { id } = shop.tx((tx) => tx.find(customers, 'name', 'Ali'))!
  return {
    ...shop,
    page,
    payInKhata: async (amount: number) =>
      page.db.receiveCustomerPayment({ uid: `p${amount}`, customerId: id, amount, note: '' }),
    open: () => [shop.owes(), planStates(page).get('qist_sale')!.remaining],
    bills: () => Object.fromEntries(page.sales.rows.map((sale) => [sale.uid, billNow(page, sale).balanceDue])),
  }
}

it('what a customer pays in his khata counts for his plan, until it is taken back', async () => {
  const shop = await shopWithPlan()
  await shop.payInKhata(600)
  expect(shop.open()).toEqual([300, 300])
  expect(planStates(shop.page).get('qist_sale')).toMatchObject({ paidCount: 2, paid: 600, payments: [{ amount: 600 }] })
  expect(shop.do.receiveInstallment('qist_sale', 1, 301)).toEqual({ refused: 'Raqam baqi (300) se zyada hai.' })
  await shop.page.db.deleteCustomerPayment('rp_p600')
  expect(shop.open()).toEqual([900, 900])
})

it('pays the plan before the other udhaar', async () => {
  const shop = await shopWithPlan({ udhaar: 500 })
  await shop.payInKhata(800)
  expect(shop.open()).toEqual([600, 100])
  expect(shop.bills()).toEqual({ sale: 100, before: 500 })
  await shop.payInKhata(300)
  expect(shop.open()).toEqual([300, 0])

  const cover = { productId: 0, productUid: '', productName: 'Cover', quantity: 1, purchasePrice: 0 }
  await shop.page.db.completeExchange({
    ...{ uid: 'after', oldSaleId: shop.page.sales.byUid('sale')!.id, returned: {}, refundMode: 'cash' },
    ...{ newLines: [{ ...cover, salePrice: 100, totalPrice: 100 }], onKhata: true, paidNow: 0 },
  })
  expect(shop.open()).toEqual([400, 100])
  expect(shop.bills()).toEqual({ after: 100, sale: 0, before: 300 })
})

it('a plan takes no more than its customer owes', async () => {
  const shop = await shopWithPlan()
  const { id } = shop.page.customers.rows[0]
  await shop.page.db.updateCustomer(id, {}, -700)
  expect(shop.open()).toEqual([200, 200])
  expect(shop.do.receiveInstallment('qist_sale', 1, 300)).toHaveProperty('refused')
  expect(shop.do.receiveInstallment('qist_sale', 1, 200)).toBeUndefined()
  expect(shop.owes()).toBe(0)
})

it('an installment that was a mistake is owed again, also where an older list of payments comes back', async () => {
  const shop = await shopWithPlan()
  const calls = mobileCalls(shop.page)
  await calls.receiveInstallment('qist_sale', 1, 300)
  await calls.receiveInstallment('qist_sale', 2, 200)
  const { payments } = shop.tx((tx) => liveDoc(tx, installmentPlans, 'qist_sale'))!
  await calls.deleteInstallment('qist_sale', 1)
  await calls.deleteInstallment('qist_sale', 1)
  expect(shop.open()).toEqual([700, 700])
  await shop.page.db.upsertDoc(installmentPlans.write({ payments }, 'qist_sale'))
  expect(shop.open()).toEqual([700, 700])
})

it('an installment of a customer who was deleted since is nothing to his namesake', async () => {
  const shop = await shopWithPlan()
  const calls = mobileCalls(shop.page)
  await calls.receiveInstallment('qist_sale', 1, 900)
  await shop.page.db.deleteCustomer(shop.page.customers.rows[0].id)
  await shop.page.db.addCustomer({ name: 'Ali' })
  await calls.deleteInstallment('qist_sale', 1)
  expect(shop.open()).toEqual([0, 900])
  await calls.receiveInstallment('qist_sale', 2, 900)
  expect(shop.open()).toEqual([0, 0])
})

it('a plan that its customer paid in part by an advance stays paid when he is deleted', async () => {
  const shop = await shopWithPlan()
  const { id } = shop.page.customers.rows[0]
  const calls = mobileCalls(shop.page)
  await shop.page.db.updateCustomer(id, {}, -700)
  await calls.receiveInstallment('qist_sale', 1, 200)
  await shop.page.db.deleteCustomer(id)
  expect(shop.open()).toEqual([undefined, 0])
  await calls.deleteInstallment('qist_sale', 1)
  expect(shop.open()).toEqual([undefined, 200])
})

it('a plan has the name and number of its customer as they were corrected since', async () => {
  const { page } = await shopWithPlan()
  const { id } = page.customers.rows[0]
  const named = () => planStates(page).get('qist_sale')!
  expect([named().plan.customerName, named().plan.phone]).toEqual(['Ali', '0300'])
  await page.db.updateCustomer(id, { name: 'Ali Khan', phone: '0301-7654321' })
  expect([named().plan.customerName, named().plan.phone]).toEqual(['Ali Khan', '0301-7654321'])
})
