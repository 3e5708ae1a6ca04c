/*
 * Merges the general store's menu entries with the mobile shop's own into one table, then arranges
 * that table into the shop's tiles, side menu, own section and shortcuts. Layout lists refer to
 * entries by key, so an entry changed in its own module changes wherever it is listed. Where a
 * place needs another label, sub-line or mark, it takes a spread copy, which leaves the shared
 * entry as it was.
 */
import { storeMenus } from '#editions/generalStore/menus.ts'
import type { ShopMenus } from '#shell/menu/ShopMenus.ts'
import { dayEntries } from './closing/menu.ts'
import { installmentEntries } from './installments/menu.ts'
import { repairEntries } from './repairs/menu.ts'
import { mobileSaleShortcuts, saleEntries } from './sale/menu.ts'
import { stockEntries } from './stock/menu.ts'

/**
 * Later spreads win: an entry of the mobile modules replaces a store entry with the same key, so
 * the store's entries have to come first.
 */
const entries = {
  ...storeMenus.entries,
  ...saleEntries,
  ...stockEntries,
  ...repairEntries,
  ...installmentEntries,
  ...dayEntries,
}

/**
 * The store's menus are the base, and the keys below replace theirs whole, without a deep merge.
 * That is why `more` and the store's shortcuts are handed on by name.
 */
export const mobileMenus: ShopMenus = {
  ...storeMenus,
  entries,
  newSale: { ...entries.mobileSale, label: 'Naya Bill' },
  tiles: {
    quickActions: [
      entries.mobileSale,
      entries.newPhone,
      entries.usedPhone,
      entries.accessories,
      { ...entries.repairJobs, label: 'Repairing' },
      entries.services,
      entries.imeiSearch,
      entries.warranty,
      entries.mobileLoad,
      entries.installments,
      entries.parties,
      { ...entries.expenses, sub: 'new' },
      entries.profitLoss,
    ],
    overview: [
      entries.salesList,
      entries.dueList,
      { ...entries.purchases, label: 'Purchase List' },
      entries.repairJobs,
      entries.mobileReports,
      entries.imeiStock,
    ],
    more: storeMenus.tiles.more,
  },
  sideMenu: [
    entries.mobileSale,
    entries.counter,
    entries.imeiStock,
    entries.repairJobs,
    { ...entries.services, label: 'Services' },
    entries.installments,
    entries.products,
    entries.customers,
    entries.suppliers,
    entries.reports,
    entries.settings,
  ],
  ownSection: {
    title: 'Mobile Shop',
    rows: [
      { ...entries.mobileSale, label: 'Mobile Sale (IMEI)' },
      { ...entries.imeiStock, label: 'Mobiles (IMEI Stock)' },
      entries.imeiSearch,
      { ...entries.repairJobs, isNew: true },
      { ...entries.services, label: 'Services (Windows / Software)' },
      entries.warranty,
      entries.mobileLoad,
      { ...entries.usedPhone, label: 'Purana Phone Khareedein' },
      { ...entries.installments, label: 'Qist (Installments)' },
      { ...entries.mobileReports, isNew: true },
      entries.phonePurchase,
      entries.imeiCount,
      entries.phoneImport,
      entries.imeiBlockList,
      entries.mobileClosing,
      entries.moreMobileReports,
      entries.mobileSettings,
    ],
    shortcuts: [mobileSaleShortcuts],
  },
  shortcuts: [mobileSaleShortcuts, ...storeMenus.shortcuts],
}
