import { dayKey } from '#core/formats/dates.ts'
import { say } from '#core/formats/say.ts'
import { errorText, joinInOrder } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import type { Report } from '#kit/data/report.ts'
import { openWhatsApp } from '#kit/files/openOutside.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { chooseOption, type Option } from '#kit/overlays/chooseOption.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { currentTheme } from '#kit/theme/currentTheme.ts'
import { saveFile } from '../files/saveFile.ts'
import { makePdf } from '../pdf/makePdf.ts'
import { runPrint } from '../print/printing.ts'
import { printPdfDocument } from '../print/printPdfDocument.ts'
import { printTextSlip } from '../print/printTextSlip.ts'
import { slipPaper } from '../print/slipText.ts'
import { saveWorkbook } from '../workbook/saveWorkbook.ts'
import { pdfTable, reportSheets, reportSlip, reportText } from './reportFormats.ts'

const outputs = () =>
  ({
    print: { label: 'Print', icon: 'printer', detail: say('On A4 paper', 'A4 kaghaz par') },
    slip: { label: 'Slip', icon: 'sales_list', detail: say('On the small printer', 'Chhote printer par') },
    pdf: { label: 'PDF', icon: 'pdf', detail: say('Saved in Downloads', 'Downloads mein save') },
    excel: { label: 'Excel', icon: 'excel', detail: say('Saved in Downloads', 'Downloads mein save') },
    wa: { label: 'WhatsApp', icon: 'whatsapp', detail: 'Chat aap chunein' },
  }) satisfies Record<string, Omit<Option, 'key'>>

type ReportOutput = keyof ReturnType<typeof outputs>

interface ExportOptions {
  /** without its ending; else the title and today's date */
  fileName?: string
  /** the chat message; without it the report itself is sent as text */
  text?: string
  /** for a kind that keeps its own name, address or logo; `contact` is the line under the name */
  letterhead?: { name?: string; contact?: string; logo?: string }
  /** else only a report with more than eight columns lies on its side */
  landscape?: boolean
  /** of a slip; else that of the printer settings */
  paper?: string
  /** bars that the PDF draws under the summary */
  chart?: readonly { label: string; amount: number }[]
  /** a PDF of the caller's own design, instead of the tables */
  pdf?: () => Promise<Blob | undefined>
}

interface ExportChoices extends ExportOptions {
  /** else print, slip, PDF, Excel, and WhatsApp when there is a `text` */
  outputs?: readonly ReportOutput[]
  /** further entries of the sheet; `run` answers false when nothing was handed out */
  extras?: readonly (Option & { run: () => unknown })[]
}

/** Asks how the report should go out and sends it that way. Returns the key of that way, or nothing if it did not go. */
export async function exportReport(
  shop: ShopController,
  report: Report,
  { outputs: offered, extras = [], ...options }: ExportChoices = {},
): Promise<string | undefined> {
  offered ??= options.text ? ['print', 'slip', 'pdf', 'excel', 'wa'] : ['print', 'slip', 'pdf', 'excel']
  const key = await chooseOption({
    title: report.title,
    subtitle: report.subtitle,
    options: [...offered.map((key) => ({ key, ...outputs()[key] })), ...extras],
  })
  if (!key) return undefined
  const extra = extras.find((extra) => extra.key === key)
  const isDone = extra ? await attempt(extra.run) : await outputReport(shop, report, key as ReportOutput, options)
  return isDone ? key : undefined
}

/** Sends a report out in one way, without asking. False when the user stopped it, or it failed and he was told. */
export function outputReport(
  shop: ShopController,
  report: Report,
  output: ReportOutput,
  options: ExportOptions = {},
): Promise<boolean> {
  const { title } = report
  const name = options.fileName ?? `${title.replace(/[^\p{L}\p{N}]+/gu, '_').replace(/_$/, '')}_${dayKey(Date.now())}`
  const shopName = shopNameOn(shop, options)
  return attempt(async () => {
    if (output === 'wa') return openWhatsApp('', options.text ?? reportText(report, shopName), { mayChoose: true })
    if (output === 'excel') return saveWorkbook(shop, reportSheets(report, shopName), `${name}.xlsx`, title)
    if (output === 'slip') {
      const { paper = shop.prefs.paperSize } = options
      const text = reportSlip(report, shopName, slipPaper(paper).columns)
      return runPrint(shop, () => printTextSlip([text], paper, name))
    }
    const pdf = await (options.pdf ? options.pdf() : reportPdf(shop, report, options))
    if (!pdf) return false
    return output === 'pdf' ? saveFile(pdf, 'application/pdf', `${name}.pdf`, title) : printPdfDocument(name, pdf)
  })
}

/** One button per output for a page's title line; disabled until the report is there. */
export function reportActions(
  shop: ShopController,
  report: Report | undefined,
  offered: readonly ReportOutput[] = ['print', 'pdf', 'excel'],
  options?: ExportOptions,
): PageAction[] {
  return offered.map((output) => ({
    label: outputs()[output].label,
    icon: outputs()[output].icon,
    disabled: !report,
    run: () => report && outputReport(shop, report, output, options),
  }))
}

/** The report as A4 pages; nothing when the user stopped it. */
export function reportPdf(
  shop: ShopController,
  report: Report,
  options: ExportOptions = {},
): Promise<Blob | undefined> {
  const { title, subtitle, sections, summary } = report
  const { letterhead, landscape = sections.some(({ headers }) => headers.length > 8) } = options
  const contact = letterhead?.contact ?? joinInOrder([shop.prefs.businessAddress, shop.prefs.businessPhone], '  ')
  return makePdf(title, 'report', {
    title: shopNameOn(shop, options),
    lines: [contact].filter(Boolean),
    heading: { title, subtitle },
    figures: summary,
    chart: options.chart,
    logo: letterhead?.logo ?? shopLogo(shop),
    accent: currentTheme().main,
    tables: sections.map(pdfTable),
    landscape,
  })
}

const shopNameOn = (shop: ShopController, { letterhead }: ExportOptions) =>
  letterhead?.name?.trim() || shop.prefs.businessName.trim() || 'Tallivo'

/** Runs an output; false when it answered false, or failed and the user was told. */
export async function attempt(run: () => unknown): Promise<boolean> {
  try {
    return (await run()) !== false
  } catch (error) {
    console.error(error)
    notice(`${say('Could not complete', 'Nahi ho saka')}: ${errorText(error)}`, true)
    return false
  }
}
