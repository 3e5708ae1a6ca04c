import { moneyText } from '../../receipts/receipt.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { billAddOns, billAddOnsUid } from '../billAddOns.ts'
import { paidParts } from '../billFigures.ts'
import type { Sale } from '../sale.ts'
import { saleExtras, saleExtrasUid } from '../saleExtras.ts'

/** What the customer gets back for a whole bill, a line for each way in which he had paid. */
export function moneyBackLines(shop: ShopController, sale: Sale): string[] {
  const money = (amount: number) => moneyText(shop.prefs.currencySymbol, amount, { exact: true })
  const extras = shop.docs.get(saleExtras, saleExtrasUid(sale.uid))
  const pays = shop.docs.get(billAddOns, billAddOnsUid(sale.uid))?.pays
  const { cash, bank, note } = paidParts(sale, pays, extras?.cnAmt)
  return [
    cash > 0 ? `Customer ko cash wapas dein: ${money(cash)}` : '',
    bank > 0 ? `Bank / wallet se wapas karein: ${money(bank)}` : '',
    note > 0 ? `Credit Note ${extras?.cnUsed} par wapas: ${money(note)}` : '',
    sale.balanceDue > 0 ? `Customer ka udhaar kam hoga: ${money(sale.balanceDue)}` : '',
  ].filter(Boolean)
}
