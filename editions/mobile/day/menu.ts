import { menuEntries } from '../../../shell/menu/MenuEntry.ts'

export const dayEntries = menuEntries({
  mobileClosing: { icon: 'closing', label: 'Din Band (galla)', switch: 'closing', isNew: true },
  mobileReports: { icon: 'reports', label: 'Mobile Reports', switch: 'reports' },
  moreMobileReports: { icon: 'reports', label: 'Mazeed Reports', switch: 'more_reports', isNew: true },
})
