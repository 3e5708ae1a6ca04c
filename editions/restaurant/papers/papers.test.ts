/*
 * Checks the text slips, the receipt data and the choice of printer. Orders are made in a test
 * restaurant, and `openDevice` then opens a shop on the same store, so the papers are built from
 * what was really saved.
 */
import { expect, test, vi } from 'vitest'
import { printJob } from '#documents/print/printJob.ts'
import { openDevice } from '#tests/openDevice.ts'
import { testRestaurant } from '../testRestaurant.ts'
import { restaurantBillReceipt } from './billReceipt.ts'
import { routePrint, savePrinterChoices } from './routePrint.ts'
import { billSlipText, riderSlipText } from './slipTexts.ts'

// Replaced by a mock, so that printing on this device can be counted without a printer.
vi.mock('#documents/print/printJob.ts', () => ({ printJob: vi.fn() }))

test('a bill on narrow paper keeps every word and amount inside its 32 columns', async () => {
  const restaurant = testRestaurant()
  restaurant.do.saveRestaurantSettings({ taxPct: 7.5, paperMm: 55 })
  const lines = [restaurant.line('Chicken Tikka', 1, 'Medium'), restaurant.line('Chicken Tikka', 1, 'Medium')]
  // Two pizzas at 1,200 make 2,400, the tax of 7.5% adds 180, and 3,000 - 2,580 leaves 420 in
  // change.
  const paid = restaurant.pay(restaurant.order(lines).order, { received: 3000 })
  const shop = await openDevice(restaurant.store, '')
  const text = billSlipText(shop, paid).split('\n')
  expect(Math.max(...text.map(({ length }) => length))).toBe(32)
  const words = text.join(' ').replace(/ +/g, ' ')
  for (const part of ['2 x Chicken Tikka Pizza (Medium) 2,400', 'Tax 7.5% 180', 'Change (wapsi) 420'])
    expect(words).toContain(part)
  expect(riderSlipText(shop, paid)).toMatch(/1,200\n-+\nTax 7.5% +180\n/)
})

test('the paper of a bill that was paid back asks for nothing', async () => {
  const restaurant = testRestaurant()
  const { order } = restaurant.order([restaurant.line('Zinger')])
  restaurant.pay(order)
  restaurant.do.payBackOrder(order.uid, '')
  const shop = await openDevice(restaurant.store, '')
  const receipt = restaurantBillReceipt(shop, restaurant.stored(order.uid), [{ no: order.no, round: 1 }])
  expect(receipt).toMatchObject({ title: 'BILL (CANCELLED)', paidRows: [['Wapas diye (Cash)', 'Rs 650']] })
  expect(billSlipText(shop, restaurant.stored(order.uid))).toContain('Wapas diye (Cash)')
})

// Each row gives the role, the PC's answer, the messages shown and the number of local prints. An
// answer with text is an error, and the slip is then printed here; undefined means that the PC
// printed it.
test.each([
  ['client', 'Unknown action.', ['PC printer: Unknown action.\nSlip isi device se print ho rahi hai.'], 1],
  ['client', undefined, ['KOT print ho gaya (PC printer)'], 0],
  ['off', undefined, [], 1],
])('a ticket for the PC printer, as %s with the answer %s', async (role, answer, said, printedHere) => {
  // The mock is shared by the three cases and would carry its calls over.
  vi.mocked(printJob).mockClear()
  const shop = await openDevice(testRestaurant().store, '')
  const told: string[] = []
  const tell = (text: string) => told.push(text)
  // Notices and warnings go into one list, so their order is checked as well.
  Object.assign(shop.ports, { notice: tell, warn: tell, lan: { role, forwardPrint: async () => answer } })
  await savePrinterChoices(shop, { viaPc: '1' })
  await routePrint(shop, { kind: 'kot', title: 'KOT 1-1', text: '1 x Naan', done: 'KOT print ho gaya' })
  expect(told).toEqual(said)
  expect(printJob).toHaveBeenCalledTimes(printedHere)
})
