/*
 * Builds the frame of the agency's program: the modules become menu entries, are narrowed to those
 * the user may see, and go to `KindShell` as side menu, home page and phone bar. `TourShell` holds
 * the last route outside the gate, the module screens write it, and `Frame` reads it as the place
 * to start from. Rights travel as strings from the entries to `hasRight`, while `admits` decides
 * about a wanted place inside a module. The counts for badge and alert are worked out from the
 * shop's documents.
 */
import { type ComponentType, createContext, use, useCallback, useEffect, useState } from 'react'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useNumberPlace } from '#core/shop/useNumberPlace.ts'
import { useFollowing, useShop, useShopController } from '#core/shop/useShop.ts'
import { letterheadOf } from '#editions/shared/settings/settingsDocument.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { countedAlert, type KindAlerts } from '#editions/shared/shell/alerts.ts'
import { KindShell } from '#editions/shared/shell/KindShell.tsx'
import { commonEntries } from '#editions/shared/shell/menu.tsx'
import { romanUrduTexts } from '#editions/shared/staff/staff.ts'
import { AroundTabs, Page } from '#kit/frame/Page.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { notice } from '#kit/overlays/notice.ts'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { searchShortcuts } from '#kit/shells/EditionTopBar.tsx'
import type { Place } from '#kit/shells/openTab.ts'
import { keyHints } from '#kit/shortcuts/keyHints.ts'
import { useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { tileShortcuts } from '#kit/shortcuts/useCommandKeys.ts'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { type EntryProps, type MenuEntry, menuEntries } from '#shell/menu/MenuEntry.ts'
import type { MenuRow } from '#shell/menu/OwnShell.tsx'
import { type AgencyUser, isAdmin } from '../access/agencyUser.ts'
import { isAgencyFeatureOn } from '../access/features.ts'
import { allModules, isModule, modules, tourBreadcrumb } from '../access/modules.ts'
import { type AgencyRight, holdsRight } from '../access/rights.ts'
import {
  isModuleOn,
  isModuleVisible,
  type Module,
  mayOpenRoute,
  menuGroupForModule,
  type Route,
} from '../access/routes.ts'
import { agencySettings } from '../access/settings.ts'
import { AgencyGate } from '../security/AgencyGate.tsx'
import { oversoldBlocks } from '../travel/lineDocuments/seatSales.ts'
import { tickets } from '../travel/tickets/ticket.ts'
import { isCreditDue } from '../travel/tickets/ticketFacts.ts'
import { SidebarFoot, SidebarHead, TourStatusFooter, wideFrom } from './frameParts.tsx'
import { functionKeyMenu, quickAddItems } from './quickLists.ts'
import { moduleScreens } from './screens.ts'
import { openActionMenu, TourTopBar } from './TourTopBar.tsx'
import { openUserMenu, ownLogin } from './userMenu.ts'

/** The page in use. It outlasts the gates, so that unlocking or logging in leads back to it. */
const LastRoute = createContext<{ route?: Route }>({})

/** The tour operator's program, behind its lock and its staff login. */
export function TourShell() {
  // State is used just to keep one object for the life of the shell. Its `route` is changed in
  // place, which renders nothing; a new object at each render would forget the page.
  const [last] = useState({})
  return (
    <LastRoute value={last}>
      <AgencyGate>{(user) => <Frame user={user} />}</AgencyGate>
    </LastRoute>
  )
}

/**
 * Turns a module's screen into a page that takes the menu's props and gets a complete route. Each
 * call makes a new component type, which React would mount afresh with its state lost, so it
 * belongs in the entry's loader and not in a component's body.
 */
const moduleScreenFor = (module: Module, Screen: ComponentType<Route>) =>
  function ModuleScreen({ sub = '', recordId: id = '' }: EntryProps) {
    const last = use(LastRoute)
    // There is no clean-up on purpose of the gate: when it takes the page away, the route has to
    // stay behind.
    useEffect(() => {
      last.route = { module, sub, id }
    }, [last, sub, id])
    return (
      <AroundTabs value={{ over: tourBreadcrumb(module), foot: <TourStatusFooter /> }}>
        <Screen {...{ module, sub, id }} />
      </AroundTabs>
    )
  }

/**
 * A module's menu entry. Its screen is fetched when the entry is opened, not with the shell. The
 * right is the view right of the menu group and not of the module itself, so a group `users` would
 * give `users:v`.
 */
function entryOf(module: Module): MenuEntry {
  const { icon, label } = modules[module]
  const screen = async () => moduleScreenFor(module, await moduleScreens[module]())
  return {
    id: module,
    icon,
    label,
    screen,
    right: `${menuGroupForModule(module)}:v`,
    when: (shop) => isModuleOn(shop, module),
  }
}

/**
 * Not one of the agency's rights. `hasRight` has to catch it before it asks `holdsRight`.
 */
const adminOnly = 'admin'

/**
 * The module entries are keyed by module id, so `entries[module]` works all through the frame.
 * `Object.fromEntries` loses those keys in its type, hence the cast.
 */
const entries = {
  ...(Object.fromEntries(allModules.map((module) => [module, entryOf(module)])) as Record<Module, MenuEntry>),
  ...menuEntries({
    ownLogin,
    quickAdd: { icon: 'add', label: 'Quick Add', run: (shop) => openActionMenu('Quick Add', quickAddItems(shop)) },
    nothing: { icon: 'lock', label: 'Home', screen: async () => NoModule },
    // The page shows the pairing PIN, which gives any computer all the agency's data.
    wifiSync: { ...commonEntries.wifiSync, right: adminOnly },
  }),
}

/**
 * The home page of a user to whom no module is visible. `Frame` then takes `entries.nothing`.
 */
function NoModule() {
  return (
    <Page title="Caravo">
      <EmptyState icon="lock" title="Aap ko kisi module ki ijazat nahi" text="Admin se apne rights lagwayein." />
    </Page>
  )
}

/** The frame has asked for the server's switch and the view right by now. */
function admits(shop: ShopController, { key, sub }: Place): boolean {
  // Entries that are not modules pass, because route rights exist for modules alone.
  if (!isModule(key) || mayOpenRoute(shop, key, sub)) return true
  // A module that is switched on can have failed just for a missing right; otherwise the feature
  // itself is off, and the user is told so.
  notice(isModuleOn(shop, key) ? romanUrduTexts.noRight : 'Yeh feature band hai. Settings se ON karein.', true)
  return false
}

/** Where the shell comes back to after a gate: the list or the record, but no form that was open. */
function placeOf(shop: ShopController, route: Route | undefined): Place | undefined {
  // Another user may have logged in at the gate, or the module may have been switched off, so the
  // old page is tested again.
  if (!route || !isModuleVisible(shop, route.module)) return undefined
  const { module: key, sub, id } = route
  // A route with sub `view` and id `12` comes back whole. With any other sub both are dropped and
  // the module opens at its start.
  return sub === 'view' ? { key, sub, id } : { key }
}

/** None while older tickets are still being read. */
function openCreditTickets(shop: ShopController): number {
  // A count over half the rows would be too low, so it is 0 until all are read, and also when the
  // feature is off.
  const { loaded, rows } = shop.docs.of(tickets)
  if (!loaded || !isAgencyFeatureOn(shop, 'tk_credit')) return 0
  return rows.filter((ticket) => isCreditDue(shop, ticket)).length
}

/**
 * The visibility test comes first, so the blocks are not gone through for a user who may not see
 * them.
 */
const alerts: KindAlerts = (shop) => [
  isModuleVisible(shop, 'pnrblocks') &&
    countedAlert(oversoldBlocks(shop), {
      icon: 'seats',
      tone: 'danger',
      title: 'block par seats se zyada passengers',
      name: ({ doc_no, pnr }) => dotted(doc_no, pnr),
      entry: entries.pnrblocks,
    }),
]

const shortcuts = [searchShortcuts, tileShortcuts, formShortcuts]

function Frame({ user }: { user: AgencyUser }) {
  const shop = useShopController()
  useNumberPlace()
  const { agency_name, agency_address, agency_phone } = useSettings(agencySettings)
  // The result is not used. The call makes the frame render again when the features change, since
  // the lines below read visibility straight from the shop.
  useShop(({ features }) => features)
  const isWide = !useNarrowerThan(wideFrom)
  const search = useShortcutLabels(searchShortcuts)('shell.search')
  // Keeps its identity until the user changes. The cast holds because the remaining right strings
  // come from `entryOf` in the form of an agency right.
  const hasRight = useCallback(
    (right: string) => (right === adminOnly ? isAdmin(user) : holdsRight(user, right as AgencyRight)),
    [user],
  )
  const creditTickets = useFollowing(openCreditTickets)
  // Keeps the order of `allModules`, so the first visible module becomes the home page.
  const visible = allModules.filter((module) => isModuleVisible(shop, module))
  const home = visible.length > 0 ? entries[visible[0]] : entries.nothing
  // A count of 0 is turned into undefined, so that no badge with a zero is shown.
  const sideMenu = visible.map(
    (module): MenuRow => ({
      ...entries[module],
      group: modules[module].section,
      badge: module === 'tickets' ? creditTickets || undefined : undefined,
    }),
  )
  // Fills one slot of the phone bar with the first choice that is visible and is not already the
  // home page. With tickets hidden, or being home, the slot goes to mutamers; with neither left
  // the list is empty and the slot disappears.
  const place = (...choices: [Module, string][]) =>
    choices
      .filter(([module]) => visible.includes(module) && module !== home.id)
      .slice(0, 1)
      .map(([module, label]) => ({ ...entries[module], label }))
  const keyTiles = functionKeyMenu(shop).commands
  // The tile keys are hinted at on the dashboard alone, and there just at full width.
  const tilesAt = ({ key }: Place) => (key === 'dashboard' && isWide ? keyTiles : undefined)
  return (
    <KindShell
      entries={entries}
      home={home}
      start={placeOf(shop, use(LastRoute).route)}
      sideMenu={sideMenu}
      places={[
        { ...home, label: 'Home' },
        ...place(['tickets', 'Tickets'], ['mutamers', 'Mutamers']),
        ...place(['agents', 'Agents'], ['groups', 'Groups']),
      ]}
      main={entries.quickAdd}
      letterhead={letterheadOf(shop, { shop: agency_name, address: agency_address, phone: agency_phone })}
      person={{ name: user.name, onOpen: () => openUserMenu(shop) }}
      head={(menu) => <SidebarHead {...menu} />}
      foot={(menu) => <SidebarFoot {...menu} />}
      top={({ open }) => <TourTopBar user={user} onMenu={open} />}
      alerts={alerts}
      hasPhoneBar
      hasRight={hasRight}
      unlock={(_, wanted) => admits(shop, wanted)}
      shortcuts={shortcuts}
      keyTiles={keyTiles}
      hints={(shown) => keyHints({ tiles: tilesAt(shown), search, menu: true })}
      wideFrom={wideFrom}
      bottomBelow={700}
      folds
    />
  )
}
