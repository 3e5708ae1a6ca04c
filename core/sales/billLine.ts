import { roundMoney } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'
import { type BusinessType, kinds } from '../kinds.ts'
import type { ImeiRecord } from '../serials/imeiRecord.ts'
import { type CartLine, lineRate, lineShownName, lineTotal } from './cart/cartLine.ts'
import type { SaleItem } from './sale.ts'

/** A line as a bill stores it, with the uids of the phones or laptops that it sells: none while they are to be chosen. */
export type BillLine = Pick<
  SaleItem,
  'productId' | 'productUid' | 'productName' | 'quantity' | 'salePrice' | 'purchasePrice' | 'totalPrice'
> & { units?: readonly string[] }

/**
 * A cart line as it is billed. Chosen units are named on it: the line costs what they had cost, and sells at their own
 * prices unless the cashier has typed one.
 */
export function billLineOf(line: CartLine, units: readonly ImeiRecord[] = []): BillLine {
  const { product, quantity } = line
  const bill = {
    productId: product.id,
    productUid: product.uid,
    productName: lineShownName(line),
    quantity,
    salePrice: lineRate(line),
    purchasePrice: product.purchasePrice,
    totalPrice: lineTotal(line),
  }
  if (units.length === 0) return bill
  const others = Math.max(quantity - units.length, 0)
  const sumWith = (amountOf: (unit: ImeiRecord) => number, other: number) => sumOf(units, amountOf) + others * other
  const hasOwnRate = line.rate !== undefined || line.wholesale
  const price = sumWith(({ salePrice }) => salePrice || bill.salePrice, bill.salePrice)
  return {
    ...bill,
    productName: `${product.name} (IMEI ${units.map((unit) => unit.imei).join(', ')})`,
    purchasePrice: sumWith((unit) => unit.purchasePrice, product.purchasePrice) / quantity,
    ...(!hasOwnRate && { salePrice: roundMoney(price / quantity), totalPrice: roundMoney(price) }),
    units: units.map((unit) => unit.uid),
  }
}

type Costed = Pick<BillLine, 'quantity' | 'purchasePrice' | 'totalPrice'>

export const linesCost = (lines: readonly Costed[]): number =>
  roundMoney(sumOf(lines, (line) => line.purchasePrice * line.quantity))

export const linesTotal = (lines: readonly Costed[]): number => roundMoney(sumOf(lines, (line) => line.totalPrice))

const namedImeis = / \(IMEI ([^()]*)\)$/

/** A line's name on paper. It is stored with "IMEI", also where computers have serial numbers. */
export const paperName = (
  { businessType }: { businessType: BusinessType },
  { productName }: Pick<BillLine, 'productName'>,
): string =>
  kinds[businessType].unitNumber === 'serial' ? productName.replace(namedImeis, ' (Serial $1)') : productName

/** The line with only those of its phones on it; of other goods, the line as it is. */
export function withImeis<L extends Pick<BillLine, 'productName'>>(
  line: L,
  keeps: (imei: string, place: number) => boolean,
): L {
  const named = namedImeis.exec(line.productName)
  if (!named) return line
  const kept = named[1].split(', ').filter(keeps)
  return { ...line, productName: `${line.productName.slice(0, named.index)} (IMEI ${kept.join(', ')})` }
}

/** So much of a line, with the phones that stand there on it. */
export function partOfLine(line: BillLine, from: number, quantity: number): BillLine {
  if (quantity >= line.quantity) return line
  const isPart = (_: unknown, place: number) => place >= from && place < from + quantity
  return {
    ...withImeis(line, isPart),
    quantity,
    totalPrice: roundMoney((line.totalPrice * quantity) / line.quantity),
    ...(line.units && { units: line.units.filter(isPart) }),
  }
}
