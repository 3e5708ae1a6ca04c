import { useMemo } from 'react'
import type { Command } from '../command.ts'
import { type ShortcutAction, type ShortcutMenu, shortcutLabel, useShortcutLabels } from './shortcuts.ts'
import { useFixedKeys, useShortcuts } from './useShortcuts.ts'

// The window keeps F5 (reload) and F11 (full screen) for itself.
const tileKeys = ['F1', 'F2', 'F3', 'F4', 'F6', 'F7', 'F8', 'F9', 'F10', 'F12', 'Shift+F1', 'Shift+F2']

/** The keys of the first twelve tiles of a function-key menu, in order. */
export const tileShortcuts: ShortcutMenu<`pc.f${number}`> = {
  title: 'Tiles',
  subtitle: 'Dashboard ke pehle barah tiles',
  actions: tileKeys.map((keys, place) => ({ id: `pc.f${place + 1}`, label: `Tile ${place + 1}`, keys })),
  inShell: true,
}

/** The key of the tile at this place; empty when it has none. */
export const tileKey = (place: number): string => shortcutLabel(tileShortcuts, `pc.f${place + 1}`)

/** A tile's key is listed under the tile's label, and not at all when no tile stands at its place. */
export const tileName = (tiles: readonly Command[], action: ShortcutAction): string | undefined =>
  tiles[tileShortcuts.actions.findIndex(({ id }) => id === action.id)]?.label

/** Alt+1 to Alt+9 open the first nine rows of a menu; returns the rows with their keys to show. */
export function useMenuKeys(commands: readonly Command[], enabled = true): Command[] {
  const keyed = useMemo(
    () => commands.map((command, place) => ({ ...command, key: place < 9 ? `Alt+${place + 1}` : undefined })),
    [commands],
  )
  const keys = Object.fromEntries(keyed.slice(0, 9).map(({ key, open }) => [key, open]))
  useFixedKeys(keys, enabled)
  return keyed
}

/** The function keys open the first twelve tiles; returns the tiles with the keys that the user gave them. */
export function useTileKeys(commands: readonly Command[], enabled = true): Command[] {
  const labelOf = useShortcutLabels(tileShortcuts)
  const opens = tileShortcuts.actions.map(({ id }, place) => [id, commands[place]?.open])
  useShortcuts(tileShortcuts, Object.fromEntries(opens), { enabled })
  return commands.map((command, place) => ({ ...command, key: labelOf(`pc.f${place + 1}`) || undefined }))
}
