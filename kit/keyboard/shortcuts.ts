import { kitServices, usePreference } from '../kitServices.ts'
import { actionName } from './actionName.ts'
import { type ShortcutAction, shortcutMenus } from './shortcutMenus.ts'

/** The user's own keys by action; an empty text takes the key away. Only what differs from the default is kept. */
type ShortcutOverrides = Readonly<Record<string, string>>

const PREFERENCE = 'app_keys_v1'

let read: { stored: unknown; own: ShortcutOverrides } = { stored: undefined, own: {} }

function shortcutOverrides(): ShortcutOverrides {
  const stored = kitServices().preferences.get(PREFERENCE)
  if (stored !== read.stored) read = { stored, own: parseKeys(stored) }
  return read.own
}

function parseKeys(stored: unknown): ShortcutOverrides {
  try {
    const kept = Object.entries(JSON.parse(String(stored)) ?? {})
    return Object.fromEntries(kept.filter((entry): entry is [string, string] => typeof entry[1] === 'string'))
  } catch {
    return {}
  }
}

function saveShortcutOverrides(own: ShortcutOverrides): void {
  kitServices().preferences.set(PREFERENCE, JSON.stringify(own))
}

function findShortcutAction(id: string): ShortcutAction | undefined {
  return shortcutMenus.flatMap((menu) => menu.actions).find((action) => action.id === id)
}

/** The combination that runs an action at the moment, empty when it has none. */
export function shortcutLabel(id: string): string {
  const own = shortcutOverrides()
  return Object.hasOwn(own, id) ? own[id]! : (findShortcutAction(id)?.keys ?? '')
}

/** `shortcutLabel` for components: they follow what the user changes. */
export function useShortcutLabels(): (id: string) => string {
  usePreference(PREFERENCE)
  return shortcutLabel
}

export function isOverridden(id: string): boolean {
  return Object.hasOwn(shortcutOverrides(), id)
}

/** Another action of the same menu that has this combination. */
export function shortcutRivals(id: string, keys: string): ShortcutAction[] {
  if (keys === '') return []
  return shortcutMenus
    .filter((menu) => menu.actions.some((action) => action.id === id))
    .flatMap((menu) => menu.actions)
    .filter((action) => action.id !== id && shortcutLabel(action.id) === keys)
}

/** Gives an action a combination, or none for the empty text. Answers the label of the action that lost it. */
export function assignShortcut(id: string, keys: string): string | undefined {
  const own = { ...shortcutOverrides() }
  const rivals = shortcutRivals(id, keys)
  for (const rival of rivals) own[rival.id] = ''
  if (keys === (findShortcutAction(id)?.keys ?? '')) delete own[id]
  else own[id] = keys
  saveShortcutOverrides(own)
  return rivals.map(actionName).findLast(Boolean)
}

export function resetShortcutMenu(menuId: string): void {
  const menu = shortcutMenus.find((candidate) => candidate.id === menuId)
  const ids = new Set(menu?.actions.map((action) => action.id))
  saveShortcutOverrides(Object.fromEntries(Object.entries(shortcutOverrides()).filter(([id]) => !ids.has(id))))
}

/** The combinations of a menu with what they do, for a bar of key hints; actions without a key are left out. */
export function menuShortcutPairs(menuId: string): [keys: string, label: string][] {
  const menu = shortcutMenus.find((candidate) => candidate.id === menuId)
  return shortcutPairs(menu?.actions ?? [])
}

export function shortcutPairs(actions: readonly ShortcutAction[]): [keys: string, label: string][] {
  const pairs = actions.map(({ id, label }): [string, string] => [shortcutLabel(id), label])
  return pairs.filter(([keys]) => keys !== '')
}
