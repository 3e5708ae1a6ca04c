import { type ReactNode, useRef, useState } from 'react'
import { type Column, DataTable } from '../data/DataTable.tsx'
import { ListRow } from '../data/ListRow.tsx'
import { Pager } from '../data/Pager.tsx'
import { VirtualList } from '../data/VirtualList.tsx'
import { Page, type PageAction } from '../frame/Page.tsx'
import { useNarrowerThan } from '../frame/widths.ts'
import { AnimatedEmptyIcon } from '../icons/AnimatedEmptyIcon.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { Card } from '../surfaces/Card.tsx'
import { EmptyState } from '../surfaces/EmptyState.tsx'
import css from './ListPage.module.css'
import { ListToolbar } from './ListToolbar.tsx'
import { type ListLimits, useFoundRows } from './useFoundRows.ts'

export interface ListPageProps<Row> extends ListLimits<Row> {
  title: string
  over?: string
  /** gets the rows that are left after search and filters, like all functions below */
  subtitle?: (found: readonly Row[]) => ReactNode
  /** none while they are still being read */
  rows: readonly Row[] | undefined
  rowKey: (row: Row) => string | number
  onOpen?: (row: Row) => void
  /** what else can be done with a row: a long press, the right mouse button, the menu key, Delete */
  onMore?: (row: Row) => void
  /** key of the row that is shown beside the list */
  selected?: string | number
  /** a record or form that stands beside the list on wide windows */
  beside?: ReactNode
  /** a table, with cards where it has no space */
  columns?: readonly Column<Row>[]
  card?: (row: Row) => ReactNode
  /** or rows: what stands side by side in each */
  row?: (row: Row) => ReactNode
  rowHeight?: number
  minWidth?: number
  /** tiles over the list; also gets the labels of what it is filtered by */
  figures?: (found: readonly Row[], filters: readonly string[]) => ReactNode
  /** exports hand out exactly the found rows */
  actions?: (found: readonly Row[]) => readonly PageAction[]
  /** the main thing to do here */
  add?: PageAction
  /** a line of sums at the foot */
  foot?: (found: readonly Row[]) => ReactNode
  /** at most so many rows are listed; figures and exports still take all */
  cap?: number
  /** so many rows stand on a page, until the user chooses another number */
  pageSize?: number
  /** while there are no rows at all, and what is said when search and filters leave none */
  empty: { icon: IconKey; title: string; text?: string; notFound?: string }
  /** between the filters and the rows: a warning, a hint */
  children?: ReactNode
}

/** Search, filters, figures, rows and exports: the shape of most pages. */
export function ListPage<Row>(props: ListPageProps<Row>) {
  const { rows, add, foot, figures, cap = Number.POSITIVE_INFINITY } = props
  const list = useFoundRows(rows ?? [], props)
  const pages = usePages(list.found, props.pageSize)
  // A phone scrolls everything; a wide window keeps search and figures in sight and scrolls the rows.
  const fills = !useNarrowerThan(900)
  const shown = pages.rows.slice(0, cap)
  const none = !!rows && list.found.length === 0
  const content = useRef<HTMLDivElement>(null)
  const goToRows = () => content.current?.querySelector<HTMLElement>('[data-index][tabindex]')?.focus()
  // a scanned code ends with Enter and means its record
  const openOnly = () => (list.found.length === 1 && props.onOpen ? props.onOpen(list.found[0]) : goToRows())
  return (
    <Page
      title={props.title}
      over={props.over}
      subtitle={props.subtitle?.(list.found)}
      actions={props.actions?.(list.found)}
      band={<ListToolbar list={list} {...props} onEnter={openOnly} onLeave={goToRows} />}
      bottom={foot && rows && <div className={css.foot}>{foot(list.found)}</div>}
      floating={add}
      fills={fills}
    >
      <div className={css.panes}>
        <div ref={content} className={css.content}>
          {figures?.(list.found, chosenLabels(list.filters))}
          {props.children}
          {none ? (
            <Nothing narrowed={list.narrowed && rows.length > 0} {...props} />
          ) : (
            <Rows {...props} rows={rows && shown} fills={fills} />
          )}
          {list.found.length > cap && (
            <p className={css.more}>{`Pehle ${cap} dikh rahe hain; baqi search se milein ge.`}</p>
          )}
          {pages.count > 1 && <Pager {...pages.pager} />}
        </div>
        {fills && props.beside && <aside className={css.beside}>{props.beside}</aside>}
      </div>
    </Page>
  )
}

const chosenLabels = (filters: ReturnType<typeof useFoundRows>['filters']) =>
  filters.map(({ choices, value }) => choices.find((choice) => choice.value === value)?.label ?? '')

function Rows<Row>(props: ListPageProps<Row> & { fills: boolean }) {
  const { title, rows, rowKey, rowHeight, onOpen, onMore, columns, card, row, minWidth, selected, fills } = props
  if (columns) {
    return (
      <DataTable
        {...{ columns, rows, rowKey, rowHeight, onOpen, onMore, card, minWidth, selected }}
        label={title}
        fill={fills}
        surface
      />
    )
  }
  return (
    <Card space="none" grow={fills}>
      <div className={css.rows} data-fills={fills || undefined}>
        {row && (
          <VirtualList {...{ rowKey, onOpen, onMore }} rows={rows ?? []} rowHeight={rowHeight ?? 62} label={title}>
            {(one) => <ListRow height={rowHeight ?? 62}>{row(one)}</ListRow>}
          </VirtualList>
        )}
      </div>
    </Card>
  )
}

function Nothing<Row>({ narrowed, empty, add }: ListPageProps<Row> & { narrowed: boolean }) {
  const { icon, title, text = add && `"${add.label}" se shuru karein.`, notFound } = empty
  if (!narrowed) return <EmptyState {...{ icon, title, text }} picture={<AnimatedEmptyIcon icon={icon} />} />
  if (notFound) return <EmptyState icon="search" title={notFound} />
  return <EmptyState icon="search" title="Kuch nahi mila" text="Search ya filter badal kar dekhein." />
}

/** The part of the rows that stands on the current page; all of them without a page size. */
function usePages<Row>(rows: readonly Row[], start = Number.POSITIVE_INFINITY) {
  const [size, setSize] = useState(start)
  const [wanted, setPage] = useState(0)
  const count = Math.max(1, Math.ceil(rows.length / size))
  const page = Math.min(wanted, count - 1)
  return {
    count,
    rows: Number.isFinite(size) ? rows.slice(page * size, (page + 1) * size) : rows,
    pager: { page, pages: count, size, onPage: setPage, onSize: setSize },
  }
}
