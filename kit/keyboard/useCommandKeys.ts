import type { Command } from '../command.ts'
import { tileActions } from './shortcutMenus.ts'
import { useShortcutLabels } from './shortcuts.ts'
import { useShortcuts } from './useShortcuts.ts'

/** Alt+1 to Alt+9 open the first nine rows of a menu; answers the rows with their keys to show. */
export function useMenuKeys(commands: readonly Command[], enabled = true): Command[] {
  const keyed = commands.map((command, place) => ({ ...command, key: place < 9 ? `Alt+${place + 1}` : undefined }))
  const keys = Object.fromEntries(keyed.slice(0, 9).map(({ key, open }) => [key, open]))
  useShortcuts({}, { keys, enabled })
  return keyed
}

/** The function keys open the first twelve tiles; answers the tiles with the keys that the user gave them. */
export function useTileKeys(commands: readonly Command[], enabled = true): Command[] {
  const labelOf = useShortcutLabels()
  useShortcuts(Object.fromEntries(tileActions.map(({ id }, place) => [id, commands[place]?.open])), { enabled })
  return commands.map((command, place) => {
    const action = tileActions[place]
    return { ...command, key: (action && labelOf(action.id)) || undefined }
  })
}
