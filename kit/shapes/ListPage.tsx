import { type ReactNode, useMemo, useRef, useState } from 'react'
import { say } from '#core/formats/say.ts'
import { Button } from '../buttons/Button.tsx'
import { type Column, DataTable } from '../data/DataTable.tsx'
import { ListRow } from '../data/ListRow.tsx'
import { Pager, pagesOf } from '../data/Pager.tsx'
import { VirtualList } from '../data/VirtualList.tsx'
import { Page, type PageAction } from '../frame/Page.tsx'
import { useIsPhone } from '../frame/widths.ts'
import { AnimatedEmptyIcon } from '../icons/AnimatedEmptyIcon.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { notice } from '../overlays/notice.ts'
import { Card } from '../surfaces/Card.tsx'
import { EmptyState } from '../surfaces/EmptyState.tsx'
import css from './ListPage.module.css'
import { ListToolbar } from './ListToolbar.tsx'
import { type FoundRows, type ListCriteria, type ListLimits, useFoundRows } from './useFoundRows.ts'

/** Gets the rows that search, period and filters leave, and what they were selected by. */
type FromFound<Row, T> = (found: readonly Row[], criteria: ListCriteria) => T

export interface ListPageProps<Row> extends ListLimits<Row> {
  title: string
  over?: string
  subtitle?: FromFound<Row, ReactNode>
  /** undefined while loading */
  rows: readonly Row[] | undefined
  /** older rows are still coming: the newer ones are listed, figures show a placeholder and `actions` wait */
  loadingOlder?: boolean
  rowKey: (row: Row) => string | number
  onOpen?: (row: Row) => void
  /** opens the row's menu: on a long press, a right click, the menu key or Delete */
  onMore?: (row: Row) => void
  /** key of the row that is shown beside the list */
  selected?: string | number
  /** a record that appears beside the list on wide windows */
  beside?: ReactNode
  /** in place of `beside`: shows the selected row, or the first one when search and filters do not leave it */
  preview?: (row: Row) => ReactNode
  /** it keeps to its least width, for a table with many columns */
  isBesideNarrow?: boolean
  /** a table, with cards where it has no space */
  columns?: readonly Column<Row>[]
  /** `before` is the row above it, for headings between the cards */
  card?: (row: Row, before?: Row) => ReactNode
  /** or rows: what stands side by side in each */
  row?: (row: Row) => ReactNode
  rowHeight?: number
  minWidth?: number
  /** smaller type and gaps, for a table of many columns */
  dense?: boolean
  /** tiles over the list */
  figures?: FromFound<Row, ReactNode>
  /** exports hand out exactly the found rows */
  actions?: FromFound<Row, readonly PageAction[]>
  /** the main thing to do here */
  add?: PageAction
  /** a line of sums at the foot */
  foot?: FromFound<Row, ReactNode>
  /** at most so many rows are listed; figures and exports still take all */
  cap?: number
  /** a button under the list adds as many rows again */
  loadsMore?: boolean
  /** so many rows stand on a page, until the user chooses another number */
  pageSize?: number
  /** shown while there are no rows at all, with what to do first; `notFound` is the title when search, filters and period leave none */
  empty: { icon: IconKey; title: string; text?: string; action?: PageAction; notFound?: string }
  /** between the filters and the rows: a warning, a hint */
  children?: ReactNode
}

const NO_ROWS: never[] = []
const stillLoading = () => say('Older records are still loading…', 'Purana record abhi load ho raha hai…')

/** Search, filters, figures, rows and exports: the shape of most pages. */
export function ListPage<Row>(props: ListPageProps<Row>) {
  const { rows, add, loadingOlder } = props
  const [batches, setBatches] = useState(1)
  const cap = (props.cap ?? Number.POSITIVE_INFINITY) * batches
  const list = useFoundRows(rows ?? NO_ROWS, props)
  const isComplete = !!rows && !loadingOlder
  // the empty result from before the rows came must not be taken for theirs
  const found = rows && (list.found?.hadRows || rows.length === 0) ? list.found : undefined
  const pages = usePages(found?.rows ?? NO_ROWS, found?.criteria, props.pageSize)
  const shown = useMemo(() => (pages.rows.length > cap ? pages.rows.slice(0, cap) : pages.rows), [pages.rows, cap])
  const summary = useSummary(props, list.found)
  const isFinal = isComplete && !!found
  // A phone scrolls everything; a wide window keeps search and figures in sight and scrolls the rows.
  const fills = !useIsPhone()
  const previewed = props.preview && (shown.find((row) => props.rowKey(row) === props.selected) ?? shown.at(0))
  const selected = previewed ? props.rowKey(previewed) : props.selected
  const beside = previewed ? props.preview?.(previewed) : props.beside
  const content = useRef<HTMLDivElement>(null)
  // a typed letter draws no row again until it has found others
  const listed = useMemo(
    () => <Rows {...props} rows={shown.length > 0 ? shown : undefined} selected={selected} fills={fills} />,
    [props, shown, selected, fills],
  )
  const runAction = (index: number) => {
    if (!isComplete) return notice(stillLoading(), true)
    const { rows, criteria } = list.findNow()
    return props.actions?.(rows, criteria)[index]?.run()
  }
  return (
    <Page
      title={props.title}
      over={props.over}
      subtitle={isFinal ? summary.subtitle : props.subtitle && '…'}
      actions={summary.actions?.map((action, index) => ({ ...action, run: () => runAction(index) }))}
      band={<ListToolbar list={list} {...props} rows={content} />}
      bottom={props.foot && rows && <div className={css.foot}>{isFinal ? summary.foot : '…'}</div>}
      floating={add}
      fills={fills}
    >
      <div className={css.panes}>
        <div ref={content} className={css.content}>
          {isFinal ? summary.figures : summary.figures && <div className={css.placeholder}>{summary.figures}</div>}
          {props.children}
          {isFinal && found.rows.length === 0 ? (
            <Nothing isNew={rows.length === 0} narrowed={list.narrowed} widen={list.widen} {...props} />
          ) : (
            listed
          )}
          {rows && loadingOlder && (
            <p className={css.more} role="status">
              {stillLoading()}
            </p>
          )}
          {found && found.rows.length > cap && props.loadsMore && (
            <Button label={`Load more (${found.rows.length - cap})`} onPress={() => setBatches(batches + 1)} />
          )}
          {found && found.rows.length > cap && !props.loadsMore && (
            <p className={css.more}>
              {say(`First ${cap} shown — narrow with a filter`, `Pehle ${cap} dikhaye gaye — filter se kam karein`)}
            </p>
          )}
          {props.pageSize && rows && found && <Pager {...pages.pager} count={found.rows.length} all={rows.length} />}
        </div>
        {fills && beside && (
          <aside className={css.beside} data-narrow={props.isBesideNarrow || undefined}>
            {beside}
          </aside>
        )}
      </div>
    </Page>
  )
}

/** What the screen makes of the found rows. It may add up all of them, so it is not repeated for every typed letter. */
function useSummary<Row>(props: ListPageProps<Row>, found: FoundRows<Row> | undefined) {
  return useMemo(() => {
    const call = <T,>(make?: FromFound<Row, T>) => found && make?.(found.rows, found.criteria)
    return {
      subtitle: call(props.subtitle),
      figures: call(props.figures),
      foot: call(props.foot),
      actions: call(props.actions),
    }
  }, [props, found])
}

function Rows<Row>(props: ListPageProps<Row> & { fills: boolean }) {
  const { title, rows, rowKey, rowHeight, onOpen, onMore, columns, card, row, minWidth, selected, fills } = props
  if (columns) {
    return (
      <DataTable<Row>
        {...{ columns, rows, rowKey, rowHeight, onOpen, onMore, minWidth, selected }}
        card={card && ((one, index) => card(one, rows?.[index - 1]))}
        dense={props.dense}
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
          <VirtualList
            {...{ rowKey, onOpen, onMore }}
            rows={rows ?? []}
            rowHeight={rowHeight ?? 62}
            label={title}
            focusable={fills && !onOpen}
          >
            {(one) => <ListRow height={rowHeight ?? 62}>{row(one)}</ListRow>}
          </VirtualList>
        )}
      </div>
    </Card>
  )
}

interface NothingProps {
  /** there are no rows at all */
  isNew: boolean
  narrowed: boolean
  widen?: () => void
}

function Nothing<Row>({ isNew, narrowed, widen, empty, add }: ListPageProps<Row> & NothingProps) {
  const {
    icon,
    title,
    text = add && say(`Start with "${add.label}".`, `"${add.label}" se shuru karein.`),
    notFound,
  } = empty
  if (isNew) {
    const action = empty.action && <Button {...empty.action} onPress={empty.action.run} />
    return <EmptyState {...{ icon, title, text, action }} picture={<AnimatedEmptyIcon icon={icon} />} />
  }
  if (!narrowed) {
    return <EmptyState icon={icon} title={notFound ?? say('Nothing in this period', 'Is muddat mein kuch nahi')} />
  }
  if (widen) {
    const action = <Button label={say('Search everywhere', 'Sab mein dhoondein')} icon="search" onPress={widen} />
    return <EmptyState icon="search" title={notFound ?? say('Nothing found', 'Kuch nahi mila')} action={action} />
  }
  if (notFound) return <EmptyState icon="search" title={notFound} />
  return (
    <EmptyState
      icon="search"
      title={say('Nothing found', 'Kuch nahi mila')}
      text={say('Try another search or filter.', 'Search ya filter badal kar dekhein.')}
    />
  )
}

/** The part of the rows that stands on the current page; all of them without a page size. Another search begins at the first. */
function usePages<Row>(rows: readonly Row[], criteria?: ListCriteria, start = Number.POSITIVE_INFINITY) {
  const [size, setSize] = useState(start)
  const search = criteria && [criteria.text, criteria.period, ...criteria.filters].join('\n')
  const [turned, setTurned] = useState({ page: 0, search })
  const page = turned.search === search ? Math.min(turned.page, pagesOf(rows.length, size) - 1) : 0
  const pageRows = useMemo(
    () => (Number.isFinite(size) ? rows.slice(page * size, (page + 1) * size) : rows),
    [rows, page, size],
  )
  const onPage = (page: number) => setTurned({ page, search })
  const onSize = (size: number) => {
    setSize(size)
    onPage(0)
  }
  return { rows: pageRows, pager: { page, size, onPage, onSize } }
}
