import { dotted, errorText } from '#core/formats/texts.ts'
import { fileStem, type ReceiptData, type ReceiptStyle, totalText, voidMark } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { withShopLogo } from '#core/shop/shopLogo.ts'
import { saveFile } from '#documents/files/saveFile.ts'
import { printReceiptPage } from '#documents/print/printReceiptPage.ts'
import { printSlip, printSlipInTurn } from '#documents/print/printReceipts.ts'
import { centredLines, pairLines, slipPaper } from '#documents/print/slipText.ts'
import { ReceiptPreviewFrame } from '#documents/receipt/ReceiptPreviewFrame.tsx'
import { slipStyle } from '#documents/receipt/receiptStyles.ts'
import { sendReceiptViaWhatsApp } from '#documents/share/sendReceiptViaWhatsApp.ts'
import { shareReceiptPicture } from '#documents/share/shareReceiptPicture.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { openWhatsApp } from '#kit/files/openOutside.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { inform, notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'

/** Something that is handed to a customer, in all its forms. */
export interface Paper {
  receipt: ReceiptData
  /** the slip as plain text for the shop's paper ("58mm", "80mm"); made from the receipt unless given */
  slip?: (paperSize: string) => string
  /** the WhatsApp message, and the caption of the picture */
  text?: string
  /** whom the message goes to; the receipt's customer unless given */
  phone?: string
}

/** Opens a chat with the message written; without a number the user chooses the chat. */
export const openWhatsAppChat = (phone: string, text: string): boolean => openWhatsApp(phone, text, { mayChoose: true })

const slipOf = ({ receipt, slip }: Paper, paperSize: string) => {
  const text = slip?.(paperSize) ?? receiptAsText(receipt, slipPaper(paperSize).columns)
  return { title: receipt.billNo, receipt, text, paper: paperSize }
}

/** Prints on the shop's slip printer, for its paper unless another is chosen. */
export const printPaper = (shop: ShopController, paper: Paper, paperSize = shop.prefs.paperSize): Promise<unknown> =>
  printSlip(shop, slipOf(paper, paperSize))

/** The same for a bill that was made just now, which waits while the last customer's is printed. */
export const printNewPaper = (shop: ShopController, paper: Paper): Promise<unknown> =>
  printSlipInTurn(shop, slipOf(paper, shop.prefs.paperSize))

const printPaperA4 = (shop: ShopController, { receipt }: Paper): Promise<unknown> =>
  printReceiptPage(shop, receipt, fileStem(receipt))

/** Saves the A4 form as `<stem>.pdf`. */
export async function savePaperPdf(shop: ShopController, { receipt }: Paper, stem = fileStem(receipt)): Promise<void> {
  try {
    const { receiptPdf } = await import('#documents/pdf/receiptPdf.ts')
    const pdf = await receiptPdf(withShopLogo(shop, receipt))
    if (!saveFile(pdf, pdf.type, `${stem}.pdf`)) throw new Error('file save nahi hui')
    inform(`${stem}.pdf Downloads mein save ho gayi`)
  } catch (error) {
    notice(`Nahi ho saka: ${errorText(error)}`, true)
  }
}

/** Shares the picture in this style; without one the user chooses a style or the plain message. True when it went out. */
export async function sendPaper(shop: ShopController, paper: Paper, style?: ReceiptStyle): Promise<boolean> {
  const { receipt, text, phone = receipt.customerPhone } = paper
  try {
    if (style) return await shareReceiptPicture(shop, receipt, style, text)
    return await sendReceiptViaWhatsApp(shop, receipt, text ? () => openWhatsAppChat(phone, text) : undefined)
  } catch (error) {
    notice(`Nahi ho saka: ${errorText(error)}`, true)
    return false
  }
}

/** Print, A4 and WhatsApp as a page's buttons. The paper is made when one is pressed. */
const paperActions = (shop: ShopController, paper: () => Paper): PageAction[] => [
  { label: 'Print', icon: 'printer', kind: 'primary', run: () => printPaper(shop, paper()) },
  { label: 'WhatsApp', icon: 'whatsapp', kind: 'send', run: () => sendPaper(shop, paper()) },
  { label: 'A4 / PDF', icon: 'a4', run: () => printPaperA4(shop, paper()) },
]

interface PaperSheet {
  title?: string
  /** of the preview; the shop's slip unless given */
  style?: ReceiptStyle
  /** further buttons */
  more?: readonly PageAction[]
}

/** Shows a paper as it will look, with the ways to hand it out. */
export function openPaperSheet(shop: ShopController, paper: Paper, sheet: PaperSheet = {}): Promise<void> {
  const { receipt } = paper
  const { title = receipt.title, style = slipStyle(shop.prefs.paperSize), more = [] } = sheet
  const actions = [...paperActions(shop, () => paper), ...more]
  return openSheet({
    title,
    subtitle: dotted(receipt.billNo, receipt.customerName),
    width: style === 'a4' ? 720 : 460,
    content: () => (
      // biome-ignore lint/a11y/noNoninteractiveTabindex: it is longer than the window, and the keyboard has to reach it
      <section aria-label={title} tabIndex={0}>
        <ReceiptPreviewFrame receipt={receipt} style={style} />
      </section>
    ),
    foot: () =>
      actions.map(({ run, ...action }, at) => (
        <Button key={action.label} {...action} size="small" autoFocus={at === 0} onPress={run} />
      )),
  })
}

/** Any receipt as plain text, for printers that cannot print pictures. */
function receiptAsText(receipt: ReceiptData, columns: number): string {
  const rule = '-'.repeat(columns)
  const pair = ([label, value]: readonly string[]) => pairLines(label, value, columns)
  const body = [
    ...receipt.items.flatMap(({ name, qtyText, rateText, amountText }) =>
      receipt.qtyOnly ? pair([name, qtyText]) : [name, ...pair([`  ${qtyText} x ${rateText}`, amountText])],
    ),
    ...receipt.tableRows.flatMap((cells) => [
      cells.slice(0, 2).join(' ').trim(),
      ...pair([
        '',
        cells
          .slice(2)
          .map((cell) => cell || '-')
          .join(' | '),
      ]),
    ]),
  ]
  const totals = [
    ...receipt.summaryRows,
    [receipt.totalLabel, totalText(receipt)],
    ...receipt.paidRows,
    ...(receipt.dueRow ? [receipt.dueRow] : []),
  ]
  const sections = [
    [receipt.shopName, receipt.address, receipt.phone, receipt.title, voidMark(receipt)].flatMap((line) =>
      centredLines(line, columns),
    ),
    receipt.metaRows.flatMap(pair),
    body,
    receipt.qtyOnly ? [] : totals.flatMap(pair),
    [...receipt.blocks.flatMap((block) => [...block.pairs.flatMap(pair), ...block.lines]), receipt.thanks],
  ]
  return `${sections
    .filter((lines) => lines.length > 0)
    .map((lines) => lines.join('\n'))
    .join(`\n${rule}\n`)}\n`
}
