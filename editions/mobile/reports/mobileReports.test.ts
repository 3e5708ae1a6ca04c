import { expect, it } from 'vitest'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { localLink } from '#core/database/localLink.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { summarizeMobileDay } from '../closing/mobileDay.ts'
import { repairJobs } from '../repairs/repairJob.ts'
import { phoneShop } from '../testPhoneShop.ts'
import { mobileReportSections } from './mobileReports.ts'

it("a technician's repairs bring in what the shop's repairs do, also when the advance was paid a month earlier", async () => {
  const shop = phoneShop()
  const fields = { model: 'Nova 5', technician: 'Waqas', charges: 2000, partsCost: 400, advance: 500 }
  shop.do.saveRepairJob({ uid: 'j', fields, advanceSaleUid: 'a' })
  const advanceAt = shop.source.time
  shop.source.time += 40 * 86_400_000
  shop.do.deliverRepairJob({ uid: 'j', fields: {} }, { saleUid: 'd', paidNow: 0, onUdhaar: false })
  const page = new ShopController(localLink(shop.store), {} as Ports)
  await page.readLists().all
  const jobs = shop.tx((tx) => liveDocs(tx, repairJobs))
  const repairsAt = (time: number) => {
    const period = { start: time - 1, end: time + 1 }
    const day = summarizeMobileDay(page, period)
    const section = mobileReportSections(page, day, period, [], jobs).find(({ title }) => title?.startsWith('Repair'))
    expect(section?.rows).toEqual([['Waqas', 1, day.repairSale, day.repairProfit]])
    return [day.repairSale, day.repairProfit]
  }
  expect([repairsAt(advanceAt), repairsAt(shop.source.time)]).toEqual([
    [500, 500],
    [1500, 1100],
  ])
})
