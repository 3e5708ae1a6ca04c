/*
 * Turns the code of a logged action into a label, an icon, a tone and the module it leads to.
 * `classifyActivity` answers from a cache and calls `classify` for an action it has not met yet.
 * That searches the two tables separately, so label and module may come from different words of
 * the same action. When no row matches, the label is made from the action itself and the module is
 * the dashboard.
 */
import type { ActivityCategory } from '#editions/shared/activity/ActivityLogPage.tsx'
import type { Module } from '../../access/modules.ts'

/** "group_update" gives "Group Update". */
const readable = (action: string) =>
  action
    .split('_')
    .filter(Boolean)
    .map((word) =>
      ['2fa', 'coa', 'pos', 'ev'].includes(word) ? word.toUpperCase() : word[0].toUpperCase() + word.slice(1),
    )
    .join(' ')

/**
 * A label given as a function is worked out from the action, already in small letters.
 */
type Look = [
  label: string | ((action: string) => string),
  icon: ActivityCategory['icon'],
  tone: ActivityCategory['tone'],
]

/** In both tables the first row that matches decides. */
const categories: [RegExp, ...Look][] = [
  [/voucher/, 'Hotel Voucher', 'voucher', 'violet'],
  [/refund/, 'Refund', 'undo', 'orange'],
  [/_del|del$/, (action) => `${readable(action.replaceAll('_del', ''))} Deleted`, 'delete', 'danger'],
  [/forex|fx/, 'Currency Exchange', 'currency', 'amber'],
  [/^(group_add|quick_group)$/, 'Group Created', 'groups', 'teal'],
  [/mutamer_add|^quick_pilgrim$/, 'Pilgrim Added', 'pilgrims', 'green'],
  [/pay|ledger|journal/, 'Payment / Ledger', 'payments', 'success'],
  [/expense/, 'Expense', 'expense', 'pink'],
  [/ticket/, (action) => (action.includes('add') ? 'Ticket Issued' : 'Ticket Updated'), 'ticket', 'blue'],
  [/^login$/, 'Login', 'login', 'success'],
  [/^logout$/, 'Logout', 'logout', 'neutral'],
  [/perm|user/, 'Users & Rights', 'staff', 'indigo'],
  [/package/, 'Package', 'package_entry', 'cyan'],
]

/**
 * `Other` is left for an action without a single word, such as an empty one or `_`.
 */
const other: Look = [(action) => readable(action) || 'Other', 'info', 'neutral']

/**
 * An `ev` anywhere in the action keeps it out of the vouchers, so `ev_voucher` matches no row here
 * although its label is `Hotel Voucher`.
 */
const modules: [RegExp, Module][] = [
  [/group/, 'groups'],
  [/mutamer|pilgrim|solo/, 'mutamers'],
  [/^(?!.*ev).*voucher/, 'vouchers'],
  [/ticket/, 'tickets'],
  [/forex|fx/, 'currency'],
  [/expense/, 'expenses'],
  [/sup/, 'suppliers'],
  [/package|^pkg/, 'packages'],
  [/client/, 'clients'],
  [/coa/, 'coa'],
  [/ledger|journal/, 'ledger'],
  [/user|perm|2fa|login|logout|password|biometric/, 'users'],
  [/settings|backup/, 'settings'],
  [/^doc/, 'invoices'],
]

interface ActivityClass extends ActivityCategory {
  module: Module
}

/**
 * `client_pay_del` meets `_del` before `pay`, loses that ending and becomes `Client Pay Deleted`;
 * in the other table `client` gives the module `clients`.
 */
function classify(action: string): ActivityClass {
  const row = categories.find(([test]) => test.test(action))
  const [label, icon, tone] = row ? (row.slice(1) as Look) : other
  const module = modules.find(([test]) => test.test(action))?.[1] ?? 'dashboard'
  return { label: typeof label === 'string' ? label : label(action), icon, tone, module }
}

/** A filter asks for every entry of the log, and there are fewer than a hundred actions. */
const known = new Map<string, ActivityClass>()

/** How the log shows an action, and the module it belongs to. */
export function classifyActivity(action: string): ActivityClass {
  // The key is the action as it was written, so `LOGIN` and `login` are kept twice with equal
  // contents. Callers share the stored object and must not change it.
  if (!known.has(action)) known.set(action, classify(action.toLowerCase()))
  return known.get(action)!
}
