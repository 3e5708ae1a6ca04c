import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { fallsShort } from '#core/formats/tolerances.ts'
import { findRecord } from '../../access/record.ts'
import { accountForMode } from '../../posting/accounts.ts'
import {
  addActivity,
  type Batch,
  openBatch,
  openSave,
  overwriteRecord,
  type SaveAs,
  softDelete,
  stampRecord,
} from '../../posting/batch.ts'
import { postRecordLine, postReversal } from '../../posting/ledgerLine.ts'
import { type CurrencyDeal, costRateOn, currencyDeals, dealLines, dealText, forexPosition } from './currencyDeal.ts'

export type DealEntry = Pick<CurrencyDeal, 'type' | 'currency' | 'amount' | 'rate'> &
  Partial<Pick<CurrencyDeal, 'date' | 'customer_name' | 'phone' | 'supplier' | 'pay_mode' | 'acc' | 'description'>>

/** What was sold must have been bought: less than nothing in the vault is refused, unless it was less still before. */
function refuseOversold(tx: Tx, currency: string, before: number): void {
  const { stock } = forexPosition(tx, currency)
  if (fallsShort(stock, Math.min(0, before)))
    refuse(`Yeh khareed bik chuki hai — vault mein ${amountText(-stock)} ${currency} kam par jayenge.`)
}

/** Its money comes back on `day`, today when left out. */
function removeDeal(batch: Batch, id: string, day?: string): void {
  const deal = softDelete(batch, currencyDeals, id)
  if (!deal) return
  const deleted = `forex ${deal.type.toLowerCase()} #${deal.no} deleted`
  for (const { part, ...posting } of dealLines(deal))
    postReversal(batch, id, posting, { desc: part ? `${deleted} — ${part}` : deleted, dt: day })
  addActivity(batch, 'forex_del', `deal ${deal.no} reversed`)
}

/** The id of the deal that takes an edited one's place. Two devices choose the same, so two edits leave one deal. */
function successorOf(id: string): string {
  const [first, edits = 0] = id.split('.')
  return `${first}.${Number(edits) + 1}`
}

/** An edit deletes the old deal and stores a new one, which is tested against the vault without the old one. */
export function saveForexDeal(tx: Tx, entry: DealEntry, as: SaveAs = ''): string {
  const { batch, stored, repeated } = openSave(tx, currencyDeals, as, 'currency', 'quick:c')
  if (repeated) return repeated
  const { type, currency, amount, rate } = entry
  if (!(amount > 0 && rate > 0)) refuse('Amount aur rate zaroori hain')
  const before = stored && forexPosition(tx, stored.currency).stock
  // On its old day, which then holds no money of the mistake.
  if (stored) removeDeal(batch, stored.uid, stored.date)
  const position = forexPosition(tx, currency)
  const { stock } = position
  if (type === 'Sale' && fallsShort(stock, amount)) refuse(`Vault me sirf ${amountText(stock)} ${currency} mojood hai!`)
  const date = entry.date || batch.today
  const cost_rate = type === 'Sale' ? costRateOn(tx, position, date, batch.today) : rate
  const pay_mode = entry.pay_mode || 'Cash'
  const values = {
    ...entry,
    date,
    customer_name: entry.customer_name || 'Walk-in',
    phone: entry.phone || undefined,
    total_pkr: amount * rate,
    cost_rate,
    profit: (rate - cost_rate) * amount,
    pay_mode,
    acc: entry.acc || accountForMode(pay_mode),
    v: 2,
  }
  const deal = stampRecord(batch, currencyDeals, values, stored ? { newId: successorOf(stored.uid) } : as)
  // Marks it as edited: another device may have stored its own edit under this id.
  if (stored) overwriteRecord(batch, currencyDeals, {}, deal.uid)
  for (const line of dealLines(deal)) postRecordLine(batch, deal.uid, line)
  if (stored && before !== undefined) refuseOversold(tx, stored.currency, before)
  addActivity(batch, type === 'Sale' ? 'forex_sale' : 'forex_buy', dealText(deal))
  return deal.uid
}

function deleteForexDeal(tx: Tx, id: string): void {
  const batch = openBatch(tx, 'currency:d')
  const deal = findRecord(tx, currencyDeals, id)
  if (!deal) return
  const { stock } = forexPosition(tx, deal.currency)
  removeDeal(batch, id)
  refuseOversold(tx, deal.currency, stock)
}

export const currencyOperations = { writes: { saveForexDeal, deleteForexDeal } }
