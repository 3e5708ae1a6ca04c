import { useShop } from '../../core/shop/useShop.ts'
import type { Command } from '../../kit/command.ts'
import { openTab } from '../../kit/shells/openTab.ts'
import { type TabId, tabIcons, tabTitle } from './tabs.ts'
import type { ShellNavigation } from './useShellNavigation.tsx'

/** The tabs beside the main button: home, and all others but the counter, which is that button. */
export function usePlaces({ tabs }: ShellNavigation): Command[] {
  const language = useShop(({ prefs }) => prefs.language)
  const places: TabId[] = ['home', ...tabs.filter((tab) => tab !== 'counter')]
  return places.map((tab) => ({
    id: tab,
    icon: tabIcons[tab] ?? 'home',
    label: tabTitle(tab, language),
    open: () => openTab(tab),
  }))
}
