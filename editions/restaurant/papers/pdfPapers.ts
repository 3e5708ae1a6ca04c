import type { jsPDF } from 'jspdf'
import { errorText } from '#core/formats/texts.ts'
import { qrShape } from '#documents/codes/codeShape.ts'
import { fileName, saveFile } from '#documents/files/saveFile.ts'
import { drawLabels } from '#documents/pdf/drawLabels.ts'
import { mm } from '#documents/pdf/newPdf.ts'
import { wrapText, writeText } from '#documents/pdf/writeText.ts'
import { printPdfDocument } from '#documents/print/printPdfDocument.ts'
import { notice } from '#kit/overlays/notice.ts'

/** Opens the print dialog, and saves the file where that fails. */
export async function printOrSave(job: string, pdf: Blob, file = `${job}.pdf`): Promise<void> {
  await printPdfDocument(job, pdf).catch(() => saveFile(pdf, 'application/pdf', file, 'PDF'))
}

/** One thing on each page. */
async function drawPages<T>(
  width: number,
  height: number,
  things: readonly T[],
  draw: (pdf: jsPDF, thing: T) => void,
): Promise<Blob> {
  const grid = { page: { width, height }, left: 0, top: 0, columns: 1, rows: 1, width, height, gap: 0 }
  return (await drawLabels(grid, things, draw)).output('blob')
}

export async function printQrCards(shopName: string, cards: readonly { name: string; link: string }[]): Promise<void> {
  const [width, height] = [105 * mm, 148 * mm]
  const centre = { align: 'center', width: width - 60 } as const
  const pdf = await drawPages(width, height, cards, (pdf, { name, link }) => {
    pdf
      .setDrawColor('#0f1b33')
      .setLineWidth(2)
      .roundedRect(16, 16, width - 32, height - 32, 14, 14)
    const lines = wrapText(pdf, shopName, centre.width, 16, true)
    for (const [at, line] of lines.entries())
      writeText(pdf, line, width / 2, 52 - 18 * (lines.length - 1 - at), { ...centre, size: 16, bold: true })
    writeText(pdf, 'Scan karein • Menu dekhein • Order karein', width / 2, 80, { ...centre, size: 11 })
    const code = qrShape(link)
    const module = 170 / code.width
    // One path for all modules: filled one by one they would show hairlines between them.
    for (const [x, y, across, down] of code.bars)
      pdf.rect((width - 170) / 2 + x * module, 120 + y * module, across * module, down * module, null)
    pdf.setFillColor('#000000').fill()
    pdf.setFillColor('#0f1b33').roundedRect(width / 2 - 85, 322, 170, 36, 18, 18, 'F')
    writeText(pdf, `TABLE ${name}`, width / 2, 332, {
      align: 'center',
      width: 150,
      shrinkTo: 0.6,
      size: 14,
      bold: true,
      colour: '#ffffff',
    })
  })
  await printOrSave('table_qr_cards', pdf)
}

export async function saveSlipPdf(text: string, stem: string): Promise<void> {
  const lines = text.trimEnd().split('\n')
  try {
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
    if (!saveFile(pdf, 'application/pdf', fileName(`${stem}.pdf`), 'PDF')) throw new Error('file save nahi hui')
  } catch (error) {
    notice(`PDF nahi bana: ${errorText(error)}`, true)
  }
}
