import {
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  type RefObject,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'

const PAGE = 10

interface RowHandlers<Row> {
  onOpen?: (row: Row, index: number) => void
  onMore?: (row: Row, index: number) => void
}

interface RowKeys {
  /** the one row that Tab reaches */
  active: number
  onFocus: (event: FocusEvent) => void
  onKeyDown: (event: KeyboardEvent) => void
}

/** Whether a press in a row was meant for a button or field inside it. */
export function meantForControl({ target, currentTarget }: MouseEvent): boolean {
  const control = (target as Element).closest('button, a, input, select, textarea, label')
  return control !== null && currentTarget.contains(control)
}

/**
 * Arrows, Home, End and the page keys walk through the rows of a list, Enter and Space open the one in focus, Delete
 * asks what else can be done with it.
 */
export function useRowKeys<Row>(
  list: RefObject<HTMLElement | null>,
  rows: readonly Row[],
  show: (index: number) => void,
  { onOpen, onMore }: RowHandlers<Row>,
): RowKeys {
  const count = rows.length
  const [active, setActive] = useState(0)
  const wanted = useRef<number | null>(null)

  // A distant row is rendered only after the list has scrolled to it, so focusing it may have to wait for a later
  // render.
  useLayoutEffect(() => {
    if (wanted.current === null) return
    const row = list.current?.querySelector<HTMLElement>(`[data-index="${wanted.current}"]`)
    if (!row) return
    wanted.current = null
    row.focus({ preventScroll: true })
  })

  return {
    active: Math.min(active, Math.max(0, count - 1)),
    onFocus: (event) => {
      const index = rowIndex(event.target)
      if (index !== null) setActive(index)
    },
    onKeyDown: (event) => {
      const index = rowIndex(event.target)
      if (index === null || event.ctrlKey || event.altKey || event.metaKey) return
      if (event.key === 'Enter' || event.key === ' ') {
        event.preventDefault()
        onOpen?.(rows[index], index)
        return
      }
      if (event.key === 'Delete' && onMore) {
        event.preventDefault()
        onMore(rows[index], index)
        return
      }
      const next = nextIndex(event.key, index, count)
      if (next === null) return
      event.preventDefault()
      wanted.current = next
      setActive(next)
      show(next)
    },
  }
}

function rowIndex(target: EventTarget): number | null {
  const index = (target as HTMLElement).dataset.index
  return index === undefined ? null : Number(index)
}

function nextIndex(key: string, index: number, count: number): number | null {
  const moves: Record<string, number> = {
    ArrowDown: index + 1,
    ArrowUp: index - 1,
    PageDown: index + PAGE,
    PageUp: index - PAGE,
    Home: 0,
    End: count - 1,
  }
  return key in moves ? Math.max(0, Math.min(count - 1, moves[key])) : null
}
