import { type ReactNode, useEffect, useRef } from 'react'
import { meantForControl, useRowKeys } from './useRowKeys.ts'
import { useRowWindow } from './useRowWindow.ts'
import css from './VirtualList.module.css'

interface VirtualListProps<Row> {
  rows: readonly Row[]
  rowKey: (row: Row, index: number) => string | number
  /** the usual height of a row in px; rows may differ from it */
  rowHeight: number
  children: (row: Row, index: number) => ReactNode
  onOpen?: (row: Row, index: number) => void
  /** opens the row's menu: on a long press, a right click, the menu key or Delete */
  onMore?: (row: Row, index: number) => void
  /** the row highlighted by the arrow keys while the focus stays in a search field; it is scrolled into view */
  highlighted?: number
  /** `cards` stand apart, `lines` share one surface */
  form?: 'lines' | 'cards'
  label?: string
  /** for a long list whose rows do not open: it takes the focus itself, so that the keyboard can scroll it */
  focusable?: boolean
}

/** A list of any length. Only the rows near the visible part are on the page. */
export function VirtualList<Row>(props: VirtualListProps<Row>) {
  const { rows, rowKey, rowHeight, children, onOpen, onMore, highlighted, form = 'lines', label } = props
  const list = useRef<HTMLUListElement>(null)
  const near = useRowWindow(list, rows.length, rowHeight)
  const keys = useRowKeys(list, rows, near.show, props)
  const show = useRef(near.show)
  show.current = near.show
  useEffect(() => {
    if (highlighted !== undefined && highlighted >= 0) show.current(highlighted)
  }, [highlighted])

  return (
    <ul
      ref={list}
      className={`${css.list} ${css[form]}`}
      aria-label={label}
      tabIndex={props.focusable ? 0 : undefined}
      style={{ paddingTop: near.before, paddingBottom: near.after }}
    >
      {near.indexes.map((index) => (
        <li
          key={rowKey(rows[index], index)}
          ref={near.measure}
          data-index={index}
          data-highlighted={index === highlighted || undefined}
          className={onOpen ? css.opens : undefined}
          tabIndex={onOpen ? (index === keys.active ? 0 : -1) : undefined}
          onClick={onOpen && ((event) => meantForControl(event) || onOpen(rows[index], index))}
          onContextMenu={
            onMore &&
            ((event) => {
              event.preventDefault()
              onMore(rows[index], index)
            })
          }
          onFocus={onOpen && keys.onFocus}
          onKeyDown={onOpen && keys.onKeyDown}
        >
          {children(rows[index], index)}
        </li>
      ))}
    </ul>
  )
}
