import { type DocOf, docFamily } from '../../../core/database/documents/docFamily.ts'
import { decimal, flag, integer, list, listOf, text } from '../../../core/database/field.ts'

/** A device left for repair. */
export const repairJobs = docFamily(
  'repairs',
  '',
  {
    customerName: text(),
    phone: text(),
    model: text(),
    imei: text(),
    problem: text(),
    charges: decimal(),
    /** cost of parts bought outside */
    partsCost: decimal(),
    advance: decimal(),
    /** `pending`, `ready` or `delivered` */
    status: text('pending'),
    createdAt: integer(),
    deliveredAt: integer(),
    note: text(),
    jobNo: text(),
    technician: text(),
    /** promised time */
    dueAt: integer(),
    repairWarrantyDays: integer(),
    /** parts taken from stock */
    parts: listOf({ productUid: text(), productId: integer(), name: text(), qty: decimal(1), cost: decimal() }),
    /** the part of the advance that has its bills, and their uids */
    advanceBilled: decimal(),
    advanceSaleUids: list(text()),
    /** a claim on the warranty of an earlier sale or repair */
    claim: flag(),
    /** the unit the job belongs to */
    imeiUid: text(),
    claimResult: text(),
    /** the bill of the delivery */
    saleUid: text(),
  },
  { time: 'createdAt' },
)

export type RepairJob = DocOf<typeof repairJobs>

/** Cost of the parts taken from stock. */
export const stockPartsCost = (job: Pick<RepairJob, 'parts'>): number =>
  job.parts.reduce((sum, part) => sum + part.cost * part.qty, 0)

/** What is still to be paid when the device is handed over. */
export const repairDue = (job: Pick<RepairJob, 'charges' | 'advanceBilled'>): number =>
  Math.max(0, job.charges - job.advanceBilled)

/** The number after the highest one in use. */
export function nextRepairJobNo(jobs: readonly Pick<RepairJob, 'jobNo'>[]): string {
  const highest = jobs.reduce(
    (highest, { jobNo }) => (/^\d{1,9}$/.test(jobNo) ? Math.max(highest, +jobNo) : highest),
    0,
  )
  return String(highest + 1)
}
