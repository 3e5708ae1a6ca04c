/*
 * Plays repairs, sales and returns through a test shop whose clock is moved by hand, then builds
 * the report for a tiny period around each event. The times are noted while the events happen, and
 * the reports are made afterwards from the final state, which shows that later events leave
 * earlier periods as they were.
 */
import { expect, it } from 'vitest'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { localLink } from '#core/database/localLink.ts'
import { sales } from '#core/sales/sale.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { summarizeMobileDay } from '../closing/mobileDay.ts'
import { repairJobs } from '../repairs/repairJob.ts'
import { phoneShop } from '../testPhoneShop.ts'
import { mobileReportSections } from './mobileReports.ts'

it("a technician's repairs bring in what the shop's repairs do, also when the advance was paid a month earlier or goes back", async () => {
  const shop = phoneShop()
  const fields = { model: 'Nova 5', technician: 'Waqas', charges: 2000, partsCost: 400, advance: 500 }
  shop.do.saveRepairJob({ uid: 'j', fields, advanceSaleUid: 'a' })
  const advanceAt = shop.source.time
  // Forty days put the delivery in a later month than the advance.
  shop.source.time += 40 * 86_400_000
  shop.do.deliverRepairJob({ uid: 'j', fields: {} }, { saleUid: 'd', paidNow: 0, onUdhaar: false })
  const deliveredAt = shop.source.time
  shop.source.time += 40 * 86_400_000
  // This job has an advance and no charges yet, so its return can be seen apart from a delivery.
  const open = { ...fields, charges: 0, partsCost: 0, advance: 300 }
  shop.do.saveRepairJob({ uid: 'k', fields: open, advanceSaleUid: 'b' })
  const openedAt = shop.source.time
  shop.source.time += 86_400_000
  // Returns take the bill's id, while the test knows the bills by uid.
  const idOf = (uid: string) => shop.tx((tx) => tx.find(sales, 'uid', uid)!.id)
  shop.do.returnBill(idOf('b'))
  const paidBackAt = shop.source.time
  shop.source.time += 86_400_000
  shop.do.returnBill(idOf('d'))
  const page = new ShopController(localLink(shop.store), {} as Ports)
  // The summary and the sections are built without awaiting, so the lists must be there first.
  await page.readLists().all
  const jobs = shop.tx((tx) => liveDocs(tx, repairJobs))
  const repairsAt = (time: number) => {
    const period = { start: time - 1, end: time + 1 }
    const day = summarizeMobileDay(page, period)
    const section = mobileReportSections(page, day, period, [], jobs).find(({ title }) => title?.startsWith('Repair'))
    // The section has to agree with the day's summary, which reaches the same amounts another way.
    expect(section?.rows).toEqual([['Waqas', 1, day.repairSale, day.repairProfit]])
    return [day.repairSale, day.repairProfit]
  }
  // The charges of 2000 come in as 500 and 1500. The parts cost of 400 falls on the delivery, so
  // its profit is 1500 − 400 = 1100. Returns take off the same amounts on their own day.
  expect([advanceAt, deliveredAt, openedAt, paidBackAt, shop.source.time].map(repairsAt)).toEqual([
    [500, 500],
    [1500, 1100],
    [300, 300],
    [-300, -300],
    [-1500, -1100],
  ])
})

it('a model that comes back in the next month stays sold in the last one', async () => {
  const shop = phoneShop()
  shop.takeIn(undefined, { imei: '111' }, { imei: '222' })
  shop.sell({
    units: [
      { uid: '111', price: 1200 },
      { uid: '222', price: 1300 },
    ],
  })
  const soldAt = shop.source.time
  shop.source.time += 40 * 86_400_000
  shop.do.returnBill(shop.tx((tx) => tx.find(sales, 'uid', 'sale')!.id))
  const page = new ShopController(localLink(shop.store), {} as Ports)
  await page.readLists().all
  const sold = [soldAt, shop.source.time].map((time) => {
    const period = { start: time - 1, end: time + 1 }
    const day = summarizeMobileDay(page, period)
    return mobileReportSections(page, day, period, [], []).find(({ title }) => title?.startsWith('Model'))?.rows
  })
  // 1200 + 1300 = 2500, with 500 of it profit. The return shows as minus two phones in its own
  // period and leaves the first period alone.
  expect(sold).toEqual([[['Nova 5', 2, 2500, 500]], [['Nova 5', -2, -2500, -500]]])
})
