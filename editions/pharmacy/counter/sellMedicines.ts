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
  /** the cash handed over, or what is paid at once of an udhaar bill */
  given?: number
  parchi?: boolean
  doctor?: string
  /** whose prescription it is; names a bill without a customer */
  patient?: string
  salesman?: string
  by?: string
  date?: number
  /** the medicines that the cashier has agreed to sell beyond their stock, and from an expired batch */
  agreed?: { short?: readonly string[]; expired?: readonly string[] }
}

export function saleTotals(lines: readonly { qty: number; price: number }[], discPct: number) {
  const subtotal = subtotalOf({ lines })
  const disc = roundRupees((subtotal * discPct) / 100)
  return { subtotal, disc, total: subtotal - disc }
}

/** Stores a bill under the next number and answers its uid. The same uid twice makes one bill. */
export function sellMedicines(tx: Tx, uid: string, sale: Sale): string {
  if (liveDoc(tx, bills, uid)) return uid
  const { cust = '', method = 'cash', discPct = 0, parchi = false, by = '', date = tx.now } = sale
  const { patient = '', doctor = '', given = 0 } = sale
  if (sale.lines.length === 0) refuse('Pehle dawai add karein')
  if (!(discPct >= 0 && discPct <= 100)) refuse('Discount 0 se 100% tak likhein')
  const custName = cust ? neededRecord(tx, customers, cust, 'Customer').name : patient
  if (!cust && method === 'udhaar') refuse('Udhaar ke liye customer chunein')
  const lines = allocatedLines(tx, sale, date)
  const { disc, total } = saleTotals(lines, discPct)
  const money = {
    discPct,
    disc,
    method,
    total,
    paid: method === 'udhaar' ? Math.min(given, total) : total,
    given: method === 'cash' ? given : 0,
  }
  const bill = {
    no: nextPaperNo(tx, bills),
    date,
    ...{ cust, custName, doctor, note: '', by },
    lines,
    ...money,
    parchi,
    patient: patient || undefined,
    salesman: sale.salesman || undefined,
    cancelled: false,
    createdAt: date,
  }
  return createDoc(tx, bills, bill, uid).uid
}

/** The batches are chosen from the stock as it is now. What the cashier was not asked about stops the sale. */
function allocatedLines(tx: Tx, { lines, agreed = {}, parchi }: Sale, date: number): MedicineLine[] {
  const rules = storedSettings(tx, settings)
  const take = batchAllocator((med) => storedBatches(tx, med), rules, date)
  return lines.map(({ med, unit, qty, price }) => {
    const medicine = neededRecord(tx, medicines, med, 'Dawai')
    const { name } = medicine
    const factor = unitFactor(medicine, unit)
    const base = Math.round(qty * factor)
    if (!(base > 0)) refuse(`${name} ki tadaad likhein`)
    const { alloc, short, expired, cost } = take(medicine, base)
    if (short > 0 && !agreed.short?.includes(med)) refuse(`${name}: stock kam hai. Bill dobara save karein.`)
    if (expired > 0 && !agreed.expired?.includes(med)) refuse(`${name}: batch expire hai. Bill dobara save karein.`)
    const sch = needsPrescription(medicine)
    if (sch && rules.scheduleWarn && !parchi) refuse(`${name}: doctor ki parchi zaroori hai`)
    return new MedicineLine({
      med,
      name,
      unit,
      qty,
      price: price ?? medicine.rate * factor,
      base,
      tp: cost / base,
      alloc,
      sch,
    })
  })
}
