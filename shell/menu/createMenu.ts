import type { FeatureSwitches } from '#core/account/FeatureSwitches.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Command } from '#kit/command.ts'
import { type EntryProps, type MenuEntry, openEntry } from './MenuEntry.ts'
import type { EntryLink, ShellLink, ShopMenus } from './ShopMenus.ts'

/** The entries as one account and its user have them. */
export interface Menu {
  /** The entry is switched on, and the user has its right. */
  has(entry: EntryLink): boolean
  /** The entry that a link leads to in this shop, if any. */
  target(link: EntryLink): MenuEntry | undefined
  /** What a press on a figure does: it leads to the entry, or nowhere when the shop does not have it. */
  opener(entry: EntryLink, props?: EntryProps): (() => void) | undefined
  /** These entries as commands, without those that the shop does not have. */
  commands(entries: readonly MenuEntry[]): Command[]
}

interface Options {
  features: FeatureSwitches
  /** an entry without a switch is always on, by its own name */
  switchOf: (entry: MenuEntry) => string | undefined
  links?: ShopMenus['entries']
  hasRight?: (right: string) => boolean
  /** for the entries that depend on the shop's settings */
  shop?: ShopController
}

/** Short and expiring goods lead to the products, which can be filtered by both, when they have no list of their own. */
const fallbacks: Partial<Record<string, ShellLink>> = { reorder: 'products', expiry: 'products' }

export function createMenu({ features, links, hasRight = () => true, shop, ...options }: Options): Menu {
  const switchOf = (entry: MenuEntry) => options.switchOf(entry) ?? ''
  const isAvailable = (entry: MenuEntry) => {
    if (shop && entry.when?.(shop) === false) return false
    return features.isOn(switchOf(entry)) && (!entry.right || hasRight(entry.right))
  }
  const find = (wanted: EntryLink | undefined) => {
    const entry = typeof wanted === 'string' ? links?.[wanted] : wanted
    return entry && isAvailable(entry) ? entry : undefined
  }
  const target = (link: EntryLink) => find(link) ?? find(fallbacks[typeof link === 'string' ? link : link.id])
  const commandOf = (entry: MenuEntry): Command => {
    const { id, icon, isNew, key } = entry
    const name = features.labelFor(switchOf(entry), entry.label)
    const label = id === 'support' && features.unreadReplies > 0 ? `${name} (${features.unreadReplies})` : name
    return { id, icon, label, isNew, key, open: () => openEntry(entry) }
  }
  return {
    has: (wanted) => find(wanted) !== undefined,
    target,
    opener: (link, props) => {
      const entry = target(link)
      return entry && (() => openEntry(entry, props))
    },
    commands: (entries) => entries.filter(isAvailable).map(commandOf),
  }
}

/** The name by which the server switches an entry of this kind, or of this add-on module. */
export const switchId = (module: string, entry: MenuEntry): string => `${module}.${entry.switch ?? entry.id}`

/** In the general shell an entry has the switch of its row in the kind's drawer, and none without such a row. */
export function drawerSwitchId(kind: string, menus: ShopMenus, { id }: MenuEntry): string | undefined {
  const rows = [menus.ownSection, menus.commonSection].flatMap((section) => section?.rows ?? [])
  const row = rows.find((candidate) => candidate.id === id)
  return row && switchId(kind, row)
}
