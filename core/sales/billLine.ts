import { roundMoney, roundTo3Decimals } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'
import { type BusinessType, kinds } from '../kinds.ts'
import { type CartLine, lineRate, lineShownName, lineTotal } from './cart/cartLine.ts'
import type { SaleItem } from './sale.ts'

/**
 * A line as a bill stores it, with the uids of the phones or laptops that it sells: none while they are to be chosen. They sell at
 * the rate of their model, or each at its own price.
 */
export type BillLine = Pick<
  SaleItem,
  'productId' | 'productUid' | 'productName' | 'quantity' | 'salePrice' | 'purchasePrice' | 'totalPrice'
> & { units?: readonly string[]; atModelRate?: boolean }

/** A cart line as it is billed, with the names of its phones or laptops. */
export function billLineOf(line: CartLine): BillLine {
  const { product, quantity, units = [] } = line
  return {
    productId: product.id,
    productUid: product.uid,
    productName:
      units.length > 0 ? `${product.name} (IMEI ${units.map(({ imei }) => imei).join(', ')})` : lineShownName(line),
    // the least that a bill counts, since what has no quantity cannot come back
    quantity: Math.max(roundTo3Decimals(quantity), 0.001),
    salePrice: lineRate(line),
    // what is hired out comes back
    purchasePrice: product.isRental ? 0 : product.purchasePrice,
    totalPrice: lineTotal(line),
    ...(units.length > 0 && { units: units.map(({ uid }) => uid), atModelRate: true }),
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
