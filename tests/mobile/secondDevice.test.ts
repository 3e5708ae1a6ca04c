/*
 * Checks that a phone shop's records stay the same across devices. `work` makes one set of deals,
 * and `books` boils a device's records down to a few figures to compare. The first test compares
 * copies of those deals; the second changes one plan on two devices while they are apart.
 */
import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { installmentPlans } from '#core/khata/installmentPlan.ts'
import { planState } from '#core/khata/planFigures.ts'
import { imeiUnits, unitStock } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { summarizeMobileDay, totalProfit } from '#editions/mobile/closing/mobileDay.ts'
import { mobileCalls } from '#editions/mobile/phoneShop.ts'
import { emptyMobileBill, phoneSaleInput, withUnit } from '#editions/mobile/sale/mobileBill.ts'
import { saleCnicOf } from '#editions/mobile/sale/shopCopy.ts'
import { threeDevices } from '../threeDevices.ts'

/** Two phones on udhaar; one goes for 1,500 on installments against a phone of 200, and 300 come in. */
async function work(shop: ShopController): Promise<void> {
  const calls = mobileCalls(shop)
  const phone = { model: 'Nova 5', purchasePrice: 1000, supplier: 'Bashir', supplierUdhaar: 1000 }
  accepted(
    await calls.stockImeiUnits(
      [
        { ...phone, uid: 'a', imei: '1', photos: { cnic1: 'data:image/jpeg;base64,AA' } },
        { ...phone, uid: 'b', imei: '2' },
      ],
      'bill',
    ),
  )
  const typed = {
    customerName: 'Ali',
    payment: 'qist',
    hasExchange: true,
    oldModel: 'Nova 2',
    oldImei: '3',
    oldPrice: '200',
    cnic: '36302',
  }
  // Reads unit `a` from the stock, so the stocking has to come first. The bill's uid `sale` gives
  // the plan its key `qist_sale`.
  const bill = withUnit({ ...emptyMobileBill(), ...typed, uid: 'sale' }, shop.docs.get(imeiUnits, 'a')!, '1500')
  accepted(await calls.sellImeiUnits(phoneSaleInput(bill, false)))
  accepted(await calls.receiveInstallment('qist_sale', Date.now(), 300))
}

async function books(shop: ShopController) {
  await shop.until(() => shop.sales.loaded && shop.saleItems.loaded && shop.expenses.loaded)
  // The span starts at 0 because the second test stamps its installments 1 and 2, which no present
  // day would include.
  const day = summarizeMobileDay(shop, { start: 0, end: Number.MAX_SAFE_INTEGER })
  return {
    stock: ['count', 'cost'].map((key) => shop.tallies.get(unitStock.totals, key)),
    khatas: [shop.customers.rows[0].balanceToGet, shop.suppliers.rows[0].balanceToGive],
    plan: planState(shop, shop.docs.get(installmentPlans, 'qist_sale')!).remaining,
    day: [day.cashInHand, totalProfit(day)],
    papers: [saleCnicOf(shop, 'sale'), (await mobileCalls(shop).imeiTagsOf('a')).length],
  }
}

test("a phone shop's books reach a second device, and come back from a backup", async () => {
  const [first, second, restored] = await threeDevices('mobile', work)
  // Stock is phone `b` at 1,000 and the old one at 200. Ali owes 1,500 − 200 − 300 = 1,000, Bashir
  // gets 2 × 1,000. The profit of 500 counts in full, though only 300 came in.
  const expected = { stock: [2, 1200], khatas: [1000, 2000], plan: 1000, day: [300, 500], papers: ['36302', 1] }
  for (const shop of [first, second, restored]) await expect.poll(() => books(shop)).toEqual(expected)
  // The uid is new, but the IMEI is that of phone `b`, which this device knows only from the first
  // one's work.
  const again = await mobileCalls(second).stockImeiUnits([{ uid: 'c', imei: '2', model: 'Nova 5', purchasePrice: 1 }])
  expect(again).toEqual({ refused: '2 pehle se stock mein hai.' })
})

test('two devices that each take an installment before they sync keep both', async () => {
  const [first, second] = await threeDevices('mobile', work)
  const taken = await Promise.all([
    mobileCalls(first).receiveInstallment('qist_sale', 1, 100),
    mobileCalls(second).receiveInstallment('qist_sale', 2, 250),
  ])
  expect(taken).toEqual([undefined, undefined])
  // The first device goes twice, since its first run comes before the second has passed on its
  // 250. Then 1,000 − 350 = 650 is owed, and cash is 300 + 350 = 650.
  for (const shop of [first, second, first]) await syncNow(shop)
  for (const shop of [first, second])
    await expect.poll(() => books(shop)).toMatchObject({ khatas: [650, 2000], plan: 650, day: [650, 500] })
  // entered by mistake: the one and, later, the other
  await mobileCalls(first).deleteInstallment('qist_sale', 1)
  await syncNow(first)
  // This installment was taken on the second device; its time, 2, picks it out here.
  await mobileCalls(first).deleteInstallment('qist_sale', 2)
  for (const shop of [first, second, first]) await syncNow(shop)
  for (const shop of [first, second])
    await expect.poll(() => books(shop)).toMatchObject({ khatas: [1000, 2000], plan: 1000, day: [300, 500] })
})
