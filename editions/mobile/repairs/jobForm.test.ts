import { expect, it, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { accepted } from '#core/database/refusal.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { mobileCalls } from '../phoneShop.ts'
import { phoneShop } from '../testPhoneShop.ts'
import { jobInput, jobValues, openDelivery } from './jobForm.tsx'

vi.mock('#kit/overlays/openForm.tsx')

it.each([
  [true, 500, 0],
  [false, 2000, -1500],
])('who has 1,500 in advance pays his repair with it only on udhaar: %s', async (onUdhaar, amountPaid, balance) => {
  const { do: press, store } = phoneShop()
  press.addCustomer({ name: 'Ali', balanceToGet: -1500 })
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  const taken = { ...jobValues(), customerName: 'Ali', model: 'Nova 5', charges: '2000' }
  const { job } = accepted(await mobileCalls(shop).saveRepairJob(jobInput(taken)))
  const typed = { onUdhaar, paidNow: '500' }
  vi.mocked(openForm).mockImplementation(async ({ values, save }) =>
    (await save({ ...values, ...typed })) ? undefined : values,
  )
  const values = jobValues(job)
  expect(await openDelivery(shop, job, values, values)).toMatchObject({ amountPaid })
  expect(shop.customers.rows[0].balanceToGet).toBe(balance)
})
