import { createContext, use, useEffect, useMemo, useRef } from 'react'
import { kindOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { useFixedKeys } from '#kit/shortcuts/useShortcuts.ts'
import { useEdition } from '../Edition.ts'
import { createMenu, drawerSwitchId, type Menu, switchId } from './createMenu.ts'
import type { MenuEntry } from './MenuEntry.ts'
import type { ShopMenus } from './ShopMenus.ts'

/** Whether the user at work has a right. Kinds without staff allow everything. */
export const RightsContext = createContext<((right: string) => boolean) | undefined>(undefined)

/** The layouts of the account's kind, for the screens of the general shell. */
export function useShopMenus(): ShopMenus {
  const kind = useShop(kindOf)
  const { menus } = useEdition()
  if (!menus) throw new Error(`The kind ${kind} has no menus for the general shell`)
  return menus
}

/** The menu of the account that is signed in, in the general shell and in a kind's own. */
export function useMenu(): Menu {
  const shop = useShopController()
  const kind = useShop(kindOf)
  const features = useShop((shop) => shop.features)
  const { menus } = useEdition()
  const hasRight = use(RightsContext)
  return useMemo(() => {
    const switchOf = (entry: MenuEntry) => (menus ? drawerSwitchId(kind, menus, entry) : switchId(kind, entry))
    return createMenu({ features, switchOf, links: menus?.entries, hasRight, shop })
  }, [shop, menus, kind, features, hasRight])
}

/** Lets the fixed keys of these entries open them. */
export function useEntryKeys(entries: readonly MenuEntry[]): void {
  const commands = useMenu().commands(entries.filter((entry) => entry.key))
  useFixedKeys(Object.fromEntries(commands.map(({ key, open }) => [key, open])))
}

/**
 * For a list that an entry opened with a `recordId`: opens that record over it, once. A plain effect would run again
 * whenever the list comes back into view, and the user could never leave the record.
 */
export function useOpenedRecord(recordId: string | undefined, open: (id: string) => unknown): void {
  const opened = useRef<string>(undefined)
  useEffect(() => {
    if (!recordId || opened.current === recordId) return
    opened.current = recordId
    open(recordId)
  })
}
