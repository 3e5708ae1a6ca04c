import { useEffect } from 'react'
import { useShopController } from './useShop.ts'

/** For a screen on which papers get their numbers: a new computer has the place of the old one before its first paper. */
export function useNumberPlace(): void {
  const { db } = useShopController()
  useEffect(() => void db.takePlace(), [db])
}
