import { useShop } from '#core/shop/useShop.ts'
import type { Command } from '#kit/command.ts'
import { openTab } from '#kit/shells/openTab.ts'
import { uiText } from '#kit/texts/uiText.ts'
import { type MenuEntry, openEntry, withTitle } from '../menu/MenuEntry.ts'
import { useMenu, useShopMenus } from '../menu/useMenu.ts'
import type { ShellNavigation } from './useShellNavigation.tsx'

export const openHome = (): void => openTab('home')

/** The tabs beside the main button: home, and all others but the counter, which is that button. */
export function usePlaces({ tabs }: ShellNavigation): Command[] {
  const language = useShop(({ prefs }) => prefs.language)
  const { counter } = useShopMenus().entries
  const places = tabs
    .filter(({ id }) => id !== counter.id)
    .map((tab) => ({ id: tab.id, icon: tab.icon, label: withTitle(tab, language).label, open: () => openEntry(tab) }))
  return [{ id: 'home', icon: 'home', label: uiText('home', language), open: openHome }, ...places]
}

/** The raised button of the phone's bar and of the rail: the counter with its cart, unless the kind has another. */
export function useCounterButton(): Command | undefined {
  const { centreButton, entries } = useShopMenus()
  const lines = useShop(({ cart }) => cart.lines.length)
  const language = useShop(({ prefs }) => prefs.language)
  const button = useButton(centreButton ?? { ...entries.counter, label: uiText('counter_short', language) })
  return button && { ...button, badge: centreButton ? undefined : lines }
}

/** The button for a new sale, or for the kind's equivalent. */
export const useNewSale = (): Command | undefined => useButton(useShopMenus().newSale)

/** A button keeps its short label, whatever name the server gives the entry. */
function useButton(entry: MenuEntry): Command | undefined {
  const open = useMenu().opener(entry)
  return open && { id: entry.id, icon: entry.icon, label: entry.label, open }
}
