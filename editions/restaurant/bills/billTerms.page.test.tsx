import { useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { ShopController } from '#core/shop/ShopController.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { restaurantOrders } from '../orders/order.ts'
import { useBillTerms, withTypedTerms } from './billTerms.ts'

const order = restaurantOrders.make({ status: 'open', discount: 5 }, 'order_1')
const keepBillTerms = vi.fn(async () => order)
const shop = { docs: { get: () => order }, calls: () => ({ keepBillTerms }) } as unknown as ShopController

function Terms() {
  const terms = useBillTerms(order)
  const [answer, setAnswer] = useState('')
  const print = async () => setAnswer((await withTypedTerms(shop, terms)) ? 'printed' : 'refused')
  return (
    <>
      <NumberField label="Discount" value={terms.discount} onChange={terms.setDiscount} />
      <button type="button" onClick={print}>{`Print ${answer}`}</button>
    </>
  )
}

test('a discount that is no number goes on no paper', async () => {
  onTestFinished(showInFrame(<Terms />))
  await page.getByLabelText('Discount').fill('5k')
  const button = page.getByRole('button', { name: 'Print' })
  await button.click()
  await expect.element(button).toHaveTextContent(/refused|printed/)
  expect(button.element().textContent).toBe('Print refused')
  expect(keepBillTerms).not.toHaveBeenCalled()
})
