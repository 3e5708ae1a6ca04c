/*
 * Shows the jobs in hand and those delivered today, as columns or as a phone list. The search text
 * narrows the orders first, and the counts, columns and filters all work on what is left. Columns
 * and list get their orders from JobsBoard, while the chosen filter is state of the phone list
 * alone.
 */
import { type ReactNode, useState } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { Chips, type Choice } from '#kit/buttons/Chips.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { matchesSearch } from '#kit/formats/matchesSearch.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { type PrintKhata, useKhata } from '../khata/PrintKhata.ts'
import { newOrderAction } from '../menu.ts'
import { openOrder } from '../pages.tsx'
import { byDelivery } from './dueLabel.ts'
import { BoardCard, OrderTiles, orderTexts } from './OrderTile.tsx'
import { isLate, type PrintOrder } from './order.ts'
import { type OrderStatus, statuses, statusStyles } from './status.ts'

const title = 'Jobs Board'
/**
 * Titles that differ from the status's own label; other statuses fall back to that label. The
 * delivered column says "aaj" because it holds today's deliveries alone.
 */
const columnTitles: Partial<Record<OrderStatus, string>> = { order: 'Order aaya', delivered: 'Delivered (aaj)' }

/**
 * "Design" takes in two statuses, so an order that has just come in shows there too. "Late" cuts
 * across the statuses: a late printing job counts under both, so the numbers on the chips needn't
 * add up to "Sab". The arrow around isLate hands on the order alone, without the index that filter
 * passes as second argument.
 */
const filters: (Choice<string> & { keeps: (order: PrintOrder) => boolean })[] = [
  { value: 'all', label: 'Sab', keeps: () => true },
  { value: 'design', label: 'Design', keeps: ({ status }) => status === 'order' || status === 'design' },
  { value: 'printing', label: 'Printing', keeps: ({ status }) => status === 'printing' },
  { value: 'ready', label: 'Tayyar', keeps: ({ status }) => status === 'ready' },
  { value: 'late', label: 'Late', keeps: (order) => isLate(order) },
]

/** All jobs in hand: columns by status on a wide window, a filtered list on a phone. */
export function JobsBoard() {
  const khata = useKhata()
  const isPhone = useIsPhone()
  const [text, setText] = useState('')
  const today = useToday()
  // Stands below the hooks, because React needs the same hooks to run on every render, loaded or
  // not.
  if (!khata.loaded) return <LoadingPage title={title} />

  const matches = matchesSearch(text)
  // Used for both lists, so a search narrows jobs in hand and deliveries alike.
  const found = (rows: readonly PrintOrder[]) => rows.filter((order) => matches(...orderTexts(khata, order)))
  // Sorted once here; the later filters keep that order within each column and in the phone list.
  const jobs = byDelivery(found(khata.jobsInHand()))
  // Cut to 20 after the search, not before. With 30 deliveries today the column shows 20 and its
  // pill says 20, but a search still looks through all 30.
  const delivered = found(khata.deliveredIn(periodRange('today', today.start))).slice(0, 20)
  // Built once and placed in one of two spots: in the page's band on a wide window, or between the
  // tiles and the orders on a phone.
  const search = (
    <SearchField
      label="Customer, bill # ya kaam dhoondein"
      size="small"
      value={text}
      onChange={setText}
      isPrivate={false}
    />
  )
  // The number of jobs counts what the search has left. The late count is dropped on a phone,
  // where the "Late" chip already shows it.
  return (
    <Page
      title={title}
      subtitle={dotted(
        `${jobs.length} kaam chal rahe hain`,
        !isPhone && `${jobs.filter((order) => isLate(order)).length} late`,
      )}
      actions={[newOrderAction]}
      band={!isPhone && search}
    >
      {isPhone ? (
        <JobList khata={khata} jobs={jobs} search={search} />
      ) : (
        <Grid columns={[1, statuses.length]} gap={10}>
          {statuses.map((status) => (
            <BoardColumn
              key={status}
              khata={khata}
              status={status}
              jobs={status === 'delivered' ? delivered : jobs.filter((job) => job.status === status)}
            />
          ))}
        </Grid>
      )}
    </Page>
  )
}

interface JobsProps {
  khata: PrintKhata
  jobs: readonly PrintOrder[]
}

/**
 * One status with its count. It doesn't filter by itself: the jobs it gets must already be those
 * of its status.
 */
function BoardColumn({ khata, jobs, status }: JobsProps & { status: OrderStatus }) {
  const { label, icon, tone } = statusStyles[status]
  const name = columnTitles[status] ?? label
  return (
    <Stack gap={8}>
      <Stack row gap={8}>
        <IconBadge icon={icon} tone={tone} size={26} />
        <Text as="h2" size="heading" oneLine>
          {name}
        </Text>
        <Pill tone={tone}>{jobs.length}</Pill>
      </Stack>
      {jobs.length === 0 ? (
        <Card space="small" tone="neutral">
          <Text size="label" align="center">
            Koi kaam nahi
          </Text>
        </Card>
      ) : (
        <VirtualList form="cards" label={name} rows={jobs} rowKey={({ uid }) => uid} rowHeight={170} onOpen={openOrder}>
          {(order) => <BoardCard khata={khata} order={order} />}
        </VirtualList>
      )}
    </Stack>
  )
}

/**
 * The phone's view of the same jobs. The choice of filter lives here, so it starts again at "all"
 * whenever this list is mounted anew.
 */
function JobList({ khata, jobs, search }: JobsProps & { search: ReactNode }) {
  const [chosen, choose] = useState('all')
  // Each chip counts with the same test that later picks the rows, so "Late (3)" leads to three
  // orders.
  const choices = filters.map(({ value, label, keeps }) => ({
    value,
    label: `${label} (${jobs.filter(keeps).length})`,
  }))
  // The tiles leave out the last status, and they count all jobs found, whatever chip is chosen.
  // The lookup of the chosen filter can't come up empty, since the state starts at "all" and the
  // chips are made from the same list.
  return (
    <Stack>
      <Chips label="Haal" oneLine choices={choices} value={chosen} onChange={choose} />
      <Grid columns={[4, 4]} gap={6}>
        {statuses.slice(0, -1).map((status) => {
          const { label, icon, tone } = statusStyles[status]
          return (
            <StatTile
              key={status}
              form="compact"
              {...{ label, icon, tone }}
              value={jobs.filter((job) => job.status === status).length}
            />
          )
        })}
      </Grid>
      {search}
      <OrderTiles
        khata={khata}
        rows={jobs.filter(filters.find(({ value }) => value === chosen)!.keeps)}
        empty="Yahan koi kaam nahi"
      />
    </Stack>
  )
}
