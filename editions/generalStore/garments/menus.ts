import type { ShopMenus } from '#shell/menu/ShopMenus.ts'
import { generalMenus, storeMenus } from '../menus.ts'
import { garmentsEntries } from './menu.ts'

const entries = { ...storeMenus.entries, ...garmentsEntries }

export const garmentsMenus: ShopMenus = {
  ...generalMenus,
  entries,
  tiles: {
    quickActions: [
      entries.counter,
      { ...entries.newPurchase, label: 'Purchase', isNew: false },
      entries.articles,
      entries.newArticle,
      entries.exchange,
      entries.offers,
      entries.creditNotes,
      entries.priceTags,
      entries.parties,
      { ...entries.expenses, sub: 'new' },
      entries.stock,
      entries.ledger,
      entries.profitLoss,
    ],
    overview: [
      entries.salesList,
      entries.dueList,
      { ...entries.purchases, label: 'Purchase List' },
      entries.garmentsReports,
      entries.returnPolicy,
      entries.reports,
    ],
    more: storeMenus.tiles.more,
  },
  sideMenu: [
    entries.counter,
    entries.products,
    entries.sizeColorStock,
    entries.exchange,
    { ...entries.offers, label: 'Offers' },
    entries.customers,
    entries.suppliers,
    entries.priceTags,
    entries.reports,
    entries.settings,
  ],
  ownSection: {
    title: 'Garments',
    rows: [
      { ...entries.articles, label: 'Articles (Size / Color)' },
      entries.newArticle,
      { ...entries.exchange, label: 'Exchange / Return' },
      { ...entries.offers, label: 'Sale / Offers', isNew: false },
      { ...entries.creditNotes, label: 'Credit Notes / Voucher' },
      entries.returnPolicy,
      entries.garmentsReports,
      entries.newPurchase,
      { ...entries.purchases, label: 'Purchase Bills / Wapsi', isNew: true },
      entries.dayClosing,
      entries.udhaarReminders,
      entries.stockCount,
      entries.articleImport,
      { ...entries.bulkRates, isNew: true },
      { ...entries.storeReports, label: 'Salesman / Supplier / Udhaar Reports', switch: 'store_reports' },
    ],
  },
}
