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

/** As wide as the label allows in whole dots of a label printer, which has 8 in a millimetre. */
function barsWidth(barcode: string): string {
  const { width } = barcodeShape(barcode)
  const room = 46 * 8
  const dots = Math.max(Math.floor(room / (width + 6)), 1)
  return `calc(${Math.min(width * dots, room) / 8} * var(--mm))`
}
