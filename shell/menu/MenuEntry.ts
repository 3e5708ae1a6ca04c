import type { ComponentType } from 'react'
import type { ShopController } from '../../core/shop/ShopController.ts'
import type { IconKey } from '../../kit/icons/IconKey.ts'
import type { EntryId } from './EntryId.ts'

interface Named {
  id: EntryId
  icon: IconKey
  /** as tiles, side menu and search show it; where a menu uses other words, the shell has them */
  label: string
}

/** What opens a page of its own. Its code is loaded when it is first opened. */
interface ScreenEntry extends Named {
  screen: () => Promise<ComponentType>
}

/** What does its work over the page in use, such as a dialog. */
interface ActionEntry extends Named {
  run: (shop: ShopController) => unknown
}

/**
 * Something the menus lead to. Each area of the shop hands in its own from a file `menu.ts`, and `web/main.tsx` gathers them:
 *
 *     export const khataMenu: readonly MenuEntry[] = [
 *       {
 *         id: 'customers',
 *         icon: 'customers',
 *         label: 'Customers',
 *         screen: async () => (await import('./CustomersScreen.tsx')).CustomersScreen,
 *       },
 *     ]
 */
export type MenuEntry = ScreenEntry | ActionEntry
