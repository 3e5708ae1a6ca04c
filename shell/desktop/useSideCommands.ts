/*
 * Builds the side menu from the entries set for the shop's kind. The entries get their labels
 * first, then the menu turns them into commands, and the dashboard row is put in front separately.
 */
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import type { Command } from '../../kit/command.ts'
import { openTab } from '../../kit/shells/openTab.ts'
import { uiText } from '../../kit/texts/uiText.ts'
import { tabTitle } from '../main/tabs.ts'
import { desktopMenuEntries } from '../menu/desktopMenuEntries.ts'
import { useMenu } from '../menu/useMenu.ts'

/** The rows of the side menu, the dashboard first. */
export function useSideCommands(): Command[] {
  const kind = useShop(kindOf)
  const language = useShop(({ prefs }) => prefs.language)
  const menu = useMenu()
  // An entry's own label wins, and the tab's title in the user's language fills in where there is
  // none.
  const places = desktopMenuEntries(kind).map((place) => ({
    ...place,
    label: place.label ?? tabTitle(place.id, language),
  }))
  const dashboard = { id: 'home', icon: 'dashboard', label: uiText('dashboard', language), open: () => openTab('home') }
  return [dashboard, ...menu.commands(places)]
}
