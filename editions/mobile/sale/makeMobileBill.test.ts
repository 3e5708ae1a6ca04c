import { expect, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { phoneShop } from '../testPhoneShop.ts'
import { makeMobileBill } from './makeMobileBill.ts'
import { emptyMobileBill, withAccessory } from './mobileBill.ts'

vi.mock('#kit/overlays/confirm.tsx')

test.each([
  ['a bill below cost is asked about', 900, true, 900],
  ['who goes back stores none', 900, false, undefined],
  ['any other is made at once', 1000, false, 1000],
])('%s', async (_what, salePrice, agrees, total) => {
  const data = phoneShop()
  data.do.saveProductEntry({ product: { name: 'Cover', purchasePrice: 950, stockQuantity: 1 } })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  vi.mocked(confirm).mockReset().mockResolvedValue(agrees)
  const bill = withAccessory(emptyMobileBill(), { ...shop.products.rows[0], salePrice })
  expect((await makeMobileBill(shop, bill))?.grandTotal).toBe(total)
})
