/*
 * Gives `useActionNames` a function that names each action for this shop: a label where the action
 * is there, undefined where it is not. Home tiles are named first, by position; all other ids are
 * judged by their menu.
 */
import { kinds } from '../../core/kinds.ts'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { useActionNames } from '../../kit/keyboard/actionName.ts'
import { tileActions } from '../../kit/keyboard/shortcutMenus.ts'
import { usePageCommands } from '../desktop/usePageCommands.ts'
import { homeTiles } from '../menu/homeTiles.ts'
import { useMenu } from '../menu/useMenu.ts'

/** Lets the lists of keys show what this shop has, its tiles by their names. */
export function useShopKeys(desktop: boolean): void {
  const kind = useShop(kindOf)
  const { has, commands } = useMenu()
  const pages = usePageCommands()
  const tiles = commands(homeTiles(kind, true).quickActions)
  // Keyed by the part of an id before its first dot: `pc.search` asks `pc`. A menu without a row
  // here counts as there.
  const isThere: Record<string, (id: string) => boolean> = {
    pc: (id) => desktop && (id === 'pc.search' || pages.some((page) => page.id === id)),
    counter: () => kinds[kind].hasFullCounter,
    co: () => kinds[kind].hasFullCounter,
    mob: () => has('mobileSale'),
  }
  useActionNames(({ id, label }) => {
    // Tile actions and tiles pair up by index: the third action takes the label of `tiles[2]`, or
    // none if the shop has only two tiles.
    const tile = tileActions.findIndex((action) => action.id === id)
    if (tile >= 0) return desktop ? tiles[tile]?.label : undefined
    const [menu = ''] = id.split('.')
    return (isThere[menu]?.(id) ?? true) ? label : undefined
  })
}
