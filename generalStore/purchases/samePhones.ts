import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { type PurchaseKind, purchaseBills } from '#core/purchases/purchaseBill.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { dateText } from '#kit/formats/dateText.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'

interface Bought {
  /** the products' uids */
  goods: readonly string[]
  /** none when nobody was typed */
  supplierUid: string | undefined
}

/** How phones came in before, and what to do when they are the same ones. */
const ways: Partial<Record<PurchaseKind, string>> = {
  bill: '"Pehle se hai" chunein',
  imei: 'is bill se hata dein',
}

/**
 * Phones and laptops come in by their numbers, or with other goods on their supplier's bill. Those that came one way lately come
 * the other way, too: stock and debt would double.
 */
export function samePhones(
  shop: ShopController,
  { goods, supplierUid }: Bought,
  before: 'bill' | 'imei',
): Doubt | undefined {
  const since = Date.now() - 7 * dayLength
  const lately = shop.docs
    .of(purchaseBills)
    .rows.filter(({ kind, at }) => ways[kind] && at > since)
    .filter((bill) => supplierUid === undefined || bill.supplierUid === supplierUid)
    .flatMap((bill) => bill.lines.map((line) => ({ ...bill, line })))
  // who has bought some the other way since was asked then
  const found = goods
    .map((uid) => lately.findLast(({ line }) => uid !== '' && line.u === uid))
    .find((last) => last?.kind === before)
  if (!found) return undefined
  const came = dotted(`${found.line.n} x ${quantityText(found.line.q)}`, found.supplierName, dateText(found.at))
  return {
    title: 'Ye mobile pehle se darj hain',
    text: `${came}\n\nYe wohi hain to ${ways[before]}, warna stock aur khata dugna ho jaye ga.`,
    yes: 'Ye alag mobile hain',
  }
}
