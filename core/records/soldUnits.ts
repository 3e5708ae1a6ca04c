import type { ImeiRecord } from './imeiRecord.ts'
import type { SaleItem } from './sale.ts'

/** The phones or laptops that a bill's line sold: the line names them. */
function unitsOfItem(units: readonly ImeiRecord[], item: Pick<SaleItem, 'productName'>): ImeiRecord[] {
  const numbers = new Set(item.productName.split(/[\s,()]+/))
  return units.filter((unit) => numbers.has(unit.imei))
}

/**
 * The units that come back with an exchange: all of a line that comes back whole, none of one that is kept, and the
 * chosen ones of a line that comes back in part. None when those were not chosen in the right number.
 */
export function returnedUnitsOf(
  units: readonly ImeiRecord[],
  items: readonly SaleItem[],
  kept: ReadonlyMap<number, { quantity: number }>,
  chosen: readonly string[],
): ImeiRecord[] | undefined {
  const back: ImeiRecord[] = []
  for (const item of items) {
    const own = unitsOfItem(units, item)
    const keptUnits = kept.get(item.id)?.quantity ?? 0
    const returned = own.length - Math.min(keptUnits, own.length)
    const picked = returned === own.length ? own : own.filter((unit) => returned > 0 && chosen.includes(unit.uid))
    if (picked.length !== returned) return undefined
    back.push(...picked)
  }
  return back
}
