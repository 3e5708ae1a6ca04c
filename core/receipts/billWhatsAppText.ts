import { formatDate } from '../formats/dates.ts'
import { quantityText } from '../formats/numberText.ts'
import { paperName } from '../sales/billLine.ts'
import { isWalkInName, type Sale, type SaleItem } from '../sales/sale.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { kindOf } from '../shop/shopOptions.ts'
import { billOnPaper } from './billOnPaper.ts'
import { moneyText, usualThanks } from './receipt.ts'
import { billAddOnLines, khataLines, saleExtraLines } from './saleReceipt.ts'

/** A stored bill as a message: WhatsApp shows what stands between stars in bold. */
export function billWhatsAppText(shop: ShopController, stored: Sale, items: readonly SaleItem[]): string {
  const sale = billOnPaper(shop, stored)
  const own = { businessType: kindOf(shop) }
  const money = (amount: number) => moneyText(shop.prefs.currencySymbol, amount, { exact: true })
  const lines = [
    shop.prefs.businessName !== '' && `*${shop.prefs.businessName}*`,
    `Bill #${sale.billNumber} • ${formatDate(sale.timestamp, 'dd MMM yyyy hh:mm a')}`,
    !isWalkInName(sale.customerName) && `Customer: ${sale.customerName}`,
    '',
    ...items.map(
      (item) =>
        `• ${paperName(own, item)} — ${quantityText(item.quantity)} × ${money(item.salePrice)} = ${money(item.totalPrice)}`,
    ),
    '',
    sale.discountAmount > 0 && `Discount: - ${money(sale.discountAmount)}`,
    ...[...billAddOnLines(shop, stored), ...saleExtraLines(shop, stored)].map(([label, value]) => `${label}: ${value}`),
    `*Total: ${money(sale.grandTotal)}*`,
    sale.balanceDue > 0 && `Mila: ${money(sale.amountPaid)}`,
    sale.balanceDue > 0 && `*Baqi (udhaar): ${money(sale.balanceDue)}*`,
    ...khataLines(shop, stored).map(([label, value]) => `${label}: ${value}`),
    sale.isReturned && '*RETURNED*',
    '',
    usualThanks,
  ]
  return lines.filter((line) => typeof line === 'string').join('\n')
}
