import { type ComponentProps, createContext, type ReactNode, use, useDeferredValue, useEffect, useMemo } from 'react'
import type { ShopController } from '#core/shop/ShopController.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { openPage } from '#kit/frame/openPage.ts'
import { TabHeadEnd } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { ShopLogo } from '#kit/icons/ShopLogo.tsx'
import { openAlerts } from '#kit/menus/openAlerts.tsx'
import { ShopHead } from '#kit/menus/ShopHead.tsx'
import { StatusChips } from '#kit/menus/StatusChips.tsx'
import { UserButton } from '#kit/menus/UserButton.tsx'
import { askText } from '#kit/overlays/askText.tsx'
import { EditionTopBar } from '#kit/shells/EditionTopBar.tsx'
import { MenuPage } from '#kit/shells/MenuPage.tsx'
import { type SearchGroup, SearchPage } from '#kit/shells/SearchPage.tsx'
import { useCommonAlerts } from '#shell/home/useCommonAlerts.ts'
import { useToday } from '#shell/home/useToday.ts'
import { useCloudState, useIsSyncStuck, useWifiState } from '#shell/main/CloudSyncChip.tsx'
import { type MenuEntry, menuEntries, openEntry } from '#shell/menu/MenuEntry.ts'
import { type MenuRow, OwnShell } from '#shell/menu/OwnShell.tsx'
import { useMenu } from '#shell/menu/useMenu.ts'
import type { Letterhead } from '../settings/settingsDocument.ts'
import type { KindAlert, KindAlerts } from './alerts.ts'
import { commonEntries } from './menu.tsx'

type Frame = ComponentProps<typeof OwnShell>

interface Props extends Omit<Frame, 'head' | 'foot' | 'top' | 'bottom'>, Partial<Pick<Frame, 'head' | 'foot' | 'top'>> {
  letterhead: Letterhead
  /** for a kind that keeps a logo of its own; else the shop's */
  logo?: string
  /** under the shop's name; its address unless given */
  secondLine?: string
  /** the foot of the side menu */
  person: ComponentProps<typeof UserButton>
  /** the phone's three places; "Menu" is added as the fourth */
  places: readonly MenuRow[]
  /** what is done most: the button of the top bar and the raised one of the phone */
  main: MenuRow
  /** the raised one names itself below */
  mainLabelled?: boolean
  /** tiles of the menu page that the side menu does not have; with them the top bar leads to that page too */
  moreTiles?: readonly MenuEntry[]
  /** where the menu page differs from the usual one */
  menuLook?: Omit<ComponentProps<typeof MenuPage>, 'commands'>
  /** a kind whose own `top` searches in another way has none */
  search?: { hint: string; groups: (shop: ShopController) => readonly SearchGroup<unknown>[] }
  /** Asked again when a document changes, and when this is another function. The alert about the sync is added. */
  alerts?: KindAlerts
  /** under the alerts in their sheet */
  underAlerts?: ReactNode
  /** further buttons of the top bar */
  tools?: ReactNode
  /** its own `top` has the status chips on a phone too */
  hasPhoneBar?: boolean
  english?: boolean
}

const ShellContext = createContext<Props | undefined>(undefined)

function useShellProps(): Props {
  const props = use(ShellContext)
  if (!props) throw new Error('This stands outside a KindShell.')
  return props
}

/** The page with every tool, which a phone has in place of the side menu. */
export const { menu: menuPage } = menuEntries({ menu: { icon: 'menu', label: 'Menu', screen: async () => AllTools } })

/** The whole frame of a kind with a shell of its own: side menu, top bar with search and alerts, the phone's bars. */
export function KindShell(props: Props) {
  const { entries, letterhead, secondLine = letterhead.address, person, places, main, mainLabelled } = props
  const logo = useShop(shopLogo)
  useLetterheadEverywhere(letterhead)
  const mark = <ShopLogo logo={props.logo ?? logo} kind={letterhead.businessType} size={48} />
  return (
    <ShellContext value={props}>
      <OwnShell
        head={({ collapsed }) =>
          collapsed ? mark : <ShopHead logo={mark} name={letterhead.shopName} detail={secondLine} centred />
        }
        foot={({ collapsed }) => <UserButton {...person} detail={collapsed ? undefined : person.detail} />}
        top={() => <TopBar />}
        {...props}
        entries={{ ...commonEntries, menu: menuPage, ...entries }}
        bottom={{
          places: [...places, { ...menuPage, label: props.menuLook?.title ?? menuPage.label }],
          main,
          mainLabelled,
        }}
      />
    </ShellContext>
  )
}

/** Reports, workbooks, labels and the test page take the shop's name from this device's preferences. */
function useLetterheadEverywhere({ shopName, address, phone }: Letterhead): void {
  const shop = useShopController()
  useEffect(() => {
    const { prefs, profile } = shop
    // A sign-out has emptied the shop, and its name must not be left for the next account.
    if (!profile) return
    const header = { business_name: shopName, business_address: address, business_phone: phone }
    if (Object.entries(header).some(([key, value]) => prefs.text(key, 'unset') !== value)) void prefs.set(header)
  }, [shop, shopName, address, phone])
}

function TopBar() {
  const shop = useShopController()
  const { search, main, tools, moreTiles } = useShellProps()
  useToday()
  if (!search) return null
  return (
    <EditionTopBar
      hint={search.hint}
      groups={() => search.groups(shop)}
      action={{ icon: 'add', label: main.label, open: () => openEntry(main) }}
    >
      {tools}
      {moreTiles && <Button icon="more" label={menuPage.label} iconOnly onPress={() => openEntry(menuPage)} />}
      <ShellChips />
    </EditionTopBar>
  )
}

/** Wi-Fi, cloud and the bell. For a kind that draws its own top bar. */
export function ShellChips() {
  const { alerts, english } = useShellProps()
  const sheet = useAlertsSheet()
  return <StatusChips wifi={useWifiState()} cloud={useCloudState()} alerts={alerts && sheet} english={english} />
}

/** How many alerts there are, and the way to their sheet. */
export function useAlertsSheet() {
  const { alerts: own, underAlerts, english } = useShellProps()
  const common = useCommonAlerts()
  const alerts = [...useAlerts(own), ...useSyncAlerts()]
  const open = () =>
    openAlerts({
      alerts: [...common.alerts, ...alerts.map((alert, at) => ({ ...alert, target: String(at) }))],
      none: english ? 'All good 👍' : undefined,
      more: underAlerts,
      onOpen: (at) => common.see(at) || openEntry(alerts[Number(at)].entry, alerts[Number(at)]),
    })
  return { count: common.alerts.length + alerts.length, open }
}

/** Tells everybody, whatever else he may open, what waits to be sent, and when nothing arrives from others. */
export function useSyncAlerts(): KindAlert[] {
  const { text, waiting } = useCloudState()
  const isStuck = useIsSyncStuck()
  return waiting > 0 || isStuck
    ? [{ icon: 'cloud', tone: 'info', title: 'Sync', detail: text, entry: commonEntries.cloudSync }]
    : []
}

/** Nobody is told of what he can't open. */
function useAlerts(alerts: KindAlerts | undefined): KindAlert[] {
  const shop = useShopController()
  const menu = useMenu()
  const today = useToday()
  // A saved bill is shown first, and the alerts follow.
  const docs = useDeferredValue(useShop(({ docs }) => docs))
  // biome-ignore lint/correctness/useExhaustiveDependencies: alerts are made from the documents and the date
  const all = useMemo(() => alerts?.(shop).filter((alert) => !!alert) ?? [], [alerts, shop, docs, today])
  return all.filter(({ entry }) => menu.has(entry))
}

/** A phone has no top bar: the page inside gets the status chips at the end of its title. */
export function WithPhoneChips({ children }: { children: ReactNode }) {
  // It may also stand around the whole shell, for all its pages.
  const hasPhoneBar = use(ShellContext)?.hasPhoneBar
  return <TabHeadEnd value={useIsPhone() && !hasPhoneBar && <ShellChips />}>{children}</TabHeadEnd>
}

/** The search of the top bar, as a button for phones. */
export function SearchButton() {
  const shop = useShopController()
  const { search } = useShellProps()
  if (!search) return null
  const { hint, groups } = search
  const ask = async () => {
    const text = await askText({ title: 'Search', label: hint, yes: 'Search' })
    if (text) void openPage(<SearchPage text={text} groups={groups(shop)} />)
  }
  return <Button icon="search" label={hint} wide onPress={ask} />
}

function AllTools() {
  const { letterhead, home, sideMenu, moreTiles = [], menuLook } = useShellProps()
  const { wifiSync, support, cloudSync } = commonEntries
  const tiles = [...sideMenu.filter(({ id }) => id !== home.id), ...moreTiles, wifiSync, support, cloudSync]
  return (
    <WithPhoneChips>
      <MenuPage subtitle={letterhead.shopName} {...menuLook} commands={useMenu().commands(tiles)} />
    </WithPhoneChips>
  )
}
