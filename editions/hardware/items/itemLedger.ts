import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { TradeStore } from '#editions/shopTemplate/BooksStore.ts'
import type { StockItem } from '#editions/shopTemplate/items/item.ts'
import { type ItemHistoryLine, itemHistory } from '#editions/shopTemplate/stock/itemHistory.ts'

/** A movement with the stock after it. A shift has the quantity 0, since the total stays. */
export interface ItemLedgerLine extends Omit<ItemHistoryLine, 'kind' | 'title' | 'detail'> {
  kind: ItemHistoryLine['kind'] | 'open'
  after: number
}

const longAgo = new Date(2001, 0, 1).getTime()

/** Every movement of an item from its opening stock on, oldest first. */
export function buildItemLedger(books: TradeStore, item: StockItem): ItemLedgerLine[] {
  const qty = item.openG + item.openD
  const opening = { date: item.createdAt || longAgo, kind: 'open' as const, what: 'Opening stock', ref: '', qty }
  const lines = [...(qty === 0 ? [] : [opening]), ...itemHistory(books, item.uid).reverse()]
  let after = 0
  return lines
    .sort((a, b) => a.date - b.date)
    .map((line) => {
      const qty = line.kind === 'shift' ? 0 : line.qty
      after = roundTo3Decimals(after + qty)
      return { ...line, qty, after }
    })
}

const ofKind = (lines: readonly ItemLedgerLine[], kind: ItemLedgerLine['kind']) =>
  lines.filter((line) => line.kind === kind)

/** The quantity and the amount of each party, the largest quantity first. */
function byParty(lines: readonly ItemLedgerLine[]) {
  const parties = [...Map.groupBy(lines, ({ party = '' }) => party)].map(([party, own]) => ({
    party,
    qty: sumOf(own, ({ qty }) => Math.abs(qty)),
    amount: sumOf(own, ({ qty, rate = 0 }) => Math.abs(qty) * rate),
  }))
  return parties.sort((a, b) => b.qty - a.qty)
}

/** The sums of some lines of a ledger. Only the corrections have a sign. */
export function ledgerFigures(lines: readonly ItemLedgerLine[]) {
  const sum = (kind: ItemLedgerLine['kind']) => sumOf(ofKind(lines, kind), ({ qty }) => qty)
  return {
    bought: sum('pur'),
    sold: Math.abs(sum('sale')),
    sales: ofKind(lines, 'sale').length,
    cameBack: sum('ret'),
    wentBack: Math.abs(sum('sret')),
    corrected: roundTo3Decimals(sum('adj')),
    customers: byParty(ofKind(lines, 'sale')),
    suppliers: byParty(ofKind(lines, 'pur')),
  }
}
