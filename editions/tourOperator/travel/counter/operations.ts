import { restoreDoc } from '#core/database/documents/familyDocs.ts'
import { onlyOnce } from '#core/database/outbox.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { shopMoney } from '#editions/shared/settings/settingsDocument.ts'
import { addDays } from '../../access/dates.ts'
import { findRecord } from '../../access/record.ts'
import { parties } from '../../parties/party.ts'
import { accountForMode, paymentAccount } from '../../posting/accounts.ts'
import { addActivity, type Batch, openBatch, softDelete, stampRecord } from '../../posting/batch.ts'
import { postLedgerLine, postReversal } from '../../posting/ledgerLine.ts'
import { postings } from '../../posting/postings.ts'
import { averageCostWith, inventoryItems, isService, itemUnitCost } from '../inventory/item.ts'
import { bringBackParty } from '../payments/partyBalance.ts'
import {
  type counterModes,
  isStanding,
  noWalkInCredit,
  type PosReceipt,
  type PosSale,
  posReceipts,
  posSaleCustomerName,
  posSaleNumber,
  posSales,
} from './posSale.ts'

export interface CounterSale {
  /** made with the cart, so that a second press sells nothing */
  newId: string
  /** none for a walk-in customer */
  partyId?: string
  walkInName: string
  lines: readonly { item_id: string; qty: number; rate: number }[]
  discount: number
  mode: (typeof counterModes)[number]
  /** the bank that took the money, in place of the mode's */
  bank?: string
  received: number
}

/** With today's costs. A line whose item has been deleted meanwhile is left out. */
const soldLines = (tx: Tx, { lines }: CounterSale): PosSale['lines'] =>
  lines.flatMap(({ item_id, qty, rate }) => {
    const item = findRecord(tx, inventoryItems, item_id)
    if (!item || !(qty > 0)) return []
    return { item_id, name: item.name, sku: item.sku, qty, rate, cost: itemUnitCost(item), kind: item.kind }
  })

const costOf = (lines: PosSale['lines']) => sumOf(lines, ({ qty, cost }) => qty * cost)
const stockPosting = ({ lines }: PosSale) => postings.stockOut(costOf(lines.filter((line) => !isService(line))))

function paymentValues({ mode, bank, received, partyId }: CounterSale, total: number) {
  if (mode === 'Udhaar' && isDue(received - total)) refuse('Udhaar mein mila hua amount total se zyada nahi ho sakta.')
  const paid_now = Math.min(Math.max(0, received), total)
  const isOpen = isDue(total - paid_now)
  if (isOpen && !partyId) refuse(noWalkInCredit)
  const pay_mode = mode === 'Udhaar' ? 'Cash' : mode
  const onCredit = paid_now > 0 ? `${pay_mode} + Udhaar` : 'Udhaar'
  return {
    paid_now,
    pay_mode,
    mode: isOpen ? onCredit : pay_mode,
    acc: (pay_mode !== 'Cash' && bank) || accountForMode(pay_mode),
  }
}

/** Posts the cost of the goods and the money taken; what stays owing is posted when it is paid. Gives the sale's id. */
function savePosSale(tx: Tx, input: CounterSale): string {
  const batch = openBatch(tx, 'inventory:c')
  const { newId, partyId, discount } = input
  if (tx.getDoc(posSales.collection, newId)) return newId
  const lines = soldLines(tx, input)
  if (lines.length === 0) refuse('Cart khali hai — item chunein.')
  if (discount < 0 || lines.some(({ rate }) => rate < 0)) refuse('Raqam 0 se kam nahi ho sakti.')
  const party =
    partyId === undefined ? undefined : (findRecord(tx, parties, partyId) ?? refuse('Agent / Customer chunein.'))
  const subtotal = sumOf(lines, ({ qty, rate }) => qty * rate)
  const total = Math.max(0, subtotal - discount)
  const paid = paymentValues(input, total)
  const owing = total - paid.paid_now
  const values = {
    ...paid,
    dt: batch.now,
    posting_date: batch.today,
    client_id: party?.uid ?? '',
    walk_name: party ? '' : input.walkInName.trim(),
    lines,
    subtotal,
    discount,
    total,
    cost_total: costOf(lines),
    profit: total - costOf(lines),
    due_date: isDue(owing) ? addDays(batch.today, party?.terms ?? 0) : '',
    note: '',
  }
  const sale = stampRecord(batch, posSales, values, { newId })
  const number = posSaleNumber(sale)
  postLedgerLine(batch, stockPosting(sale), { desc: `${number} cost of stock sold`, src: newId })
  const desc = `${number} sale${party ? ` — ${party.name}` : ''} (${sale.pay_mode})`
  const money = postings.counterMoney(sale.acc, sale.paid_now, sale.client_id)
  postLedgerLine(batch, money, { desc, mode: sale.pay_mode, src: newId })
  const credit = isDue(owing) ? ` (udhaar ${amountText(owing)})` : ''
  addActivity(batch, 'pos_sale', `${number} ${party?.name ?? 'Walk-in'} ${shopMoney(batch.tx, total)}${credit}`)
  return newId
}

const postingOfReceipt = (receipt: PosReceipt) =>
  postings.counterMoney(paymentAccount(receipt), receipt.amount_received, receipt.client_id)

/** They still cost what they did when they were sold. An item that was deleted when its last piece was sold is there again. */
function takeBackGoods(batch: Batch, { item_id, qty, cost }: PosSale['lines'][number]): void {
  const { tx } = batch
  restoreDoc(tx, inventoryItems, item_id)
  const item = findRecord(tx, inventoryItems, item_id)
  if (item && !isService(item))
    stampRecord(batch, inventoryItems, { avg_cost: averageCostWith(tx, item, qty, cost) }, item_id)
}

/**
 * A sale is returned whole: the goods are back in stock, and what was paid at the counter is paid back the way it came. What
 * its customer paid later stays his, in his khata. The sale stays what it was on its day.
 */
function returnPosSale(tx: Tx, id: string): void {
  const batch = openBatch(tx, 'inventory:d')
  const sale = findRecord(tx, posSales, id)
  if (!sale || !isStanding(sale)) return
  onlyOnce(tx, sale, `Bill ${sale.no} ki wapsi`, sale.total)
  for (const line of sale.lines) if (!isService(line)) takeBackGoods(batch, line)
  const back = stampRecord(batch, posSales, {
    ...sale,
    lines: sale.lines.map((line) => ({ ...line, qty: -line.qty })),
    subtotal: -sale.subtotal,
    discount: -sale.discount,
    total: -sale.total,
    cost_total: -sale.cost_total,
    profit: -sale.profit,
    paid_now: -sale.paid_now,
    acc: sale.acc || accountForMode(sale.pay_mode),
    dt: batch.now,
    posting_date: batch.today,
    due_date: '',
    return_of: id,
  })
  stampRecord(batch, posSales, { returned_as: back.uid }, id)
  const desc = `${posSaleNumber(sale)} returned`
  postLedgerLine(batch, stockPosting(back), { desc: `${desc} (stock back)`, src: back.uid })
  const money = postings.counterMoney(back.acc, back.paid_now, back.client_id)
  postLedgerLine(batch, money, { desc: `${desc} (cash back)`, mode: back.pay_mode, src: back.uid })
  bringBackParty(tx, sale.client_id)
  addActivity(
    batch,
    'pos_return',
    `${posSaleNumber(sale)} ${posSaleCustomerName(tx, sale)} ${shopMoney(tx, sale.total)}`,
  )
}

export function reversePosReceipt(batch: Batch, id: string): void {
  const receipt = softDelete(batch, posReceipts, id)
  if (!receipt) return
  postReversal(batch, id, postingOfReceipt(receipt), { desc: `POS receipt RV-${receipt.rv} deleted` })
  bringBackParty(batch.tx, receipt.client_id)
  addActivity(batch, 'pos_pay_del', `RV-${receipt.rv}`)
}

export const counterOperations = { writes: { savePosSale, returnPosSale } }
