import { overpaid } from '#editions/shared/doubts/overpaid.ts'
import { askMoneyOnTop } from '#editions/shared/questions/askMoneyOnTop.ts'
import { doubted } from '#kit/overlays/doubted.tsx'
import type { BooksStore } from '../BooksStore.ts'
import { supplierBalance, supplierName } from '../parties/balances.ts'

interface PaidPurchase {
  /** empty for goods bought from nobody in particular */
  supplier: string
  /** 0 for now */
  date: number
  toPay: number
  paid: number
}

/**
 * What a supplier was paid for a purchase, of what was typed: an advance that he had is not paid again, and what he gets later
 * is no money of the purchase's day. Nothing when the user went back. `stored` is the purchase as the khata has it now, and not
 * as a form was opened with it: another counter may have changed it since.
 */
export async function askNewlyPaid(
  books: BooksStore,
  typed: PaidPurchase,
  stored?: PaidPurchase,
): Promise<number | undefined> {
  const { supplier, date, toPay } = typed
  const balance = supplier ? supplierBalance(books, supplier) : 0
  if (await doubted(overpaid(typed.paid, toPay + Math.max(balance, 0)))) return undefined
  if (!supplier) return typed.paid
  const before = stored?.paid
  const inKhata = stored?.supplier === supplier ? stored.toPay - stored.paid : 0
  return askMoneyOnTop({
    supplier: supplierName(books, supplier),
    advance: inKhata - balance,
    amount: typed.paid,
    before,
    toPay: toPay - (before ?? 0),
    date,
    place: 'supplier ke khate mein "Payment dein"',
  })
}
