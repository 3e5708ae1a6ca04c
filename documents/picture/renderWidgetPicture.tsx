import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { withoutControlSigns } from '../withoutControlSigns.ts'
import { dataAddress } from './dataAddress.ts'
import { ditherForThermal } from './ditherForThermal.ts'
import { embeddedFonts } from './embeddedFonts.ts'
import type { RenderedPicture } from './RenderedPicture.ts'

interface Drawing {
  /** in the widget's own pixels; its height is that of its content */
  width: number
  /** pixels of the picture for each of them */
  ratio?: number
  /** pure black and white, for a thermal printer */
  dither?: boolean
}

/** browsers draw no taller pictures */
const tallest = 32_000

/** Draws any part of a screen as a picture, out of the user's sight. */
export async function renderWidgetPicture(
  widget: ReactNode,
  { width, ratio = 1, dither = false }: Drawing,
): Promise<RenderedPicture> {
  const place = document.body.appendChild(document.createElement('div'))
  place.inert = true
  place.style.cssText = `position:absolute;left:${-(width + 200) * 3}px;top:0;width:${width}px`
  const root = createRoot(place)
  try {
    // not from within the caller's own drawing
    await Promise.resolve()
    flushSync(() => root.render(widget))
    const drawn = place.firstElementChild as HTMLElement | null
    const height = Math.ceil(drawn?.getBoundingClientRect().height ?? 0)
    if (!drawn || height === 0) throw new Error('Receipt render nahi hui')
    // measuring has asked for the fonts
    await document.fonts.ready
    await inlinePictures(drawn)
    const fullHeight = Math.ceil(drawn.getBoundingClientRect().height)
    return await paint(drawn, width, fullHeight, Math.min(ratio, tallest / fullHeight), dither)
  } finally {
    root.unmount()
    place.remove()
  }
}

/** A picture that cannot be read is left out: the document counts. */
async function inlinePictures(drawn: HTMLElement): Promise<void> {
  await Promise.all(
    [...drawn.querySelectorAll('img')].map(async (picture) => {
      try {
        picture.src = await dataAddress(picture.src)
        await picture.decode()
      } catch {
        picture.style.visibility = 'hidden'
        picture.removeAttribute('src')
      }
    }),
  )
}

async function paint(
  drawn: HTMLElement,
  width: number,
  height: number,
  ratio: number,
  dither: boolean,
): Promise<RenderedPicture> {
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width * ratio)
  canvas.height = Math.round(height * ratio)
  const pen = canvas.getContext('2d', { willReadFrequently: dither })!
  const markup = new Image()
  markup.src = await markupPicture(drawn, width, height, canvas)
  await markup.decode()
  pen.drawImage(markup, 0, 0, canvas.width, canvas.height)
  if (dither) {
    const pixels = pen.getImageData(0, 0, canvas.width, canvas.height)
    ditherForThermal(pixels)
    pen.putImageData(pixels, 0, 0)
  }
  const png = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
  if (!png) throw new Error('Receipt render nahi hui')
  return { png, width: canvas.width, height: canvas.height }
}

/** The element with all it needs as one picture address, which the browser draws like any other picture. */
async function markupPicture(drawn: HTMLElement, width: number, height: number, size: HTMLCanvasElement) {
  const styles = escaped((await embeddedFonts()) + rulesOf(drawn))
  const content = withoutControlSigns(new XMLSerializer().serializeToString(drawn))
  const picture =
    `<svg xmlns="http://www.w3.org/2000/svg" width="${size.width}" height="${size.height}" ` +
    `viewBox="0 0 ${width} ${height}"><foreignObject width="${width}" height="${height}">` +
    `<style xmlns="http://www.w3.org/1999/xhtml">${styles}</style>${content}</foreignObject></svg>`
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(picture.toWellFormed())}`
}

const escaped = (css: string) => css.replaceAll('&', '&amp;').replaceAll('<', '&lt;')

/** The page's style rules that reach the element. Those in layers come first, as they give way to all others. */
function rulesOf(drawn: HTMLElement): string {
  const layered: string[] = []
  const others: string[] = []
  const gather = (rules: CSSRuleList, into: string[]) => {
    for (const rule of rules) {
      if (rule instanceof CSSStyleRule) {
        if (reaches(rule.selectorText, drawn)) into.push(rule.cssText)
      } else if (rule instanceof CSSLayerBlockRule) gather(rule.cssRules, layered)
    }
  }
  for (const sheet of document.styleSheets) gather(sheet.cssRules, others)
  return [...layered, ...others].join('')
}

const reaches = (selector: string, drawn: HTMLElement) =>
  drawn.matches(selector) || drawn.querySelector(selector) !== null
