import { code128, type DrawingContext, qrcode, type RenderOptions } from 'bwip-js/browser'

/** A QR code or barcode in whole modules, the smallest pieces that a scanner tells apart. */
export interface CodeShape {
  /** in modules; a barcode is one module high and stretched by whoever draws it */
  width: number
  height: number
  /** the black rectangles */
  bars: readonly (readonly [x: number, y: number, width: number, height: number])[]
}

/** Medium error correction: a slip may be creased, and the code stays small enough for narrow paper. */
export const qrShape = (text: string): CodeShape => remembered(`qr ${text}`, () => drawQr(text))

/** Code 128. A text with other characters than those of a keyboard has no code. */
export const barcodeShape = (text: string): CodeShape => remembered(`bar ${text}`, () => drawBarcode(text))

const empty: CodeShape = { width: 1, height: 1, bars: [] }
const drawn = new Map<string, CodeShape>()

/** The same label is often printed many times over. */
function remembered(key: string, draw: () => CodeShape): CodeShape {
  const known = drawn.get(key)
  if (known) return known
  if (drawn.size > 500) drawn.clear()
  const shape = draw()
  drawn.set(key, shape)
  return shape
}

function drawQr(text: string): CodeShape {
  if (!text) return empty
  let size = 0
  const corners: (readonly [number, number][])[] = []
  qrcode(
    { bcid: 'qrcode', text, eclevel: 'M' } as RenderOptions,
    modulePen({
      init: (width) => {
        size = width
      },
      polygon: (points) => corners.push(points),
    }),
  )
  return { width: size, height: size, bars: rowBars(corners, size) }
}

function drawBarcode(text: string): CodeShape {
  if (!/^[ -~]+$/.test(text)) return empty
  let width = 0
  const bars: [number, number, number, number][] = []
  code128(
    { bcid: 'code128', text, height: 1 },
    modulePen({
      init: (modules) => {
        width = modules
      },
      line: (x, _y0, _x1, _y1, thickness) => bars.push([x - Math.ceil(thickness / 2), 0, thickness, 1]),
    }),
  )
  return { width, height: 1, bars }
}

/** The encoder draws outlines. A module is black when an odd number of vertical edges lies to its left. */
function rowBars(outlines: readonly (readonly [number, number][])[], size: number): CodeShape['bars'] {
  const edges = Array.from({ length: size }, () => new Uint8Array(size + 1))
  for (const points of outlines)
    points.forEach(([x, y], place) => {
      const [nextX, nextY] = points[(place + 1) % points.length]
      if (x === nextX) for (let row = Math.min(y, nextY); row < Math.max(y, nextY); row++) edges[row][x] ^= 1
    })
  return edges.flatMap((row, y) => {
    const turns = [...row.keys()].filter((x) => row[x])
    return turns.flatMap((x, place) => (place % 2 === 0 ? [[x, y, turns[place + 1] - x, 1] as const] : []))
  })
}

/** Has the encoder draw at one unit per module. */
const modulePen = (used: Partial<DrawingContext<void>>): DrawingContext<void> => ({
  scale: () => [1, 1],
  measure: () => ({ width: 0, ascent: 0, descent: 0 }),
  init: () => undefined,
  line: () => undefined,
  polygon: () => undefined,
  hexagon: () => undefined,
  ellipse: () => undefined,
  fill: () => undefined,
  text: () => undefined,
  end: () => undefined,
  ...used,
})
