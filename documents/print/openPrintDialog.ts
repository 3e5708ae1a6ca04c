import { hiddenFrame } from '../hiddenFrame.ts'
import { loadFonts } from '../picture/fonts.ts'
import { titleOfJob } from './jobTitle.ts'

interface PrintJob {
  /** the name of the job in the printer's list */
  title: string
  /** millimetres of a sheet; a slip has none: it begins at the top of whatever paper the printer's driver names */
  paper?: { width: number; height: number }
  pages: readonly HTMLElement[]
  styles?: string
}

/**
 * Styles for one kind of paper: the browser asks how wide the one is that the printer's driver names. Before it prints,
 * neither holds, so that nothing is hidden while the fonts of what is shown are loaded.
 */
export const onSheets = (styles: string): string => `@media print and (min-width:120mm){${styles}}`
export const onRolls = (styles: string): string => `@media print and (max-width:119.9mm){${styles}}`

/** In the middle of the width that there is. Sheets, unlike rolls, come from printers that leave every edge white. */
const slipLayout = `body>*{margin:0 auto;padding-top:4mm}${onSheets('body>*{padding:8mm 0;box-decoration-break:clone}')}`

/** Milliseconds. Firefox reports the end, and others take the next press for it, while the pages are still being drawn. */
const drawingTime = 60_000

/** The last papers, each of which takes some megabytes: a row of customers prints far more than these within that time. */
const mostDrawn = 10
const drawn: HTMLIFrameElement[] = []

/**
 * Hands pages to the browser's print dialog and waits until it is closed. No browser tells whether the user printed or
 * cancelled.
 */
export async function openPrintDialog({ title, paper, pages, styles = '' }: PrintJob): Promise<void> {
  const frame = hiddenFrame()
  try {
    const { contentWindow: view, contentDocument: sheet } = frame
    if (!view || !sheet) throw new Error('Print dialog nahi khula.')
    sheet.head.append(
      Object.assign(sheet.createElement('style'), {
        textContent:
          // a roll keeps its own size, or the sheet would hang in the middle of it
          `@page{margin:0}${paper ? onSheets(`@page{size:${paper.width}mm ${paper.height}mm}`) : slipLayout}` +
          `html,body{margin:0;background:#fff;color:#000}body>*+*{break-before:page}${styles}`,
      }),
    )
    sheet.body.append(...pages)
    await Promise.all([loadFonts(sheet.body), ...[...sheet.images].map((image) => image.decode())])
    // Firefox calls the job by the frame's title
    sheet.title = title
    const ownTitle = titleOfJob(title)
    await dialogClosed(view).finally(ownTitle)
  } finally {
    drawn.push(frame)
    if (drawn.length > mostDrawn) drawn.shift()!.remove()
    setTimeout(() => frame.remove(), drawingTime)
  }
}

function dialogClosed(view: Window): Promise<void> {
  const done = new AbortController()
  return new Promise<void>((resolve) => {
    const once = { once: true, signal: done.signal, capture: true }
    view.addEventListener('afterprint', () => resolve(), once)
    view.print()
    // the dialog blocks the page, so any input means that it has closed, even in browsers that send no event
    for (const type of ['pointerdown', 'keydown']) window.addEventListener(type, () => resolve(), once)
  }).finally(() => done.abort())
}
