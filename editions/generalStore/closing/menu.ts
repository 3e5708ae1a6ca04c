import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const closingEntries = menuEntries({
  expenses: {
    icon: 'expense',
    label: 'Expense',
    title: 'expenses',
    switch: 'expense',
    screen: async () => (await import('./ExpensesScreen.tsx')).ExpensesScreen,
  },
  dayClosing: {
    icon: 'closing',
    label: 'Daily Closing (galla)',
    title: 'day_closing',
    switch: 'closing',
    isNew: true,
    screen: async () => (await import('./ClosingPage.tsx')).ClosingPage,
  },
})
