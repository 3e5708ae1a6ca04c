import { expect, it } from 'vitest'
import type { ShopController } from '#core/shop/ShopController.ts'
import { jobSlips, readyText, receivedText } from './jobSlip.ts'
import { repairJobs } from './repairJob.ts'

it("shows the unlock codes on the shop's copy alone", async () => {
  const shop = {
    prefs: { businessName: '', paperSize: '58mm', currencySymbol: 'Rs' },
    docs: { get: () => undefined },
  } as unknown as ShopController
  const job = repairJobs.read({
    collection: 'repairs',
    uid: 'j',
    updatedAt: 0,
    data: { jobNo: '1', pin: 'secret', pattern: '1-5-9', checks: { Mic: 'bad' } },
  })
  const [customers, own] = jobSlips(shop, job).map(({ receipt, text }) => [JSON.stringify(receipt), text()])
  for (const form of own) expect(form).toMatch(/Pattern: 1 > 5 > 9.*PIN \/ password: secret.*Kharab \(pehle se\): Mic/s)
  expect([...customers, receivedText(shop, job), readyText(shop, job)].join()).not.toMatch(/secret|Pattern/)
})
