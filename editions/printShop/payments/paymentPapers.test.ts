/*
 * Checks that a receipt counts the orders before its payment and not those after it.
 */
import { expect, test } from 'vitest'
import { testPrintShop } from '../testPrintShop.ts'
import { customerPaymentReceipt } from './paymentPapers.ts'

test('the receipt of an older payment tells what was owed then', async () => {
  const { khata, source, order, pay } = await testPrintShop()
  await order(3_000)
  source.time++
  const payment = await pay(1_000)
  source.time++
  await order(5_000)
  // 3,000 less 1,000 leaves 2,000; today's balance would be 7,000.
  expect(customerPaymentReceipt(khata, payment)).toMatchObject({
    summaryRows: [['Pichla baqi', 'Rs 3,000']],
    dueRow: ['BAQI', 'Rs 2,000'],
  })
})
