import { exceeds } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import { say } from '#kit/texts/say.ts'
import type { AgencyLedger } from '../ledger/AgencyLedger.ts'
import { askPaidOnTop, askReceivedOnTop } from '../payments/askMoneyOnTop.ts'
import { type BuyValues, type ItemBuy, takenWithBuy } from './expense.ts'

/** What the buyer of an item has paid for it in "Payments". */
export const paidSince = (ledger: AgencyLedger, item: ItemBuy): number =>
  Math.max(0, item.sale - takenWithBuy(item) - ledger.itemOutstanding(item, true))

/** Why no more can be paid to the supplier with an item that is edited: he got it in "Payments". */
export function paidAlready(ledger: AgencyLedger, item: BuyValues, edit: ItemBuy): string | undefined {
  const open = ledger.itemOutstanding(edit, false) + item.buy - edit.buy
  if (item.supplier !== edit.supplier || item.paid <= edit.paid || !exceeds(item.paid - edit.paid, open))
    return undefined
  const left = money(Math.max(0, open))
  return say(
    `The supplier has been paid for this in "Payments": ${left} is still open`,
    `Supplier ko is ki raqam "Payments" mein di ja chuki hai: ${left} baqi hai`,
  )
}

/** What its buyer has given with an item. Nothing when the user went back. */
export async function askItemReceived(
  ledger: AgencyLedger,
  item: BuyValues,
  edit: ItemBuy | undefined,
): Promise<number | undefined> {
  if (!item.soldTo) return item.received
  const before = edit && takenWithBuy(edit)
  const paidFor = edit && edit.soldTo === item.soldTo ? paidSince(ledger, edit) : 0
  return askReceivedOnTop(ledger, item, { before, paidFor, toPay: item.sale - (before ?? 0) })
}

/** What its supplier has got with an item. Nothing when the user went back. */
export function askItemPaid(
  ledger: AgencyLedger,
  item: BuyValues,
  edit: ItemBuy | undefined,
): Promise<number | undefined> {
  const before = edit?.paid
  const paidFor = edit && edit.supplier === item.supplier ? Math.max(0, ledger.itemPaid(edit) - edit.paid) : 0
  return askPaidOnTop(ledger, item, { before, paidFor, toPay: item.buy - (before ?? 0) })
}
