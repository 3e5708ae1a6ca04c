/*
 * Saves and deletes currency deals together with their ledger lines. `saveForexDeal` checks the
 * entry, removes the deal that it replaces, prices a sale at the vault's average rate, stores the
 * deal and posts its lines. Both posting and reversal get their lines from `linesOf`, which works
 * from the stored deal alone, so a deal is reversed with the postings it was made with.
 */
import { refuse } from '../../../../core/database/refusal.ts'
import type { Tx } from '../../../../core/database/Tx.ts'
import { amountText } from '../../../../core/formats/numberText.ts'
import { fallsShort, halfPaisa } from '../../../../core/formats/tolerances.ts'
import { accountForMode, paymentAccount } from '../ledger/accounts.ts'
import { addActivity, type Batch, openBatch, openSave, type SaveAs, softDelete, stampRecord } from '../posting/batch.ts'
import { postReplacement, postReversal } from '../posting/ledgerLine.ts'
import { type Posting, postings } from '../posting/postings.ts'
import { type CurrencyDeal, currencyDeals, forexPosition } from './currencyDeal.ts'

export type DealEntry = Pick<CurrencyDeal, 'type' | 'currency' | 'amount' | 'rate'> &
  Partial<Pick<CurrencyDeal, 'date' | 'customer_name' | 'phone' | 'supplier' | 'pay_mode' | 'description'>>

/**
 * One ledger posting of a deal with its text; a purchase has one, a sale in the present form up to
 * two.
 */
interface DealLine {
  posting: Posting
  desc: string
  /** tells the reversals of a sale apart */
  part?: 'cost' | 'profit' | 'loss'
}

const unitsText = ({ amount, currency }: CurrencyDeal) => `${amount.toFixed(2)} ${currency}`
const dealText = (deal: CurrencyDeal) => `${unitsText(deal)} @ ${deal.rate.toFixed(4)}`

/**
 * Must give the same postings for a stored deal at any later time, because `removeDeal` calls it
 * again to reverse them.
 */
function linesOf(deal: CurrencyDeal): DealLine[] {
  const { total_pkr: total, profit } = deal
  const [cash, customer] = [paymentAccount(deal), `(${deal.customer_name})`]
  if (deal.type === 'Buy')
    return [{ posting: postings.currencyBought(cash, total), desc: `Forex Buy ${dealText(deal)} ${customer}` }]
  const sale = `Forex Sale ${dealText(deal)} ${customer}`
  // Older sales have one line over the whole price, and their reversal needs that same line.
  if (deal.v < 2) return [{ posting: postings.currencyProfit(cash, total), desc: sale }]
  const result = (part: 'profit' | 'loss', posting: Posting): DealLine => ({
    posting,
    desc: `Forex Sale ${part} ${unitsText(deal)} ${customer}`,
    part,
  })
  // 100 units bought at 75 and sold at 76 give a total of 7600 and a profit of 100: 7500 as cost
  // and 100 as profit. Sold at 74, the whole 7400 is the cost line and the loss of 100 is a line
  // without the cash account.
  const lines: DealLine[] = [
    { posting: postings.currencySold(cash, total - Math.max(0, profit)), desc: `${sale} — cost`, part: 'cost' },
    profit > 0
      ? result('profit', postings.currencyProfit(cash, profit))
      : result('loss', postings.currencyLoss(-profit)),
  ]
  // A sale at exactly the average rate has a result of zero, and that line is dropped here.
  return lines.filter(({ posting }) => posting.amount > halfPaisa)
}

function removeDeal(batch: Batch, id: string): void {
  const deal = softDelete(batch, currencyDeals, id)
  if (!deal) return
  const deleted = `forex ${deal.type.toLowerCase()} #${deal.no} deleted`
  for (const { posting, part } of linesOf(deal))
    postReversal(batch, id, posting, { desc: part ? `${deleted} — ${part}` : deleted })
  addActivity(batch, 'forex_del', `deal ${deal.no} reversed`)
}

/** The id of the deal that takes an edited one's place. Two devices choose the same, so two edits leave one deal. */
function successorOf(id: string): string {
  // An id without a dot counts as zero edits: `fx_a` becomes `fx_a.1`, and that becomes `fx_a.2`.
  const [first, edits = 0] = id.split('.')
  return `${first}.${Number(edits) + 1}`
}

/** An edit deletes the old deal and stores a new one, which is tested against the vault without the old one. */
export function saveForexDeal(tx: Tx, entry: DealEntry, as: SaveAs = ''): string {
  const { batch, stored, repeated } = openSave(tx, currencyDeals, as, 'currency', 'quick:c')
  if (repeated) return repeated
  const { type, currency, amount, rate } = entry
  // Written as a negated test so that NaN is refused too.
  if (!(amount > 0 && rate > 0)) refuse('Amount aur rate zaroori hain')
  // Has to come before the vault is read, or the old deal would still count in the stock and the
  // average rate.
  if (stored) removeDeal(batch, stored.uid)
  const { stock, averageRate } = forexPosition(tx, currency)
  if (type === 'Sale' && fallsShort(stock, amount)) refuse(`Vault me sirf ${amountText(stock)} ${currency} mojood hai!`)
  // A purchase costs its own rate, which makes its profit below zero units of rate times the
  // amount, that is 0.
  const cost_rate = type === 'Sale' ? averageRate : rate
  const pay_mode = entry.pay_mode || 'Cash'
  const values = {
    ...entry,
    date: entry.date || batch.today,
    customer_name: entry.customer_name || 'Walk-in',
    phone: entry.phone || undefined,
    total_pkr: amount * rate,
    cost_rate,
    profit: (rate - cost_rate) * amount,
    pay_mode,
    acc: accountForMode(pay_mode),
    v: 2,
  }
  const deal = stampRecord(batch, currencyDeals, values, stored ? { newId: successorOf(stored.uid) } : as)
  // The lines come from the stamped deal, not from the entry, so they carry the defaults filled in
  // above.
  for (const { posting, desc } of linesOf(deal)) postReplacement(batch, deal.uid, posting, { desc, dt: deal.date })
  addActivity(batch, type === 'Sale' ? 'forex_sale' : 'forex_buy', dealText(deal))
  return deal.uid
}

function deleteForexDeal(tx: Tx, id: string): void {
  removeDeal(openBatch(tx, 'currency:d'), id)
}

export const currencyOperations = { writes: { saveForexDeal, deleteForexDeal } }
