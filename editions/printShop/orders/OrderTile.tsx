/*
 * Draws an order in the forms that lists, the phone and the board need. Text, tone and progress
 * come from one function, so pill, icon and bar of the same order agree. The tile builds on the
 * row, while the board card arranges the same facts for a narrow column and adds a button that
 * moves the order on. The texts a search looks through are gathered here too.
 */
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { shortDate } from '#kit/formats/dateText.ts'
import type { SearchedTexts } from '#kit/formats/matchesSearch.ts'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { balanceTone } from '../khata/customerParts.tsx'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { openOrder } from '../pages.tsx'
import { categoryIcon } from '../rates/rate.ts'
import { advanceToStatus } from './advanceToStatus.ts'
import { dueLabel } from './dueLabel.ts'
import { isLate, jobSummary, orderTotal, type PrintOrder } from './order.ts'
import { nextStatus, statusStyles } from './status.ts'

interface Props {
  khata: PrintKhata
  order: PrintOrder
}

/** Where a search looks. */
export const orderTexts = (khata: PrintKhata, order: PrintOrder): SearchedTexts => [
  khata.customerName(order.cust),
  khata.label(order),
  [jobSummary(order), ...order.lines.slice(1).map(({ name }) => name)],
]

/**
 * The order of the checks matters: cancelled comes before late, and late before the status. A late
 * job in printing therefore reads "Late" with its bar at 0.85, whatever progress its status has. A
 * cancelled one gets a full bar in the danger tone.
 */
function lookOf(order: PrintOrder): { text: string; tone: Tone; progress: number } {
  if (order.cancelled) return { text: 'Cancel', tone: 'danger', progress: 1 }
  if (isLate(order)) return { text: 'Late', tone: 'danger', progress: 0.85 }
  const { label, tone, progress } = statusStyles[order.status]
  return { text: label, tone, progress }
}

/**
 * Takes the order alone, with no khata, because the look depends on nothing else.
 */
export function StatePill({ order }: Pick<Props, 'order'>) {
  const { text, tone } = lookOf(order)
  return <Pill tone={tone}>{text}</Pill>
}

/** A job that is over is no longer "3 din late". */
export const isOver = ({ cancelled, status }: PrintOrder): boolean => cancelled || status === 'delivered'

/**
 * Shows the deadline while it still matters, otherwise the order's own date. An order with a due
 * time of 0 and one already delivered or cancelled both get the date.
 */
function When({ order }: Pick<Props, 'order'>) {
  return (
    <Text size="label" tone={isLate(order) ? 'danger' : undefined} oneLine>
      {order.due > 0 && !isOver(order) ? dueLabel(order.due) : shortDate(order.date)}
    </Text>
  )
}

/** What stands side by side in a list's row. */
export function OrderRow({ khata, order }: Props) {
  // Returned without a wrapper, so the caller has to supply the row that places the three parts;
  // OrderTile does so with a Stack. An order without lines has no first category, and categoryIcon
  // then gets undefined.
  return (
    <>
      <IconBadge icon={categoryIcon(order.lines[0]?.cat)} tone={lookOf(order).tone} size={36} />
      <TwoLineText title={khata.customerName(order.cust)} sub={dotted(khata.label(order), jobSummary(order))} />
      <Stack gap={0} align="end">
        <StatePill order={order} />
        <When order={order} />
      </Stack>
    </>
  )
}

/** An order with its money and its progress. */
export function OrderTile({ khata, order }: Props) {
  // The pill inside the row works out the same look again from the same order, so bar and pill
  // can't differ.
  const { text, tone, progress } = lookOf(order)
  const open = khata.openAmount(order)
  return (
    <Card space="small">
      <Stack gap={8}>
        <Stack row>
          <OrderRow khata={khata} order={order} />
        </Stack>
        <Stack row justify="space-between">
          <Text size="small">Kul {money(orderTotal(order))}</Text>
          <Text size="small" tone={balanceTone(open)}>
            Baqi {money(open)}
          </Text>
        </Stack>
        <ProgressBar part={progress} tone={tone} label={text} />
      </Stack>
    </Card>
  )
}

/**
 * The caller gives the text for an empty list, as it knows whether nothing exists or a filter has
 * left nothing. The uid as key lets a tile keep its identity when the rows are sorted or filtered
 * anew.
 */
export function OrderTiles({ khata, rows, empty }: { khata: PrintKhata; rows: readonly PrintOrder[]; empty: string }) {
  if (rows.length === 0) return <EmptyState icon="jobs" title={empty} />
  return (
    <VirtualList form="cards" label="Orders" rows={rows} rowKey={({ uid }) => uid} rowHeight={120} onOpen={openOrder}>
      {(order) => <OrderTile khata={khata} order={order} />}
    </VirtualList>
  )
}

/** An order in a column of the board, with the button that moves it to the next one. */
export function BoardCard({ khata, order }: Props) {
  const { text, tone, progress } = lookOf(order)
  // Decides between the open amount and the word "Paid", with isDue drawing the line.
  const open = khata.openAmount(order)
  // Where no status follows, the button is left out. Its label names the status the order will
  // move to, not the one it has.
  const next = nextStatus(order.status)
  // Pressing the button just calls advanceToStatus. The card doesn't move itself: the board sorts
  // orders into columns by their status, so it turns up in the next one when the status has
  // changed.
  return (
    <Card space="small">
      <Stack gap={4}>
        <Stack row gap={4} justify="space-between">
          <Text size="heading" oneLine>
            {khata.label(order)}
          </Text>
          <StatePill order={order} />
        </Stack>
        <TwoLineText title={khata.customerName(order.cust)} sub={jobSummary(order)} wrapsSub />
        <Stack row gap={4} justify="space-between" wrap>
          <When order={order} />
          <Text size="label" tone={balanceTone(open)}>
            {isDue(open) ? `Baqi ${amountText(open)}` : 'Paid'}
          </Text>
        </Stack>
        <ProgressBar part={progress} tone={tone} label={text} />
        {next && (
          <Button
            size="small"
            icon="forward"
            label={`${statusStyles[next].label} par`}
            wide
            onPress={() => advanceToStatus(khata, order, next)}
          />
        )}
      </Stack>
    </Card>
  )
}
