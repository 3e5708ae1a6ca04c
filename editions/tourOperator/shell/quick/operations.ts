/*
 * Takes the short entries of the quick desk, completes them with fixed values and passes them to
 * the fuller saves of travel, accounts and parties. An operation starts with openQuick, which
 * checks the right and yields the batch and the trimmed entry, then checks what the desk itself
 * requires, saves, and logs last. As refuse doesn't return, a refused entry never reaches the log
 * line.
 */
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { trimmed } from '#core/formats/texts.ts'
import { shopMoney } from '#editions/shared/settings/settingsDocument.ts'
import { type DealEntry, saveForexDeal } from '../../accounts/currency/operations.ts'
import { saveExpense } from '../../accounts/expenses/operations.ts'
import { refuseNamesake } from '../../parties/namesakes.ts'
import { parties } from '../../parties/party.ts'
import { serviceTypes, suppliers } from '../../parties/supplier.ts'
import { addActivity, openBatch, saveWithActivity } from '../../posting/batch.ts'
import { saveGroup } from '../../travel/groups/operations.ts'
import { saveMutamer } from '../../travel/pilgrims/operations.ts'

// The saves of the quick desk. Each leaves an entry "quick_…" in the log, besides that of the save it calls.

type Texts<Key extends string> = Record<Key, string>

/** Asks for the desk's right, and trims what was typed. */
const openQuick = <Entry extends object>(tx: Tx, entry: Entry) => ({
  batch: openBatch(tx, 'quick:c'),
  typed: trimmed(entry),
})

function quickPilgrim(
  tx: Tx,
  entry: Texts<'name' | 'passport_no' | 'phone' | 'gender' | 'pax_type' | 'group_id'>,
): void {
  const { batch, typed } = openQuick(tx, entry)
  // The check reads the trimmed values, so a passport number of one space counts as missing.
  if (!typed.name || !typed.passport_no) refuse('Name aur Passport No zaroori hain')
  // The fixed values follow the spread and so win over the entry. A bed is required for any pax
  // type but 'Infant'.
  saveMutamer(tx, {
    ...typed,
    passport_no: typed.passport_no.toUpperCase(),
    status: 'Passport Received',
    bed_required: typed.pax_type !== 'Infant',
    nationality: 'Pakistani',
    room_type: 'Sharing',
  })
  addActivity(batch, 'quick_pilgrim', typed.name)
}

function quickGroup(
  tx: Tx,
  entry: Texts<'name' | 'leader' | 'departure'> & { cost: number; sale?: number; advance: number },
): void {
  const { batch, typed } = openQuick(tx, entry)
  const { name, leader, departure, cost, sale, advance } = typed
  // The sale price is compared with undefined instead of being tested for truth, so a price of 0
  // is accepted.
  if (!name || !leader || sale === undefined) refuse('Group name, leader aur sale price zaroori hain')
  const dates = { departure_date: departure, posting_date: batch.today }
  const prices = { buy_price: cost, sale_price: sale }
  saveGroup(tx, { name, leader, status: 'Active', ...prices, ...dates }, '', advance)
  addActivity(batch, 'quick_group', name)
}

function quickCurrencyDeal(
  tx: Tx,
  entry: Pick<DealEntry, 'type' | 'currency' | 'amount' | 'rate' | 'customer_name'>,
): void {
  const { batch, typed } = openQuick(tx, entry)
  saveForexDeal(tx, { ...typed, pay_mode: 'Cash' })
  addActivity(batch, 'quick_fx', `${typed.type} ${typed.amount} ${typed.currency}`)
}

function quickExpense(tx: Tx, entry: Texts<'category' | 'description'> & { amount: number }): void {
  const { batch, typed } = openQuick(tx, entry)
  // Written as a negated comparison so that NaN is refused along with 0 and negative amounts; a
  // test for amount <= 0 would let NaN through.
  if (!(typed.amount > 0)) refuse('Amount likhein')
  saveExpense(tx, { ...typed, payment_mode: 'Cash' })
  addActivity(batch, 'quick_expense', shopMoney(batch.tx, typed.amount))
}

const requireName = (name: string) => name || refuse('Name zaroori hai')

function quickClient(tx: Tx, entry: Texts<'name' | 'contact'>): void {
  const { batch, typed } = openQuick(tx, entry)
  const { contact } = typed
  const name = requireName(typed.name)
  refuseNamesake(tx, parties, { name, contact, city: '' })
  saveWithActivity(batch, parties, { name, contact }, '', 'quick_client')
}

function quickSupplier(tx: Tx, entry: Texts<'name' | 'contact' | 'service_type'>): void {
  const { batch, typed } = openQuick(tx, entry)
  const { contact, service_type } = typed
  const name = requireName(typed.name)
  refuseNamesake(tx, suppliers, { name, contact, city: '' })
  // Looks serviceTypes up backwards, from value to key, and takes the first key that matches:
  // 'FAM/Visa' gives 'FAM Supplier'. The result is undefined if no value matches.
  const sup_type = Object.keys(serviceTypes).find((type) => serviceTypes[type] === service_type)
  saveWithActivity(batch, suppliers, { name, contact, service_type, sup_type }, '', 'quick_supplier')
}

export const quickOperations = {
  writes: { quickPilgrim, quickGroup, quickCurrencyDeal, quickExpense, quickClient, quickSupplier },
}
