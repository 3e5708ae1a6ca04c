import { createContext, type ReactNode, use } from 'react'
import { sumOf } from '#core/formats/sumOf.ts'
import css from './PrintTable.module.css'

type Row = readonly ReactNode[]

interface Props {
  headers: readonly string[]
  rows: readonly Row[]
  /** each column's share of the width; 1 where none is given */
  flex?: readonly number[]
  /** the columns that hold amounts */
  right?: readonly number[]
  total?: Row
  empty?: string
}

/** How many rows of a table are drawn. A preview sets it: five years of rows would freeze the window. */
export const MostRows = createContext(Number.POSITIVE_INFINITY)

/** A table on paper. A long one breaks between its rows, and every sheet repeats the head. */
export function PrintTable({ headers, rows, flex = [], right = [], total, empty = 'Koi record nahi.' }: Props) {
  const mostRows = use(MostRows)
  const shares = headers.map((_, column) => flex[column] ?? 1)
  const whole = sumOf(shares, (share) => share)
  const align = (column: number) => (right.includes(column) ? css.amount : undefined)
  const cells = (row: Row) =>
    headers.map((_, column) => (
      <td key={column} className={align(column)}>
        {row[column]}
      </td>
    ))
  return (
    <table className={css.table}>
      <thead>
        <tr>
          {headers.map((header, column) => {
            const Cell = header ? 'th' : 'td'
            return (
              <Cell key={column} className={align(column)} style={{ width: `${(100 * shares[column]) / whole}%` }}>
                {header}
              </Cell>
            )
          })}
        </tr>
      </thead>
      <tbody>
        {rows.slice(0, mostRows).map((row, at) => (
          <tr key={at}>{cells(row)}</tr>
        ))}
        {(rows.length === 0 || rows.length > mostRows) && (
          <tr>
            <td colSpan={headers.length} className={css.empty}>
              {rows.length === 0 ? empty : `… aur ${rows.length - mostRows} rows. Print mein sab aayengi.`}
            </td>
          </tr>
        )}
        {/* not a table foot, which every sheet would repeat */}
        {total && <tr className={css.total}>{cells(total)}</tr>}
      </tbody>
    </table>
  )
}
