import type { Command } from '#kit/command.ts'
import type { SearchPaletteEntry } from '#kit/shells/openSearchPalette.tsx'
import { shortcutLabel } from '#kit/shortcuts/shortcuts.ts'
import { tileShortcuts } from '#kit/shortcuts/useCommandKeys.ts'

interface Menus {
  /** the side menu, with its keys */
  side: readonly Command[]
  /** the dashboard's tiles */
  tiles: readonly Command[]
  /** further tools of the dashboard */
  more: readonly Command[]
  /** all tools of the drawer */
  drawer: readonly Command[]
}

/** All menu entries as search results, without repeated names. */
export function paletteMenu({ side, tiles, more, drawer }: Menus): SearchPaletteEntry[] {
  const all = [
    ...side.map((command) => entryOf(command, command.key ? `Menu • ${command.key}` : 'Menu')),
    ...tiles.map((command, place) => {
      const action = tileShortcuts.actions[place]
      return entryOf(command, action ? `Dashboard • ${shortcutLabel(tileShortcuts, action.id)}` : 'Dashboard')
    }),
    ...more.map((command) => entryOf(command, 'Dashboard')),
    ...drawer.map((command) => entryOf(command, 'Menu')),
  ]
  const byName = new Map(all.toReversed().map((entry) => [entry.title.toLowerCase(), entry]))
  return all.filter((entry) => byName.get(entry.title.toLowerCase()) === entry)
}

const entryOf = ({ id, icon, label, open }: Command, subtitle: string): SearchPaletteEntry => ({
  texts: [label, id],
  icon,
  title: label,
  subtitle,
  group: 'Kaam',
  open,
})
