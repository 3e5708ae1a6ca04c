import { dayKey } from '#core/formats/dates.ts'
import { sameName } from '#core/formats/texts.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'
import { dayLength } from '../ledger/ledger.ts'

interface SupplierBill {
  uid: string
  billNo: string
  /** 0 for now */
  date: number
}

/** Some write "kacha", "-" or 0 where a bill has no number. */
const isNumbered = /[1-9۱-۹]/

/** For so long a number stands for one bill. After its last leaf a supplier's bill book begins at 1 again. */
const numberLasts = 7 * dayLength

/**
 * A second purchase would get the number of another one among the same supplier's `bills`, of about the same day or with the
 * same amount for its goods: typed in by two people, its goods and its debt would count twice. Without a number it is known
 * by its day and its amount.
 */
export function secondBill<Goods>(
  bills: readonly (SupplierBill & NoInfer<Goods>)[],
  bill: SupplierBill & NoInfer<Goods>,
  amountOf: (goods: Goods) => number,
  stored?: Pick<SupplierBill, 'billNo'>,
): Doubt | undefined {
  const { uid, billNo, date } = bill
  if (billNo === stored?.billNo) return undefined
  const at = date || Date.now()
  const isSameBill = (other: (typeof bills)[number]) => {
    const hasSameAmount = !isPositive(Math.abs(amountOf(bill) - amountOf(other)))
    if (isNumbered.test(billNo))
      return sameName(other.billNo, billNo) && (Math.abs(at - other.date) < numberLasts || hasSameAmount)
    return !isNumbered.test(other.billNo) && dayKey(at) === dayKey(other.date) && hasSameAmount
  }
  const twin = bills.find((other) => other.uid !== uid && isSameBill(other))
  if (!twin) return undefined
  const which = isNumbered.test(billNo) ? `Bill # ${twin.billNo}` : `${money(amountOf(twin))} ka bill`
  return billTaken(
    `${which} (${dateText(twin.date)}) is supplier ki purchase mein hai. Dobara save karne se maal aur khata dugna ho jaye ga.`,
  )
}

/** A supplier's bill is there already; the text says which. */
export const billTaken = (text: string): Doubt => ({
  title: 'Ye bill pehle se darj hai',
  text,
  yes: 'Ye alag bill hai',
})
