import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { Supplier } from '#core/khata/party.ts'
import { adjustSupplier, findOrCreateSupplier, supplierByName } from '#core/khata/supplierWrites.ts'
import { readBusinessType } from '#core/kinds.ts'
import { type PurchaseLine, purchaseBills, purchaseTotal } from '#core/purchases/purchaseBill.ts'
import { supplierOfRecord } from '#core/purchases/purchaseWrites.ts'
import { type ImeiRecord, imeiUnits, whereItWent } from '#core/serials/imeiRecord.ts'
import { unitNumberWord, usesSerials } from '#core/serials/imeiRules.ts'
import { unitsOfPurchase } from '#core/serials/imeiUnits.ts'
import { owedLess } from './owedLess.ts'

/** Whether the shop knows its units by serial numbers. */
export const hasSerialNumbers = (tx: Tx): boolean =>
  usesSerials(readBusinessType(tx.getDoc('profile', 'main')?.data.businessType))

const purchaseBillOf = (tx: Tx, { pbId }: ImeiRecord) => (pbId ? liveDoc(tx, purchaseBills, pbId) : undefined)

/** Who sold the unit to the shop: its purchase bill still knows him when he was renamed. */
export function supplierOfUnit(tx: Tx, unit: ImeiRecord): Supplier | undefined {
  const bill = purchaseBillOf(tx, unit)
  if (bill?.supplierUid) return supplierOfRecord(tx, bill)
  return unit.supplier ? supplierByName(tx, unit.supplier) : undefined
}

const unitLine = (unit: ImeiRecord, word: string): PurchaseLine => ({
  u: unit.productUid,
  n: `${unit.model} (${word} ${unit.imei})`,
  q: 1,
  r: unit.purchasePrice,
  p: '',
  pq: 0,
})

/**
 * Lists units on the purchase bill that they name; what is owed for them is on the supplier's account already. A new
 * bill gets this way of payment and time.
 */
export function addToPurchaseBill(
  tx: Tx,
  units: readonly ImeiRecord[],
  { method, at = tx.now }: { method: string; at?: number },
): void {
  const word = unitNumberWord(hasSerialNumbers(tx))
  const [{ pbId, source, supplier: supplierName, sellerName, sellerPhone, note }] = units
  const stored = liveDoc(tx, purchaseBills, pbId)
  const lines = [...(stored?.lines ?? []), ...units.map((unit) => unitLine(unit, word))]
  const paid = roundMoney((stored?.paid ?? 0) + sumOf(units, (unit) => unit.paidCash))
  const figures = { lines, total: purchaseTotal(lines), paid }
  if (stored) {
    upsertDoc(tx, purchaseBills.write(figures, pbId))
    return
  }
  const supplier = source === 'supplier' && supplierName ? supplierByName(tx, supplierName) : undefined
  const party = { supplierUid: supplier?.uid ?? '', supplierName: supplier?.name ?? '' }
  const seller = `Purana phone: ${[sellerName, sellerPhone].filter(Boolean).join(' ')}`
  const ownNote = source === 'used' ? seller : note
  const texts = { kind: 'imei', ref: '', note: units.length === 1 ? ownNote : '', method, at } as const
  upsertDoc(tx, purchaseBills.write({ ...texts, ...party, ...figures }, pbId))
}

/** Puts another line in the place of the unit's own, or takes it off. A bill without lines goes. */
function replaceBillLine(tx: Tx, unit: ImeiRecord, corrected?: ImeiRecord): void {
  const bill = purchaseBillOf(tx, unit)
  if (!bill) return
  const own = bill.lines.findIndex((line) => line.n.endsWith(` ${unit.imei})`))
  const line = corrected && unitLine(corrected, unitNumberWord(hasSerialNumbers(tx)))
  const lines = bill.lines.flatMap((stored, place) => (place === own ? (line ?? []) : stored))
  const paid = roundMoney(bill.paid - unit.paidCash + (corrected?.paidCash ?? 0))
  // Only what differs is sent: another counter may correct another phone of this bill.
  if (lines.length > 0) changeDoc(tx, purchaseBills, bill.uid, { lines, total: purchaseTotal(lines), paid })
  else upsertDoc(tx, purchaseBills.write({ deleted: true }, bill.uid))
}

/**
 * Takes a unit that was never bought off its bill and its supplier's account. What was paid stays paid, for others on the bill
 * that are still owed.
 */
export function undoPurchase(tx: Tx, unit: ImeiRecord): void {
  const onBill = unitsOfPurchase(tx, unit.pbId)
  const less = owedLess(unit, onBill)
  const moved = roundMoney(less - unit.supplierUdhaar)
  let left = moved
  for (const { uid, paidCash, supplierUdhaar } of onBill) {
    const amount = uid === unit.uid ? 0 : Math.min(left, supplierUdhaar)
    if (amount <= 0) continue
    const owed = roundMoney(supplierUdhaar - amount)
    changeDoc(tx, imeiUnits, uid, {
      paidCash: roundMoney(paidCash + amount),
      supplierUdhaar: owed,
      boughtOnUdhaar: true,
    })
    left = roundMoney(left - amount)
  }
  const supplier = supplierOfUnit(tx, unit)
  if (supplier) adjustSupplier(tx, supplier.id, -less)
  replaceBillLine(tx, { ...unit, paidCash: roundMoney(unit.paidCash - moved) })
}

type Payment = Pick<ImeiRecord, 'paidCash' | 'supplierUdhaar' | 'boughtOnUdhaar'>

/**
 * How a unit of this price was paid: a purchase in cash stays one. Of another, what was paid stays so, and the udhaar is now
 * more or less; below 0 it is an advance.
 */
function paymentFor(unit: ImeiRecord, price: number): Payment {
  const { source, paidCash, supplierUdhaar, pbId } = unit
  const boughtOnUdhaar = unit.boughtOnUdhaar || supplierUdhaar !== 0
  // For a phone that the shop had already, or took in exchange, no purchase was paid.
  if (source === 'tradein' || (!boughtOnUdhaar && paidCash <= 0 && !pbId))
    return { paidCash, supplierUdhaar, boughtOnUdhaar }
  const paid = boughtOnUdhaar ? paidCash : price
  return { paidCash: paid, supplierUdhaar: roundMoney(price - paid), boughtOnUdhaar }
}

/**
 * Books a unit's purchase as it would have been with the corrected price and supplier: on its bill, and on the accounts of
 * both suppliers. Gives what the unit has to store for it.
 */
export function correctPurchase(tx: Tx, unit: ImeiRecord, edited: ImeiRecord): Partial<ImeiRecord> {
  const purchasePrice = roundMoney(edited.purchasePrice)
  const hasNewPrice = purchasePrice !== unit.purchasePrice
  const hasNewSupplier = edited.supplier !== unit.supplier
  if (unit.status === 'supret' && (hasNewPrice || hasNewSupplier))
    refuse(`${whereItWent(unit)}: ab is mobile ki khareed aur supplier nahi badalte.`)
  const purchase = { purchasePrice, ...(hasNewPrice && paymentFor(unit, purchasePrice)) }
  const corrected = { ...edited, ...purchase }
  const earlier = supplierOfUnit(tx, unit)?.name ?? unit.supplier
  if (!hasNewSupplier) {
    owe(tx, earlier, corrected.supplierUdhaar - unit.supplierUdhaar)
    replaceBillLine(tx, unit, corrected)
    return purchase
  }
  if (corrected.supplierUdhaar !== 0 && !corrected.supplier) refuse('Udhaar ke liye supplier ka naam likhein.')
  owe(tx, earlier, -unit.supplierUdhaar)
  if (corrected.supplierUdhaar < 0) findOrCreateSupplier(tx, corrected.supplier)
  owe(tx, corrected.supplier, corrected.supplierUdhaar)
  const bill = purchaseBillOf(tx, unit)
  if (!bill) return purchase
  replaceBillLine(tx, unit)
  const pbId = `pb_i${tx.newUid()}`
  addToPurchaseBill(tx, [{ ...corrected, pbId }], bill)
  return { ...purchase, pbId }
}

/** A supplier who was deleted comes back when more is owed to him; what was owed went with him. */
function owe(tx: Tx, supplierName: string, amount: number): void {
  if (amount === 0 || !supplierName) return
  const supplier = amount > 0 ? findOrCreateSupplier(tx, supplierName) : supplierByName(tx, supplierName)
  if (supplier) adjustSupplier(tx, supplier.id, roundMoney(amount))
}
