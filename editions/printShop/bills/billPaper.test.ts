import { expect, test, vi } from 'vitest'
import { runPrint } from '#documents/print/printing.ts'
import { printTextSlip } from '#documents/print/printTextSlip.ts'
import { testPrintShop } from '../testPrintShop.ts'
import { billPaper, showOrderBillMenu } from './billPaper.ts'

vi.mock('#documents/print/printTextSlip.ts')

test('every text of a bill names what leads from its lines to the total', async () => {
  const { khata, order } = await testPrintShop()
  const { slip, text } = billPaper(khata, await order(3_000, { disc: 100, taxPct: 17 }))
  for (const form of [slip?.('58mm'), text]) expect(form).toMatch(/Discount.*100\nTax 17%.*493\nT.*3,393\n/)
})

test('lines of any size add up, and only the total is in whole rupees', async () => {
  const { khata, order, lineOf } = await testPrintShop()
  const lines = [
    lineOf('Flex China', { l: 42, w: 22, su: 'in' }),
    lineOf('Flex China', { l: 22, w: 10, su: 'in', qty: 3, price: 140 }),
  ]
  const { receipt, slip, text } = billPaper(khata, await order(0, { lines }))
  expect(receipt.items.map(({ amountText }) => amountText)).toEqual(['179.67', '641.67'])
  expect([receipt.summaryRows[0][1], receipt.total]).toEqual([expect.stringMatching(/ 821\.34$/), 821])
  for (const form of [slip?.('58mm'), text]) expect(form).toMatch(/179\.67\n.*641\.67\n.*821\n/s)
})

test('the bill of an order that was just taken waits while the last one is printed', async () => {
  const { khata, order } = await testPrintShop()
  void khata.shop.prefs.set({ bt_design_receipt: false })
  void runPrint(khata.shop, () => new Promise((done) => setTimeout(done, 200)))
  await showOrderBillMenu(khata, await order(500), 'slip')
  expect(printTextSlip).toHaveBeenCalledOnce()
})
