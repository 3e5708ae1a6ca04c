import { installmentPlans } from '#core/khata/installmentPlan.ts'
import { filledRows, type LabelValue, moneyText } from '#core/receipts/receipt.ts'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { ShopCopyBlock } from '#documents/print/printBill.ts'
import { numberWord } from '../phoneShop.ts'
import { mobileFeatures } from '../settings/mobileSettings.ts'
import { saleCnics } from './phoneSale.ts'

/** The buyer's CNIC as it was noted at the counter, or on the sale's installment plan. */
export const saleCnicOf = (shop: ShopController, saleUid: string): string =>
  shop.docs.get(saleCnics, saleCnics.keyOf(saleUid))?.cnic ||
  (shop.docs.of(installmentPlans).where('saleUid', saleUid)[0]?.cnic ?? '')

export const shopRecordTitle = 'DUKAAN RECORD'

/** What the shop's own copy of a phone's bill adds. None where one copy is printed. */
export const buildShopRecordBlock: ShopCopyBlock = (shop, sale) => {
  const { saleCopies, shopProfit } = mobileFeatures(shop)
  const units = sale.uid ? shop.docs.of(imeiUnits).where('saleUid', sale.uid) : []
  if (saleCopies < 2 || units.length === 0) return undefined
  const amount = (value: number) => (shopProfit ? moneyText(shop.prefs.currencySymbol, value) : '')
  const pairs = filledRows([
    ['Customer CNIC', saleCnicOf(shop, sale.uid)],
    ...units.map((unit): LabelValue => [numberWord(shop), unit.imei]),
    ['Khareed', amount(sale.totalCost)],
    ['Munafa', amount(sale.totalProfit)],
  ])
  return { title: shopRecordTitle, pairs, lines: [] }
}
