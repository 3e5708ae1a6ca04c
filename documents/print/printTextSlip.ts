import { embeddedFonts } from '../picture/fonts.ts'
import { openPrintDialog } from './openPrintDialog.ts'
import { slipPaper } from './slipText.ts'

/** a letter of the slip's font is 0.6 of its size wide */
const letterWidth = 0.6
const lineHeight = 1.3
/** an invisible mark after them keeps the amounts of their line at the right */
const urduWords = /\p{Script=Arabic}[\p{Script=Arabic}\p{M} ]*(?<! )/gu

/** Prints slips of plain text, one after another as one job. A line too long is cut, never wrapped. */
export async function printTextSlip(texts: readonly string[], paper: string, title: string): Promise<void> {
  const { textWidth, columns } = slipPaper(paper)
  const size = textWidth / (columns * letterWidth)
  const slips = texts.map((text) => text.trimEnd().replace(urduWords, '$&\u200e'))
  await Promise.all(['AppMono', 'AppUrdu'].map((family) => document.fonts.load(`12px ${family}`, 'Aاردو')))
  const text = slips.join('')
  const emoji = text.match(/\p{Extended_Pictographic}/gu)
  if (emoji) await document.fonts.load('12px "Noto Color Emoji"', emoji.join(''))
  await openPrintDialog({
    title,
    pages: slips.map((slip) => Object.assign(document.createElement('pre'), { textContent: slip })),
    styles:
      `${await embeddedFonts(text)}pre{margin:0 auto;padding-top:4mm;width:${textWidth}mm;overflow:hidden;direction:ltr;` +
      `font:${size}mm/${lineHeight} AppMono,AppUrdu,"Noto Color Emoji",monospace}`,
  })
}
