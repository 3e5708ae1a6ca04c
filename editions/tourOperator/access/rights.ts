/** The modules that rights are given for, in the order of the rights matrix. */
export const permissionModules = {
  dashboard: 'Dashboard',
  mutamers: 'Mutamers (Pilgrims)',
  groups: 'Tour Groups',
  packages: 'Packages',
  vouchers: 'Hotel Vouchers',
  tickets: 'Flight Tickets',
  ledger: 'Financial Ledger',
  coa: 'Chart of Accounts',
  expenses: 'Office Expenses',
  suppliers: 'Suppliers & FAM',
  clients: 'Clients',
  currency: 'Currency Exchange',
  reports: 'Reports',
  settings: 'Settings',
  users: 'Admin Panel',
  quick: 'Quick Actions',
  hbookings: 'Hotel Bookings',
  vt: 'Visa & Transport',
  flights: 'Online Flight Search',
  pnrblocks: 'PNR / Seat Blocks',
  invoices: 'Invoices',
  pkgentry: 'Package Entry',
  entryv: 'Entry Vouchers',
  social: 'Social Media Post',
  webtools: 'Booking Dashboard & Google',
  inventory: 'Inventory & POS',
}

export type PermissionModule = keyof typeof permissionModules

export const allPermissionModules = Object.keys(permissionModules) as PermissionModule[]

/** View, create, edit, delete: the order of the four flags that are stored for a module. */
export const rightLetters = ['v', 'c', 'e', 'd'] as const

type RightLetter = (typeof rightLetters)[number]

/** A module and what may be done in it: "tickets:d". */
export type AgencyRight = `${PermissionModule}:${RightLetter}`

/** Any one of them lets a user take a party's money. */
export const receiptRights = ['tickets:c', 'tickets:e', 'clients:c', 'clients:e', 'quick:c'] as const

export type RightsMap = Record<string, boolean[]>

export const roleLabels = {
  Admin: 'Admin (Full Access)',
  'Branch Manager': 'Branch Manager',
  Agent: 'Agent (Operations)',
  Accountant: 'Accountant (Financial)',
  Ticketing: 'Ticketing Staff',
}

export type AgencyRole = keyof typeof roleLabels

const roleModules: Record<AgencyRole, readonly PermissionModule[]> = {
  Admin: allPermissionModules,
  'Branch Manager': allPermissionModules.filter((module) => module !== 'users' && module !== 'settings'),
  Agent: [
    'dashboard',
    'mutamers',
    'groups',
    'packages',
    'vouchers',
    'tickets',
    'clients',
    'quick',
    'hbookings',
    'vt',
    'flights',
    'pnrblocks',
    'invoices',
    'pkgentry',
    'social',
    'webtools',
    'inventory',
  ],
  Accountant: [
    'dashboard',
    'ledger',
    'coa',
    'expenses',
    'suppliers',
    'clients',
    'currency',
    'reports',
    'quick',
    'invoices',
    'entryv',
  ],
  Ticketing: ['tickets', 'flights', 'pnrblocks', 'clients', 'quick'],
}

interface RightsHolder {
  role: AgencyRole
  perms: RightsMap
}

/** Until his rights are fine-tuned, a user may do all but delete in the modules of his role. */
export const rightsOf = ({ role, perms }: RightsHolder): RightsMap =>
  Object.keys(perms).length > 0
    ? perms
    : Object.fromEntries(roleModules[role].map((module) => [module, [true, true, true, false]]))

export function holdsRight(user: RightsHolder, right: AgencyRight): boolean {
  const [module, letter] = right.split(':') as [PermissionModule, RightLetter]
  return user.role === 'Admin' || rightsOf(user)[module]?.[rightLetters.indexOf(letter)] === true
}
