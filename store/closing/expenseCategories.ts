/*
 * Holds the fixed list of expense kinds with their icons, and finds the icon that belongs to a
 * category's name.
 */
import type { IconKey } from '../../kit/icons/IconKey.ts'

/** What a shop spends money on besides its goods. */
export const expenseCategories: readonly { name: string; icon: IconKey }[] = [
  { name: 'General', icon: 'expense' },
  { name: 'Bijli / Gas', icon: 'bill' },
  { name: 'Kiraya', icon: 'store' },
  { name: 'Tankhwah', icon: 'salary' },
  { name: 'Chai / Khana', icon: 'food' },
  { name: 'Petrol / Safar', icon: 'fuel' },
  { name: 'Marammat', icon: 'repair' },
]

/**
 * The name must match exactly, capitals included: 'Kiraya' gives 'store', while 'kiraya' falls
 * back to 'expense'.
 */
export const expenseIcon = (category: string): IconKey =>
  expenseCategories.find(({ name }) => name === category)?.icon ?? 'expense'
