/*
 * Shows the agency's activity log with today's counts above it, filters by user, category and
 * period, and an action menu for the entries found. The rows come straight from the `activities`
 * documents; a `reader` tells the shared log page how to take time, user, text, device and
 * category from each. The same reader serves the page and the exported section, so both hide or
 * show costs alike. The counts of today rely on the rows standing newest first.
 */
import { useMemo } from 'react'
import { say } from '#core/formats/say.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import {
  type ActivityCategory,
  ActivityLogPage,
  type ActivityReader,
  activitySection,
} from '#editions/shared/activity/ActivityLogPage.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { useToday } from '#shell/home/useToday.ts'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { useAgency } from '../agency.ts'
import { listActions } from '../papers/shareMenu.ts'
import { Figures } from '../shell/pageParts.tsx'
import { periodText } from '../texts.ts'
import { type ActivityEntry, activities, activityText } from './activity.ts'

/**
 * Keyed by the action as an entry stores it. The order here is also the order of the category
 * choices on the page, which go by label, so two actions must not share one.
 */
const categories = new Map<string, ActivityCategory>([
  ['login', { label: 'Login', icon: 'login', tone: 'success' }],
  ['logout', { label: 'Logout', icon: 'logout', tone: 'neutral' }],
  ['login_fail', { label: 'Failed login', icon: 'login_fail', tone: 'danger' }],
  ['add', { label: 'Add', icon: 'add', tone: 'info' }],
  ['edit', { label: 'Edit', icon: 'edit', tone: 'warning' }],
  ['delete', { label: 'Delete', icon: 'delete', tone: 'danger' }],
  ['payment', { label: 'Payment', icon: 'payments', tone: 'success' }],
  ['refund', { label: 'Refund', icon: 'undo', tone: 'violet' }],
  ['void', { label: 'Void', icon: 'undo', tone: 'violet' }],
  ['reissue', { label: 'Reissue', icon: 'undo', tone: 'violet' }],
  ['print', { label: 'Print', icon: 'printer', tone: 'neutral' }],
  ['settings', { label: 'Settings', icon: 'settings', tone: 'neutral' }],
])

/**
 * The right to see profit is fixed when the reader is built; `activityText` adds the cost part
 * only with it. A change of that right therefore needs a new reader.
 */
const reader = (seesProfit: boolean): ActivityReader<ActivityEntry> => ({
  at: ({ at }) => at,
  user: ({ userName }) => userName,
  text: (entry) => activityText(entry, seesProfit),
  device: ({ device }) => device,
  // An action without a category of its own still gets a row: it appears under its raw name in a
  // neutral tone, but is not among the filter choices.
  category: ({ action }) => categories.get(action) ?? { label: action, icon: 'info', tone: 'neutral' },
})

/** `sub` is the name of the user whose entries are shown first. */
export function ActivityLogScreen({ sub }: EntryProps) {
  const shop = useShopController()
  const log = useDocs(activities)
  const { seesProfit } = useAgency()
  // Keeps the same reader between draws until the right to see profit changes, so the page is not
  // handed a new object each time.
  const read = useMemo(() => reader(seesProfit), [seesProfit])
  const today = useToday()
  // Adds `sub` to the names found in the log, so the preselected user is among the choices even if
  // he has no entry yet. The set drops duplicates, and `filter(Boolean)` drops the empty name that
  // stands in for a missing `sub`.
  const users = useMemo(() => [...new Set([...log.values('userName'), sub ?? ''])].filter(Boolean).sort(), [log, sub])
  const figures = () => {
    // Rows run from newest to oldest, so the first one before today's start ends today's part.
    // With 3 entries of today among 10 the index is 3 and `slice(0, 3)` takes them. An index of -1
    // means that no row is older, and all of them count as today's.
    const firstOlder = log.rows.findIndex(({ at }) => at < today.start)
    const todays = firstOlder < 0 ? log.rows : log.rows.slice(0, firstOlder)
    const count = (wanted: string) => todays.filter(({ action }) => action === wanted).length
    return (
      <Figures
        tiles={[
          {
            icon: 'log',
            label: say("Today's activity", 'Aaj ki activity'),
            value: todays.length,
            sub: say('entries today', 'entries aaj'),
          },
          {
            icon: 'login',
            tone: 'success',
            label: say("Today's logins", 'Aaj ke login'),
            value: count('login'),
            sub: say('successful logins', 'kaamyab login'),
          },
          {
            icon: 'login_fail',
            tone: 'danger',
            label: 'Failed login',
            value: count('login_fail'),
            sub: say('wrong password (today)', 'ghalat password (aaj)'),
          },
          { icon: 'clock', tone: 'neutral', label: 'Total records', value: log.rows.length, sub: 'activity history' },
        ]}
      />
    )
  }
  const about = say(
    'Every staff activity - who, when, what (from all devices)',
    'Staff ki har activity - kaun, kab, kya kiya (saare devices se)',
  )
  // Stands in the export's subtitle when the range starts at 0, that is, when no period limits the
  // list.
  const everything = say('Full history', 'Poori history')
  return (
    <ActivityLogPage
      title="Activity Log"
      subtitle={(found) => `${about} • ${found.length} activity records`}
      rows={log.rows}
      version={log}
      loadingOlder={!log.loaded}
      cap={useIsPhone() ? 300 : 500}
      read={read}
      users={users}
      user={sub}
      categories={[...categories.values()].map(({ label }) => label)}
      period={{
        dateOf: read.at,
        start: 'all',
        choices: [
          { value: 'today', label: say('Today', 'Aaj') },
          { value: 'all', label: say('Show all', 'Sab dikhayein') },
        ],
      }}
      figures={figures}
      actions={(found, { range }) =>
        listActions(shop, () => ({
          title: 'Activity Log',
          subtitle: range.start > 0 ? periodText(range) : everything,
          sections: [activitySection(found, read)],
        }))
      }
    />
  )
}
