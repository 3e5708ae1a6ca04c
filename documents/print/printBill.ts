import { sumOf } from '#core/formats/sumOf.ts'
import { isSettled } from '#core/formats/tolerances.ts'
import { billOnPaper } from '#core/receipts/billOnPaper.ts'
import { type ReceiptBlock, withCopyLabel } from '#core/receipts/receipt.ts'
import { billPayment } from '#core/receipts/saleInvoiceReceipt.ts'
import {
  billAddOnLines,
  buildSaleReceipt,
  khataLines,
  paidWith,
  receiptShop,
  saleExtraLines,
} from '#core/receipts/saleReceipt.ts'
import { isWalkInName, type Sale, type SaleItem } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { printInTurn } from './printing.ts'
import { printReceipts, type Slip } from './printReceipts.ts'
import { retailInvoiceText } from './retailInvoiceText.ts'
import { slipPaper } from './slipText.ts'

/** What only the shop should see of a bill. A bill that has such a block is printed twice, once for the shop. */
export type ShopCopyBlock = (shop: ShopController, sale: Sale) => ReceiptBlock | undefined

/** The bills that are printing or wait for it, so that a second press makes no second paper. */
const underWay = new Set<number>()

/** Prints a stored bill as the printer settings ask. */
export async function printBill(shop: ShopController, saleId: number, shopCopy?: ShopCopyBlock): Promise<void> {
  if (underWay.has(saleId)) return
  underWay.add(saleId)
  await printStored(shop, saleId, shopCopy).finally(() => underWay.delete(saleId))
}

async function printStored(shop: ShopController, saleId: number, shopCopy?: ShopCopyBlock): Promise<void> {
  await shop.until(() => (shop.sales.loaded && shop.saleItems.loaded) || isComplete(shop, saleId))
  const sale = shop.sales.get(saleId)
  if (!sale) return shop.ports.notice('Bill not found', true)
  const items = shop.saleItems.where('saleId', saleId)
  const title = `Bill ${sale.billNumber}`
  await printInTurn(shop, title, () => printReceipts(shop, slipsOf(shop, sale, items, shopCopy), title))
}

/**
 * The first bill of the day has all its lines while five years of older ones are still being read. Only a named
 * customer's receipt needs those, for what he has bought this month.
 */
function isComplete({ sales, saleItems }: ShopController, saleId: number): boolean {
  const sale = sales.get(saleId)
  if (!sale || !isWalkInName(sale.customerName)) return false
  const lines = saleItems.where('saleId', saleId)
  return lines.length > 0 && isSettled(Math.abs(sale.totalAmount - sumOf(lines, ({ totalPrice }) => totalPrice)))
}

function slipsOf(shop: ShopController, sale: Sale, items: readonly SaleItem[], shopCopy?: ShopCopyBlock): Slip[] {
  const receipt = buildSaleReceipt(shop, sale, items)
  const text = () => textInvoiceOf(shop, sale, items)
  const block = shopCopy?.(shop, sale)
  if (!block) return [{ receipt, text }]
  return [
    { receipt: withCopyLabel(receipt, 'CUSTOMER COPY'), text: () => `*** CUSTOMER COPY ***\n${text()}` },
    {
      receipt: withCopyLabel(receipt, 'SHOP COPY', [block]),
      text: () => ['*** SHOP COPY ***', text(), ...blockLines(block), ''].join('\n'),
    },
  ]
}

const blockLines = ({ title, pairs, lines }: ReceiptBlock): string[] => [
  title,
  ...pairs.map(([label, value]) => `${label}: ${value}`),
  ...lines,
]

/** The bill as plain text, as wide as the shop's paper. */
const textInvoiceOf = (shop: ShopController, sale: Sale, items: readonly SaleItem[]): string =>
  retailInvoiceText({
    shop: receiptShop(shop),
    sale: billOnPaper(shop, sale),
    items,
    payment: billPayment(sale, paidWith(shop, sale)),
    extraLines: [...billAddOnLines(shop, sale), ...saleExtraLines(shop, sale)],
    khata: khataLines(shop, sale),
    width: slipPaper(shop.prefs.paperSize).columns,
  })
