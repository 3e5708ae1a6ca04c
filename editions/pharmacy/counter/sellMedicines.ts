import { liveDoc } from '#core/database/documents/documents.ts'
import { createDoc, nextPaperNo } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import { storedSettings } from '#editions/shared/settings/settingsDocument.ts'
import { subtotalOf } from '#editions/shopTemplate/bills/bill.ts'
import { neededRecord } from '#editions/shopTemplate/records.ts'
import { medicines, needsPrescription, unitFactor } from '../medicines/medicine.ts'
import { customers } from '../parties/party.ts'
import { settings } from '../settings/settings.ts'
import { batchAllocator, storedBatches } from '../stock/batches.ts'
import { bills, MedicineLine } from './bill.ts'

export interface Sale {
  /** `price` is what the counter showed; without it the medicine's rate counts */
  lines: readonly { med: string; unit: string; qty: number; price?: number }[]
  cust?: string
  method?: string
  discPct?: number
  /** the cash handed over */
  given?: number
  parchi?: boolean
  by?: string
  date?: number
}

export function saleTotals(lines: readonly { qty: number; price: number }[], discPct: number) {
  const subtotal = subtotalOf({ lines })
  const disc = roundRupees((subtotal * discPct) / 100)
  return { subtotal, disc, total: subtotal - disc }
}

/** Stores a bill under the next number and answers its uid. The same uid twice makes one bill. */
export function sellMedicines(tx: Tx, uid: string, sale: Sale): string {
  if (liveDoc(tx, bills, uid)) return uid
  const { cust = '', method = 'cash', discPct = 0, given = 0, parchi = false, by = '', date = tx.now } = sale
  if (sale.lines.length === 0) refuse('Pehle dawai add karein')
  if (!(discPct >= 0 && discPct <= 100)) refuse('Discount 0 se 100% tak likhein')
  const custName = cust ? neededRecord(tx, customers, cust, 'Customer').name : ''
  if (!cust && method === 'udhaar') refuse('Udhaar ke liye customer chunein')
  const lines = allocatedLines(tx, sale, date)
  const { disc, total } = saleTotals(lines, discPct)
  const money = {
    discPct,
    disc,
    method,
    total,
    paid: method === 'udhaar' ? 0 : total,
    given: method === 'cash' ? given : 0,
  }
  const bill = {
    no: nextPaperNo(tx, bills),
    date,
    ...{ cust, custName, doctor: '', note: '', by },
    lines,
    ...money,
    parchi,
    cancelled: false,
    createdAt: date,
  }
  return createDoc(tx, bills, bill, uid).uid
}

/** The batches are chosen from the stock as it is now. */
function allocatedLines(tx: Tx, { lines }: Sale, date: number): MedicineLine[] {
  const take = batchAllocator((med) => storedBatches(tx, med), storedSettings(tx, settings), date)
  return lines.map(({ med, unit, qty, price }) => {
    const medicine = neededRecord(tx, medicines, med, 'Dawai')
    const { name } = medicine
    const factor = unitFactor(medicine, unit)
    const base = Math.round(qty * factor)
    if (!(base > 0)) refuse(`${name} ki tadaad likhein`)
    return new MedicineLine({
      med,
      name,
      unit,
      qty,
      price: price ?? medicine.rate * factor,
      base,
      tp: medicine.tp,
      alloc: take(med, base).alloc,
      sch: needsPrescription(medicine),
    })
  })
}
