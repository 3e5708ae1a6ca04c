/*
 * Holds the fixed table of ticket categories and finds the entry for a key, with a catch-all for
 * unknown keys.
 */
import type { FeatureIconKey, LineIconKey } from '../../kit/icons/IconKey.ts'

interface Category {
  label: string
  icon: LineIconKey | FeatureIconKey
}

/**
 * Kept apart so that it serves both as the last entry and as the fallback.
 */
const other: Category = { label: 'Kuch aur', icon: 'message' }

/** What questions are about, in the order in which they are offered. */
export const supportCategories: Readonly<Record<string, Category>> = {
  bill: { label: 'Bill / Counter', icon: 'sale' },
  print: { label: 'Printer', icon: 'printer' },
  sync: { label: 'Sync / Backup', icon: 'cloud' },
  stock: { label: 'Stock / Products', icon: 'stocks' },
  khata: { label: 'Khata / Hisaab', icon: 'due_list' },
  account: { label: 'Login / Account', icon: 'user' },
  idea: { label: 'Naya feature', icon: 'animation' },
  other,
}

/**
 * `hasOwn` keeps inherited names such as "toString" from passing as categories.
 */
export const categoryOf = (key: string): Category =>
  Object.hasOwn(supportCategories, key) ? supportCategories[key] : other
