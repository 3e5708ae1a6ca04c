/*
 * Checks the agency's rights from two sides: which writing operations a user may call, and which
 * pages, commands, search hits and suggestions a user can reach. Both sides compare a table
 * written by hand with what the program really does under a given set of rights. `writes` says
 * what each call needs, and `admitted` finds out by running it and undoing it. `roads` says what
 * each module opens, and `reachedWith` collects that from a sample agency. A new operation or
 * module therefore needs its row here.
 */
import { describe, expect, test } from 'vitest'
import type { Operation, OperationsOf } from '#core/database/operations.ts'
import { Refusal, refusalOf, refuse } from '#core/database/refusal.ts'
import { romanUrduTexts } from '#editions/shared/staff/staff.ts'
import { atOnce } from '#kit/formats/matchesSearch.ts'
import { allModules, type Module } from '../access/modules.ts'
import { type AgencyRight, allPermissionModules, type PermissionModule, rightLetters } from '../access/rights.ts'
import { mayOpenRoute } from '../access/routes.ts'
import { tourOperatorData } from '../data.ts'
import { tourOperator } from '../edition.ts'
import { globalSearch } from '../shell/globalSearch.ts'
import { functionKeyMenu, quickActionItems, quickAddItems } from '../shell/quickLists.ts'
import { pageOf, type TestAgency, testAgency } from '../testAgency.ts'

/**
 * Every module combined with every letter, as in `tickets:c`, whether or not an operation asks for
 * that right.
 */
const allRights = allPermissionModules.flatMap((module) =>
  rightLetters.map((letter): AgencyRight => `${module}:${letter}`),
)

/** Any one of these rights; an Admin; or whoever is logged in. */
type Needs = readonly AgencyRight[] | 'admin' | 'login'

/** What a call needs, and the arguments that decide it. */
type Call = readonly [needs: Needs, ...args: unknown[]]

/**
 * One call without arguments of its own, for an operation whose needs do not depend on them.
 */
const any = (...rights: AgencyRight[]): Call[] => [[rights]]
const admin: Call[] = [['admin']]
const login: Call[] = [['login']]

/**
 * Saving needs different rights for a new record and a stored one, and the id decides which.
 * `save('currency', 'quick:c')` gives a call with an empty id, open to `currency:c` or `quick:c`,
 * and one with the id `stored`, open to `currency:e` alone.
 */
const save = (module: PermissionModule, ...alsoCreates: AgencyRight[]): Call[] => [
  [[`${module}:c`, ...alsoCreates], {}, ''],
  [[`${module}:e`], {}, 'stored'],
]

/**
 * A party can also be added while working on a ticket, hence the ticket rights beside `clients:c`.
 */
const addsParty: AgencyRight[] = ['tickets:c', 'tickets:e', 'clients:c']
const savesParty: Call[] = [
  [addsParty, {}, ''],
  [['tickets:e', 'clients:e'], {}, 'stored'],
]
const takesPartyMoney = any(...addsParty, 'clients:e', 'quick:c')

/**
 * The document operations serve all these kinds, and the prefix of the id decides whose right
 * counts. With seven prefixes, `saveDocument` comes to fourteen calls: a new and a stored document
 * of each kind.
 */
const documents = Object.entries<PermissionModule>({
  inv_: 'invoices',
  hbk_: 'hbookings',
  vt_: 'vt',
  pkv_: 'pkgentry',
  pnr_: 'flights',
  blk_: 'pnrblocks',
  vch_: 'vouchers',
})

/** Every write but the login itself, which takes a password. */
const writes: Record<Exclude<keyof OperationsOf<typeof tourOperatorData, 'writes'>, 'logIn'>, Call[]> = {
  saveSettings: [
    ['admin', { sar_rate: '1' }],
    ['admin', { social_post: {}, features: {} }],
    [['social:v'], { social_post: {} }],
  ],
  setMdPassword: admin,
  deleteActivityEntry: admin,
  restoreAgencyDocs: admin,
  logBackup: admin,
  loadTourDemoData: admin,
  purgeBinEntry: admin,

  logOut: login,
  changeOwnPassword: login,
  enableTwoStep: login,
  disableTwoStep: login,
  recoverTwoStep: login,
  logLockSwitch: login,

  addStaffUser: any('users:c'),
  changeAgencyUser: any('users:e'),
  savePermissions: any('users:e'),
  resetTwoStep: any('users:e'),
  resetAllTwoStep: any('users:e'),
  setGlobalTwoStep: any('users:e'),
  deleteStaffUser: any('users:d'),

  seedAccountHeads: any('ledger:c'),
  createAccount: any('ledger:c'),
  renameAccount: any('ledger:c'),
  deleteAccount: any('ledger:c'),
  addAccountHead: any('ledger:c'),
  deleteAccountHead: any('ledger:c'),
  saveJournal: save('ledger'),
  postManualEntry: any('ledger:c'),
  deleteEntryVoucher: any('ledger:d'),
  deleteLedgerEntry: any('ledger:d'),
  saveExpense: save('expenses', 'quick:c'),
  deleteExpense: any('expenses:d'),
  saveForexDeal: save('currency', 'quick:c'),
  deleteForexDeal: any('currency:d'),

  saveClient: savesParty,
  saveClientDetails: savesParty,
  addWalkIn: any(...addsParty),
  addClientForSupplier: any(...addsParty),
  ensureSupplierForClient: any('tickets:e', 'clients:e'),
  deleteClientRecord: any('clients:d'),
  deleteClient: [[['tickets:d'], 'cli_1']],
  receivePartyPayment: takesPartyMoney,
  receiveClientPayment: takesPartyMoney,
  deleteClientReceipt: any('clients:d', 'tickets:d'),
  deleteKhataEntry: [
    ...['tpay_1', 'ppay_1', 'cpay_1'].map((id): Call => [['tickets:d'], [id]]),
    ...['spay_1', 'spur_1'].map((id): Call => [['tickets:d', 'suppliers:d'], [id]]),
  ],
  saveSupplier: save('suppliers'),
  paySupplier: any('suppliers:c', 'suppliers:e', 'tickets:e', 'quick:c'),
  deleteSupplier: any('suppliers:d'),
  deleteSupplierPayment: any('suppliers:d', 'tickets:d'),

  saveTicket: save('tickets'),
  reissueTicket: any('tickets:e'),
  refundTicket: any('tickets:e'),
  payCreditNote: any('tickets:e'),
  receiveTicketPayment: any('tickets:c', 'tickets:e', 'ledger:c', 'quick:c'),
  deleteTicketPayment: any('tickets:d'),
  deleteTicket: any('tickets:d'),
  restoreTicket: any('tickets:d'),

  saveGroup: save('groups', 'quick:c'),
  receiveGroupPayment: any('groups:c', 'groups:e', 'ledger:c', 'quick:c'),
  deleteGroupPayment: any('groups:d'),
  deleteGroup: any('groups:d'),
  saveMutamer: save('mutamers', 'quick:c'),
  quickAddMembers: any('groups:c', 'groups:e', 'mutamers:c'),
  moveMutamers: any('mutamers:e'),
  deleteMutamer: any('mutamers:d'),
  savePackage: save('packages'),
  deletePackage: any('packages:d'),

  saveHotelVoucher: save('vouchers'),
  saveDocument: documents.flatMap(([prefix, module]) =>
    save(module).map(([needs, values, as]): Call => [needs, { prefix, values }, as]),
  ),
  receiveDocumentPayment: documents.map(([prefix, module]) => [[`${module}:c`, `${module}:e`, 'ledger:c'], prefix]),
  deleteDocument: documents.map(([prefix, module]) => [[`${module}:d`], prefix]),
  sellSeat: any('pnrblocks:c', 'invoices:c'),

  saveInventoryItem: save('inventory'),
  buyStock: any('inventory:c'),
  adjustStock: any('inventory:v'),
  deleteInventoryItem: any('inventory:d'),
  savePosSale: any('inventory:c'),
  returnPosSale: any('inventory:d'),

  quickPilgrim: any('quick:c'),
  quickGroup: any('quick:c'),
  quickCurrencyDeal: any('quick:c'),
  quickExpense: any('quick:c'),
  quickClient: any('quick:c'),
  quickSupplier: any('quick:c'),
}

describe('every operation that writes', () => {
  // Joins the writes of all operation lists into one object by name; if two lists used the same
  // name, the later one would win.
  const operations: Record<string, Operation> = Object.assign(
    {},
    ...tourOperatorData.operations.map((list) => list.writes),
  )
  // The label carries the arguments, so that the two calls of one save can be told apart when a
  // comparison fails.
  const calls = Object.entries(writes).flatMap(([name, calls]) =>
    calls.map(([needs, ...args]) => ({ name, needs, args, label: `${name} ${JSON.stringify(args)}` })),
  )

  /** The calls that are not turned away for want of a right. Their arguments are no good, and all they write is undone. */
  const admitted = (agency: TestAgency) =>
    calls.filter(({ name, args }) => {
      // Each call runs in a transaction of its own, directly by its name, so that no page stands
      // between the right and the operation.
      const answer = agency.tx((tx) => {
        try {
          // A call without arguments in the table gets four empty objects, enough for the
          // operation to start and reach its check of rights.
          operations[name](tx, ...(args.length > 0 ? args : [{}, {}, {}, {}]))
        } catch (error) {
          // Only a refusal is passed on. Another error comes from the useless arguments and shows
          // that the call got past the check of rights, so it is swallowed.
          if (error instanceof Refusal) throw error
        }
        // Ends even a successful call with a refusal, which undoes it. `logOut` is among the
        // calls, and if it took effect the calls after it would find nobody logged in.
        refuse('undone')
      })
      // Turned away means refused with one of the shared texts. A refusal for another reason, such
      // as `undone` or a wrong old password, counts as admitted.
      return !Object.values(romanUrduTexts).includes(refusalOf(answer) ?? '')
    })

  test('is in the table', () => {
    // Compares the names in both directions: an operation without a row fails, and so does a row
    // without an operation. `logIn` is added by hand because the table leaves it out.
    expect(Object.keys(operations).sort()).toEqual([...Object.keys(writes), 'logIn'].sort())
  })

  test('is open to the rights that the table names, and to no other', () => {
    const agency = testAgency()
    // Before any rights are set, the agency's first user gets through everywhere. This also shows
    // that the poor arguments alone do not make a call look turned away.
    expect(admitted(agency)).toEqual(calls)
    // Each right is tried alone, which proves that any one of those named is enough and that no
    // other will do. The last round has them all together and must still not open what is kept for
    // an Admin.
    for (const rights of [...allRights.map((right) => [right]), allRights]) {
      agency.workWith(...rights)
      const allowed = calls.filter(
        ({ needs }) => needs === 'login' || (needs !== 'admin' && needs.some((right) => rights.includes(right))),
      )
      // Both lists are filtered from `calls` and so keep its order, which lets them be compared
      // without sorting.
      const labels = [admitted(agency), allowed].map((some) => some.map(({ label }) => label))
      expect(labels[0], rights.join()).toEqual(labels[1])
    }
    // This logout is not undone. Afterwards even the calls that need nothing but a login must be
    // turned away.
    agency.do.logOut()
    expect(admitted(agency)).toEqual([])
  })
})

/**
 * A row names only what differs from the defaults in the test: without `pages` a module opens just
 * its own page, and any other list left out is expected to be empty.
 */
interface Roads {
  /** the rows of the menu, when the module has more than its own */
  pages?: Module[]
  /** what the quick lists and function keys offer to a user who may only look */
  looks?: string[]
  /** and what more, once he may create */
  creates?: string[]
  /** the pages whose records the search finds */
  found?: Module[]
  /** the records that text fields suggest */
  suggested?: string[]
}

/**
 * The order within `pages` counts, since it is compared as an array in the order of `allModules`;
 * the other lists are compared as sets. The type asks for a row for each permission module, even
 * an empty one.
 */
const roads: Record<PermissionModule, Roads> = {
  dashboard: {},
  mutamers: { looks: ['Mutamers'], creates: ['Add Pilgrim', 'New Mutamer'], found: ['mutamers'] },
  groups: { looks: ['Groups'], creates: ['Create Group', 'New Group'], found: ['groups'] },
  packages: { creates: ['Add Package'] },
  vouchers: { looks: ['Vouchers'], creates: ['Hotel Voucher'], found: ['vouchers'] },
  tickets: {
    pages: ['tickets', 'refunds', 'bin'],
    looks: ['Tickets'],
    creates: ['Issue Ticket', 'New Ticket'],
    found: ['tickets'],
    suggested: ['Ticket', 'PNR'],
  },
  ledger: { looks: ['Ledger'] },
  coa: {},
  expenses: { looks: ['Expenses'], creates: ['Add Expense', 'Expense'] },
  suppliers: { looks: ['Suppliers'], suggested: ['Supplier'] },
  clients: {
    pages: ['agents', 'customers', 'clients', 'payments'],
    looks: ['Agents', 'Payments'],
    creates: ['Receive Payment (RV)', 'Receive Payment'],
    found: ['agents'],
    suggested: ['Client'],
  },
  currency: { creates: ['Currency Deal'] },
  reports: { pages: ['reports', 'oldreports'], looks: ['Reports'] },
  settings: {},
  users: { pages: ['users', 'activity'] },
  quick: { looks: ['Quick Dashboard'] },
  hbookings: { found: ['hbookings'] },
  vt: { found: ['vt'] },
  flights: {},
  pnrblocks: { found: ['pnrblocks'] },
  invoices: {
    pages: ['invoices', 'inv_ticket', 'inv_visa', 'inv_transport', 'inv_general'],
    looks: ['Invoices'],
    found: ['invoices'],
  },
  pkgentry: { found: ['pkgentry'] },
  entryv: {},
  social: {},
  webtools: { pages: ['booking', 'google'] },
  inventory: { pages: ['inventory', 'pos'], looks: ['POS Sale'], creates: ['Buy Stock (saman)', 'Buy Stock'] },
}

describe('every way to a page or a record', () => {
  const agency = testAgency()
  // Has to come before the first `workWith`, because loading the sample data takes an Admin. The
  // tests below share this one agency and only change the rights.
  agency.do.loadTourDemoData()
  // Used twice: to find the pages whose forms open, and to catch search hits that lead straight
  // into a form.
  const formRoutes = ['new', 'new_ticket', 'buy', 'receive', 'edit', 'reissue']
  /** Between them they fit a record of every kind in the sample agency. */
  const queries = ['an', 'ar', '-0', 'sv']

  // Collects everything that the given rights open. The rights are set before the page's shop is
  // made, so that the shop belongs to the user who holds them.
  async function reachedWith(...rights: AgencyRight[]) {
    agency.workWith(...rights)
    const shop = await pageOf(agency)
    // A page counts as soon as one of the given subroutes may be opened, so a single form is
    // enough to put it among `forms`.
    const opens = (...subs: string[]) => allModules.filter((page) => subs.some((sub) => mayOpenRoute(shop, page, sub)))
    // Quick actions, quick adds and function keys are taken together; a label that several of them
    // offer counts once in the set.
    const commands = [quickActionItems(shop), quickAddItems(shop), functionKeyMenu(shop).commands].flat()
    const hits = queries.flatMap((query) => atOnce(globalSearch(shop, query))).map(({ route }) => route)
    const suggestions = tourOperator.suggestions?.(shop)(new Set()) ?? []
    return {
      pages: opens('', 'view'),
      forms: opens(...formRoutes),
      commands: new Set(commands.map(({ label }) => label)),
      found: new Set(hits.map(({ module }) => module)),
      hitsIntoForms: hits.filter(({ sub }) => formRoutes.includes(sub)),
      suggested: new Set(suggestions.map(({ tag }) => tag)),
    }
  }

  test.each(allPermissionModules)('the rights of %s open what is its own', async (module) => {
    // `packages`, for example, has no `pages` and no `looks`: looking opens the page `packages`
    // and no command, and creating adds `Add Package`.
    const { pages = [module], looks = [], creates = [], found = [], suggested = [] } = roads[module]
    const reached = { pages, commands: new Set(looks), found: new Set(found), suggested: new Set(suggested) }
    // With the view right alone no form may open, neither by its route nor through a search hit.
    expect(await reachedWith(`${module}:v`)).toEqual({ ...reached, forms: [], hitsIntoForms: [] })
    // The right to create adds commands but no pages, hits or suggestions. Forms may open only on
    // the module's own pages; that none opens is allowed too, as some modules have no form to
    // create with.
    expect(await reachedWith(`${module}:v`, `${module}:c`)).toEqual({
      ...reached,
      commands: new Set([...looks, ...creates]),
      forms: expect.toSatisfy((forms: Module[]) => forms.every((page) => (pages as string[]).includes(page))),
      hitsIntoForms: [],
    })
  })

  test('without a view right nothing opens, whatever else is ticked', async () => {
    // Keeps the rights to create, edit and delete in every module, so that only the lack of `v`
    // can explain an empty result.
    const reached = await reachedWith(...allRights.filter((right) => !right.endsWith(':v')))
    // Arrays and sets are spread into one list, so a single page, command, hit or suggestion from
    // anywhere fails the test and is named in the message.
    expect(Object.values(reached).flatMap((some) => [...some])).toEqual([])
  })
})
