/*
 * Shows the agency's reports, either as an index of cards or as one opened report with its
 * filters. The state holds the key of the open report, and the index appears while that key is
 * unset or not among the offered ones. Dates come from useDateRange, while the times and the kind
 * are local, and both are merged into one filters object. From it a memo builds the report with
 * buildAgencyReport, which then feeds the page and its print and share actions. The filter fields
 * write back through a single set function.
 */
import { useMemo, useState } from 'react'
import { type DateRange, formatDate } from '#core/formats/dates.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { DateRangeBar } from '#kit/fields/DateRangeBar.tsx'
import { TimeField } from '#kit/fields/TimeField.tsx'
import { periodRange } from '#kit/formats/periodRange.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { FeatureIcon } from '#kit/icons/FeatureIcon.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { ReportPage } from '#kit/shapes/ReportPage.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useDateRange } from '#shell/home/useDateRange.ts'
import { useAgency } from '../agency.ts'
import { midnight } from '../ledger/entries.ts'
import { openPartyLedger } from '../pages.tsx'
import { listActions } from '../papers/shareMenu.ts'
import { buildAgencyReport, offeredReports, type ReportKey } from './agencyReports.ts'
import type { DayBookKind } from './dayBook.ts'

/** The dates, the times of day in minutes (below 0 for none), and the day book's kind of entries. */
interface Filters extends DateRange {
  fromTime: number
  toTime: number
  kind?: DayBookKind
}

/**
 * Minutes above 59 roll over into hours, so 870 gives 2:30 in the afternoon, and setMinutes
 * returns the timestamp itself.
 */
const atTime = (day: number, minutes: number) => new Date(midnight(day)).setMinutes(minutes)

/**
 * The times cut only the two ends of one unbroken span: 9:00 on the 1st to 17:00 on the 3rd keeps
 * the nights in between. A start of 0 means no lower bound and takes no time. The end runs to the
 * last millisecond of its minute, so an entry at 17:00:30 still counts.
 */
const rangeOf = ({ start, end, fromTime, toTime }: Filters): DateRange => ({
  start: start > 0 && fromTime >= 0 ? atTime(start, fromTime) : start,
  end: toTime >= 0 ? atTime(end, toTime) + 59_999 : end,
})

/**
 * Midnight is 0 and a real choice, so the test is for 0 or more, not for truthiness.
 */
const hasTimes = ({ fromTime, toTime }: Filters) => fromTime >= 0 || toTime >= 0

/**
 * An unset side is written as the edge of the day: minute 0 for the start, minute 1439 (11:59 at
 * night) for the end. Both are formatted on the end day, since only the time of day is printed.
 */
const timesText = ({ end, fromTime, toTime }: Filters) =>
  [Math.max(0, fromTime), toTime < 0 ? 24 * 60 - 1 : toTime]
    .map((minutes) => formatDate(atTime(end, minutes), 'h:mm a'))
    .join(' - ')

/**
 * The start prop only sets the first state; changing it later does not switch a screen that is
 * already mounted.
 */
export function ReportsScreen({ start }: { start?: ReportKey }) {
  const { shop, ledger, seesProfit } = useAgency()
  const [key, setKey] = useState(start)
  // The alert about refunds that are still to pay leads here, and they may be of any age.
  const [range, setRange] = useDateRange(() => ({ ...periodRange('month'), ...(start === 'refunds' && { start: 0 }) }))
  const [others, setOthers] = useState<Omit<Filters, keyof DateRange>>({ fromTime: -1, toTime: -1 })
  const filters = useMemo(() => ({ ...range, ...others }), [range, others])
  const isPhone = useIsPhone()
  const offered = offeredReports(seesProfit)
  // A key of a profit report finds nothing when the user may not see profit, and the index is
  // shown instead.
  const entry = offered.find((one) => one.key === key)
  // offeredReports makes new objects on each render, so the memo below depends on these two plain
  // values; with entry itself it would rebuild the report every time.
  const [openKey, dates] = [entry?.key, entry?.dates]
  const report = useMemo(() => {
    if (!openKey || !ledger.loaded) return undefined
    // Reports that have no time fields get the range without times, so a time left over from
    // another report cannot cut their entries unseen.
    const content = buildAgencyReport(openKey, {
      ledger,
      seesProfit,
      range: dates ? filters : rangeOf(filters),
      kind: filters.kind,
    })
    return { ...content, subtitle: dotted(content.subtitle, !dates && hasTimes(filters) && timesText(filters)) }
  }, [openKey, dates, ledger, seesProfit, filters])
  // This return has to stay below all the hooks, which must run in the same order on each render.
  if (!entry) return <ReportIndex offered={offered} open={setKey} />

  // Changes are merged into the filters of this render, so values that belong together must come
  // in one call; a second call in the same handler would put the old value of the first back.
  function set(changes: Partial<Filters>) {
    const { start, end, ...rest } = { ...filters, ...changes }
    // The date range is written only when a date is among the changes. The test is for the key,
    // not its value.
    if ('start' in changes || 'end' in changes) setRange({ start, end })
    setOthers(rest)
  }
  const filterFields = (
    <>
      {!dates && <PeriodFields filters={filters} set={set} />}
      {dates === 'upTo' && <UpToField filters={filters} set={set} />}
      {key === 'all' && (
        <Chips
          label="Entries"
          choices={dayBookKinds()}
          value={filters.kind}
          onChange={(kind) => set({ kind })}
          oneLine
        />
      )}
    </>
  )
  // The ids match the rows by position, so onOpen looks up the row's place in the rows it came
  // with. Reports without partyIds get no onOpen.
  const { partyIds } = report ?? {}
  return (
    <ReportPage
      title={entry.title}
      subtitle={report ? `${entry.about} - ${report.subtitle}` : entry.about}
      report={report}
      marked
      empty={say('No entries', 'Koi entry nahi')}
      onOpen={partyIds && ((row, { rows }) => openPartyLedger(partyIds[rows.indexOf(row)]))}
      actions={[
        { label: say('All reports', 'Sab reports'), icon: 'back', run: () => setKey(undefined) },
        ...(report ? listActions(shop, () => report, { excel: true, printLabel: 'Print / PDF' }) : []),
      ]}
      band={
        <Stack gap={16}>
          <Chips
            label="Reports"
            form="solid"
            choices={offered.map(({ key, title }) => ({ value: key, label: title }))}
            value={entry.key}
            onChange={setKey}
            oneLine
          />
          {!isPhone && filterFields}
        </Stack>
      }
    >
      {isPhone && filterFields}
    </ReportPage>
  )
}

/**
 * A function, so that say picks the language on each call and not once at load. Choosing undefined
 * clears the kind, because a key that is present overrides the old value in the merge.
 */
const dayBookKinds = (): { value: DayBookKind | undefined; label: string }[] => [
  { value: undefined, label: say('All entries', 'Sab entries') },
  { value: 'tix', label: 'Tickets' },
  { value: 'refund', label: 'Refund / Void' },
  { value: 'buy', label: say('Items', 'Saman') },
  { value: 'in', label: 'Received' },
  { value: 'out', label: 'Paid' },
  { value: 'exp', label: say('Expenses', 'Kharchay') },
]

interface FieldsProps {
  filters: Filters
  set: (changes: Partial<Filters>) => void
}

function PeriodFields({ filters, set }: FieldsProps) {
  return (
    <DateRangeBar value={filters} onChange={(range) => set(range)}>
      <Stack row>
        <TimeField
          label={say('From time', 'Se waqt')}
          value={filters.fromTime}
          onChange={(fromTime) => set({ fromTime })}
        />
        <TimeField label={say('To time', 'Tak waqt')} value={filters.toTime} onChange={(toTime) => set({ toTime })} />
      </Stack>
      {hasTimes(filters) && (
        <Button size="small" label={say('Full day', 'Poora din')} onPress={() => set({ fromTime: -1, toTime: -1 })} />
      )}
    </DateRangeBar>
  )
}

function UpToField({ filters, set }: FieldsProps) {
  // Only the end changes, moved to the end that periodRange gives for the picked day; the start
  // stays for the other reports.
  const upTo = (day: number) => set({ end: periodRange('today', day).end })
  return (
    <Stack row align="end">
      <DateField label={say('Up to date', 'Kis din tak')} value={filters.end} onChange={upTo} />
      <Button label={say('Today', 'Aaj')} onPress={() => upTo(Date.now())} />
    </Stack>
  )
}

/**
 * The first offered report has the large card of its own, so the grid starts from the second. This
 * relies on the day book staying first in the list.
 */
function ReportIndex({
  offered,
  open,
}: {
  offered: ReturnType<typeof offeredReports>
  open: (key: ReportKey) => void
}) {
  return (
    <Page
      title="Reports"
      subtitle={`${offered.length} reports - date range, Print / PDF, Excel ${say('and', 'aur')} WhatsApp (PNG)`}
    >
      <Stack>
        <Card onOpen={() => open('all')}>
          <Stack row align="center">
            <FeatureIcon name="journal" size={52} />
            <TwoLineText
              title={say('All Reports (Day Book)', 'All Reports (Roznamcha)')}
              sub={say(
                'Tickets, refunds, items, received, paid and expenses - all in one place, with date + time filter, newest on top',
                'Tickets, refund, saman, received, paid aur kharchay - sab ek jagah, date + waqt filter ke sath, nayi entry upar',
              )}
              wrapsSub
            />
            <Text size="name" tone="kind">
              {say('Open', 'Kholein')}
            </Text>
          </Stack>
        </Card>
        <Grid columns={[1, 2]}>
          {offered.slice(1).map(({ key, icon, title, about }) => (
            <Card key={key} onOpen={() => open(key)}>
              <Stack row align="center">
                <FeatureIcon name={icon} size={40} />
                <TwoLineText title={title} sub={about} wrapsSub />
              </Stack>
            </Card>
          ))}
        </Grid>
      </Stack>
    </Page>
  )
}
