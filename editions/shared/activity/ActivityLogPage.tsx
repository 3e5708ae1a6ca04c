/*
 * Shows log entries of any shape as a searchable list with filters, and prepares the same entries
 * for printing or export. It knows nothing about an entry but its uid; everything else is read
 * through the functions of an ActivityReader. Table, cards and report all use that one reader, so
 * they show the same values. Optional functions of the reader decide which extra columns appear.
 */
import type { ReactNode } from 'react'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import type { ReportSection } from '#kit/data/report.ts'
import { dateTimeText } from '#kit/formats/dateText.ts'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage, type ListPageProps } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import type { Tone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'

export interface ActivityCategory {
  /**
   * Besides being shown, the label is what the action filter compares, so it must match a name in
   * the page's categories exactly.
   */
  label: string
  icon: IconKey
  tone: Tone
}

/** How a kind's log entries are read. */
export interface ActivityReader<Entry> {
  at: (entry: Entry) => number
  user: (entry: Entry) => string
  text: (entry: Entry) => string
  category: (entry: Entry) => ActivityCategory
  /** adds a column */
  device?: (entry: Entry) => string
  /** shown under the user's name, which then has his initials before it */
  email?: (entry: Entry) => string
  /** adds a column of buttons */
  buttons?: (entry: Entry) => ReactNode
}

/**
 * The list page's props that are handed on unchanged.
 */
type Passed = 'title' | 'subtitle' | 'rows' | 'loadingOlder' | 'figures' | 'actions' | 'onOpen' | 'onMore' | 'cap'

interface Props<Entry> extends Pick<ListPageProps<Entry>, Passed | 'period' | 'version' | 'loadsMore'> {
  read: ActivityReader<Entry>
  /** the names to filter by */
  users: readonly string[]
  /** the user chosen at the start */
  user?: string
  /** the labels of the categories to filter by */
  categories: readonly string[]
  /**
   * The empty text serves both for a log without entries and for a search that finds nothing. When
   * texts is left out, defaults are used for both.
   */
  texts?: { search: string; empty: string }
  children?: ReactNode
}

/** Who did what and when, the newest first. */
export function ActivityLogPage<Entry extends { uid: string }>(props: Props<Entry>) {
  // Takes out what this page uses itself; the rest, children included, goes to ListPage. Rows are
  // passed on in the order given, as no sorting is done here.
  const { read, users, user, categories, texts, ...list } = props
  const empty = texts?.empty ?? say('No records', 'Koi record nahi')
  // The first choice has no keeps function and so leaves the entries unfiltered. Each other choice
  // keeps the entries whose value equals it: 'Ali' keeps only those for which the reader gives
  // exactly 'Ali'.
  const filter = (label: string, all: string, values: readonly string[], of: (entry: Entry) => string) => ({
    label,
    form: 'dropdown' as const,
    choices: [
      { value: '', label: all },
      ...values.map((value) => ({ value, label: value, keeps: (entry: Entry) => of(entry) === value })),
    ],
  })
  // Only the user filter can start with a choice; without a user, start is undefined.
  const filters: ListFilter<Entry>[] = [
    { ...filter('User', say('All users', 'Sab users'), users, read.user), start: user },
    filter(say('Action', 'Kaam'), say('All actions', 'Sab kaam'), categories, (entry) => read.category(entry).label),
  ]
  // The search looks at the user and the text, not at the category or device. On a card the
  // category always shows as an icon, and its label is added as a pill only when the reader has
  // buttons.
  return (
    <ListPage
      {...list}
      rowKey={({ uid }) => uid}
      search={{ hint: texts?.search ?? 'User, detail...', texts: (entry) => [read.user(entry), read.text(entry)] }}
      filters={filters}
      columns={columnsOf(read)}
      card={(entry) => (
        <RecordCard
          leading={<IconBadge {...read.category(entry)} size={36} />}
          title={read.text(entry)}
          trailing={read.buttons && pill(read.category(entry))}
          actions={read.buttons?.(entry)}
          subtitle={dotted(read.user(entry), dateTimeText(read.at(entry)), read.device?.(entry))}
        />
      )}
      empty={{ icon: 'log', title: empty, notFound: empty }}
    />
  )
}

/**
 * A function rather than a constant, so the texts are chosen on each call and not once on loading.
 * The order matters: columnsOf takes them apart by position, and the report cuts the list to four
 * when there is no device, so that header has to stay last.
 */
const headers = () => [say('Time', 'Waqt'), 'User', say('Action', 'Kaam'), 'Detail', 'Device']

/**
 * The label becomes the content, while the icon and tone are passed on as props.
 */
const pill = ({ label, ...look }: ActivityCategory) => <Pill {...look}>{label}</Pill>

/**
 * The columns follow the reader: an email adds the avatar and a second line to the user's cell,
 * while a device or buttons add a column at the end.
 */
function columnsOf<Entry>(read: ActivityReader<Entry>): Column<Entry>[] {
  const [time, user, action, detail, device] = headers()
  const { email, buttons } = read
  const person = (entry: Entry) => (
    <Stack row align="center" gap={8}>
      <Avatar name={read.user(entry)} size={32} square />
      <TwoLineText title={read.user(entry)} sub={email?.(entry)} />
    </Stack>
  )
  // The order matches the headers and the rows of the report, so paper and screen read alike. The
  // column of buttons has its own label here because it is not part of the report.
  return [
    { label: time, width: 190, cell: (entry) => dateTimeText(read.at(entry)) },
    email
      ? { label: user, width: 210, cell: person }
      : { label: user, width: 150, cell: (entry) => <b>{read.user(entry)}</b> },
    { label: action, width: buttons ? 190 : 150, cell: (entry) => pill(read.category(entry)) },
    { label: detail, cell: (entry) => <Text size="small">{read.text(entry)}</Text> },
    ...(read.device ? [{ label: device, width: 80, cell: read.device }] : []),
    ...(buttons ? [{ label: 'Actions', width: 140, cell: buttons }] : []),
  ]
}

/** The entries as a table to print or export. */
export const activitySection = <Entry,>(entries: readonly Entry[], read: ActivityReader<Entry>): ReportSection => ({
  headers: headers().slice(0, read.device ? 5 : 4),
  rows: entries.map((entry) => [
    dateTimeText(read.at(entry)),
    read.user(entry),
    read.category(entry).label,
    read.text(entry),
    ...(read.device ? [read.device(entry)] : []),
  ]),
})
