import { useState } from 'react'
import { kindOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { useBackRequest } from '#kit/frame/backRequests.ts'
import { createOpenPages, type OpenPages } from '#kit/frame/openPages.ts'
import { useRegistered } from '#kit/frame/screenRegistry.ts'
import { useShared } from '#kit/sharedValue.ts'
import { type Place, shells } from '#kit/shells/openTab.ts'
import { ToolOffPage } from '#kit/shells/toolSwitches.tsx'
import { useEditions } from '../Edition.ts'
import { drawerSwitchId } from '../menu/createMenu.ts'
import { drawerMenu, findEntry } from '../menu/drawerMenu.ts'
import { LoadedScreen } from '../menu/LoadedScreen.tsx'
import { entryProps, type MenuEntry, runEntry } from '../menu/MenuEntry.ts'
import { useEntryKeys, useMenu, useShopMenus } from '../menu/useMenu.ts'

export interface ShellNavigation {
  /** `home`, or the id of one of the tabs */
  tab: string
  tabs: readonly MenuEntry[]
  pages: OpenPages
  /** a page lies over the tab */
  covered: boolean
  /** the menu row to mark: the entry whose page is open, else the tab */
  marked: string
}

/** Where the user is in the general shell. `openEntry` leads to any menu entry from everywhere. */
export function useShellNavigation(): ShellNavigation {
  const shop = useShopController()
  const kind = useShop(kindOf)
  const menus = useShopMenus()
  const { find, isOn } = useEntries()
  const [pages] = useState(createOpenPages)
  const [wanted, setTab] = useState('home')
  const [opened, setOpened] = useState<string>()
  const covered = useShared(pages.list).length > 0
  const tabs = menus.tabs.filter(useMenu().has)
  const isTab = (key: string) => tabs.some(({ id }) => id === key)
  const tab = isTab(wanted) ? wanted : 'home'

  const show = async (place: Place) => {
    const { key } = place
    const entry = find(key)
    if (!entry && key !== 'home') return
    if (entry) shop.features.noteUse(drawerSwitchId(kind, menus, entry) ?? `${kind}.tab_${key}`)
    if (entry?.run) return runEntry(entry, shop)
    if (pages.list.get().length > 0 && !(await pages.closeAll())) return
    if (!entry?.screen || isTab(key)) return setTab(key)
    setOpened(key)
    await pages.open(<LoadedScreen load={entry.screen} props={entryProps(place)} />)
    setOpened((current) => (current === key ? undefined : current))
  }
  useRegistered(shells, { isOn, show, showOff: () => pages.open(<ToolOffPage />) }, { alsoCovered: true })
  useBackRequest(() => show({ key: 'home' }), { enabled: tab !== 'home' })
  useEntryKeys(Object.values(menus.entries))

  return { tab, tabs, pages, covered, marked: (covered && opened) || tab }
}

/** The entries of the account's kind and of its add-on modules, by id. */
function useEntries() {
  const shop = useShopController()
  const kind = useShop(kindOf)
  const features = useShop((shop) => shop.features)
  const editions = useEditions()
  const { has } = useMenu()
  const find = (key: string) => findEntry(editions, kind, features, key)
  // an add-on module has switches of its own, so its row works although the kind's own is off
  const isInDrawer = (key: string) =>
    drawerMenu(editions, kind, features, shop).some(({ commands }) => commands.some(({ id }) => id === key))
  const isOn = (key: string) => {
    const entry = find(key)
    return !entry || has(entry) || isInDrawer(key)
  }
  return { find, isOn }
}
