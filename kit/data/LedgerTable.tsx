import { useRef } from 'react'
import { amountText } from '../../core/records/amountText.ts'
import { formatDate } from '../../core/records/formatDate.ts'
import { dateText, shortDate } from '../formats/dateText.ts'
import { Money } from '../surfaces/Money.tsx'
import { Text } from '../surfaces/Text.tsx'
import { TwoLineText } from '../surfaces/TwoLineText.tsx'
import type { Tone } from '../theme/tone.ts'
import { type Column, DataTable } from './DataTable.tsx'
import css from './LedgerTable.module.css'
import { ListRow } from './ListRow.tsx'
import { useOwnWidth } from './useOwnWidth.ts'
import { VirtualList } from './VirtualList.tsx'

/** One movement of an account with the balance after it. */
export interface LedgerRow {
  key: string | number
  /** 0 for an opening balance without a day */
  date: number
  title: string
  detail?: string
  /** what the party owes more by, and less by */
  debit: number
  credit: number
  balance: number
}

interface Props {
  rows: readonly LedgerRow[]
  /** what the two sides mean here: "Bill / Udhaar" and "Wasool" */
  debit: string
  credit: string
  onOpen?: (row: LedgerRow) => void
  /** the colour of a balance; red while something is owed unless given */
  balanceTone?: (balance: number) => Tone
  empty?: string
  fill?: boolean
}

const owed = (balance: number): Tone => (balance > 0.5 ? 'danger' : 'success')

/** A khata: date, what happened, both sides and the running balance. */
export function LedgerTable(props: Props) {
  const { rows, debit, credit, onOpen, balanceTone = owed, empty = 'Abhi koi entry nahi', fill } = props
  const frame = useRef<HTMLDivElement>(null)
  const narrow = useOwnWidth(frame) < 560
  const balance = (row: LedgerRow) => (
    <Text size="heading" tone={balanceTone(row.balance)}>
      <Money amount={row.balance} />
    </Text>
  )
  const columns: Column<LedgerRow>[] = [
    { label: 'Tareekh', width: 94, cell: (row) => <Day at={row.date} /> },
    { label: 'Tafseel', flex: 3, cell: (row) => <TwoLineText title={row.title} sub={row.detail} /> },
    { label: debit, flex: 1, align: 'right', cell: (row) => side(row.debit) },
    { label: credit, flex: 1, align: 'right', cell: (row) => <Text tone="success">{side(row.credit)}</Text> },
    { label: 'Balance', flex: 1.3, align: 'right', cell: balance },
  ]
  return (
    <div ref={frame} className={css.frame} data-fill={fill || undefined}>
      {narrow && rows.length > 0 ? (
        <VirtualList rows={rows} rowKey={(row) => row.key} rowHeight={56} onOpen={onOpen}>
          {(row) => (
            <ListRow height={56}>
              <TwoLineText title={row.title} sub={[shortDate(row.date), row.detail].filter(Boolean).join(' • ')} />
              <div className={css.amounts}>
                <Text size="lineTotal" tone={row.credit ? 'success' : 'ink'}>
                  {row.credit ? `− ${side(row.credit)}` : side(row.debit)}
                </Text>
                <Text size="label">{`Balance ${amountText(row.balance, 0)}`}</Text>
              </div>
            </ListRow>
          )}
        </VirtualList>
      ) : (
        <DataTable {...{ columns, rows, onOpen, empty, fill }} rowKey={(row) => row.key} rowHeight={52} />
      )}
    </div>
  )
}

/** A side without a movement stays empty, as in a khata on paper. */
const side = (amount: number) => (amount ? amountText(amount, 0) : '')

function Day({ at }: { at: number }) {
  if (at <= 0) return dateText(at)
  return (
    <>
      {shortDate(at)}
      <Text size="label">{formatDate(at, 'hh:mm a')}</Text>
    </>
  )
}
