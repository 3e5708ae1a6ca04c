/*
 * Counts the held bills for a component, read through `useShop`.
 */
import { heldBills } from '../../core/shop/heldBills.ts'
import { useShop } from '../../core/shop/useShop.ts'

export const useHeldCount = (): number => useShop((shop) => heldBills(shop).length)
