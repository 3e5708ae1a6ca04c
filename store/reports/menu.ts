/*
 * Declares the report entries of the menu as plain data; none of them names a screen to load.
 */
import { menuEntries } from '../../shell/menu/MenuEntry.ts'

export const reportEntries = menuEntries({
  reports: { icon: 'reports', label: 'Reports', title: 'reports' },
  storeReports: { icon: 'reports', label: 'Store Reports', switch: 'reports', isNew: true },
  profitLoss: { icon: 'profit', label: 'Loss/Profit', switch: 'pl' },
  topSelling: { icon: 'top', label: 'Top Selling', switch: 'top' },
})
