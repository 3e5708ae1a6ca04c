import { embeddedFonts } from '../picture/fonts.ts'
import { openPrintDialog } from './openPrintDialog.ts'
import { slipPaper } from './slipText.ts'

/** a letter of the slip's font is 0.6 of its size wide */
const letterWidth = 0.6
const lineHeight = 1.3
/** the narrowest slips have this many letters in a line */
const fewest = 32
const urduWords = /(\p{Script=Arabic}[\p{Script=Arabic}\p{M}\u200c ]*(?<! ))/u

/** Prints slips of plain text, one after another as one job. A line too long is cut, never wrapped. */
export async function printTextSlip(texts: readonly string[], paper: string, title: string): Promise<void> {
  const { textWidth, columns } = slipPaper(paper)
  const slips = texts.map((text) => text.trimEnd())
  // the letters are as large as the paper allows
  const longest = Math.max(
    fewest,
    ...slips
      .join('\n')
      .split('\n')
      .map(({ length }) => length),
  )
  const size = textWidth / (Math.min(longest, columns) * letterWidth)
  await Promise.all(['AppMono', 'AppUrdu'].map((family) => document.fonts.load(`12px ${family}`, 'Aاردو')))
  const text = slips.join('')
  const emoji = text.match(/\p{Extended_Pictographic}/gu)
  if (emoji) await document.fonts.load('12px "Noto Color Emoji"', emoji.join(''))
  await openPrintDialog({
    title,
    pages: slips.map(inColumns),
    styles:
      `${await embeddedFonts(text)}pre{width:${textWidth}mm;overflow:hidden;direction:ltr;` +
      `font:${size}mm/${lineHeight} AppMono,AppUrdu,"Noto Color Emoji",monospace}` +
      'span{display:inline-block;vertical-align:top;white-space:nowrap}',
  })
}

/** Urdu letters have widths of their own. Words in a box as wide as their letters count leave the columns beside them in place. */
function inColumns(slip: string): HTMLElement {
  const page = document.createElement('pre')
  const parts = slip.split(urduWords).map((text, place) => {
    if (place % 2 === 0) return text
    const words = Object.assign(document.createElement('span'), { textContent: text })
    words.style.width = `${text.length}ch`
    return words
  })
  page.append(...parts)
  return page
}
