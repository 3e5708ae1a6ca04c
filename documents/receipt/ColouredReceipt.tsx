import type { ReactNode } from 'react'
import type { ReceiptData } from '#core/receipts/receipt.ts'
import { themeFor } from '#kit/theme/KindTheme.ts'
import { themeVariables } from '#kit/theme/themeVariables.ts'
import css from './ColouredReceipt.module.css'
import { TotalRows } from './receiptParts.tsx'

interface Props {
  receipt: ReceiptData
  className: string
  children: ReactNode
}

/** The background of a document in its business kind's colours. It stays light whatever the screen around it is. */
export const ColouredReceipt = ({ receipt, className, children }: Props) => (
  <div
    className={`${css.receipt} ${className}`}
    style={themeVariables(themeFor(receipt.businessType))}
    data-scheme="light"
    data-settled={receipt.settled || undefined}
  >
    {children}
  </div>
)

/** The totals of a coloured document. `row` is its look of a row, `total` gives the total's bar its size. */
export const ColouredTotals = ({ receipt, row, total }: { receipt: ReceiptData; row: string; total: string }) => (
  <TotalRows receipt={receipt} row={row} total={`${css.total} ${total}`} due={`${row} ${css.due}`} />
)
