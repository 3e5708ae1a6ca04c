/*
 * The kitchen's board of active tickets, by status: three columns side by side, or on a phone one
 * status at a time behind tabs. Tickets are narrowed to the chosen station, sorted by their start
 * and then split by status, and a clock that ticks each second keeps the late ones up to date. A
 * warning appears above them when orders from other devices stop arriving. Tickets served today
 * are not on the board but in a sheet of their own.
 */
import { useEffect, useState } from 'react'
import { isWithin } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { missesOthers } from '#core/sync/runs/syncStatus.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Tabs } from '#kit/buttons/Tabs.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { playAlert } from '#kit/feedback/playSound.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { useShared } from '#kit/sharedValue.ts'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { linesText, orderTypes } from '../orders/order.ts'
import { activeTickets } from '../orders/orderLists.ts'
import { restaurantSettings, withOthers } from '../settings/settings.ts'
import { kitchenSoundMuted, ticketAlerts } from '../shell/alerts.ts'
import { SyncChips } from '../shell/SyncChips.tsx'
import { switchStaffUser, useStaffUser } from '../staff/access.ts'
import { minute, timeText, useNow } from '../times.ts'
import { KitchenTicketCard } from './KitchenTicketCard.tsx'
import { isOverdue, kitchenTickets, ticketStart } from './ticket.ts'

/**
 * The order matters: it is the order of the columns, and `StatusTabs` leaves out the first entry
 * to get the statuses after 'new'.
 */
const columns = [
  { status: 'new', title: 'Pending', subtitle: 'Naye orders', tone: 'info', empty: 'Koi naya order nahi' },
  { status: 'cooking', title: 'Cooking', subtitle: 'Ban rahe hain', tone: 'warning', empty: 'Kuch nahi ban raha' },
  { status: 'ready', title: 'Ready', subtitle: 'Serve karein', tone: 'success', empty: 'Kuch ready nahi' },
] as const

/** `isWorkspace`: it is all that a kitchen user sees. */
export function KitchenDisplayScreen({ isWorkspace }: EntryProps & { isWorkspace?: boolean }) {
  const shop = useShopController()
  const user = useStaffUser()
  const { stations, overdueMin } = useSettings(restaurantSettings)
  const isPhone = useIsPhone()
  const isMuted = useShared(kitchenSoundMuted)
  // A kitchen user starts at his own station, anyone else at '', which stands for all. This is
  // just the starting value: the chips can change it afterwards.
  const [station, setStation] = useState(user?.role === 'kitchen' ? user.station : '')
  const [shownStatus, showStatus] = useState('new')
  const active = useShop(activeTickets)
  // Renders the board each second, so a ticket turns late on time even when no data changes.
  const now = useNow(1000)
  // One line for the station is enough. A ticket with lines for Fry and Grill shows at both and
  // counts 1 at each, yet 1 in all, so the counts of the stations can add up to more than the
  // total.
  const ofStation = (wanted: string) => active.filter(({ lines }) => !wanted || lines.some(({ st }) => st === wanted))
  // The ticket that started first comes first. `ofStation` returns a new array, so sorting it
  // leaves `active` as it was.
  const tickets = ofStation(station).sort((a, b) => ticketStart(a) - ticketStart(b))
  const withStatus = (wanted: string) => tickets.filter(({ status }) => status === wanted)
  // Counts within the chosen station but over all its statuses, so on a phone it can include
  // tickets behind another tab.
  const overdue = tickets.filter((ticket) => isOverdue(ticket, now, overdueMin)).length
  const cards = ({ status, empty }: (typeof columns)[number]) => (
    <Stack gap={12}>
      {withStatus(status).length === 0 && <InfoBox tone="neutral">{empty}</InfoBox>}
      {withStatus(status).map((ticket) => (
        <KitchenTicketCard
          key={ticket.uid}
          ticket={ticket}
          station={station}
          now={now}
          isLate={isOverdue(ticket, now, overdueMin)}
        />
      ))}
    </Stack>
  )
  // The chosen station is passed along with the saved ones, so that a user whose station is gone
  // from the settings still finds its chip. Counts are taken from all active tickets, and so don't
  // depend on the chip that is selected.
  const stationChoices = ['', ...withOthers(stations, [station])].map((value) => ({
    value,
    label: value || 'Sab',
    count: ofStation(value).length,
  }))
  const switchUser: PageAction = { label: 'User badlein', icon: 'logout', run: () => switchStaffUser(shop) }
  const phoneHeading = {
    title: 'Kitchen',
    subtitle: `${isWorkspace ? user?.name : 'Kitchen display'} • ${station || 'All stations'}`,
  }
  const heading = { title: 'Kitchen Display (KDS)', subtitle: isWorkspace && `Kitchen • ${user?.name}` }
  return (
    <Page
      {...(isPhone ? phoneHeading : heading)}
      trailing={isWorkspace && <SyncChips alerts={ticketAlerts(shop, now)} />}
      tab={shownStatus}
      labelledActions
      actions={[
        {
          label: isMuted ? 'Awaz band' : 'Awaz on',
          icon: isMuted ? 'sound_off' : 'sound',
          iconOnly: true,
          // The setting is a shared value and not state of this screen: `MissedOrders` reads it
          // too, so muting here also silences its alert.
          run: () => kitchenSoundMuted.set(!isMuted),
        },
        { label: 'Aaj served', icon: 'done', run: () => showServedToday(shop) },
        ...(isWorkspace ? [switchUser] : []),
      ]}
      band={
        <Stack gap={8}>
          <MissedOrders />
          {isPhone && (
            <StatusTabs shown={shownStatus} show={showStatus} count={(status) => withStatus(status).length} />
          )}
          <Chips label="Station" form="solid" oneLine choices={stationChoices} value={station} onChange={setStation} />
          {overdue > 0 && (
            <Text size="name" tone="danger">
              {isPhone ? `${overdue} order late hain` : `${overdue} overdue`}
            </Text>
          )}
        </Stack>
      }
    >
      {isPhone ? (
        cards(columns.find(({ status }) => status === shownStatus)!)
      ) : (
        <Grid columns={[3, 3]} gap={14}>
          {columns.map((column) => (
            <section key={column.status} aria-label={column.title}>
              <Stack gap={8}>
                <SectionTitle
                  trailing={
                    <Pill tone={column.tone} large>
                      {withStatus(column.status).length}
                    </Pill>
                  }
                >
                  {column.title} — {column.subtitle}
                </SectionTitle>
                {cards(column)}
              </Stack>
            </section>
          ))}
        </Grid>
      )}
    </Page>
  )
}

/** Food that a guest waits for is cooked from this board: it must not look idle while orders can't get here. */
const missedAfter = 20_000

/**
 * Warns for as long as orders from other devices are missed, and draws nothing otherwise.
 */
function MissedOrders() {
  const isCutOff = useShop((shop) => missesOthers(shop, missedAfter))
  useEffect(() => {
    // The effect depends on `isCutOff` alone, so the alert sounds once when the connection is lost
    // and not with each tick of the board's clock. The mute is read at that moment: switching the
    // sound on later doesn't replay it.
    if (isCutOff && !kitchenSoundMuted.get()) playAlert('qd_new')
  }, [isCutOff])
  if (!isCutOff) return null
  return (
    <div role="alert">
      <InfoBox tone="danger" icon="warning">
        Doosre devices ke naye orders yahan nahi aa rahe: WiFi dekhein
      </InfoBox>
    </div>
  )
}

/**
 * Folds three statuses into two tabs: with 2 tickets cooking and 1 ready, "Active Orders" shows 3.
 * Pressing that tab opens 'cooking', and the chips below it lead on to 'ready', during which the
 * tab stays selected.
 */
function StatusTabs({
  shown,
  show,
  count,
}: {
  shown: string
  show: (status: string) => void
  count: (status: string) => number
}) {
  const tabs = [
    { value: 'new', label: 'New Orders', count: count('new') },
    { value: 'cooking', label: 'Active Orders', count: count('cooking') + count('ready') },
  ]
  const active = columns
    .slice(1)
    .map(({ status, title }) => ({ value: status as string, label: title, count: count(status) }))
  return (
    <>
      <Tabs label="Orders" choices={tabs} value={shown === 'new' ? 'new' : 'cooking'} onChange={show} />
      {shown !== 'new' && <Chips label="Active Orders" choices={active} value={shown} onChange={show} />}
    </>
  )
}

/**
 * The list is taken once, when the sheet opens; a ticket served after that shows the next time.
 */
function showServedToday(shop: ShopController): Promise<unknown> {
  const today = periodRange('today')
  // A ticket without a serving time, where `servedAt` is 0, is placed by when it was created.
  const served = shop.docs
    .of(kitchenTickets)
    .rows.filter(({ status, servedAt, createdAt }) => status === 'served' && isWithin(today, servedAt || createdAt))
    .filter(({ lines }) => lines.length > 0)
  return openSheet({
    title: `Aaj served (${served.length})`,
    // The pill of a row gives the time from accepting to ready in whole minutes, so 12.4 minutes
    // reads "12 min". If either moment is missing, it shows when the ticket was created.
    content: () =>
      served.length === 0 ? (
        <EmptyState icon="kitchen" title="Aaj abhi kuch serve nahi hua" />
      ) : (
        <VirtualList label="Aaj served" focusable rows={served} rowKey={({ uid }) => uid} rowHeight={56}>
          {({ type, no, place, lines, acceptedAt, readyAt, createdAt }) => (
            <ListRow>
              <IconBadge icon={orderTypes[type].icon} tone="kind" size={36} />
              <TwoLineText wrapsSub title={`#${no} • ${place}`} sub={linesText(lines)} />
              <Pill>
                {acceptedAt > 0 && readyAt > 0
                  ? `${Math.round((readyAt - acceptedAt) / minute)} min`
                  : timeText(createdAt)}
              </Pill>
            </ListRow>
          )}
        </VirtualList>
      ),
  })
}
