import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const reportEntries = menuEntries({
  reports: {
    icon: 'reports',
    label: 'Reports',
    title: 'reports',
    screen: async () => (await import('./SalesReportView.tsx')).SalesReportView,
  },
  storeReports: {
    icon: 'reports',
    label: 'Store Reports',
    switch: 'reports',
    isNew: true,
    screen: async () => (await import('./StoreReportsScreen.tsx')).StoreReportsScreen,
  },
  profitLoss: {
    icon: 'profit',
    label: 'Loss/Profit',
    switch: 'pl',
    screen: async () => (await import('./ProfitLossScreen.tsx')).ProfitLossScreen,
  },
  topSelling: {
    icon: 'top',
    label: 'Top Selling',
    switch: 'top',
    screen: async () => (await import('./TopSellingScreen.tsx')).TopSellingScreen,
  },
})
