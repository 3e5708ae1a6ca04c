import { say } from '#core/formats/say.ts'
import { screenRegistry, useRegistered } from '../frame/screenRegistry.ts'
import { kitServices, usePreference } from '../kitServices.ts'

/** Something a key does, whose key the user can change. */
export interface ShortcutAction<Id extends string = string> {
  /** the user's own key is stored under it, so it never changes */
  id: Id
  label: string
  /** the label in a kind that offers English, where it differs */
  english?: string
  /** the combination until the user changes it, such as "Ctrl+S"; empty for none */
  keys: string
}

/** The shortcuts of one screen. No two of them have the same key. */
export interface ShortcutMenu<Id extends string = string> {
  title: string
  subtitle: string
  actions: readonly ShortcutAction<Id>[]
  /** These belong to the shell. Its menus work at the same time, so they share no key either. */
  inShell?: boolean
}

/**
 * Declares the shortcuts of a screen, in the `menu.ts` beside it.
 *
 *     export const formShortcuts = shortcutMenu('Forms', 'Item aur customer', { 'form.save': ['Save', 'Ctrl+S'] })
 */
export function shortcutMenu<Id extends string>(
  title: string,
  subtitle: string,
  declared: Record<Id, readonly [label: string, keys: string, english?: string]>,
): ShortcutMenu<Id> {
  const ids = Object.keys(declared) as Id[]
  const actions = ids.map((id) => {
    const [label, keys, english] = declared[id]
    return { id, label, keys, english }
  })
  return { title, subtitle, actions }
}

/** What an action is called in this shop; nothing when the shop does not have what it does. */
type ActionName = (action: ShortcutAction, menu: ShortcutMenu) => string | undefined

const lists = screenRegistry<{ menus: readonly ShortcutMenu[]; nameOf?: ActionName }>()

/** A shell hands in the shortcuts of its kind, for the keyboard help and the page where keys are changed. */
export function useShortcutList(menus: readonly ShortcutMenu[], nameOf?: ActionName): void {
  useRegistered(lists, { menus, nameOf }, { alsoCovered: true })
}

/** The shortcuts of the open shell. */
export function listedShortcuts(): ShortcutMenu[] {
  const [list] = lists.innermostFirst()
  return list?.menus.filter((menu) => listedActions(menu).length > 0) ?? []
}

/** The actions of a menu that this shop has, by the names they have here. */
export function listedActions(menu: ShortcutMenu): ShortcutAction[] {
  const nameOf = lists.innermostFirst()[0]?.nameOf
  return menu.actions.flatMap((action) => {
    const named = { ...action, label: say(action.english ?? action.label, action.label) }
    const label = nameOf ? nameOf(named, menu) : named.label
    return label === undefined ? [] : { ...named, label }
  })
}

/** The preference for moving through forms and lists by Enter and arrows. */
export const NAVIGATION = 'kb_nav_v1'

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

/** The combination that runs an action at the moment, empty when it has none. */
export function shortcutLabel<Id extends string>(menu: ShortcutMenu<Id>, id: NoInfer<Id>): string {
  const own = shortcutOverrides()
  return Object.hasOwn(own, id) ? own[id]! : defaultKeys(menu, id)
}

const defaultKeys = (menu: ShortcutMenu, id: string) => menu.actions.find((action) => action.id === id)?.keys ?? ''

/** `shortcutLabel` for components: they follow what the user changes. */
export function useShortcutLabels<Id extends string>(menu: ShortcutMenu<Id>): (id: Id) => string {
  usePreference(PREFERENCE)
  return (id) => shortcutLabel(menu, id)
}

export function isOverridden(id: string): boolean {
  return Object.hasOwn(shortcutOverrides(), id)
}

/** The menus whose keys work together with this one's, itself included. */
function menusInReach(menu: ShortcutMenu): readonly ShortcutMenu[] {
  const listed = lists.innermostFirst()[0]?.menus ?? []
  return [menu, ...listed.filter((other) => other !== menu && other.inShell && menu.inShell)]
}

/** The name of another action within reach that has this combination. */
export function shortcutRival(menu: ShortcutMenu, id: string, keys: string): string | undefined {
  if (keys === '') return undefined
  const actions = menusInReach(menu).flatMap((other) =>
    listedActions(other).filter((action) => action.id !== id && shortcutLabel(other, action.id) === keys),
  )
  return actions[0]?.label
}

/** Gives an action a combination, or none for the empty text. Returns the name of the action that lost it. */
export function assignShortcut(menu: ShortcutMenu, id: string, keys: string): string | undefined {
  const loser = shortcutRival(menu, id, keys)
  saveShortcutOverrides(withKeys(shortcutOverrides(), menu, id, keys))
  return loser
}

/** Gives all actions of a menu their first keys back. */
export function resetShortcutMenu(menu: ShortcutMenu): void {
  saveShortcutOverrides(menu.actions.reduce((own, { id, keys }) => withKeys(own, menu, id, keys), shortcutOverrides()))
}

/** The user's keys after one action got a combination, which every other action within reach then loses. */
function withKeys(own: ShortcutOverrides, menu: ShortcutMenu, id: string, keys: string): ShortcutOverrides {
  const next = { ...own, [id]: keys }
  for (const action of menusInReach(menu).flatMap(({ actions }) => actions)) {
    if (keys !== '' && action.id !== id && (own[action.id] ?? action.keys) === keys) next[action.id] = ''
  }
  if (keys === defaultKeys(menu, id)) delete next[id]
  return next
}

/** The combinations of a menu with what they do, for a bar of key hints; actions without a key are left out. */
export function menuShortcutPairs(menu: ShortcutMenu): [keys: string, label: string][] {
  const pairs = listedActions(menu).map(({ id, label }): [string, string] => [shortcutLabel(menu, id), label])
  return pairs.filter(([keys]) => keys !== '')
}
