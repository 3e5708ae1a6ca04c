import { liveDoc, writeDocs } from '../database/documents/documents.ts'
import { tally } from '../database/documents/tallies.ts'
import { refuse } from '../database/refusal.ts'
import type { Tx } from '../database/Tx.ts'
import { products } from '../products/product.ts'
import { adjustStock } from '../products/productWrites.ts'
import type { SaleItem } from '../sales/sale.ts'
import { type ImeiRecord, imeiUnits, unitNumberKeys, unitStock } from './imeiRecord.ts'
import { markedToday } from './unitRates.ts'

export const getUnit = (tx: Tx, uid: string): ImeiRecord | undefined => liveDoc(tx, imeiUnits, uid)

const modelOf = (tx: Tx, unit: ImeiRecord | undefined) =>
  unit?.productUid ? tx.find(products, 'uid', unit.productUid) : undefined

function unitsWith(tx: Tx, field: 'saleUid' | 'pbId' | 'status', value: string): ImeiRecord[] {
  // The key is tested first, so that the photos in this collection are never read.
  const rows = tx.query<{ uid: string }>(
    `SELECT uid FROM docs WHERE col = 'imei' AND instr(uid, '_') = 0 AND json_extract(data, '$.${field}') = ?`,
    value,
  )
  return rows.flatMap(({ uid }) => getUnit(tx, uid) ?? [])
}

/** The units that a purchase bill lists. */
export const unitsOfPurchase = (tx: Tx, billUid: string): ImeiRecord[] =>
  billUid ? unitsWith(tx, 'pbId', billUid) : []

/** The units that a bill sold. */
export const unitsOfSale = (tx: Tx, saleUid: string): ImeiRecord[] => unitsWith(tx, 'saleUid', saleUid)

export const unitsInStock = (tx: Tx, number: string): ImeiRecord[] =>
  unitsWith(tx, 'status', 'stock').filter((unit) => unitNumberKeys(unit).includes(number))

interface SoldUnits {
  units: readonly { uid: string; price: number; atModelRate?: boolean }[]
  saleUid: string
  customerName: string
  phone: string
  warrantyDays: number
  warrantyMonths: number
}

/** Puts the units on their bill. One that was sold or sent back meanwhile ends the whole sale. */
export function markImeiUnitsSold(tx: Tx, sold: SoldUnits): void {
  if (new Set(sold.units.map(({ uid }) => uid)).size < sold.units.length) refuse('Aik mobile bill par do baar hai.')
  for (const { uid } of sold.units) {
    const unit = getUnit(tx, uid)
    if (unit?.status !== 'stock')
      refuse(`${unit ? `${unit.model} (${unit.imei})` : 'Ye mobile'} ab stock mein nahi hai.`)
  }
  writeDocs(
    tx,
    sold.units.map(({ uid, price, atModelRate = false }) =>
      imeiUnits.write(
        {
          status: 'sold',
          customerName: sold.customerName.trim(),
          phone: sold.phone.trim(),
          soldAt: tx.now,
          soldPrice: price,
          atModelRate,
          modelRate: modelOf(tx, getUnit(tx, uid))?.salePrice ?? 0,
          saleUid: sold.saleUid,
          billedImei: '',
          warrantyDays: sold.warrantyDays,
          warrantyMonths: sold.warrantyDays > 0 ? 0 : sold.warrantyMonths,
        },
        uid,
      ),
    ),
  )
}

/** One unit lies in stock once. The page has checked its numbers, but another device may have taken it in since. */
export function refuseIfInStock(tx: Tx, keys: readonly string[]): void {
  const taken = keys.find((key) => tally(tx, unitStock.byNumber, key) > 0)
  if (taken) refuse(`${taken} pehle se stock mein hai.`)
}

/** Puts units back in stock when the bill with these lines came back. One that the shop has bought back since is there. */
export function returnImeiUnits(tx: Tx, units: readonly ImeiRecord[], items: readonly SaleItem[]): void {
  refuseIfInStock(tx, units.flatMap(unitNumberKeys))
  const back = {
    status: 'stock',
    customerName: '',
    phone: '',
    saleUid: '',
    billedImei: '',
    soldAt: 0,
    soldPrice: 0,
    atModelRate: false,
    modelRate: 0,
    warrantyMonths: 0,
    warrantyDays: 0,
    returnedAt: tx.now,
  }
  writeDocs(
    tx,
    units.map((unit) => {
      const salePrice = markedToday(unit, modelOf(tx, unit))
      return imeiUnits.write({ ...back, ...(salePrice !== unit.salePrice && { salePrice }) }, unit.uid)
    }),
  )
  for (const item of items) for (const unit of unitsOfItem(units, item)) moveToModel(tx, unit, item)
}

/** What came back lies with its line's product. A unit whose model was corrected since the sale belongs to another one. */
function moveToModel(tx: Tx, { productUid, model }: ImeiRecord, item: SaleItem): void {
  if (!productUid || !item.productUid || productUid === item.productUid) return
  const note = `${item.productName} se ${model}`
  const [from, to] = [item.productUid, productUid].map((uid) => tx.find(products, 'uid', uid))
  if (from) adjustStock(tx, from.id, -1, note)
  if (to) adjustStock(tx, to.id, 1, note)
}

/** The number under which a unit stands on its bill. */
export const billedNumber = ({ billedImei, imei }: Pick<ImeiRecord, 'billedImei' | 'imei'>): string =>
  billedImei || imei

/** The phones or laptops that a bill's line sold: the line names them. */
export function unitsOfItem(units: readonly ImeiRecord[], item: Pick<SaleItem, 'productName'>): ImeiRecord[] {
  return units.filter((unit) => [',', ')'].some((end) => item.productName.includes(` ${billedNumber(unit)}${end}`)))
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
