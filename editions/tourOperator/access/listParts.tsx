import { type DateRange, dayStart } from '#core/formats/dates.ts'
import { Button } from '#kit/buttons/Button.tsx'
import type { PageAction } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import type { ListFilter, ListLimits } from '#kit/shapes/useFoundRows.ts'
import { monthLabel } from './dates.ts'

export const allMonths = 'All months'

/** A list's choice of the months in which it has rows, the latest first. */
export function monthFilter<Row>(dates: readonly string[], dateOf: (row: Row) => string): ListFilter<Row> {
  const months = new Set(dates.filter((date) => date.length >= 7).map((date) => date.slice(0, 7)))
  const choices = [...months]
    .sort()
    .reverse()
    .map((month) => ({ value: month, label: monthLabel(month), keeps: (row: Row) => dateOf(row).startsWith(month) }))
  return { label: 'Month', form: 'dropdown', choices: [{ value: '', label: allMonths }, ...choices] }
}

const dayStarts = new Map<string, number>()

/** A search asks for the day of every row at every letter, and thousands of rows share each day. */
export function knownDayStart(date: string): number {
  if (!dayStarts.has(date)) dayStarts.set(date, dayStart(date))
  return dayStarts.get(date)!
}

/** A list's From and To, for rows with a "yyyy-MM-dd" date. It starts with all, also those dated ahead. */
export const dayPeriod = <Row,>(dateOf: (row: Row) => string): ListLimits<Row>['period'] => ({
  dateOf: (row) => knownDayStart(dateOf(row)),
  choices: [{ value: 'all', label: 'Show All', range: () => ({ start: 0, end: Number.POSITIVE_INFINITY }) }],
})

/** That of vouchers, whose dates count once "Filter" is pressed. */
export const voucherPeriod = <Row extends { date: string }>(start?: DateRange): ListLimits<Row>['period'] => ({
  ...dayPeriod<Row>(({ date }) => date)!,
  start,
  words: { from: 'From Month:', to: 'To Month:', button: 'Filter' },
})

/** What can be done with a row; `false` stands for an action that the user has no right to. */
export type RowAction = PageAction | false

export const RowActions = ({ actions }: { actions: readonly RowAction[] }) => (
  <Stack row gap={4} justify="flex-end">
    {actions.map(
      (action) =>
        action && (
          <Button
            key={action.label}
            size="small"
            iconOnly
            kind={action.kind ?? 'quiet'}
            icon={action.icon}
            label={action.label}
            onPress={action.run}
          />
        ),
    )}
  </Stack>
)

/** The same actions as a menu, which the keyboard reaches. */
export async function openRowMenu(title: string, actions: readonly RowAction[]): Promise<void> {
  const offered = actions.filter((action) => action !== false)
  if (offered.length === 0) return
  const chosen = await chooseOption({ title, options: offered.map(({ label, icon }) => ({ key: label, label, icon })) })
  await offered.find(({ label }) => label === chosen)?.run()
}
