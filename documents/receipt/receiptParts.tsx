import { type LabelValue, type ReceiptData, totalText } from '#core/receipts/receipt.ts'
import { scriptLang } from '#kit/texts/uiText.ts'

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

interface TotalProps {
  receipt: ReceiptData
  /** the looks of a plain row, of the total and of what is still owed */
  row: string
  total: string
  due: string
}

/** What leads to the total, the total, what was paid and what is still owed. */
export const TotalRows = ({ receipt, row, total, due }: TotalProps) => (
  <>
    <LabelRows className={row} rows={receipt.summaryRows} />
    <div className={total}>
      <span>{receipt.totalLabel}</span>
      <b>{totalText(receipt)}</b>
    </div>
    <LabelRows className={row} rows={receipt.paidRows} />
    {receipt.dueRow && <LabelRows className={due} rows={[receipt.dueRow]} />}
  </>
)

/** Short notes, one under the other. */
export const BulletLines = ({ lines }: { lines: readonly string[] }) =>
  lines.map((line, place) => (
    <p key={place} lang={scriptLang(line)}>
      • {line}
    </p>
  ))

/** What every slip and picture ends with. */
export const closingLines = ['Ye bill Tallivo par bana', 'Har karobar ka apna hisaab'] as const
