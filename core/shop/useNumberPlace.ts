import { useEffect } from 'react'
import { useShopController } from './useShop.ts'

/** For a screen on which papers get their numbers: the other devices hear of this one before its first paper. */
export function useNumberPlace(): void {
  const { db } = useShopController()
  useEffect(() => void db.takePlace(), [db])
}
