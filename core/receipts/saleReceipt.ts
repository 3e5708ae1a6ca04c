import { amountText } from '../formats/numberText.ts'
import { isPositive } from '../formats/tolerances.ts'
import { billNow, owedBefore } from '../khata/openBills.ts'
import { belongsTo } from '../khata/party.ts'
import { extrasOf } from '../products/packsAndExtras.ts'
import { variantOf } from '../products/variants.ts'
import { billAddOns, billAddOnsUid } from '../sales/billAddOns.ts'
import { paidParts } from '../sales/billFigures.ts'
import type { Estimate } from '../sales/estimates/estimate.ts'
import { policyLines } from '../sales/returns/returnPolicy.ts'
import { isWalkInName, type Sale, type SaleItem } from '../sales/sale.ts'
import { exchangesOf, saleExtras, saleExtrasUid } from '../sales/saleExtras.ts'
import { salesBetween } from '../sales/saleQueries.ts'
import { imeiUnits } from '../serials/imeiRecord.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { kindOf, returnPolicyOf, settingsOf, traitsOf } from '../shop/shopOptions.ts'
import { billOnPaper } from './billOnPaper.ts'
import { estimateReceipt } from './estimateReceipt.ts'
import { type LabelValue, moneyText, type ReceiptData } from './receipt.ts'
import type { ReceiptShop } from './receiptHeader.ts'
import { type ItemNote, saleInvoiceReceipt } from './saleInvoiceReceipt.ts'

/** The shop as its receipts name it. */
export const receiptShop = (shop: ShopController): ReceiptShop => ({
  name: shop.prefs.businessName,
  address: shop.prefs.businessAddress,
  phone: shop.prefs.businessPhone,
  currency: shop.prefs.currencySymbol,
  businessType: kindOf(shop),
})

/** The receipt of a stored bill. */
export function buildSaleReceipt(
  shop: ShopController,
  sale: Sale,
  items: readonly SaleItem[] = shop.saleItems.where('saleId', sale.id),
): ReceiptData {
  const addOns = shop.docs.get(billAddOns, billAddOnsUid(sale.uid))
  return saleInvoiceReceipt({
    shop: receiptShop(shop),
    sale: billOnPaper(shop, sale),
    items,
    extraRows: [...billAddOnLines(shop, sale), ...saleExtraLines(shop, sale)],
    khata: khataLines(shop, sale),
    ...paidWith(shop, sale),
    noteOf: receiptItemNotes(shop),
    variantOf: (uid) => variantOf(shop, { uid }),
    remarks: addOns?.remarks,
    salesman: addOns?.salesman,
    policy: traitsOf(shop).hasReturnPolicy ? policyLines(returnPolicyOf(shop)) : undefined,
  })
}

/** The cash of a bill, none where goods were exchanged, and the phones among which one given for it is found. */
export function paidWith(shop: ShopController, sale: Sale) {
  const extras = shop.docs.get(saleExtras, saleExtrasUid(sale.uid))
  const { pays } = shop.docs.get(billAddOns, billAddOnsUid(sale.uid)) ?? {}
  const isExchange = !!extras && exchangesOf(extras).length > 0
  return { cash: isExchange ? 0 : paidParts(sale, pays, extras?.cnAmt).cash, units: shop.docs.of(imeiUnits).rows }
}

export const buildEstimateSlip = (shop: ShopController, estimate: Estimate): ReceiptData =>
  estimateReceipt(receiptShop(shop), estimate, receiptItemNotes(shop))

/** Charges, tax, split payments and savings of a bill, and what its customer bought this month. */
export function billAddOnLines(shop: ShopController, sale: Sale): LabelValue[] {
  const money = (amount: number) => moneyText(shop.prefs.currencySymbol, amount, { exact: true })
  const addOns = shop.docs.get(billAddOns, billAddOnsUid(sale.uid))
  const month = monthlyPurchasesLine(shop, sale)
  const lines: LabelValue[] = []
  for (const { n, a } of addOns?.charges ?? []) lines.push([`(+) ${n}`, money(a)])
  if (addOns && addOns.gst > 0) lines.push(['(+) GST / Tax', money(addOns.gst)])
  for (const { n, a } of addOns?.pays ?? []) lines.push([`${n} se mila`, money(a)])
  if (addOns && addOns.mrpSave > 0) lines.push(['Aap ki bachat (MRP)', money(addOns.mrpSave)])
  return month ? [...lines, month] : lines
}

function monthlyPurchasesLine(shop: ShopController, sale: Sale): LabelValue | undefined {
  // A sum over bills that are still being read would be too small.
  if (!settingsOf(shop).monthTotal || !shop.sales.loaded || isWalkInName(sale.customerName)) return undefined
  const date = new Date(sale.timestamp)
  const isTheirs = belongsTo({ uid: sale.customerUid, name: sale.customerName })
  const sum = salesBetween(shop, new Date(date.getFullYear(), date.getMonth()).getTime(), sale.timestamp)
    .filter((other) => !other.isReturned && isTheirs(other))
    .reduce((total, other) => total + other.grandTotal, 0)
  return isPositive(sum) ? ['Is mahine aap ki khareedari', moneyText(shop.prefs.currencySymbol, sum)] : undefined
}

/** Offers, credit notes and exchange of a bill. */
export function saleExtraLines(shop: ShopController, sale: Sale): LabelValue[] {
  const money = (amount: number) => moneyText(shop.prefs.currencySymbol, amount, { exact: true })
  const extras = shop.docs.get(saleExtras, saleExtrasUid(sale.uid))
  const lines: LabelValue[] = []
  if (extras?.offer) lines.push(['Offer', extras.offer])
  if (extras && extras.cnAmt > 0) {
    lines.push([`Credit Note ${extras.cnUsed}`, `- ${money(extras.cnAmt)}`])
  }
  for (const { exFrom, exCredit, refund, cnIssued } of exchangesOf(extras)) {
    // a bill that came back whole names itself
    if (exFrom !== sale.billNumber) lines.push([`Exchange (bill #${exFrom})`, money(exCredit)])
    if (refund > 0) lines.push(['Wapas diye', money(refund)])
    if (cnIssued) lines.push(['Credit Note diya', cnIssued])
  }
  return lines
}

/** What the customer owed before a bill, as far as it is still open, and what he owes with the bill. */
export function khataLines(shop: ShopController, sale: Sale): LabelValue[] {
  const money = (amount: number) => moneyText(shop.prefs.currencySymbol, amount, { exact: true })
  const prevDue = shop.docs.get(saleExtras, saleExtrasUid(sale.uid))?.prevDue ?? 0
  const before = Math.min(prevDue, owedBefore(shop, sale))
  if (!isPositive(before)) return []
  const { balanceDue } = billNow(shop, sale)
  return [
    ['Pichla baqi', money(before)],
    ['KUL BAQI (udhaar)', money(before + balanceDue)],
  ]
}

/** The Urdu name and the printed retail price of a product, as far as the shop wants them on its bills. */
function receiptItemNotes(shop: ShopController): (productUid: string) => ItemNote | undefined {
  const { billUrdu, billMrp } = settingsOf(shop)
  if (!billUrdu && !billMrp) return () => undefined
  return (uid) => {
    const extras = extrasOf(shop, { uid })
    const subText = billUrdu ? (extras?.urdu.trim() ?? '') : ''
    const tags = billMrp && extras && extras.mrp > 0 ? [`MRP ${amountText(extras.mrp)}`] : []
    return subText || tags.length > 0 ? { subText, tags } : undefined
  }
}
