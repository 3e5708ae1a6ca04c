import { expect, it } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { billLineOf } from '#core/sales/billLine.ts'
import { unitParts } from '#core/sales/cart/cartLine.ts'
import { testBill } from '#core/sales/checkout/testBill.ts'
import type { Sale } from '#core/sales/sale.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { mobileSettings } from '../settings/mobileSettings.ts'
import { phoneShop } from '../testPhoneShop.ts'
import { buildShopRecordBlock } from './shopCopy.ts'

it("the shop's own copy of a phone's bill counts no GST as profit", async () => {
  const shop = phoneShop('general')
  shop.takeIn(undefined, { imei: '1' })
  shop.do.upsertDoc(mobileSettings.write({ shopProfit: true }, mobileSettings.prefix))
  const lines = unitParts({ product: shop.model(), quantity: 1, wholesale: false }, [shop.unit('1')!]).map(billLineOf)
  const sale = shop.do.checkout(testBill('sale', [], { lines, discount: 50, gst: 207 })) as Sale
  const page = new ShopController(localLink(shop.store), {} as Ports)
  await page.readLists().all
  const copy = buildShopRecordBlock(page, sale)
  expect(copy?.pairs.at(-1)).toEqual(['Munafa', expect.stringMatching(/\b150$/)])
})
