import type { CSSProperties } from 'react'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Barcode } from '../codes/Code.tsx'
import { barcodeShape } from '../codes/codeShape.ts'
import { printChildren } from '../print/printWidget.ts'
import css from './SmallLabel.module.css'

interface LabelLine {
  text: string
  /** at the right edge */
  end?: string
  /** points */
  size: number
  bold?: boolean
  centred?: boolean
  /** over how many lines a long text goes on; the rest is cut */
  rows?: number
}

/** A label of 50 by 30 mm, the usual size of a label printer's roll. */
export interface SmallLabel {
  lines: readonly LabelLine[]
  barcode?: string
  /** at the lower edge */
  foot?: LabelLine
}

/** Prints labels as one job: each is one of a label printer, and begins a page of any other. */
export const printLabels = (shop: ShopController, title: string, labels: readonly SmallLabel[]): Promise<boolean> =>
  printChildren(
    shop,
    <div>
      {labels.map((label, place) => (
        <Label key={place} {...label} />
      ))}
    </div>,
    title,
  )

const Label = ({ lines, barcode = '', foot }: SmallLabel) => (
  <div className={css.label}>
    {lines.map((line, place) => (
      <Line key={place} {...line} />
    ))}
    {barcode && (
      <div className={css.bars}>
        <Barcode text={barcode} width={barsWidth(barcode)} height="100%" />
      </div>
    )}
    {foot && <Line {...foot} last />}
  </div>
)

const Line = ({ text, end, size, bold, centred, rows = 1, last }: LabelLine & { last?: boolean }) => (
  <div
    className={css.line}
    style={{ '--points': size, '--rows': rows } as CSSProperties}
    data-bold={bold || undefined}
    data-centred={centred || undefined}
    data-last={last || undefined}
  >
    <span className={css.text}>{text}</span>
    {end && <span>{end}</span>}
  </div>
)

/** As wide as the label allows in whole dots of a label printer, which has 8 in a millimetre, also where the label is smaller. */
function barsWidth(barcode: string): string {
  const { width } = barcodeShape(barcode)
  const withMargins = width + 6
  const room = 'calc(46 * var(--mm))'
  const oneDot = `${withMargins / 8}mm`
  return `min(max(round(down, ${room}, ${oneDot}), ${oneDot}) * ${width / withMargins}, ${room})`
}
