/*
 * Picks the rows of the desktop view's side menu for a business type. The lookup goes to own first
 * and falls back to store, so a kind without a list of its own still gets a full menu and the
 * result is never undefined. The rows are constant data that say where an entry stands and with
 * which icon, not what it does.
 */
import type { BusinessType } from '../../core/kinds.ts'
import type { MenuPlace } from './homeTiles.ts'

/** A row of the desktop view's side menu; those without a label carry the title of their page. */
type DesktopMenuEntry = Omit<MenuPlace, 'label'> & { label?: string }

/**
 * The six rows from here on stand in several lists, which share the same objects, so a change to
 * one shows in each menu that names it.
 */
const counter: DesktopMenuEntry = { id: 'counter', icon: 'sale' }
const products: DesktopMenuEntry = { id: 'products', icon: 'product' }
const reports: DesktopMenuEntry = { id: 'reports', icon: 'reports' }
const settings: DesktopMenuEntry = { id: 'settings', icon: 'settings' }
const customers: DesktopMenuEntry = { id: 'customers', icon: 'customers' }
const suppliers: DesktopMenuEntry = { id: 'suppliers', icon: 'suppliers' }

/**
 * The fallback: own has no key 'general', for example, so the lookup gives undefined and ?? yields
 * these ten rows.
 */
const store: readonly DesktopMenuEntry[] = [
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
 * A list here replaces store and is not merged with it, so a kind must name again each shared row
 * that it keeps. The easypaisa list keeps only settings, while mobile and garments keep all six.
 */
const own: Partial<Record<BusinessType, readonly DesktopMenuEntry[]>> = {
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
export const desktopMenuEntries = (kind: BusinessType): readonly DesktopMenuEntry[] => own[kind] ?? store
