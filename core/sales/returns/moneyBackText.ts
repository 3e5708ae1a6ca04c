import { roundMoney } from '../../formats/rounding.ts'
import { buyerOf } from '../../khata/openBills.ts'
import { moneyText } from '../../receipts/receipt.ts'
import { exchangedUnitBack, exchangedUnitOf } from '../../serials/exchangedUnit.ts'
import { imeiUnits } from '../../serials/imeiRecord.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { billAddOns, billAddOnsUid } from '../billAddOns.ts'
import { waysBack } from '../billFigures.ts'
import type { Sale } from '../sale.ts'
import { saleExtras, saleExtrasUid } from '../saleExtras.ts'

/** What the customer has paid of a bill's udhaar since: when the goods come back, it is an advance in his khata. */
function paidOnKhata(shop: ShopController, sale: Sale): number {
  const customer = buyerOf(shop, sale)
  return customer ? Math.max(roundMoney(sale.balanceDue - Math.max(customer.balanceToGet, 0)), 0) : 0
}

/** How the money for a whole bill goes back, and the phone that was given for it, if the shop still has it. */
export function paidWays(shop: ShopController, sale: Sale) {
  const extras = shop.docs.get(saleExtras, saleExtrasUid(sale.uid))
  const pays = shop.docs.get(billAddOns, billAddOnsUid(sale.uid))?.pays
  const given = exchangedUnitOf(shop.docs.of(imeiUnits).where('source', 'tradein'), sale)
  const phone = given?.status === 'stock' ? given : undefined
  return { ...waysBack(sale, pays, extras, phone), noteCode: extras?.cnUsed || extras?.exNote, phone }
}

/** What the customer gets back for a whole bill, a line for each way in which he had paid. */
export function moneyBackLines(shop: ShopController, sale: Sale): string[] {
  const money = (amount: number) => moneyText(shop.prefs.currencySymbol, amount, { exact: true })
  const { cash, bank, note, noteCode, phone } = paidWays(shop, sale)
  const advance = paidOnKhata(shop, sale)
  const owed = roundMoney(sale.balanceDue - advance)
  return [
    cash > 0 ? `Customer ko cash wapas dein: ${money(cash)}` : '',
    phone ? exchangedUnitBack(phone) : '',
    bank > 0 ? `Bank / wallet se wapas karein: ${money(bank)}` : '',
    note > 0 ? `Credit Note ${noteCode} par wapas: ${money(note)}` : '',
    owed > 0 ? `Customer ka udhaar bhi kam ho jayega: ${money(owed)}` : '',
    advance > 0 ? `Customer ke khate mein jama hoga (advance): ${money(advance)}` : '',
  ].filter(Boolean)
}
