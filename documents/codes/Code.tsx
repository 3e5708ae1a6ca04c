import { barcodeShape, type CodeShape, qrShape } from './codeShape.ts'

interface QrCodeProps {
  text: string
  /** width and height in pixels, or as a part of the place */
  size: number | string
  /** rounds the size so that each module is a whole number of pixels: the dots of a thermal printer */
  wholeDots?: boolean
  /** adds the white margin that paper has by itself, so that it scans in the dark theme too */
  onScreen?: boolean
}

export function QrCode({ text, size, wholeDots = false, onScreen = false }: QrCodeProps) {
  const shape = qrShape(text)
  const side = wholeDots && typeof size === 'number' ? wholeWidth(shape, size, Math.round) : size
  const code = <Code shape={shape} width={side} height={side} label="QR code" />
  return onScreen ? <div style={{ padding: 12, borderRadius: 8, background: '#fff' }}>{code}</div> : code
}

interface BarcodeProps {
  text: string
  /** the space there is, in pixels or as a part of the place */
  width: number | string
  height: number | string
  wholeDots?: boolean
}

/** A Code 128 barcode. In whole dots it is as wide as they allow and stands in the middle of the space. */
export function Barcode({ text, width, height, wholeDots = false }: BarcodeProps) {
  const shape = barcodeShape(text)
  return (
    <Code
      shape={shape}
      width={wholeDots && typeof width === 'number' ? Math.min(width, wholeWidth(shape, width, Math.floor)) : width}
      height={height}
      label={text}
    />
  )
}

function wholeWidth(shape: CodeShape, wanted: number, round: (dots: number) => number): number {
  return shape.width * Math.max(1, round(wanted / shape.width))
}

interface CodeProps {
  shape: CodeShape
  width: number | string
  height: number | string
  label: string
}

function Code({ shape, width, height, label }: CodeProps) {
  return (
    <svg
      width={width}
      height={height}
      viewBox={`0 0 ${shape.width} ${shape.height}`}
      preserveAspectRatio="none"
      shapeRendering="crispEdges"
      role="img"
      aria-label={label}
      style={{ display: 'block', flex: 'none' }}
    >
      <path d={shape.bars.map(([x, y, w, h]) => `M${x} ${y}h${w}v${h}h${-w}z`).join('')} fill="#000" />
    </svg>
  )
}
