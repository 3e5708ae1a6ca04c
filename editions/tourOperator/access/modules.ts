/** Every module with its place in the side menu, in the menu's order. */
export const modules = {
  dashboard: { section: '', icon: 'dashboard', label: 'Dashboard' },
  quick: { section: '', icon: 'quick', label: 'Quick Actions' },

  mutamers: { section: 'Umrah & Hajj', icon: 'pilgrims', label: 'Mutamers (Pilgrims)' },
  groups: { section: 'Umrah & Hajj', icon: 'groups', label: 'Tour Groups' },
  vouchers: { section: 'Umrah & Hajj', icon: 'voucher', label: 'Hotel Vouchers' },
  packages: { section: 'Umrah & Hajj', icon: 'caravo', label: 'Packages' },

  tickets: { section: 'Ticketing', icon: 'ticket', label: 'Flight Tickets' },
  refunds: { section: 'Ticketing', icon: 'return', label: 'Refunds & Reissue' },
  flights: { section: 'Ticketing', icon: 'flights', label: 'Flight Search' },
  pnrblocks: { section: 'Ticketing', icon: 'seats', label: 'PNR / Seat Blocks' },
  bin: { section: 'Ticketing', icon: 'trash', label: 'Recycle Bin' },

  agents: { section: 'Parties', icon: 'agents', label: 'Agents' },
  customers: { section: 'Parties', icon: 'customers', label: 'Customers' },
  clients: { section: 'Parties', icon: 'parties', label: 'Clients' },
  suppliers: { section: 'Parties', icon: 'suppliers', label: 'Suppliers & FAM' },
  payments: { section: 'Parties', icon: 'payments', label: 'Payments (RV / PV)' },

  invoices: { section: 'Invoices & Bookings', icon: 'invoice', label: 'Invoices' },
  inv_ticket: { section: 'Invoices & Bookings', icon: 'sales_list', label: 'Ticket Invoices' },
  inv_visa: { section: 'Invoices & Bookings', icon: 'passport', label: 'Visa Invoices' },
  inv_transport: { section: 'Invoices & Bookings', icon: 'transport', label: 'Transport Invoices' },
  inv_general: { section: 'Invoices & Bookings', icon: 'quotation', label: 'General Invoices' },
  pkgentry: { section: 'Invoices & Bookings', icon: 'package_entry', label: 'Package Entry' },
  hbookings: { section: 'Invoices & Bookings', icon: 'hotel', label: 'Hotel Bookings' },
  vt: { section: 'Invoices & Bookings', icon: 'visa', label: 'Visa & Transport' },

  inventory: { section: 'Inventory', icon: 'stocks', label: 'Inventory (Stock)' },
  pos: { section: 'Inventory', icon: 'sale', label: 'POS Sale' },

  ledger: { section: 'Accounts', icon: 'ledger', label: 'Financial Ledger' },
  entryv: { section: 'Accounts', icon: 'journal', label: 'Entry Vouchers' },
  coa: { section: 'Accounts', icon: 'chart_accounts', label: 'Chart of Accounts' },
  expenses: { section: 'Accounts', icon: 'expense', label: 'Office Expenses' },
  currency: { section: 'Accounts', icon: 'currency', label: 'Currency Exchange' },
  reports: { section: 'Accounts', icon: 'reports', label: 'Reports' },
  oldreports: { section: 'Accounts', icon: 'profit', label: 'Profit & Loss' },

  social: { section: 'Tools', icon: 'social', label: 'Social Media Post' },
  booking: { section: 'Tools', icon: 'web', label: 'Booking Dashboard' },
  google: { section: 'Tools', icon: 'imei_search', label: 'Google' },

  users: { section: 'Admin', icon: 'staff', label: 'Admin Panel' },
  activity: { section: 'Admin', icon: 'log', label: 'Activity Log' },
  settings: { section: 'Admin', icon: 'settings', label: 'Settings' },
}

/**
 * Follows the keys above, so a new entry widens the type at once. If the new module is not also a
 * permission module, `sharedRights` in `routes.ts` stops compiling until it names the one whose
 * rights apply, as "pos" does with "inventory".
 */
export type Module = keyof typeof modules

/**
 * In the order written above, because JavaScript keeps text keys in the order of insertion; a key
 * that looks like a whole number would jump to the front. The cast is needed because `Object.keys`
 * is typed as `string[]`.
 */
export const allModules = Object.keys(modules) as Module[]

/**
 * Narrows a plain text to a `Module`. `Object.hasOwn` looks only at the entries themselves, where
 * `in` would also accept inherited names such as "toString". The match is exact: "Tickets" and an
 * empty text are refused, and so is "webtools", which is a permission module but no page. It says
 * nothing about switches or rights; `isModuleVisible` in `routes.ts` decides those.
 */
export const isModule = (word: string): word is Module => Object.hasOwn(modules, word)

/** The path that stands over a module's title. */
export const tourBreadcrumb = (module: Module): string =>
  `${modules[module].section || 'Caravo'} / ${modules[module].label}`
