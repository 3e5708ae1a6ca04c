/*
 * Writes expenses and bought items, each inside the transaction it is given. Every operation first
 * gets its actor from `act`, then checks the values, then stores and logs them. An edit is checked
 * as the stored record with the changes laid over it, but only the changes are written. An add
 * whose uid already has a live document ends without writing, so repeating it stores and logs
 * nothing twice.
 */
import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import { tellCost } from '#core/database/documents/toldChanges.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { Say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { exceeds } from '#core/formats/tolerances.ts'
import { type Actor, act, loggedAmount } from '../activity/activity.ts'
import { check, invalidAmount, requireParties, stillStored } from '../ledger/stored.ts'
import { agencyProfile } from '../settings/profile.ts'
import { type BuyValues, buys, type ExpenseValues, expenses } from './expense.ts'

function checkExpense({ amount, category }: ExpenseValues, say: Say): void {
  // Written as a negation so that NaN or a missing amount is refused too: `amount <= 0` would let
  // both through.
  if (!(amount > 0)) refuse(say('Enter amount', 'Raqam likhein'))
  if (!category) refuse(say('Enter category name', 'Category ka naam likhein'))
}

function rememberCategory(tx: Tx, { profile, say, log }: Actor, category: string | undefined): void {
  // An edit that leaves the category alone passes undefined and stops here. The match is exact, so
  // "Rent" and "rent" become two categories.
  if (!category || profile.expenseCats.includes(category)) return
  upsertDoc(tx, agencyProfile.write({ expenseCats: [...profile.expenseCats, category] }))
  log('settings', 'settings', say(`New expense category: ${category}`, `Nayi expense category: ${category}`))
}

/**
 * Built from the merged values on an edit, so after `markExpensePaid` the log shows the new state.
 */
const expenseText = ({ category, amount, paid }: ExpenseValues) =>
  `${category} • ${loggedAmount(amount)}${paid ? '' : ' (unpaid)'}`

function addExpense(tx: Tx, uid: string, values: ExpenseValues): void {
  const actor = act(tx, 'expenses')
  // Must come before `rememberCategory`, which writes and logs on its own.
  if (liveDoc(tx, expenses, uid)) return
  checkExpense(values, actor.say)
  rememberCategory(tx, actor, values.category)
  actor.create(expenses, values, uid)
  actor.log('add', 'expense', `${actor.say('Expense', 'Kharcha')}: ${expenseText(values)}`)
}

function changeExpense(tx: Tx, actor: Actor, uid: string, changes: Partial<ExpenseValues>): void {
  const after = { ...stillStored(tx, expenses, uid, actor.say), ...changes }
  checkExpense(after, actor.say)
  // Takes the category from the changes, not from `after`: editing just the amount must not put a
  // category back that the profile no longer lists.
  rememberCategory(tx, actor, changes.category)
  changeDoc(tx, expenses, uid, changes)
  actor.log('edit', 'expense', `${actor.say('Expense', 'Kharcha')} edit: ${expenseText(after)}`)
}

const editExpense = (tx: Tx, uid: string, changes: Partial<ExpenseValues>) =>
  changeExpense(tx, act(tx, 'edit'), uid, changes)

const markExpensePaid = (tx: Tx, uid: string, paid: boolean) => changeExpense(tx, act(tx, 'expenses'), uid, { paid })

/** More than the rate paid at once would be in the party's balance but in none of its invoices or advances. */
function buyProblem({ supplier, soldTo, item, buy, sale, paid, received }: BuyValues, say: Say): string | undefined {
  if (!supplier) return say('Select supplier / vendor', 'Supplier / vendor select karein')
  if (!item) return say('Enter the item / service', 'Item / kaam likhein')
  if (!(buy > 0)) return say('Enter buy rate', 'Buy rate likhein')
  if (sale < 0 || paid < 0 || received < 0) return invalidAmount(say)
  // A sale of 0 is accepted only while the item has no buyer.
  if (soldTo && sale <= 0) return say('Enter sale rate', 'Sale rate likhein')
  // With buy 5000 and paid 6000, the account would drop the open amount of -1000 as no invoice,
  // yet its balance would still count the 1000.
  if (exceeds(paid, buy)) return say('Paid amount is more than the buy rate', 'Di gayi raqam buy rate se zyada hai')
  if (exceeds(received, sale))
    return say('Received amount is more than the sale rate', 'Mili hui raqam sale rate se zyada hai')
  return undefined
}

/** What the log and the recycle bin call it. What it has cost is only for who may see costs. */
export const buyText = ({ item, sale }: Pick<BuyValues, 'item' | 'sale'>): string =>
  dotted(item, sale > 0 && loggedAmount(sale))

function addBuy(tx: Tx, uid: string, values: BuyValues): void {
  const { say, log, create } = act(tx, 'parties')
  if (liveDoc(tx, buys, uid)) return
  check(buyProblem(values, say))
  requireParties(tx, say, values.supplier, values.soldTo)
  create(buys, values, uid)
  // The log text from `buyText` carries only the sale, so the buy rate is told separately.
  tellCost(tx, `buy ${loggedAmount(values.buy)}`)
  log('add', 'buy', `Buy: ${buyText(values)}`)
}

function editBuy(tx: Tx, uid: string, changes: Partial<BuyValues>): void {
  const { say, log } = act(tx, 'edit')
  const after = { ...stillStored(tx, buys, uid, say), ...changes }
  check(buyProblem(after, say))
  // Passes only the parties being changed, so editing another field does not depend on the stored
  // parties still existing.
  requireParties(tx, say, changes.supplier, changes.soldTo)
  changeDoc(tx, buys, uid, changes)
  log('edit', 'buy', `Buy edit: ${buyText(after)}`)
}

export const expenseOperations = { writes: { addExpense, editExpense, markExpensePaid, addBuy, editBuy } }
