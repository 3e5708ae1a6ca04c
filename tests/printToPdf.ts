import type { BrowserCommand } from 'vitest/node'

declare module 'vitest/browser' {
  interface BrowserCommands {
    printToPdf(content: string, width: number, height: number): Promise<string>
  }
}

/**
 * Prints a page as a browser does for a printer whose paper has this size in millimetres: a size that the page asks for
 * gives way to it. Answers the PDF in base64.
 */
export const printToPdf: BrowserCommand<[content: string, width: number, height: number]> = async (
  { context },
  content,
  width,
  height,
) => {
  const page = await context.newPage()
  try {
    // the test itself has a limit
    await page.setContent(content, { timeout: 0 })
    await page.evaluate(() => document.fonts.ready)
    const pdf = await page.pdf({ width: `${width}mm`, height: `${height}mm`, printBackground: true })
    return pdf.toString('base64')
  } finally {
    await page.close()
  }
}
