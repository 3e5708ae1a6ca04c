import { type CSSProperties, type KeyboardEvent, memo, type ReactNode, useMemo, useRef, useState } from 'react'
import { useOwnWidth } from '../frame/widths.ts'
import { Glyph } from '../icons/Glyph.tsx'
import { focusField } from '../keyboard/focus.ts'
import { classes } from '../theme/styling.ts'
import css from './DataTable.module.css'
import { type Order, sortRows } from './sortRows.ts'
import { meantForControl, useRowKeys } from './useRowKeys.ts'
import { useRowWindow } from './useRowWindow.ts'
import { VirtualList } from './VirtualList.tsx'

export interface Column<Row> {
  label: string
  /** stands in the heading in place of the label: a box that ticks all rows */
  heading?: ReactNode
  /** px; without it the column shares what is left */
  width?: number
  /** its part of what is left, 1 unless given */
  flex?: number
  align?: 'left' | 'center' | 'right'
  cell: (row: Row, index: number) => ReactNode
  /** what the column is sorted by when its heading is pressed; without it the heading cannot be pressed */
  sortBy?: (row: Row) => string | number
  /** appears under the column, below a double line */
  total?: ReactNode
}

export interface DataTableProps<Row> {
  columns: readonly Column<Row>[]
  /** undefined while loading: grey placeholder bars are shown */
  rows: readonly Row[] | undefined
  rowKey: (row: Row, index: number) => string | number
  onOpen?: (row: Row, index: number) => void
  /** opens the row's menu: on a long press, a right click, the menu key or Delete */
  onMore?: (row: Row, index: number) => void
  /** key of the marked row */
  selected?: string | number
  /** renders a row as a card when the table is narrower than 700 px; without it the table never turns into cards */
  card?: (row: Row, index: number) => ReactNode
  /** stands over the cards, in place of the columns' totals */
  totalCard?: ReactNode
  empty?: ReactNode
  /** the table scrolls sideways below this width, and where its columns need more */
  minWidth?: number
  rowHeight?: number
  /** the table scrolls by itself under its heading, in the height it is given */
  fill?: boolean
  /** stands on a surface of its own, as its cards do */
  surface?: boolean
  /** smaller type and gaps, for a table of many columns; another one has them where it fits only so */
  dense?: boolean
  label?: string
}

const CARDS_BELOW = 700
/** What smaller rows gain when they need no scrollbar any more: it must not make them large again. */
const SCROLLBAR = 20
const NONE: never[] = []

/** A table that turns into cards when it is narrow. Only the rows near the visible part are rendered. */
export function DataTable<Row>(props: DataTableProps<Row>) {
  const frame = useRef<HTMLDivElement>(null)
  const width = useOwnWidth(frame)
  const wasDense = useRef(false)
  const { card, rows, fill, surface } = props
  const isEmpty = rows?.length === 0
  // where cards would stand, the text for no rows needs no column headings, which would only scroll sideways
  const asCards = card !== undefined && width < CARDS_BELOW && rows !== undefined && (!isEmpty || !!props.empty)
  const fits = (dense?: boolean) => width >= leastTableWidth({ ...props, dense })
  const dense = props.dense || (width < leastTableWidth(props) + (wasDense.current ? SCROLLBAR : 0) && fits(true))
  wasDense.current = dense
  const mayScroll = fill || (!asCards && !fits(dense))
  return (
    <div
      ref={frame}
      className={classes(css.frame, fill && css.fill, surface && !asCards && css.surface)}
      // without rows to stand on, the keyboard still has to scroll it
      tabIndex={mayScroll && (!props.onOpen || !rows?.length) ? 0 : undefined}
    >
      {width > 0 && asCards && !isEmpty && props.totalCard && <div className={css.totalCard}>{props.totalCard}</div>}
      {width === 0 || (asCards && isEmpty) ? null : asCards ? (
        <VirtualList
          rows={rows}
          rowKey={props.rowKey}
          rowHeight={112}
          form="cards"
          onOpen={props.onOpen}
          onMore={props.onMore}
          label={props.label}
          focusable={!props.onOpen}
        >
          {card}
        </VirtualList>
      ) : (
        <Table {...props} dense={dense} />
      )}
      {width > 0 && isEmpty && props.empty && <div className={css.empty}>{props.empty}</div>}
    </div>
  )
}

function Table<Row>(props: DataTableProps<Row>) {
  const { columns, rows = NONE, rowKey, onOpen, onMore, rowHeight = 44 } = props
  const [order, setOrder] = useState<Order>()
  // The table renders on every scroll step, so the sorting is memoized.
  const sorted = useMemo(
    () => sortRows(rows, order && columns[order.column]?.sortBy, order?.falling),
    [rows, columns, order],
  )
  const body = useRef<HTMLTableSectionElement>(null)
  const near = useRowWindow(body, sorted.length, rowHeight)
  const keys = useRowKeys(body, sorted, near.show, props)
  const sizes = {
    '--columns': columns.map((column) => columnSize(column, props.dense)).join(' '),
    '--row': `${rowHeight}px`,
    minWidth: leastTableWidth(props),
  } as CSSProperties

  return (
    <table
      className={classes(css.table, props.dense && css.dense)}
      style={sizes}
      aria-label={props.label}
      aria-rowcount={sorted.length + 1}
    >
      <Heading columns={columns} order={order} onOrder={setOrder} />
      <tbody
        ref={body}
        style={{ paddingTop: near.before, paddingBottom: near.after }}
        onFocus={onOpen && keys.onFocus}
        onKeyDown={onOpen ? keys.onKeyDown : moveInColumn}
      >
        {near.indexes.map((index) => {
          const key = rowKey(sorted[index], index)
          return (
            <TableRow
              key={key}
              row={sorted[index]}
              index={index}
              columns={columns}
              selected={key === props.selected}
              reached={index === keys.active}
              measure={near.measure}
              onOpen={onOpen}
              onMore={onMore}
            />
          )
        })}
        {props.rows === undefined && <WaitingRows columns={columns.length} />}
      </tbody>
      {columns.some((column) => column.total !== undefined) && sorted.length > 0 && (
        <tfoot>
          <tr>
            {columns.map((column, index) => (
              <td key={index} data-align={column.align}>
                {column.total}
              </td>
            ))}
          </tr>
        </tfoot>
      )}
    </table>
  )
}

/** In a table of fields the arrows go up and down a column, as in a spreadsheet. */
function moveInColumn(event: KeyboardEvent): void {
  const cell = event.target instanceof HTMLInputElement ? event.target.closest('td') : null
  const row = cell?.parentElement
  const next = { ArrowDown: row?.nextElementSibling, ArrowUp: row?.previousElementSibling }[event.key]
  const field = cell && next?.children[cell.cellIndex]?.querySelector('input')
  if (!field) return
  event.preventDefault()
  focusField(field)
}

interface HeadingProps<Row> {
  columns: readonly Column<Row>[]
  order: Order | undefined
  onOrder: (order: Order | undefined) => void
}

function Heading<Row>({ columns, order, onOrder }: HeadingProps<Row>) {
  const press = (column: number) => {
    if (order?.column !== column) onOrder({ column, falling: false })
    else onOrder(order.falling ? undefined : { column, falling: true })
  }
  return (
    <thead>
      <tr>
        {columns.map((column, index) => {
          const sorted = order?.column === index
          const direction = order?.falling ? 'descending' : 'ascending'
          return (
            <th key={index} scope="col" data-align={column.align} aria-sort={sorted ? direction : undefined}>
              {column.sortBy ? (
                <button type="button" onClick={() => press(index)}>
                  {column.label}
                  {sorted && <Glyph name={order.falling ? 'arrow_down' : 'arrow_up'} size={12} stroke={2.2} />}
                </button>
              ) : (
                (column.heading ?? column.label)
              )}
            </th>
          )
        })}
      </tr>
    </thead>
  )
}

interface TableRowProps<Row> {
  row: Row
  index: number
  columns: readonly Column<Row>[]
  selected: boolean
  reached: boolean
  measure: ((row: Element | null) => void) | undefined
  onOpen?: (row: Row, index: number) => void
  onMore?: (row: Row, index: number) => void
}

const TableRow = memo(function TableRow<Row>(props: TableRowProps<Row>) {
  const { row, index, columns, onOpen, onMore } = props
  return (
    <tr
      ref={props.measure}
      data-index={index}
      aria-rowindex={index + 2}
      aria-selected={props.selected || undefined}
      className={onOpen ? css.opens : undefined}
      tabIndex={onOpen ? (props.reached ? 0 : -1) : undefined}
      onClick={onOpen && ((event) => meantForControl(event) || onOpen(row, index))}
      onContextMenu={
        onMore &&
        ((event) => {
          event.preventDefault()
          onMore(row, index)
        })
      }
    >
      {columns.map((column, position) => (
        <td key={position} data-align={column.align}>
          {column.cell(row, index)}
        </td>
      ))}
    </tr>
  )
}) as <Row>(props: TableRowProps<Row>) => ReactNode

function WaitingRows({ columns }: { columns: number }) {
  return Array.from({ length: 6 }, (_, row) => (
    <tr key={row} className={css.waiting}>
      {Array.from({ length: columns }, (_, column) => (
        <td key={column}>
          <span style={{ width: `${40 + ((row * 17 + column * 29) % 45)}%` }} />
        </td>
      ))}
    </tr>
  ))
}

/** A column without a width keeps enough for an amount, and for a name where it gets more of what is left. */
function leastWidth<Row>({ width, flex = 1, align }: Column<Row>, dense?: boolean): number {
  if (width) return width
  if (align === 'right') return dense ? 70 : 80
  return Math.min(60 + 20 * flex, 120)
}

const columnSize = <Row,>(column: Column<Row>, dense?: boolean): string =>
  column.width ? `${column.width}px` : `minmax(${leastWidth(column, dense)}px, ${column.flex ?? 1}fr)`

/** Below this width the table scrolls sideways: all columns with the gaps and edges of the style sheet. */
function leastTableWidth<Row>({ columns, dense, minWidth = 0 }: DataTableProps<Row>): number {
  const [gap, edge] = dense ? [8, 12] : [12, 16]
  const needed = columns.reduce((sum, column) => sum + leastWidth(column, dense) + gap, 2 * edge - gap)
  return Math.max(minWidth, needed)
}
