/*
 * Lays the auto-parts menu over the template's entries and names the shortcuts of the counter.
 * Entries that are not mentioned stay as the template has them, and the others keep their
 * remaining properties through a nested spread. The shop's own screens are imported only when they
 * are opened.
 */
import { counterKeys } from '#editions/shopTemplate/counter/counterKeys.ts'
import { openNewSale } from '#editions/shopTemplate/counter/openNewSale.tsx'
import { booksEntries, demoEntry } from '#editions/shopTemplate/menu.ts'
import { menuEntries, openEntry } from '#shell/menu/MenuEntry.ts'
import type { autoPartsData } from './data.ts'
import { ownerOnly, toggleStaffLock } from './staffPin/staffPin.tsx'

/**
 * The template's entries must be spread first, because a later key replaces an earlier one.
 * `items`, for example, keeps the template's screen and changes only its icon and label.
 */
export const entries = menuEntries({
  ...booksEntries,
  dash: {
    ...booksEntries.dash,
    // The dashboard imports `entries` from this module. Loading it on opening, not at the top,
    // keeps the two modules from needing each other while they are first evaluated.
    screen: async () => (await import('./home/AutoPartsDashboard.tsx')).AutoPartsDashboard,
  },
  pur: ownerOnly(booksEntries.pur),
  rep: ownerOnly({
    ...booksEntries.rep,
    screen: async () => (await import('./reports/AutoPartsReportsScreen.tsx')).AutoPartsReportsScreen,
  }),
  set: ownerOnly({
    ...booksEntries.set,
    screen: async () => (await import('./settings/AutoPartsSettingsScreen.tsx')).AutoPartsSettingsScreen,
  }),
  newPurchase: {
    icon: 'purchase',
    label: 'Purchase',
    switch: 'pur',
    run: () => openEntry(booksEntries.pur, { sub: 'new' }),
  },
  scan: { icon: 'scan', label: 'Scan', run: () => openNewSale({ startsWithScan: true }) },
  lock: { icon: 'lock', label: 'Staff lock', run: toggleStaffLock },
  items: { ...booksEntries.items, icon: 'parts', label: 'Parts / Stock' },
  fit: {
    icon: 'autoparts',
    label: 'Gari se Part',
    screen: async () => (await import('./vehicles/VehicleFinderScreen.tsx')).VehicleFinderScreen,
  },
  cust: {
    ...booksEntries.cust,
    label: 'Mechanic / Khata',
    screen: async () => (await import('./khata/AutoPartsKhataScreen.tsx')).AutoPartsKhataScreen,
  },
  del: {
    ...booksEntries.del,
    label: 'Dealer Orders',
    screen: async () => (await import('./orders/DealerOrdersScreen.tsx')).DealerOrdersScreen,
  },
  demo: demoEntry(
    'Al-Madina Autos ki misal: parts, mechanic, dealer, salesman, supplier, quotation aur bills ban jayen ge.',
    (shop) => shop.calls<typeof autoPartsData>('autoparts').seedDemoData(),
  ),
  ret: { ...booksEntries.ret, label: 'Return / Claim' },
})

/**
 * The keys on the left are the template's names for the counter's fields. Each pair holds an id
 * that starts with this kind's prefix 'ap' and the label in the shop's own words, so the
 * template's `site` reads as 'Gari'.
 */
export const counterShortcuts = counterKeys('Auto parts ka counter', {
  search: ['ap.search', 'Part search'],
  party: ['ap.party', 'Customer'],
  rate: ['ap.rate', 'Retail / Mechanic'],
  udhaar: ['ap.udhaar', 'Udhaar'],
  site: ['ap.gari', 'Gari'],
  delivery: ['ap.bilty', 'Bilty / kiraya'],
  salesman: ['ap.salesman', 'Salesman'],
  disc: ['ap.disc', 'Discount'],
  given: ['ap.given', 'Abhi diye'],
  save: ['ap.save', 'Save + Print'],
})
