/*
 * Builds the receipt of a khata payment and hands it to a printer or to WhatsApp. paymentReceipt
 * makes the data, which the other functions pass along unchanged, so a fresh payment and one
 * reopened from the khata get the same receipt. handOutPaymentReceipt asks the user and calls the
 * print or the send function, which openPayment also calls directly.
 */
import { formatDate } from '#core/formats/dates.ts'
import { customerFacts } from '#core/khata/customerNamed.ts'
import type { Customer } from '#core/khata/party.ts'
import { type ReceiptData, totalText } from '#core/receipts/receipt.ts'
import { receiptDateTime } from '#core/receipts/receiptHeader.ts'
import { receiptShop } from '#core/receipts/saleReceipt.ts'
import { udhaarPaymentReceipt } from '#core/receipts/udhaarPaymentReceipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { pairLines, slipPaper, wrapLines } from '#documents/print/slipText.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'

interface Payment {
  /**
   * Negative when money was given back to the customer.
   */
  amount: number
  /** what the customer owed before */
  balanceBefore: number
  method: string
  /**
   * Passed to the receipt builder as an argument of its own, apart from the other fields.
   */
  at?: number
}

/**
 * The payment is spread after the customer's facts, so its fields win if a name occurs in both.
 */
export const paymentReceipt = (shop: ShopController, customer: Customer, { at, ...payment }: Payment): ReceiptData =>
  udhaarPaymentReceipt(receiptShop(shop), { ...customerFacts(customer), ...payment }, at)

/** Prints or sends the receipt of a payment, as the user wants. */
export async function handOutPaymentReceipt(shop: ShopController, receipt: ReceiptData): Promise<void> {
  const wanted = await chooseOption({
    title: 'Receipt dein?',
    subtitle: receipt.customerName,
    options: [
      { key: 'print', label: 'Print karein', icon: 'printer' },
      { key: 'send', label: 'WhatsApp par bhejein', icon: 'whatsapp' },
      { key: 'none', label: 'Rehne dein', icon: 'close' },
    ],
  })
  // Declining or closing the dialog matches neither test, so the receipt is dropped; the payment
  // itself was saved earlier and stays.
  if (wanted === 'print') await printPaymentReceipt(shop, receipt)
  if (wanted === 'send') await sendPaymentReceipt(shop, receipt)
}

export async function printPaymentReceipt(shop: ShopController, receipt: ReceiptData): Promise<void> {
  // Loaded on demand, so the printing code is not needed to open a khata.
  const { printSlipInTurn } = await import('#documents/print/printReceipts.ts')
  // The text version is laid out for the shop's paper, so it must be built with the column count
  // of that size.
  const { columns } = slipPaper(shop.prefs.paperSize)
  await printSlipInTurn(shop, {
    title: `Wasooli ${receipt.customerName}`,
    receipt,
    text: paymentText(receipt, columns),
  })
}

export async function sendPaymentReceipt(shop: ShopController, receipt: ReceiptData): Promise<void> {
  const { sendReceiptViaWhatsApp } = await import('#documents/share/sendReceiptViaWhatsApp.ts')
  // The success message must wait for this answer: when sending reports false, nothing is
  // announced.
  if (!(await sendReceiptViaWhatsApp(shop, receipt))) return
  shop.ports.feedback({
    kind: 'receiptSent',
    title: 'Receipt bhej di!',
    detail: totalText(receipt),
    note: receipt.customerName,
  })
}

/** The receipt as plain text, for printers that cannot print pictures. */
function paymentText(receipt: ReceiptData, columns: number): string {
  const frame = '='.repeat(columns)
  // The direction is read from the label's exact text. If the receipt builder words that label
  // differently, this line must change with it, or money given back would be printed as 'Wasool'.
  const isBack = receipt.totalLabel === 'WAPAS DIYE'
  // Gives a list of lines and not one string, which is why the results are spread or flattened
  // below.
  const pair = (label: string, value: string) => pairLines(label, value, columns)
  // Joined in printing order. A receipt without a due row still gets its 'Baqi' line, with a blank
  // value.
  return [
    frame,
    ...wrapLines(receipt.shopName, columns),
    receipt.title,
    '-'.repeat(columns),
    ...pair('Customer', receipt.customerName),
    ...pair('Tareekh', formatDate(receipt.date, receiptDateTime)),
    ...receipt.summaryRows.flatMap(([label, value]) => pair(label, value)),
    ...pair(isBack ? 'Wapas diye' : 'Wasool', totalText(receipt)),
    ...pair('Baqi', receipt.dueRow?.[1] ?? ''),
    ...receipt.blocks.flatMap(({ lines }) => lines.flatMap((line) => wrapLines(line, columns))),
    frame,
    'Shukriya!',
    '',
  ].join('\n')
}
