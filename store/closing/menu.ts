/*
 * Two menu entries, for expenses and the day's closing, whose screens are imported only when
 * `screen` is called.
 */
import type { MenuEntry } from '../../shell/menu/MenuEntry.ts'

export const closingMenu: readonly MenuEntry[] = [
  {
    id: 'expenses',
    icon: 'expense',
    label: 'Expenses',
    screen: async () => (await import('./ExpensesScreen.tsx')).ExpensesScreen,
  },
  {
    id: 'dayClosing',
    icon: 'closing',
    label: 'Day Closing',
    screen: async () => (await import('./DayClosingScreen.tsx')).DayClosingScreen,
  },
]
