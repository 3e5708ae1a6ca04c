import { roundMoney } from '../../formats/rounding.ts'
import { moneyText } from '../../receipts/receipt.ts'
import { exchangedUnitBack, exchangedUnitOf } from '../../serials/exchangedUnit.ts'
import { imeiUnits } from '../../serials/imeiRecord.ts'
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
  const phone = exchangedUnitOf(shop.docs.of(imeiUnits).where('source', 'tradein'), sale)
  const isHere = phone?.status === 'stock'
  const toGive = roundMoney(cash - (isHere ? phone.paidCash : 0))
  return [
    toGive > 0 ? `Customer ko cash wapas dein: ${money(toGive)}` : '',
    isHere ? exchangedUnitBack(phone) : '',
    bank > 0 ? `Bank / wallet se wapas karein: ${money(bank)}` : '',
    note > 0 ? `Credit Note ${extras?.cnUsed} par wapas: ${money(note)}` : '',
    sale.balanceDue > 0 ? `Customer ka udhaar kam hoga: ${money(sale.balanceDue)}` : '',
  ].filter(Boolean)
}
