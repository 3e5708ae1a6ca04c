import { useState } from 'react'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { useBackRequest } from '../../kit/frame/backRequests.ts'
import { createOpenPages, type OpenPages } from '../../kit/frame/openPages.ts'
import { useRegistered } from '../../kit/frame/screenRegistry.ts'
import { useShared } from '../../kit/sharedValue.ts'
import { type Place, shells } from '../../kit/shells/openTab.ts'
import { useEdition } from '../Edition.ts'
import type { Menu } from '../menu/createMenu.ts'
import type { EntryId } from '../menu/EntryId.ts'
import { LoadedScreen } from '../menu/LoadedScreen.tsx'
import { switchIdOf } from '../menu/switchIdOf.ts'
import { type TabId, tabsOf } from './tabs.ts'

export interface ShellNavigation {
  tab: TabId
  tabs: readonly EntryId[]
  pages: OpenPages
  /** a page lies over the tab */
  covered: boolean
  /** the menu row to mark: the entry whose page is open, else the tab */
  marked: TabId
}

/** Where the user is in the general shell. `openTab` leads to any menu entry from everywhere. */
export function useShellNavigation(menu: Menu): ShellNavigation {
  const shop = useShopController()
  const { entries } = useEdition()
  const kind = useShop(kindOf)
  const [pages] = useState(createOpenPages)
  const [wanted, setTab] = useState<TabId>('home')
  const [opened, setOpened] = useState<EntryId>()
  const covered = useShared(pages.list).length > 0
  const tabs = tabsOf(kind).filter((id) => menu.has(id))
  const tab = tabs.some((id) => id === wanted) ? wanted : 'home'

  const go = async ({ key }: Place) => {
    const entry = entries.find(({ id }) => id === key)
    if (!entry && key !== 'home') return
    if (entry) shop.features.noteUse(switchIdOf(kind, entry.id) ?? `${kind}.tab_${entry.id}`)
    if (entry && 'run' in entry) return void entry.run(shop)
    if (pages.list.get().length > 0 && !(await pages.closeAll())) return
    if (!entry || tabs.includes(entry.id)) return setTab(entry?.id ?? 'home')
    setOpened(entry.id)
    await pages.open(<LoadedScreen load={entry.screen} props={{}} />)
    setOpened((current) => (current === entry.id ? undefined : current))
  }
  useRegistered(shells, go, { alsoCovered: true })
  useBackRequest(() => go({ key: 'home' }), { enabled: tab !== 'home' })

  return { tab, tabs, pages, covered, marked: (covered && opened) || tab }
}
