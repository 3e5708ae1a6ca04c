import { menuEntries } from '../../shell/menu/MenuEntry.ts'
import { booksEntries } from '../books/menu.ts'

export const entries = menuEntries({
  ...booksEntries,
  dash: { ...booksEntries.dash, screen: async () => (await import('./home/HardwareDashboard.tsx')).HardwareDashboard },
  rep: {
    ...booksEntries.rep,
    screen: async () => (await import('./reports/HardwareReportsScreen.tsx')).HardwareReportsScreen,
  },
  set: {
    ...booksEntries.set,
    screen: async () => (await import('./settings/HardwareSettingsScreen.tsx')).HardwareSettingsScreen,
  },
  items: { ...booksEntries.items, icon: 'bricks' },
  cust: {
    ...booksEntries.cust,
    icon: 'thekedar',
    label: 'Thekedar / Udhaar',
    screen: async () => (await import('./khata/ThekedarKhataScreen.tsx')).ThekedarKhataScreen,
  },
  rate: { icon: 'rate_board', label: 'Aaj ka Rate' },
  shade: { icon: 'paint_shade', label: 'Paint Shade' },
  exp: { icon: 'expense', label: 'Kharche' },
  close: { icon: 'closing', label: 'Day Closing' },
  calc: { icon: 'calculator', label: 'Maal Calculator' },
})
