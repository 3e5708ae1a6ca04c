/*
 * Draws the bar above the agency's pages and keeps the date period that the bar shares with
 * whatever calls useListPeriod. The calendar button opens a form on the current period, the answer
 * is put into the shared value, and its readers draw again with the new range. A search opens a
 * page over the groups built from the shop at that moment. The width of the window decides which
 * of the other parts are drawn.
 */
import { useMemo, useRef } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { formatDate } from '#core/formats/dates.ts'
import { say } from '#core/formats/say.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { ShellChips, useSyncAlerts } from '#editions/shared/shell/KindShell.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { DateRangeBar, usualPeriods } from '#kit/fields/DateRangeBar.tsx'
import { periodRange, rangeNow } from '#kit/formats/periodRange.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { useIsPhone, useNarrowerThan } from '#kit/frame/widths.ts'
import { TopBar } from '#kit/menus/TopBar.tsx'
import { UserButton } from '#kit/menus/UserButton.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { sharedValue, useShared } from '#kit/sharedValue.ts'
import { searchShortcuts } from '#kit/shells/EditionTopBar.tsx'
import { SearchPage } from '#kit/shells/SearchPage.tsx'
import { useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { companyOf } from '../agency.ts'
import { agencyEntries, inLanguage } from '../menu.tsx'
import { openUserMenu } from '../staff/login.tsx'
import { agencySearch } from './search.tsx'

/**
 * Lives outside the components, so the choice outlasts the bar being removed and drawn again.
 * Beside the range it keeps the moment of choosing, which rangeNow is given together with the
 * start of today.
 */
const listPeriod = sharedValue({ picked: periodRange('month'), day: Date.now() })

/** The period of the top bar, which the tickets list can follow. */
export function useListPeriod(): DateRange {
  const today = useToday()
  const { picked, day } = useShared(listPeriod)
  // The memo returns the same object until the choice or the day changes, so a caller can use the
  // range as a dependency.
  return useMemo(() => rangeNow(picked, day, today.start), [picked, day, today])
}

/**
 * Starts the form from the range now in force. If the form closes without an answer, the shared
 * period stays as it was.
 */
async function pickListPeriod(values: DateRange): Promise<void> {
  const picked = await openForm({
    title: say('Date range', 'Muddat'),
    icon: 'calendar',
    saveLabel: 'OK',
    values,
    fields: ({ values, set }) => <DateRangeBar value={values} onChange={set} periods={usualPeriods.slice(0, 2)} />,
    // Nothing is written to the shop: the chosen range comes back as the result of openForm and is
    // stored below.
    save: () => undefined,
  })
  // Range and day are set in one go, so no reader meets a new range with the day of an older one.
  if (picked) listPeriod.set({ picked, day: Date.now() })
}

/** On a phone it keeps the search, the status chips and the user. */
export function AgencyTopBar({ userName }: { userName: string }) {
  const shop = useShopController()
  const field = useRef<HTMLInputElement>(null)
  const shortcut = useShortcutLabels(searchShortcuts)('shell.search')
  // The field may not be mounted when the shortcut is pressed, and then nothing happens.
  useShortcuts(searchShortcuts, { 'shell.search': () => field.current?.focus() })
  const period = useListPeriod()
  const { start, end } = period
  const isSynced = useSyncAlerts().length === 0
  // The opener can be missing, and the button for a new ticket is then left out.
  const newTicket = useMenu().opener(agencyEntries.new)
  const isPhone = useIsPhone()
  const isTight = useNarrowerThan(1280)
  // The hook is called on every render and only its result decides about the pill. At 1300 wide
  // the shop name is gone but the sync pill remains; at 1200 that pill goes too and the calendar
  // button shrinks to its icon.
  const company = !useNarrowerThan(1400) && <Pill tone="kind">{companyOf(shop).shopName}</Pill>
  const hint = say('Search again by PNR, name, code or phone.', 'PNR, naam, code ya phone se dobara search karein.')
  // The groups are built for each search, so they hold the records as they are when the text is
  // entered.
  const onSearch = (text: string) =>
    void openPage(<SearchPage text={text} groups={agencySearch.groups(shop)} hint={hint} />)
  return (
    <TopBar
      leading={company}
      search={{ hint: agencySearch.hint, shortcut: isPhone ? undefined : shortcut, field, onSearch }}
    >
      {!isPhone && (
        <Button
          icon="calendar"
          size="small"
          iconOnly={isTight}
          label={`${formatDate(start, 'd MMM yyyy')} – ${formatDate(end, 'd MMM')}`}
          onPress={() => pickListPeriod(period)}
        />
      )}
      {!isPhone && newTicket && (
        <Button kind="primary" icon="add" label={inLanguage(agencyEntries.new).label} onPress={newTicket} />
      )}
      <ShellChips />
      {!isTight && (
        <Pill tone={isSynced ? 'kind' : 'warning'}>
          {isSynced ? 'Live • connected' : say('Sync pending', 'Sync baqi')}
        </Pill>
      )}
      <UserButton name={userName} onOpen={() => openUserMenu(shop)} />
    </TopBar>
  )
}
