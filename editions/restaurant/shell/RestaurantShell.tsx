import { useCallback, useEffect } from 'react'
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { requestSync } from '#core/sync/runs/sync.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { KindShell, menuPage, WithPhoneChips } from '#editions/shared/shell/KindShell.tsx'
import { commonEntries } from '#editions/shared/shell/menu.tsx'
import { StaffGate } from '#editions/shared/staff/StaffGate.tsx'
import { PageStack } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { searchShortcuts } from '#kit/shells/EditionTopBar.tsx'
import { searchGroup } from '#kit/shells/SearchPage.tsx'
import { ShellFrame } from '#kit/shells/ShellFrame.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { LoadedScreen } from '#shell/menu/LoadedScreen.tsx'
import { type MenuEntry, menuEntries } from '#shell/menu/MenuEntry.ts'
import { restaurantCalls } from '../calls.ts'
import { clearCart } from '../counter/cart.ts'
import { orderShortcuts, sections } from '../menu.ts'
import { openOrdersBook, orderSearchTexts, restaurantOrders } from '../orders/order.ts'
import { pendingQrOrders } from '../orders/orderLists.ts'
import { OrderRow, openBill, preloadBill } from '../orders/orderViews.tsx'
import { customerMessages } from '../qr/qrOrder.ts'
import { restaurantHead, restaurantSettings, restaurantSettingsOf } from '../settings/settings.ts'
import { switchStaffUser } from '../staff/access.ts'
import { ownerHasPin } from '../staff/changeAdminPin.tsx'
import { StaffLoginScreen } from '../staff/StaffLoginScreen.tsx'
import {
  currentStaffUser,
  restaurantStaff,
  type StaffUser,
  sectionVisibleFor,
  staffRoles,
  staffUsers,
} from '../staff/staffUser.ts'
import { minute, momentText, useNow } from '../times.ts'
import { restaurantAlerts, useRestaurantNotifier } from './alerts.ts'
import { openWifiSync } from './SyncChips.tsx'

const loadKitchen = async () => (await import('../kitchen/KitchenDisplayScreen.tsx')).KitchenDisplayScreen
const loadRider = async () => (await import('../riders/RiderScreen.tsx')).RiderScreen

/** The login, or what the user's role sees: the kitchen display, the rider's screen, or the workspace with its sections. */
export function RestaurantShell() {
  // The page outlives a sign-out, and the next account must not find this restaurant's dishes in its cart.
  useEffect(() => clearCart, [])
  return (
    <StaffGate
      staff={restaurantStaff}
      login={<StaffLoginScreen />}
      access={({ role, permissions }) => JSON.stringify([role, permissions])}
    >
      {(user) => <Workplace user={user} />}
    </StaffGate>
  )
}

function Workplace({ user }: { user: StaffUser }) {
  useRestaurantNotifier()
  if (user.role === 'owner' || user.role === 'cashier')
    return (
      <WithPhoneChips>
        <Workspace user={user} />
      </WithPhoneChips>
    )
  return (
    <ShellFrame side={null}>
      <PageStack>
        {user.role === 'kitchen' ? (
          <LoadedScreen load={loadKitchen} props={{ isWorkspace: true }} />
        ) : (
          <LoadedScreen load={loadRider} props={{}} />
        )}
      </PageStack>
    </ShellFrame>
  )
}

const groups = {
  MAIN: [sections.dash, sections.pos, sections.billing, sections.kds, sections.qr],
  MANAGE: [
    sections.dishes,
    sections.tables,
    sections.inventory,
    sections.purchasing,
    sections.expenses,
    sections.reports,
  ],
  ADMIN: [sections.users, sections.riders, sections.settings],
}

/** A phone has no side menu with the user at its foot. */
const { switchUser } = menuEntries({ switchUser: { icon: 'logout', label: 'User badlein', run: switchStaffUser } })

// The feature switch `dinaro.menu` belongs to the dishes, not to the page of tiles.
const menu = { ...menuPage, switch: 'more' }

const entries = { ...sections, switchUser, menu, wifiSync: { ...commonEntries.wifiSync, run: openWifiSync } }

const shortcuts = [orderShortcuts, searchShortcuts, formShortcuts]

function Workspace({ user }: { user: StaffUser }) {
  const shop = useShopController()
  const settings = useSettings(restaurantSettings)
  const openCount = useShop(({ tallies }) => tallies.of(openOrdersBook).sums.size)
  const pendingCount = useShop(() => (settings.qrOrders ? pendingQrOrders(shop).length : 0))
  const head = restaurantHead(shop)
  const isPhone = useIsPhone()
  const isOwner = user.role === 'owner'
  const role = staffRoles[user.role].label
  useWorkspaceStart(isOwner)
  useEffect(preloadBill, [])
  // Tickets grow late by the clock, so the alerts are asked for again each minute.
  const thisMinute = Math.floor(useNow(minute) / minute)
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  const alerts = useCallback((shop: ShopController) => restaurantAlerts(shop, Date.now()), [thisMinute])

  const counts: Record<string, object> = { billing: { badge: openCount }, qr: { badge: pendingCount, urgent: true } }
  const row = (entry: MenuEntry, label = entry.label) => ({ ...entry, label, ...counts[entry.id] })
  return (
    <KindShell
      entries={entries}
      moreTiles={isPhone ? [switchUser] : undefined}
      home={isOwner ? sections.dash : sections.pos}
      sideMenu={Object.entries(groups).flatMap(([group, members]) =>
        members.map((entry) => ({ ...row(entry), group })),
      )}
      places={[
        isOwner ? row(sections.dash, 'Home') : row(sections.qr, 'QR Orders'),
        row(sections.billing, 'Orders'),
        row(sections.tables, 'Tables'),
      ]}
      main={row(sections.pos, 'New Order')}
      mainLabelled
      menuLook={{ title: 'Aur' }}
      hasRight={(key) => sectionVisibleFor(key, user, settings)}
      letterhead={head}
      logo={head.logo}
      secondLine="Dinaro"
      person={{ name: user.name, detail: `${role} • User badlein`, onOpen: () => switchStaffUser(shop) }}
      search={search}
      alerts={alerts}
      underAlerts={<LatestMessages />}
      shortcuts={shortcuts}
    />
  )
}

function useWorkspaceStart(isOwner: boolean): void {
  const shop = useShopController()
  useEffect(() => {
    if (!isOwner) return undefined
    void onWorkspaceStart(shop)
    // a window that stays open over night, too, begins the day without yesterday's tickets
    const timer = setInterval(() => purgeOldDocuments(shop), 60 * minute)
    return () => clearInterval(timer)
  }, [shop, isOwner])
}

async function onWorkspaceStart(shop: ShopController): Promise<void> {
  // On a new device the key may still be on its way, and a second key would spoil every printed card.
  if (!restaurantSettingsOf(shop).qrKey) await requestSync(shop, { pull: true })
  if (currentStaffUser(shop)?.role !== 'owner' || !shop.profile) return
  const calls = restaurantCalls(shop)
  accepted(await calls.ensureQrKey(restaurantHead(shop).shopName))
  if (shop.docs.of(staffUsers).rows.length > 0) void ownerHasPin(shop)
  await purgeOldDocuments(shop)
}

/** A busy day leaves more old tickets than one purge takes. */
async function purgeOldDocuments(shop: ShopController): Promise<void> {
  while (currentStaffUser(shop)?.role === 'owner' && accepted(await restaurantCalls(shop).purgeOldDocuments()) > 0);
}

const search = {
  hint: 'Bill #, table, customer, phone…',
  groups: (shop: ShopController) => [
    searchGroup({
      title: 'Orders',
      records: shop.docs.of(restaurantOrders).rows,
      texts: orderSearchTexts,
      cap: 20,
      row: (order) => <OrderRow order={order} />,
      open: ({ uid }) => void openBill(uid),
    }),
  ],
}

function LatestMessages() {
  const messages = useDocs(customerMessages).rows.slice(0, 5)
  if (messages.length === 0) return null
  return (
    <Stack gap={8}>
      <SectionTitle caption>Customers ko bheje gaye message</SectionTitle>
      {messages.map(({ uid, text, targetName, createdAt }) => (
        <TwoLineText key={uid} title={text} sub={`${targetName} • ${momentText(createdAt)}`} />
      ))}
    </Stack>
  )
}
