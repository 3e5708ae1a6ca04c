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

test('the bill of an order that was just taken waits while the last one is printed', async () => {
  const { khata, order } = await testPrintShop()
  void khata.shop.prefs.set({ bt_design_receipt: false })
  void runPrint(khata.shop, () => new Promise((done) => setTimeout(done, 200)))
  await showOrderBillMenu(khata, await order(500), 'slip')
  expect(printTextSlip).toHaveBeenCalledOnce()
})
