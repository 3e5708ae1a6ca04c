import { useMemo } from 'react'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { useEdition } from '../Edition.ts'
import { createMenu, type Menu } from './createMenu.ts'

/** The menu of the account that is signed in. */
export function useMenu(): Menu {
  const { entries } = useEdition()
  const kind = useShop(kindOf)
  const features = useShop((shop) => shop.features)
  return useMemo(() => createMenu(entries, kind, features), [entries, kind, features])
}
