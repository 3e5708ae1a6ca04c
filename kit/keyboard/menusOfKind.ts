/*
 * Chooses a list of menu ids for a kind of business, then filters the shared table by it and
 * renames the actions, so the menus keep the table's order.
 */
import type { BusinessType } from '../../core/kinds.ts'
import { actionName } from './actionName.ts'
import { type ShortcutAction, type ShortcutMenu, shortcutMenus } from './shortcutMenus.ts'

const ownMenus: Partial<Record<BusinessType, string[]>> = {
  dinaro: ['qd'],
  airvane: [],
  inkvora: ['xk', 'shell'],
  medical: ['md', 'shell'],
  hardware: ['hw', 'shell'],
  autoparts: ['ap', 'shell'],
  caravo: ['tiles'],
}

/** The shortcuts that a business can use, without those of screens that it does not have. */
export function menusOfKind(kind: BusinessType | undefined): ShortcutMenu[] {
  const sale = kind === 'mobile' || kind === 'computer' ? ['mob', 'counter', 'co'] : ['counter', 'co']
  // `??` keeps an empty list: "airvane" gets no menus, while "easypaisa", which has no list of its
  // own, gets pc, tiles and form.
  const ids = (kind && ownMenus[kind]) ?? ['pc', 'tiles', ...(kind === 'easypaisa' ? [] : sale), 'form']
  return shortcutMenus
    .filter((menu) => ids.includes(menu.id))
    .map((menu) => ({ ...menu, actions: menu.actions.flatMap(named) }))
    .filter((menu) => menu.actions.length > 0)
}

function named(action: ShortcutAction): ShortcutAction[] {
  const label = actionName(action)
  return label === undefined ? [] : [{ ...action, label }]
}
