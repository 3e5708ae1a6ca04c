import { accepted } from '#core/database/refusal.ts'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import type { ReceiptData } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { saveFile } from '#documents/files/saveFile.ts'
import type { PdfLayout } from '#documents/pdf/layout.ts'
import { makePdf } from '#documents/pdf/makePdf.ts'
import { printSlip } from '#documents/print/printReceipts.ts'
import { attempt, exportReport } from '#documents/reports/exportReport.ts'
import { reportSheets } from '#documents/reports/reportFormats.ts'
import { sendReceiptViaWhatsApp } from '#documents/share/sendReceiptViaWhatsApp.ts'
import { shareFile } from '#documents/share/shareFile.ts'
import { saveWorkbook } from '#documents/workbook/saveWorkbook.ts'
import type { WorksheetSpec } from '#documents/workbook/writeWorksheetXml.ts'
import type { Report } from '#kit/data/report.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import type { Option } from '#kit/overlays/chooseOption.tsx'
import { inform } from '#kit/overlays/notice.ts'
import { agencyCalls, companyOf } from '../agency.ts'
import { loadedLedger } from '../ledger/AgencyLedger.ts'
import { agencySlipText, listPictureReceipt, type Slip } from './agencyReceipt.ts'
import { cardListPdf } from './pdf/cardListPdf.ts'
import { pages } from './pdf/pdfParts.ts'

/** `run` answers false when nothing was handed out. */
export type ShareAction = Option & { run: () => unknown }

/** Something that leaves the agency, in all its forms. The share menu offers those that it has. */
export interface AgencyDocument extends Report {
  /** its picture; else one is made from the first table, of the columns named in `pictured` */
  receipt?: ReceiptData
  pictured?: readonly string[]
  /** its own design, in place of the tables */
  pdf?: () => PdfLayout
  landscape?: boolean
  /** its workbook, in place of the tables */
  sheets?: () => readonly WorksheetSpec[]
  /** the WhatsApp message */
  text?: string
  slip?: Slip
  extras?: readonly ShareAction[]
}

const fileStemOf = (title: string) => title.replace(/[^\p{L}\p{N}-]+/gu, '_').replace(/_-_/g, '_')

const drawPdf = (layout: PdfLayout) => makePdf(layout.title, 'layout', layout)

export async function savePdf(layout: PdfLayout): Promise<boolean> {
  const pdf = await drawPdf(layout)
  return !!pdf && saveFile(pdf, 'application/pdf', `${fileStemOf(layout.title)}.pdf`, layout.title)
}

/** Half a sheet would lie sideways in the middle of the printer's paper: it begins at the top of a whole one. */
const onWholeSheet = (layout: PdfLayout): PdfLayout =>
  layout.width === pages.a4.width ? { ...layout, height: pages.a4.height } : layout

/** By the system's share sheet; a computer without one gets the text on its clipboard. */
async function shareAgencyText(text: string): Promise<boolean> {
  try {
    await navigator.share({ title: 'Airvane', text })
  } catch (error) {
    if (error instanceof Error && error.name === 'AbortError') return false
    await navigator.clipboard.writeText(text)
    inform(
      say('Text copied. Open WhatsApp and press Ctrl+V.', 'Text copy ho gaya. WhatsApp kholein aur Ctrl+V dabayein.'),
    )
  }
  return true
}

async function shareFirstPage(layout: PdfLayout, title: string): Promise<boolean> {
  const pdf = await drawPdf(layout)
  if (!pdf) return false
  const { pdfFirstPagePicture } = await import('#documents/pdf/pdfFirstPagePicture.ts')
  const outcome = await shareFile(await pdfFirstPagePicture(pdf), `${fileStemOf(title)}.png`, title)
  return outcome === 'shared' || outcome === 'saved'
}

/** What the menu offers after print and PDF. */
function furtherOutputs(shop: ShopController, paper: AgencyDocument): ShareAction[] {
  const { title, pdf, text, slip, extras = [] } = paper
  const receipt = () => paper.receipt ?? listPictureReceipt(shop, paper, paper.pictured)
  const sheets = () => paper.sheets?.() ?? reportSheets(paper, companyOf(shop).shopName)
  async function sendPicture() {
    let textWent = true
    const sendText = async () => {
      textWent = await shareAgencyText(text ?? '')
    }
    return (await sendReceiptViaWhatsApp(shop, receipt(), text ? sendText : undefined)) && textWent
  }
  return present<ShareAction>(
    {
      key: 'excel',
      label: 'Excel',
      icon: 'excel',
      run: () => saveWorkbook(shop, sheets(), `${fileStemOf(title)}.xlsx`, title),
    },
    ...extras,
    pdf && {
      key: 'pngdoc',
      label: say('WhatsApp picture (new design)', 'WhatsApp tasveer (naya design)'),
      icon: 'a4',
      run: () => shareFirstPage(pdf(), title),
    },
    { key: 'png', label: say('WhatsApp picture', 'WhatsApp tasveer'), icon: 'whatsapp', run: sendPicture },
    text && { key: 'text', label: 'WhatsApp text', icon: 'text', run: () => shareAgencyText(text) },
    slip && {
      key: 'slip',
      label: 'Thermal slip',
      icon: 'sales_list',
      run: () => printSlip(shop, { title, receipt: receipt(), text: agencySlipText(shop, slip) }),
    },
  )
}

const channels: Partial<Record<string, string>> = {
  png: 'WhatsApp PNG',
  pngdoc: 'WhatsApp PNG',
  text: 'WhatsApp',
  pdf: 'PDF',
  excel: 'Excel',
}

/** Asks how a document should go out, unless `preset` says so, and notes in the activity log what really went. */
export async function shareDocument(
  shop: ShopController,
  make: () => AgencyDocument,
  preset?: 'png' | 'excel',
): Promise<void> {
  await loadedLedger(shop)
  const paper = make()
  const extras = furtherOutputs(shop, paper)
  const pdf = () => drawPdf(onWholeSheet(paper.pdf?.() ?? cardListPdf(shop, paper, paper)))
  const chosen = extras.find(({ key }) => key === preset)
  const done = chosen
    ? (await attempt(chosen.run)) && chosen.key
    : await exportReport(shop, paper, { outputs: ['print', 'pdf'], extras, pdf, fileName: fileStemOf(paper.title) })
  if (done) accepted(await agencyCalls(shop).logOutput('report', `${paper.title} (${channels[done] ?? done})`))
}

/** The two buttons of a record's document. It is made when one is pressed. */
export const documentActions = (shop: ShopController, make: () => AgencyDocument): PageAction[] => [
  { label: 'Print / PDF', icon: 'printer', run: () => shareDocument(shop, make) },
  { label: 'WhatsApp', icon: 'whatsapp', kind: 'send', run: () => shareDocument(shop, make, 'png') },
]

/** The buttons of a list or a report. */
export const listActions = (
  shop: ShopController,
  make: () => AgencyDocument,
  { excel = false, printLabel = 'Print' } = {},
) =>
  present<PageAction>(
    { label: printLabel, icon: 'printer', run: () => shareDocument(shop, make) },
    { label: 'WhatsApp (PNG)', icon: 'whatsapp', run: () => shareDocument(shop, make, 'png') },
    excel && { label: 'Excel', icon: 'excel', run: () => shareDocument(shop, make, 'excel') },
  )
