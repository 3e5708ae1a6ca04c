import { roundMoney, roundTo3Decimals } from '../../formats/rounding.ts'
import { nearZero } from '../../formats/tolerances.ts'
import { type BillLine, linesCost, linesTotal } from '../billLine.ts'
import type { Sale, SaleItem } from '../sale.ts'

type OldBill = Pick<Sale, 'totalAmount' | 'grandTotal' | 'amountPaid'>

/**
 * The rate of a sold line once the bill's discount and charges are spread over its goods, as it is shown and stored. Sums
 * use `paidForUnit`: the customer paid the line's total, whose rounding would spoil the rate of 50 grams.
 */
export const priceAfterDiscount = (
  sale: Pick<Sale, 'totalAmount' | 'grandTotal'>,
  item: Pick<SaleItem, 'salePrice'>,
) => (sale.totalAmount <= nearZero ? item.salePrice : roundMoney((item.salePrice * sale.grandTotal) / sale.totalAmount))

export interface ExchangeChoice {
  /** how much of each line comes back, by the line's id */
  returned: Readonly<Record<number, number>>
  newLines: readonly BillLine[]
  /** the difference goes on the customer's khata, less what is paid now */
  onKhata: boolean
  paidNow: number
}

export interface ExchangeFigures {
  /** the lines that the customer keeps, by the id of the old line */
  kept: ReadonlyMap<number, BillLine>
  /** whether anything comes back or is taken new */
  isChosen: boolean
  returnedValue: number
  keptValue: number
  newValue: number
  newTotal: number
  cost: number
  /** what the customer has to pay, or gets back */
  toPay: number
  refund: number
  paidNow: number
  /** what counts as paid on the new bill */
  amountPaid: number
  balanceDue: number
}

/** All figures of an exchange against a bill: what the screen shows and what is stored. */
export function exchangeFigures(sale: OldBill, items: readonly SaleItem[], choice: ExchangeChoice): ExchangeFigures {
  const kept = new Map<number, BillLine>()
  let returnedValue = 0
  let keptValue = 0
  for (const item of items) {
    const back = returnedQuantity(item, choice)
    const quantity = roundTo3Decimals(item.quantity - back)
    const paid = paidForUnit(sale, item)
    returnedValue += paid * back
    if (quantity <= 0) continue
    // the lines add up to the exact sum: paisa lost on each of many pieces would be rupees
    const before = roundMoney(keptValue)
    keptValue += paid * quantity
    kept.set(item.id, keptLine(item, quantity, priceAfterDiscount(sale, item), roundMoney(keptValue) - before))
  }
  const lines = [...kept.values(), ...choice.newLines]
  const isChosen = choice.newLines.length > 0 || items.some((item) => returnedQuantity(item, choice) > 0)
  const newTotal = linesTotal(lines)
  const toPay = isChosen ? Math.max(roundMoney(newTotal - sale.amountPaid), 0) : 0
  const paidNow = choice.onKhata ? Math.min(Math.max(roundMoney(choice.paidNow), 0), toPay) : toPay
  const amountPaid = roundMoney(newTotal - toPay + paidNow)
  return {
    kept,
    isChosen,
    returnedValue: roundMoney(returnedValue),
    keptValue: linesTotal([...kept.values()]),
    newValue: linesTotal(choice.newLines),
    newTotal,
    cost: linesCost(lines),
    toPay,
    refund: isChosen ? Math.max(roundMoney(sale.amountPaid - newTotal), 0) : 0,
    paidNow,
    amountPaid,
    balanceDue: Math.max(roundMoney(newTotal - amountPaid), 0),
  }
}

const returnedQuantity = (item: SaleItem, { returned }: Pick<ExchangeChoice, 'returned'>): number =>
  Math.min(Math.max(roundTo3Decimals(returned[item.id] ?? 0), 0), item.quantity)

/** What one unit of a sold line counts for in sums, not rounded: its share of the line's total. */
function paidForUnit(sale: OldBill, { totalPrice, quantity }: SaleItem): number {
  if (quantity <= 0) return 0
  return (sale.totalAmount <= nearZero ? totalPrice : (totalPrice * sale.grandTotal) / sale.totalAmount) / quantity
}

const keptLine = (item: SaleItem, quantity: number, price: number, total: number): BillLine => ({
  productId: item.productId,
  productUid: item.productUid,
  productName: item.productName,
  quantity,
  salePrice: price,
  purchasePrice: item.purchasePrice,
  totalPrice: roundMoney(total),
})
