import type { AgencyLedger } from '../ledger/AgencyLedger.ts'
import { askReceivedOnTop } from '../payments/askReceivedOnTop.ts'
import { type BuyValues, type ItemBuy, takenWithBuy } from './expense.ts'

/** What the buyer of an item has paid for it in "Payments". */
export const paidSince = (ledger: AgencyLedger, item: ItemBuy): number =>
  Math.max(0, item.sale - takenWithBuy(item) - ledger.itemOutstanding(item, true))

/** What its buyer has given with an item. Nothing when the user went back. */
export async function askItemReceived(
  ledger: AgencyLedger,
  item: BuyValues,
  edit: ItemBuy | undefined,
): Promise<number | undefined> {
  if (!item.soldTo) return item.received
  const before = edit ? takenWithBuy(edit) : 0
  const paidFor = edit && edit.soldTo === item.soldTo ? paidSince(ledger, edit) : 0
  return askReceivedOnTop(ledger, item, { before, paidFor, toPay: item.sale - before })
}
