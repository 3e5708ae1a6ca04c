import { menuEntries } from '#shell/menu/MenuEntry.ts'
import { mobileExtraFeaturesOn } from '../settings/mobileSettings.ts'

export const dayEntries = menuEntries({
  mobileClosing: {
    icon: 'closing',
    label: 'Din Band (galla)',
    switch: 'closing',
    isNew: true,
    when: mobileExtraFeaturesOn,
    screen: async () => (await import('#editions/generalStore/closing/ClosingPage.tsx')).ClosingPage,
  },
  mobileReports: {
    icon: 'reports',
    label: 'Mobile Reports',
    switch: 'reports',
    screen: async () => (await import('../reports/MobileReportsScreen.tsx')).MobileReportsScreen,
  },
  moreMobileReports: {
    icon: 'reports',
    label: 'Mazeed Reports',
    switch: 'more_reports',
    isNew: true,
    when: mobileExtraFeaturesOn,
    screen: async () => (await import('../reports/ShopAlertsScreen.tsx')).ShopAlertsScreen,
  },
})
