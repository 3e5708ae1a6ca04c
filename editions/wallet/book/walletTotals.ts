import { roundMoney } from '#core/formats/rounding.ts'
import { isMoneyKind, type WalletTx, walletProfit, walletTxKinds } from '#editions/shared/wallet/walletTx.ts'

export interface WalletTotals {
  /** of the transactions that customers made */
  count: number
  amount: number
  charges: number
  udhaar: number
  profit: number
  cost: number
  /** on those transactions and as entries of its own */
  commission: number
  expenses: number
  wasooli: number
  byType: ReadonlyMap<string, { amount: number; count: number; profit: number }>
}

export function summarizeWalletTx(txs: readonly WalletTx[]): WalletTotals {
  const byType = new Map<string, { amount: number; count: number; profit: number }>()
  const totals = {
    count: 0,
    amount: 0,
    charges: 0,
    udhaar: 0,
    profit: 0,
    cost: 0,
    commission: 0,
    expenses: 0,
    wasooli: 0,
  }
  for (const tx of txs) {
    const ofType = byType.get(tx.type) ?? { amount: 0, count: 0, profit: 0 }
    if (ofType.count++ === 0) byType.set(tx.type, ofType)
    // not the stored one: two people may have changed the amount and the charges of one entry
    const profit = roundMoney(walletProfit(tx))
    ofType.amount += tx.amount
    ofType.profit += profit
    totals.profit += profit
    if (isMoneyKind(tx.type)) {
      totals.count++
      totals.amount += tx.amount
      totals.charges += tx.charges
      totals.udhaar += tx.udhaar
      totals.commission += tx.commission
    }
    if (tx.type === 'commission') totals.commission += tx.amount
    else if (tx.type === 'expense') totals.expenses += tx.amount
    else if (tx.type === 'wasooli') totals.wasooli += tx.amount
    else if (tx.type !== 'cash') totals.cost += tx.cost
  }
  return { ...totals, byType }
}

/** The kinds that occur, in their usual order. The label of cash stands for both directions, so its sum has no sign. */
export const kindTotals = ({ byType }: WalletTotals) =>
  walletTxKinds.flatMap((type) => {
    const sums = byType.get(type)
    return sums ? { type, ...sums, amount: type === 'cash' ? Math.abs(sums.amount) : sums.amount } : []
  })
