import { sameName } from '#core/formats/texts.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { confirm } from '#kit/overlays/confirm.tsx'

interface SupplierBill {
  uid: string
  billNo: string
}

/**
 * Asks before a second purchase gets the number of another one among the same supplier's `bills`: typed in by two people,
 * its goods and its debt would count twice.
 */
export async function agreesToSecondBill(
  bills: readonly (SupplierBill & { date: number })[],
  { uid, billNo }: SupplierBill,
  stored?: SupplierBill,
): Promise<boolean> {
  if (!billNo || billNo === stored?.billNo) return true
  const twin = bills.find((bill) => bill.uid !== uid && sameName(bill.billNo, billNo))
  if (!twin) return true
  return confirm({
    title: billIsTaken,
    text: `Bill # ${twin.billNo} (${dateText(twin.date)}) is supplier ki purchase mein hai. Dobara save karne se maal aur khata dugna ho jaye ga.`,
    yes: 'Ye alag bill hai',
    danger: true,
  })
}

/** What a form says when its user went back. */
export const billIsTaken = 'Ye bill pehle se darj hai'
