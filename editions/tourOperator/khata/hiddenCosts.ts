import { sumOf } from '#core/formats/sumOf.ts'
import type { SupplierPurchase } from '../parties/supplier.ts'
import { isCashOrBank } from '../posting/accounts.ts'
import type { LedgerLine } from '../posting/ledgerLine.ts'

// How the books read without the MD password: every balance is true, but no row tells what one sale has cost.

/** A supplier's purchases, newest first, as one on the day of the oldest. The opening payable stays apart. */
export function joinPurchases(purchases: readonly SupplierPurchase[]): SupplierPurchase[] {
  const { opening = [], bought = [] } = Object.groupBy(purchases, ({ source_type }) =>
    source_type === 'opening' ? 'opening' : 'bought',
  )
  if (bought.length === 0) return opening
  const joined: SupplierPurchase = {
    ...bought.reduce((oldest, purchase) => (oldest.purchase_date < purchase.purchase_date ? oldest : purchase)),
    package_title: 'Tamam purchases',
    details: 'tafseel MD password se khulti hai',
    cost_amount: sumOf(bought, ({ cost_amount }) => cost_amount),
    source_type: '',
    source_id: '',
    src: '',
  }
  return [joined, ...opening]
}

const isDealMoney = ({ src, dr, cr }: LedgerLine) => src.startsWith('fx_') && (isCashOrBank(dr) || isCashOrBank(cr))

/** The money of a currency sale is posted in two lines, its cost and its profit. Here they are one. */
export function joinDealLines(lines: readonly LedgerLine[]): LedgerLine[] {
  const deals = new Map<string, LedgerLine>()
  return lines.flatMap((line) => {
    if (!isDealMoney(line)) return line
    const key = `${line.src} ${line.rev}`
    const joined = deals.get(key) ?? { ...line, amount: 0, desc: line.desc.replace(/( —)? (cost|profit)\b/, '') }
    joined.amount += line.amount
    if (deals.has(key)) return []
    deals.set(key, joined)
    return joined
  })
}
