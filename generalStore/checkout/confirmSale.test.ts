import { expect, test, vi } from 'vitest'
import { products } from '#core/products/product.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { agreesToLineRates } from './confirmSale.ts'

vi.mock('#kit/overlays/confirm.tsx')

test('who sells a little below cost is asked once, or never when it was bargained, and still about a lost digit', async () => {
  const product = products.make({ name: 'Sugar', purchasePrice: 50, salePrice: 45 })
  const agrees = (rate?: number) => agreesToLineRates([{ product, quantity: 2, wholesale: false, rate }])
  vi.mocked(confirm).mockResolvedValue(false)
  expect([await agrees(40), await agrees()]).toEqual([true, false])
  vi.mocked(confirm).mockResolvedValueOnce(true)
  expect([await agrees(), await agrees(), await agrees(6)]).toEqual([true, true, false])
})
