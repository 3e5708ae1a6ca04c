/*
 * Builds the chart of accounts as a tree of heads, sub heads and rows, one section at a time, and
 * finds the next free account code. builtInHeads first plans the fixed heads, with rows for
 * parties, suppliers and groups, and the agency's own heads follow. buildAccountTree turns the
 * plans into sub heads and then pushes the ledger accounts into their rows, so the sub heads have
 * to exist before the accounts are filed. Balances are signed, debit above 0, and sides splits
 * them into the two columns.
 */
import { sumOf } from '#core/formats/sumOf.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import { type AgencyBooks, listAgencyRecords } from '../../access/record.ts'
import { type Party, parties } from '../../parties/party.ts'
import { type Supplier, supplierPaidTotal, supplierPayableTotal, suppliers } from '../../parties/supplier.ts'
import {
  type AccountGroup,
  accountHeads,
  accountKey,
  accounts,
  cashBankHeads,
  chartAccounts,
  costAccounts,
  type HeadRecord,
  isCashOrBank,
  type LedgerAccount,
} from '../../posting/accounts.ts'
import { accountBalance } from '../../posting/balances.ts'
import { groups } from '../../travel/groups/group.ts'
import { partyBalanceOf } from '../../travel/payments/partyBalance.ts'

/** The four sections of the chart. */
export const headGroups: readonly HeadGroup[] = [
  { title: 'ASSETS', groups: ['Assets'] },
  { title: 'LIABILITIES', groups: ['Liabilities'] },
  { title: 'INCOME & EXPENSES', groups: ['Revenue', 'Expenses'] },
  { title: 'EQUITY', groups: ['Capital'] },
]

/**
 * The first group picks the built-in heads; all groups together decide which own heads and
 * accounts belong to the section.
 */
export interface HeadGroup {
  title: string
  groups: readonly AccountGroup[]
}

/** What a row stands for. */
type RowSubject = { account: LedgerAccount } | { party: Party } | { supplier: Supplier } | { groupId: string }

export type Side = 'debit' | 'credit'

export type AccountRow = RowSubject & {
  name: string
  code: string
  /** who added an account; of other rows what they are */
  kind: string
  /**
   * Of a balance at least one side is 0. A group can fill both: its price is the debit, its cost
   * the credit.
   */
  debit: number
  credit: number
  /** holds what other rows show, which a total must not add once more */
  isControl?: boolean
  /** the columns that show what something cost the agency, or what it earned */
  costs?: readonly Side[]
}

export interface Head {
  /** a record's id, or "v:…" for a built-in head */
  id: string
  name: string
  group: AccountGroup
}

interface AccountSubHead extends Head {
  rows: AccountRow[]
}

export interface AccountHead extends Head {
  subHeads: AccountSubHead[]
}

export const unassignedHead = 'v:orph'

export const isBuiltInHead = ({ id }: Head): boolean => id.startsWith('v:')

/** Which of the modules that have a sub head of their own are switched on. */
interface ChartModules {
  agents: boolean
  inventory: boolean
}

/**
 * 800 gives 800 and 0, −500 gives 0 and 500.
 */
const sides = (balance: number) => ({ debit: Math.max(0, balance), credit: Math.max(0, -balance) })

/** The sub head of an account that is filed under none that exists. */
function usualHead({ code, id }: LedgerAccount): string | undefined {
  if (isCashOrBank(code)) return code === accounts.cash ? 'v:cash' : 'v:bank'
  // An added account whose sub head is gone ends up among the unassigned; the rules below are for
  // accounts without an id.
  if (id) return undefined
  if (code === accounts.stock) return 'v:inv'
  if (code === accounts.supplierCost) return 'v:cogs'
  // By the first digit: 1100 goes to v:oas, 4001 to v:sinc. Another digit gives undefined.
  return { 1: 'v:oas', 2: 'v:oli', 3: 'v:own', 4: 'v:sinc', 5: 'v:opx' }[code[0]]
}

type SubHeadPlan = readonly [id: string, name: string, rows?: AccountRow[]]
type HeadPlan = readonly [id: string, name: string, group: AccountGroup, subHeads: (SubHeadPlan | false)[]]

function receivables(books: AgencyBooks, modules: ChartModules, own: SubHeadPlan[]): HeadPlan {
  // A party of any type but Agent, or of none, counts as a customer, so the two calls together
  // list each party once.
  const partyRows = (areAgents: boolean) =>
    listAgencyRecords(books, parties)
      .filter(({ party_type }) => (party_type === 'Agent') === areAgents)
      .map(
        (party): AccountRow => ({
          party,
          name: party.name,
          code: party.code || `CL-${party.no}`,
          kind: areAgents ? 'AgentAccount' : 'CustomerAccount',
          // as a supplier it has a row of its own
          ...sides(partyBalanceOf(books, party, true)),
        }),
      )
  const groupRows = listAgencyRecords(books, groups).map(
    (group): AccountRow => ({
      groupId: group.uid,
      name: group.name,
      code: `GRP-${group.no}`,
      kind: 'GroupsManager',
      debit: group.sale_price,
      credit: group.buy_price,
      costs: ['credit'],
    }),
  )
  return [
    'v:rcv',
    'Receivables',
    'Assets',
    [
      modules.agents && ['v:agt', 'Agents (Sub-agents)', partyRows(true)],
      modules.agents
        ? ['v:cust', 'Customers', partyRows(false)]
        : ['v:cust', 'Customer', [...partyRows(true), ...partyRows(false)]],
      ['v:cash', 'Cash In Hand'],
      ['v:bank', 'Bank Accounts'],
      ...own,
      ['v:grp', 'Umrah & Hajj Group Accounts', groupRows],
      modules.inventory && ['v:inv', 'Inventory Stock (cost)'],
      ['v:oas', 'Other Assets (Control / Forex)'],
    ],
  ]
}

const supplierHeads = [
  ['v:s_air', 'Tickets Suppliers', 'Airline'],
  ['v:s_htl', 'Hotel Suppliers', 'Hotel'],
  ['v:s_trn', 'Transport Suppliers', 'Transport'],
  ['v:s_vis', 'Visa Suppliers', 'Visa Provider'],
  ['v:s_fam', 'FAM & Other Suppliers', ''],
]

function payables(books: AgencyBooks, own: SubHeadPlan[]): HeadPlan {
  // A type that no entry lists falls to v:s_fam, so no supplier drops out of the tree.
  const byHead = Map.groupBy(
    listAgencyRecords(books, suppliers),
    ({ sup_type }) => supplierHeads.find(([, , type]) => type === sup_type)?.[0] ?? 'v:s_fam',
  )
  // Paid less payable: a supplier who was paid 900 with nothing payable is a debit of 900.
  const rowOf = (supplier: Supplier): AccountRow => ({
    supplier,
    name: supplier.name,
    code: supplier.code || `SUP-${supplier.no}`,
    kind: 'SupplierLedger',
    ...sides(supplierPaidTotal(books, supplier.uid) - supplierPayableTotal(books, supplier.uid)),
  })
  const subHeads = supplierHeads.map(([id, name]): SubHeadPlan => [id, name, byHead.get(id)?.map(rowOf)])
  return ['v:pay', 'Payables', 'Liabilities', [...subHeads, ...own, ['v:oli', 'Other Liabilities (Control)']]]
}

function builtInHeads(
  books: AgencyBooks,
  { groups }: HeadGroup,
  modules: ChartModules,
  under: (parent: string) => SubHeadPlan[],
): HeadPlan[] {
  if (groups[0] === 'Assets') return [receivables(books, modules, under('v:rcv'))]
  if (groups[0] === 'Liabilities') return [payables(books, under('v:pay'))]
  if (groups[0] === 'Capital')
    return [['v:cap', 'Capital Accounts', 'Capital', [['v:own', 'Owner Equity'], ...under('v:cap')]]]
  return [
    [
      'v:exp',
      'Expenses',
      'Expenses',
      [['v:opx', 'Office & Operating Expenses'], ['v:cogs', 'Supplier Cost (COGS)'], ...under('v:exp')],
    ],
    ['v:inc', 'Incomes', 'Revenue', [['v:sinc', 'Service & Sales Income'], ...under('v:inc')]],
  ]
}

/** Heads, sub heads and rows of one section. Every account of its groups stands in it exactly once. */
export function buildAccountTree(books: AgencyBooks, section: HeadGroup, modules: ChartModules): AccountHead[] {
  // toReversed makes a copy, so the list that was handed out keeps its order.
  const records: HeadRecord[] = listAgencyRecords(books, accountHeads).toReversed()
  // Works for built-in ids and for record ids alike, as own sub heads can hang under either.
  const under = (id: string) =>
    records.filter(({ parent }) => parent === id).map(({ uid, name }): SubHeadPlan => [uid, name])
  const ownHeads = records
    .filter(({ level, head }) => level === 1 && section.groups.includes(head))
    .map(({ uid, name, head }): HeadPlan => [uid, name, head, under(uid)])
  // The default gives each sub head without planned rows an array of its own, into which accounts
  // are pushed below; `false` plans belong to modules that are off.
  const tree = [...builtInHeads(books, section, modules, under), ...ownHeads].map(([id, name, group, plans]) => ({
    id,
    name,
    group,
    subHeads: plans.filter((plan) => plan !== false).map(([id, name, rows = []]) => ({ id, name, group, rows })),
  }))
  const subHeads = new Map(tree.flatMap((head) => head.subHeads).map((subHead) => [subHead.id, subHead]))
  const unassigned: AccountRow[] = []
  for (const account of chartAccounts(books).filter(({ group }) => section.groups.includes(group))) {
    // The sub head named by the account comes first, then the usual one, then the unassigned rows.
    // The map holds this section's sub heads, so an `l2` that points into another section is not
    // found.
    const rows = (subHeads.get(account.l2) ?? subHeads.get(usualHead(account) ?? ''))?.rows ?? unassigned
    const { name, code, created_by } = account
    const costs = costAccounts.includes(code) ? (['debit', 'credit'] as const) : undefined
    const balance = accountBalance(books, code)
    const row = { account, name, code, kind: created_by || 'System', costs, ...sides(balance) }
    const isControl = code === accounts.receivables || code === accounts.payables
    // `row` itself stays without the mark, since the walk-in row is copied from it and has to
    // count in totals.
    rows.push(isControl ? { ...row, isControl } : row)
    // With 1000 in the control account and 900 held by parties, 100 is left and gets a row. A
    // remainder that shows as zero gets none.
    const rest = isControl ? balance - heldByParties(books, code) : 0
    // What is owed to no supplier may be what one sale has cost.
    const tellsCost = code === accounts.payables ? (['debit', 'credit'] as const) : undefined
    if (!showsAsZero(rest)) rows.push({ ...row, name: `${name} — walk-in / others`, costs: tellsCost, ...sides(rest) })
  }
  // builtInHeads gives each section at least one head, so there is a last one to take the
  // unassigned accounts.
  const last = tree[tree.length - 1]
  if (unassigned.length > 0)
    last.subHeads.push({ id: unassignedHead, name: 'Unassigned Accounts', group: last.group, rows: unassigned })
  return tree
}

/** The part of a control account that belongs to parties and suppliers with a row of their own. */
const heldByParties = (books: AgencyBooks, code: string): number =>
  sumOf([...listAgencyRecords(books, parties), ...listAgencyRecords(books, suppliers)], ({ uid }) =>
    accountBalance(books, accountKey(code, uid)),
  )

/**
 * Codes such as 2001 and 5003 lie below these ranges; the first digit agrees with the one
 * usualHead goes by.
 */
const codeRanges: Record<AccountGroup, [first: number, last: number]> = {
  Assets: [1300, 1999],
  Liabilities: [2100, 2999],
  Capital: [3100, 3999],
  Revenue: [4100, 4999],
  Expenses: [5100, 5999],
}

/** The lowest free code for a new account under a sub head; the range's last one when none is free. */
export function nextAccountCode(books: AgencyBooks, { id, group }: Head): string {
  const [first, last] = cashBankHeads.includes(id) ? [1003, 1099] : codeRanges[group]
  // Holds the codes of the whole chart, as text, hence String(code) in the comparison.
  const taken = new Set(chartAccounts(books).map(({ code }) => code))
  let code = first
  while (code < last && taken.has(String(code))) code++
  return String(code)
}
