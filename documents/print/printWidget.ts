import type { ReactNode } from 'react'
import type { ShopController } from '#core/shop/ShopController.ts'
import { fileName } from '../files/saveFile.ts'
import { stylesOf } from '../picture/stylesOf.ts'
import { withDrawnWidget } from '../picture/withDrawnWidget.ts'
import { onRolls, onSheets, openPrintDialog } from './openPrintDialog.ts'
import { runPrint } from './printing.ts'

interface Job {
  /** the name of the job, which "save as PDF" proposes for the file */
  title: string
  /** in the widget's own pixels; it is scaled to the width of the paper */
  width: number
  /** on an 80 mm roll instead of A4 */
  roll?: boolean
  /** CSS of the design's own for when it fits one A4 sheet, and for when it needs more */
  onePage?: string
  manyPages?: string
  /** draws what stands in for an A4 page where the printer has a roll, on which nobody could read that */
  slip?: () => Promise<Slip>
}

interface Slip {
  page: HTMLElement
  styles: string
}

const a4 = { width: 210, height: 297 }
const rollWidth = 80
const narrowRollWidth = 58
const pixelsPerMillimetre = 96 / 25.4

/** Each sheet gets its number, and none ends inside a table row or inside what is marked `data-keep`. */
const overManySheets =
  '@page{margin:10mm 0;@top-left{content:""}@top-center{content:""}@bottom-right{content:counter(page) " / " counter(pages);padding-right:8mm;font:9pt Roboto}}' +
  '@page :first{margin-top:0}body>*{min-height:0!important}tr,[data-keep]{break-inside:avoid}'

/** Prints a part of a screen as real text, over as many sheets as it needs. */
export const printWidget = (shop: ShopController, widget: ReactNode, job: Job): Promise<boolean> =>
  runPrint(shop, () =>
    withDrawnWidget(widget, job.width, async (drawn) => {
      // one that is too long to be drawn may not keep back the page
      const slip = await job.slip?.().catch(() => undefined)
      const { paper, styles } = layOut(drawn.getBoundingClientRect().height, job, slip)
      await openPrintDialog({
        title: fileName(job.title),
        paper,
        pages: [drawn.cloneNode(true) as HTMLElement, ...(slip ? [slip.page] : [])],
        // browsers leave coloured backgrounds out unless they are told
        styles: `${await stylesOf(drawn)}*{print-color-adjust:exact}${styles}`,
      })
    }),
  )

/** Prints each child of a widget at the top of a page of its own, whatever the paper. */
export const printChildren = (shop: ShopController, widget: ReactNode, title: string): Promise<boolean> =>
  runPrint(shop, () =>
    withDrawnWidget(widget, 400, async (drawn) =>
      openPrintDialog({
        title: fileName(title),
        pages: [...drawn.children].map((child) => child.cloneNode(true) as HTMLElement),
        styles: `${await stylesOf(drawn)}*{print-color-adjust:exact}`,
      }),
    ),
  )

function layOut(height: number, { width, roll, onePage = '', manyPages = '' }: Job, slip?: Slip) {
  const fill = (millimetres: number) => `body>*{zoom:${(millimetres * pixelsPerMillimetre) / width}}`
  if (roll) return { styles: `${fill(rollWidth)}${onSheets('body>*{margin-top:6mm}')}` }
  const fits = height / width <= a4.height / a4.width + 0.001
  const cutToSheet = 'html{overflow:hidden}body{max-height:296.8mm;overflow:clip}'
  const sheets = fill(a4.width) + (fits ? cutToSheet + onePage : overManySheets + manyPages)
  // the browser asks for the width between margins of its own, so that an 80 mm roll has 60
  const styles = slip
    ? `${onSheets(`${sheets}.slip{display:none}`)}${onRolls(`body>:not(.slip){display:none}${slip.styles}`)}`
    : `${onSheets(sheets)}${onRolls(fill(rollWidth))}@media print and (max-width:59mm){${fill(narrowRollWidth)}}`
  return { paper: a4, styles }
}
