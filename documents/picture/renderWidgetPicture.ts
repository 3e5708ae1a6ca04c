import type { ReactNode } from 'react'
import { withoutControlSigns } from '../withoutControlSigns.ts'
import { ditherForThermal } from './ditherForThermal.ts'
import type { RenderedPicture } from './RenderedPicture.ts'
import { stylesOf } from './stylesOf.ts'
import { withDrawnWidget } from './withDrawnWidget.ts'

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

/** Makes a picture of any part of a screen, which need not be on the screen. */
export const renderWidgetPicture = (
  widget: ReactNode,
  { width, ratio = 1, dither = false }: Drawing,
): Promise<RenderedPicture> =>
  withDrawnWidget(widget, width, async (drawn) => {
    const height = Math.ceil(drawn.getBoundingClientRect().height)
    const scale = Math.min(ratio, tallest / height)
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(width * scale)
    canvas.height = Math.round(height * scale)
    const pen = canvas.getContext('2d', { willReadFrequently: dither })!
    const picture = new Image()
    picture.src = await pictureAddress(drawn, { width, height }, canvas)
    await picture.decode()
    pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
    if (dither) {
      const pixels = pen.getImageData(0, 0, canvas.width, canvas.height)
      ditherForThermal(pixels)
      pen.putImageData(pixels, 0, 0)
    }
    const png = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
    if (!png) throw new Error('Receipt render nahi hui')
    return { png, width: canvas.width, height: canvas.height }
  })

interface Size {
  width: number
  height: number
}

/** The element with all it needs as one picture address, which the browser draws like any other picture. */
async function pictureAddress(drawn: HTMLElement, { width, height }: Size, full: Size): Promise<string> {
  const styles = (await stylesOf(drawn)).replaceAll('&', '&amp;').replaceAll('<', '&lt;')
  const content = withoutControlSigns(new XMLSerializer().serializeToString(drawn))
  const picture =
    `<svg xmlns="http://www.w3.org/2000/svg" width="${full.width}" height="${full.height}" ` +
    `viewBox="0 0 ${width} ${height}" preserveAspectRatio="none"><foreignObject width="${width}" height="${height}">` +
    `<style xmlns="http://www.w3.org/1999/xhtml">${styles}</style>${content}</foreignObject></svg>`
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(picture.toWellFormed())}`
}
