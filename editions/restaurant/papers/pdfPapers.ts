/*
 * Saves the text of a slip as a PDF on a single page that is 80 mm wide and as long as the text
 * needs. Failures end in a notice, not in a rejected promise.
 */
import type { jsPDF } from 'jspdf'
import { errorText } from '#core/formats/texts.ts'
import { fileName, saveFile } from '#documents/files/saveFile.ts'
import { drawLabels } from '#documents/pdf/drawLabels.ts'
import { mm } from '#documents/pdf/newPdf.ts'
import { writeText } from '#documents/pdf/writeText.ts'
import { notice } from '#kit/overlays/notice.ts'

/** One thing on each page. */
async function drawPages<T>(
  width: number,
  height: number,
  things: readonly T[],
  draw: (pdf: jsPDF, thing: T) => void,
): Promise<Blob> {
  // A grid of one cell without margins or gaps, so each thing fills a page.
  const grid = { page: { width, height }, left: 0, top: 0, columns: 1, rows: 1, width, height, gap: 0 }
  return (await drawLabels(grid, things, draw)).output('blob')
}

export async function saveSlipPdf(text: string, stem: string): Promise<void> {
  // Blank lines at the end would only lengthen the page.
  const lines = text.trimEnd().split('\n')
  try {
    // Lines are 11 apart and start at 20, so 30 lines need 370, with 20 left at the bottom. The
    // list is wrapped in another one to count as one thing, hence one page.
    const pdf = await drawPages(80 * mm, lines.length * 11 + 40, [lines], (pdf) => {
      for (const [at, line] of lines.entries()) {
        // The monospaced font has only a keyboard's characters; other lines are written in the page's own fonts.
        if (/^[ -~]*$/.test(line))
          pdf
            .setFont('courier', 'bold')
            .setFontSize(7.3)
            .text(line, 8, 20 + at * 11, { baseline: 'top' })
        else writeText(pdf, line, 8, 20 + at * 11, { size: 7.3, width: 80 * mm - 16 })
      }
    })
    // Thrown inside the `try`, so a failed save is reported like a failed drawing.
    if (!saveFile(pdf, 'application/pdf', fileName(`${stem}.pdf`), 'PDF')) throw new Error('file save nahi hui')
  } catch (error) {
    notice(`PDF nahi bana: ${errorText(error)}`, true)
  }
}
