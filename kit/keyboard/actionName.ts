import { screenRegistry, useRegistered } from '../frame/screenRegistry.ts'
import type { ShortcutAction } from './shortcutMenus.ts'

/** What an action is called in this shop; nothing when the shop does not have what it does. */
type ActionName = (action: ShortcutAction) => string | undefined

const shells = screenRegistry<ActionName>()

/** For the shell: it knows the shop's screens and tiles, also while a page or a dialog covers it. */
export const useActionNames = (nameOf: ActionName): void => useRegistered(shells, nameOf, { alsoCovered: true })

export const actionName: ActionName = (action) => {
  const [nameOf] = shells.innermostFirst()
  return nameOf ? nameOf(action) : action.label
}
