import type { ReactNode } from 'react'
import { hiddenFrame } from '../hiddenFrame.ts'
import { withoutControlCharacters } from '../xml.ts'
import { fontPreloads } from './fonts.ts'
import { stylesOf } from './stylesOf.ts'
import { withDrawnWidget } from './withDrawnWidget.ts'

/** A drawn document, ready to be printed, shared, copied or saved. */
export interface RenderedPicture {
  png: Blob
  /** pixels */
  width: number
  height: number
  /** what was marked as `data-keep`: no page may end inside it */
  keeps?: readonly { top: number; bottom: number }[]
}

interface Drawing {
  /** in the widget's own pixels; its height is that of its content */
  width: number
  /** pixels of the picture for each of them */
  ratio?: number
  /** pure black and white, for a thermal printer */
  dither?: boolean
}

/** browsers draw no taller pictures, and an iPhone none with more pixels */
const tallest = 32_000
const mostPixels = 16_700_000

/** Makes a picture of any part of a screen, which need not be on the screen. */
export const renderWidgetPicture = (
  widget: ReactNode,
  { width, ratio = 1, dither = false }: Drawing,
): Promise<RenderedPicture> =>
  withDrawnWidget(widget, width, async (drawn) => {
    const frame = drawn.getBoundingClientRect()
    const height = Math.ceil(frame.height)
    const scale = Math.min(ratio, tallest / height, Math.sqrt(mostPixels / (width * height)))
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(width * scale)
    canvas.height = Math.round(height * scale)
    const context = canvas.getContext('2d', { willReadFrequently: dither })!
    const source = await svgDataUrl(drawn, { width, height }, canvas)
    await withPicture(source, (picture) => context.drawImage(picture, 0, 0, canvas.width, canvas.height))
    if (dither) {
      const pixels = context.getImageData(0, 0, canvas.width, canvas.height)
      ditherForThermal(pixels)
      context.putImageData(pixels, 0, 0)
    }
    const png = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
    if (!png) throw new Error('Receipt render nahi hui')
    const keeps = [...drawn.querySelectorAll('[data-keep]')].map((part) => {
      const { top, bottom } = part.getBoundingClientRect()
      const dots = (at: number) => Math.round((at - frame.top) * scale)
      return { top: dots(top), bottom: dots(bottom) }
    })
    return { png, width: canvas.width, height: canvas.height, keeps }
  })

/**
 * A page remembers the address of every picture it has loaded, and this one is a megabyte long. So it is loaded by a page
 * of its own, which goes with it.
 */
async function withPicture(source: string, use: (picture: HTMLImageElement) => void): Promise<void> {
  const frame = hiddenFrame()
  try {
    const picture = frame.contentDocument!.createElement('img')
    picture.src = source
    await picture.decode()
    use(picture)
  } finally {
    frame.remove()
  }
}

interface Size {
  width: number
  height: number
}

/**
 * The element with its styles and fonts as an SVG data URL, which a canvas can draw. CSS scales it: with a `viewBox`, Safari
 * leaves what is clipped, masked or turned at its old size and place.
 */
async function svgDataUrl(drawn: HTMLElement, { width, height }: Size, full: Size): Promise<string> {
  const styles = (await stylesOf(drawn)).replaceAll('&', '&amp;').replaceAll('<', '&lt;')
  const content = withoutControlCharacters(new XMLSerializer().serializeToString(drawn))
  const preloads = await fontPreloads(drawn.textContent)
  const picture =
    `<svg xmlns="http://www.w3.org/2000/svg" width="${full.width}" height="${full.height}">` +
    '<foreignObject width="100%" height="100%"><div xmlns="http://www.w3.org/1999/xhtml" style="transform-origin:0 0;' +
    `width:${width}px;height:${height}px;transform:scale(${full.width / width},${full.height / height})">` +
    `<style>${styles}</style>${content}${preloads}</div></foreignObject></svg>`
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(picture.toWellFormed())}`
}

/** The 4 x 4 matrix for ordered dithering: the lighter a grey, the fewer dots are black. */
const thresholds = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5].map((order) => 120 + 6 * order)

/** Makes a picture pure black and white in place, as a thermal printer prints it. Transparent pixels count as white. */
function ditherForThermal({ data, width }: Pick<ImageData, 'data' | 'width'>): void {
  const dots = new Uint32Array(data.buffer, data.byteOffset, data.length / 4)
  for (let at = 0, x = 0, y = 0; at < data.length; at += 4) {
    const grey = ((299 * data[at] + 587 * data[at + 1] + 114 * data[at + 2]) / 1000) | 0
    const isBlack = grey + 255 - data[at + 3] < thresholds[(y & 3) * 4 + (x & 3)]
    dots[at >> 2] = isBlack ? 0xff000000 : 0xffffffff
    if (++x === width) {
      x = 0
      y++
    }
  }
}
