import { expect, test } from 'vitest'
import { testPrintShop } from '../testPrintShop.ts'
import { billPaper } from './billPaper.ts'

test('every text of a bill names what leads from its lines to the total', async () => {
  const { khata, order } = await testPrintShop()
  const { slip, text } = billPaper(khata, await order(3_000, { disc: 100, taxPct: 17 }))
  for (const form of [slip?.('58mm'), text]) expect(form).toMatch(/Discount.*100\nTax 17%.*493\nT.*3,393\n/)
})
