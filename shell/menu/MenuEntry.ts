import type { ComponentType } from 'react'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { layers } from '#kit/overlays/layers.ts'
import { openTab, type Place } from '#kit/shells/openTab.ts'
import type { UiTextKey } from '#kit/texts/texts.ts'
import { uiText } from '#kit/texts/uiText.ts'

/** What an entry's screen is told by `openEntry`: the part to show, and the record to open with. */
export interface EntryProps {
  sub?: string
  recordId?: string
}

export const entryProps = ({ sub, id }: Place): EntryProps => ({ ...(sub && { sub }), ...(id && { recordId: id }) })

/** Something the menus lead to. It has either a `screen` or a `run`. */
export interface MenuEntry {
  id: string
  icon: IconKey
  label: string
  /** the heading of its page in the user's language; tabs and side menu show it in place of the label */
  title?: UiTextKey
  /** The server switches the entry off, or renames it, by `<kind>.<switch>`. The id when left out. */
  switch?: string
  /** what a user must be allowed to do, in kinds that have staff */
  right?: string
  /** a fixed combination that opens it from everywhere, such as `Alt+P` */
  key?: string
  isNew?: boolean
  /** the part of its page that it opens, where nobody names another */
  sub?: string
  /** whether the shop's own settings offer it; asked whenever a menu is drawn */
  when?: (shop: ShopController) => boolean
  /** a page of its own, loaded when it is first opened */
  screen?: () => Promise<ComponentType<EntryProps> | ComponentType>
  /** work done over the page in use, such as a dialog */
  run?: (shop: ShopController) => unknown
}

/**
 * Declares the entries of a subject, in its `menu.ts`. The names become the ids.
 *
 *     export const khataEntries = menuEntries({
 *       customers: {
 *         icon: 'customers',
 *         label: 'Customers',
 *         screen: async () => (await import('./CustomersScreen.tsx')).CustomersScreen,
 *       },
 *     })
 */
export function menuEntries<Id extends string>(declared: Record<Id, Omit<MenuEntry, 'id'>>): Record<Id, MenuEntry> {
  const entries = Object.entries<Omit<MenuEntry, 'id'>>(declared).map(([id, entry]) => [id, { ...entry, id }])
  return Object.fromEntries(entries)
}

/** The entry as tabs and side menu name it. */
export const withTitle = (entry: MenuEntry, language: string): MenuEntry =>
  entry.title ? { ...entry, label: uiText(entry.title, language) } : entry

/** The entries whose dialog is still loading. */
const opening = new Set<string>()

/** Does the work of an entry without a screen. Until its dialog is there, pressing it again does nothing. */
export async function runEntry({ id, run }: MenuEntry, shop: ShopController): Promise<void> {
  if (opening.has(id)) return
  opening.add(id)
  const stopWatching = layers.subscribe(() => opening.delete(id))
  try {
    await run?.(shop)
  } finally {
    stopWatching()
    opening.delete(id)
  }
}

/** Leads to an entry from anywhere, if its switch is on and the user may open it. */
export const openEntry = (entry: MenuEntry, { sub = entry.sub, recordId }: EntryProps = {}): void =>
  openTab(entry.id, sub, recordId)
