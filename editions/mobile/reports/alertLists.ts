/*
 * Turns records that are already loaded into ready-to-show tables: old stock, people who sold used
 * phones, technicians' earnings and warranty claims. The functions share no state and change none
 * of their input. Money and dates leave here as finished text, so sums are taken from the records
 * before the cells are built.
 */
import { sumOf } from '#core/formats/sumOf.ts'
import { digitsOf } from '#core/formats/texts.ts'
import type { ImeiRecord } from '#core/serials/imeiRecord.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { claimResultLabel, type RepairJob } from '../repairs/repairJob.ts'

interface AlertRow {
  /**
   * Follows the order of the list's headers, one text per header.
   */
  cells: string[]
  badge?: string
  unit?: ImeiRecord
}

interface AlertList {
  title: string
  headers: string[]
  rows: AlertRow[]
  /** in place of the title and the number of rows */
  summary?: string
}

const cost = (units: readonly ImeiRecord[]) => money(sumOf(units, (unit) => unit.purchasePrice))

/** The units that have been in stock for at least so many days, the oldest first. */
export function agingList(stock: readonly ImeiRecord[], days: number, word: string): AlertList {
  // Rounded down, so a unit added 59.9 day lengths ago counts as 59 and gets no badge yet.
  const ageOf = (unit: ImeiRecord) => Math.floor((Date.now() - unit.addedAt) / dayLength)
  // The filter makes a new array, so sorting it in place leaves the caller's stock in its order.
  const old = stock.filter((unit) => ageOf(unit) >= days).sort((a, b) => a.addedAt - b.addedAt)
  return {
    title: `Pada maal (${days}+ din)`,
    headers: ['Model', word, 'Din', 'Khareed', 'Sale'],
    rows: old.map((unit) => ({
      unit,
      cells: [unit.model, unit.imei, String(ageOf(unit)), money(unit.purchasePrice), money(unit.salePrice)],
      badge: ageOf(unit) >= 60 ? 'PURANA' : undefined,
    })),
    summary: `${old.length} mobile • ${cost(old)} ka maal pada hai`,
  }
}

/** Who has sold used phones to the shop, by CNIC, else by name. The units come newest first. */
export function sellerList(units: readonly ImeiRecord[], alertCount: number): AlertList {
  // With no digits in the CNIC the trimmed, lowercase name is the key, so " Ali " and "ali" meet
  // in one group.
  const groups = Map.groupBy(
    units.filter((unit) => unit.source !== 'supplier'),
    (unit) => digitsOf(unit.sellerCnic) || unit.sellerName.trim().toLowerCase(),
  )
  // Units with neither CNIC nor name share the empty key without being one seller, so they are
  // dropped.
  groups.delete('')
  const rows = [...groups.values()]
    .sort((a, b) => b.length - a.length)
    .map((group) => {
      // Groups keep the order of the input, so the first unit is the latest and gives the contact
      // details and the last date.
      const [{ sellerName, sellerCnic, sellerPhone, addedAt }] = group
      return {
        cells: [sellerName, sellerCnic, sellerPhone, String(group.length), cost(group), dateText(addedAt)],
        badge: alertCount > 0 && group.length >= alertCount ? 'DHYAN' : undefined,
      }
    })
  return {
    title: 'Bechne wale (purane phone)',
    headers: ['Naam', 'CNIC', 'Phone', 'Kitne', 'Kul raqam', 'Aakhri'],
    rows,
  }
}

export function technicianList(jobs: readonly RepairJob[]): AlertList {
  // Names are matched as written, and jobs without a technician are left out below.
  const groups = Map.groupBy(jobs, (job) => job.technician)
  groups.delete('')
  const rows = [...groups].map(([name, own]) => ({
    cells: [
      name,
      String(own.length),
      money(sumOf(own, (job) => job.charges)),
      money(sumOf(own, (job) => job.commission)),
    ],
  }))
  return { title: 'Technician (commission)', headers: ['Technician', 'Jobs', 'Charges', 'Commission'], rows }
}

export const claimList = (jobs: readonly RepairJob[]): AlertList => ({
  title: 'Warranty claims',
  headers: ['Tareekh', 'Customer', 'Model', 'Masla', 'Nateeja'],
  rows: jobs
    .filter((job) => job.claim)
    .map((job) => ({
      cells: [dateText(job.createdAt), job.customerName, job.model, job.problem, claimResultLabel(job)],
    })),
})
