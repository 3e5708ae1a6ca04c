import type { LabelValue } from '../../core/receipts/receipt.ts'
import { scriptLang } from '../../kit/texts/scriptLang.ts'

interface Props {
  rows: readonly LabelValue[]
  /** the look of a row in its design */
  className: string
}

/** Labels with their values at the right. */
export const LabelRows = ({ rows, className }: Props) =>
  rows.map(([label, value], place) => (
    <div key={place} className={className}>
      <span lang={scriptLang(label)}>{label}</span>
      <b lang={scriptLang(value)}>{value}</b>
    </div>
  ))
