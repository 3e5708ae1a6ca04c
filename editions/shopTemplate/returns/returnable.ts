import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { baseQty } from '../bills/bill.ts'

export interface Goods {
  item: string
  qty: number
  /** base units in one of `qty` */
  f: number
}

/**
 * How much of each line of a bill can still come back, in the line's unit. What came back earlier counts first against
 * the lines of its item that it `isFrom`, then against the item's other lines in their order.
 */
export function returnable<Sold extends Goods, Back extends Goods>(
  sold: readonly Sold[],
  earlier: readonly Back[],
  isFrom: (back: Back, line: Sold) => boolean = () => false,
): number[] {
  const rests = sold.map((line) => ({ line, base: baseQty(line) }))
  for (const back of earlier) {
    const ofItem = rests.filter(({ line }) => line.item === back.item)
    let toPlace = baseQty(back)
    for (const rest of [...ofItem.filter(({ line }) => isFrom(back, line)), ...ofItem]) {
      const taken = Math.min(rest.base, toPlace)
      rest.base -= taken
      toPlace -= taken
    }
  }
  return rests.map(({ line, base }) => roundTo3Decimals(base / line.f))
}
