import { type ReactNode, useRef } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { amountOrNothing, amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { halfRupee, isPositive, showsAsZero } from '#core/formats/tolerances.ts'
import { shortDate } from '../formats/dateText.ts'
import { useOwnWidth } from '../frame/widths.ts'
import type { IconKey } from '../icons/IconKey.ts'
import { IconBadge } from '../pictures/IconBadge.tsx'
import type { Tone } from '../theme/styling.ts'
import { Money } from '../typography/Money.tsx'
import { Text } from '../typography/Text.tsx'
import { TwoLineText } from '../typography/TwoLineText.tsx'
import { type Column, DataTable } from './DataTable.tsx'
import css from './LedgerTable.module.css'
import { ListRow } from './ListRow.tsx'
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
  /** appears before the row on narrow windows */
  icon?: IconKey
  tone?: Tone
  /** a balance from before: no time of day, and nothing to open */
  isOpening?: boolean
}

export interface LedgerTableProps<Row extends LedgerRow> {
  /** the newest first */
  rows: readonly Row[]
  /** the balance from before the oldest row, where there was one */
  carried?: number
  /** what the two sides mean here: "Bill / Udhaar" and "Wasool" */
  debit: string
  credit: string
  onOpen?: (row: Row) => void
  /** opens the row's menu: on a long press, a right click, the menu key or Delete */
  onMore?: (row: Row) => void
  /** the colour of a balance; red while something is owed unless given */
  balanceTone?: (balance: number) => Tone
  /** the colours of the two sides; only the credit is green unless given */
  sideTones?: { debit?: Tone; credit: Tone }
  empty?: string
  fill?: boolean
}

const usualTones: { debit?: Tone; credit: Tone } = { credit: 'success' }

const LIST_BELOW = 740

const owed = (balance: number): Tone => (balance >= halfRupee ? 'danger' : 'success')

/** A khata: date, what happened, both sides and the running balance. */
export function LedgerTable<Row extends LedgerRow>(props: LedgerTableProps<Row>) {
  const { carried = 0, balanceTone = owed, onOpen, onMore, fill } = props
  const rows: readonly LedgerRow[] = showsAsZero(carried) ? props.rows : [...props.rows, carriedRow(carried)]
  const frame = useRef<HTMLDivElement>(null)
  const isList = useOwnWidth(frame) < LIST_BELOW
  const balance = (amount: number) => (
    <Text size="heading" tone={balanceTone(amount)}>
      <Money amount={amount} />
    </Text>
  )
  const Rows = isList && rows.length > 0 ? LedgerList : LedgerColumns
  return (
    <div ref={frame} className={css.frame} data-fill={fill || undefined}>
      <Rows
        {...props}
        rows={rows}
        onOpen={onOpen && ((row) => row.isOpening || onOpen(row as Row))}
        onMore={onMore && ((row) => row.isOpening || onMore(row as Row))}
        balance={balance}
      />
    </div>
  )
}

const carriedRow = (balance: number): LedgerRow => ({
  key: 'carried',
  date: 0,
  title: 'Pichla balance',
  detail: 'Is muddat se pehle ka hisaab',
  debit: 0,
  credit: 0,
  balance,
  icon: 'clock',
  isOpening: true,
})

type RowsProps = LedgerTableProps<LedgerRow> & { balance: (amount: number) => ReactNode }

function LedgerColumns({
  rows,
  debit,
  credit,
  onOpen,
  onMore,
  fill,
  balance,
  sideTones = usualTones,
  ...props
}: RowsProps) {
  const columns: Column<LedgerRow>[] = [
    { label: 'Tareekh', width: 94, cell: (row) => <Day row={row} /> },
    { label: 'Tafseel', flex: 3, cell: (row) => <TwoLineText title={row.title} sub={row.detail} /> },
    { label: debit, flex: 1, align: 'right', cell: (row) => <Side amount={row.debit} tone={sideTones.debit} /> },
    { label: credit, flex: 1, align: 'right', cell: (row) => <Side amount={row.credit} tone={sideTones.credit} /> },
    { label: 'Balance', flex: 1.3, align: 'right', cell: (row) => balance(row.balance) },
  ]
  return (
    <DataTable
      {...{ columns, rows, onOpen, onMore, fill }}
      empty={props.empty ?? 'Abhi koi entry nahi'}
      rowKey={(row) => row.key}
      rowHeight={55}
    />
  )
}

/** A side without a movement stays empty, as in a khata on paper. */
const Side = ({ amount, tone }: { amount: number; tone?: Tone }) => <Text tone={tone}>{amountOrNothing(amount)}</Text>

function Day({ row: { date, isOpening } }: { row: LedgerRow }) {
  if (date <= 0) return null
  return (
    <>
      {shortDate(date)}
      {!isOpening && <Text size="label">{formatDate(date, 'hh:mm a')}</Text>}
    </>
  )
}

function LedgerList({ rows, onOpen, onMore, balance, sideTones = usualTones }: RowsProps) {
  return (
    <VirtualList rows={rows} rowKey={(row) => row.key} rowHeight={68} {...{ onOpen, onMore }}>
      {(row) => (
        <ListRow height={68}>
          {row.icon && <IconBadge icon={row.icon} tone={row.tone} size={36} round />}
          <TwoLineText title={row.title} sub={<WhenAndWhat row={row} />} wrapsSub />
          <div className={css.amounts}>
            {isPositive(row.debit) && (
              <Text size="heading" tone={sideTones.debit}>
                +{amountText(row.debit)}
              </Text>
            )}
            {isPositive(row.credit) && (
              <Text size="heading" tone={sideTones.credit}>
                -{amountText(row.credit)}
              </Text>
            )}
            <div className={css.after}>{balance(row.balance)}</div>
          </div>
        </ListRow>
      )}
    </VirtualList>
  )
}

/** The goods of a long bill are cut, so that the rows below it stay in sight. */
function WhenAndWhat({ row: { date, isOpening, detail } }: { row: LedgerRow }) {
  const time = date > 0 && !isOpening ? `, ${formatDate(date, 'hh:mm a')}` : ''
  return (
    <div className={css.detail}>
      <Text size="label">{dotted(date > 0 && shortDate(date) + time, detail)}</Text>
    </div>
  )
}
