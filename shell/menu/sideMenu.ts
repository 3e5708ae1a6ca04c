/*
 * Holds the rows of the desktop side menu for the business kinds. `sideMenu` looks the kind up in
 * `own` and falls back to `store` where that has no list. The lists share row objects, so a change
 * to one of the shared constants shows in each list that names it.
 */
import type { BusinessType } from '../../core/records/businessType.ts'
import type { MenuPlace } from './homeTiles.ts'

/** A row of the desktop view's side menu; those without a label carry the title of their page. */
type SidePlace = Omit<MenuPlace, 'label'> & { label?: string }

/**
 * Rows that stand in more than one list or belong to the general one. They have no label, so the
 * title of their page is shown.
 */
const counter: SidePlace = { id: 'counter', icon: 'sale' }
const products: SidePlace = { id: 'products', icon: 'product' }
const reports: SidePlace = { id: 'reports', icon: 'reports' }
const settings: SidePlace = { id: 'settings', icon: 'settings' }
const customers: SidePlace = { id: 'customers', icon: 'customers' }
const suppliers: SidePlace = { id: 'suppliers', icon: 'suppliers' }

/**
 * The list for a kind without an entry in `own`.
 */
const store: readonly SidePlace[] = [
  counter,
  products,
  { id: 'purchases', icon: 'purchase' },
  { id: 'stock', icon: 'stocks' },
  customers,
  suppliers,
  { id: 'expenses', icon: 'expense' },
  { id: 'dayClosing', icon: 'closing' },
  reports,
  settings,
]

/**
 * A list here replaces `store` as a whole and nothing is merged in. The mobile list, for instance,
 * names neither `purchases` nor `expenses`, so that kind gets no such rows; a row added to `store`
 * must be repeated here to reach these kinds.
 */
const own: Partial<Record<BusinessType, readonly SidePlace[]>> = {
  easypaisa: [
    { id: 'walletSale', icon: 'ep_send', label: 'Nayi Entry' },
    { id: 'walletTransactions', icon: 'transactions' },
    { id: 'walletAccounts', icon: 'bank' },
    { id: 'walletUdhaar', icon: 'recovery', label: 'Udhaar' },
    { id: 'walletCharges', icon: 'ep_charges', label: 'Charges Table' },
    { id: 'walletClosing', icon: 'closing', label: 'Daily Closing' },
    { id: 'walletLedger', icon: 'ledger', label: 'Ledger' },
    { id: 'walletReports', icon: 'reports', label: 'Reports' },
    settings,
  ],
  mobile: [
    { id: 'mobileSale', icon: 'phone', label: 'Mobile Sale' },
    counter,
    { id: 'imeiStock', icon: 'stocks', label: 'IMEI Stock' },
    { id: 'repairJobs', icon: 'repair', label: 'Repair Jobs' },
    { id: 'services', icon: 'service', label: 'Services' },
    { id: 'installments', icon: 'due_list', label: 'Qist' },
    products,
    customers,
    suppliers,
    reports,
    settings,
  ],
  garments: [
    counter,
    products,
    { id: 'sizeColorStock', icon: 'size', label: 'Size / Color Stock' },
    { id: 'exchange', icon: 'return', label: 'Exchange' },
    { id: 'offers', icon: 'discount', label: 'Offers' },
    customers,
    suppliers,
    { id: 'priceTags', icon: 'barcode', label: 'Price Tags' },
    reports,
    settings,
  ],
}

/** The side menu of a kind, after its dashboard. */
export const sideMenu = (kind: BusinessType): readonly SidePlace[] => own[kind] ?? store
