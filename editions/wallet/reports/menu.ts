import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const reportEntries = menuEntries({
  walletClosing: {
    icon: 'closing',
    label: 'Daily Closing',
    switch: 'closing',
    screen: async () => (await import('../closing/WalletDailyClosingScreen.tsx')).WalletDailyClosingScreen,
  },
  walletProfit: {
    icon: 'profit',
    label: 'Munafa Report',
    switch: 'profit',
    screen: async () => (await import('./WalletReportScreen.tsx')).WalletProfitReportScreen,
  },
  walletReports: {
    icon: 'reports',
    label: 'Reports',
    switch: 'reports',
    screen: async () => (await import('./WalletReportScreen.tsx')).WalletReportScreen,
  },
  walletBackup: {
    icon: 'backup',
    label: 'Backup',
    run: async (shop) => (await import('./walletExports.ts')).exportWalletBackup(shop),
  },
})
