import { type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { decimal, flag, integer, list, listWithIds, mapOf, text } from '#core/database/field.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { phoneKeys } from '#core/formats/texts.ts'
import { filledRows } from '#core/receipts/receipt.ts'
import { unitNumberKeys } from '#core/serials/imeiRecord.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'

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
    /** `jobNo` as a number, which the database has an index for */
    no: integer(),
    technician: text(),
    /** promised time */
    dueAt: integer(),
    repairWarrantyDays: integer(),
    /** parts taken from stock */
    parts: listWithIds({ productUid: text(), productId: integer(), name: text(), qty: decimal(1), cost: decimal() }),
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
    /** The phone's unlock codes, for the form and the shop's copy of the slip only. The pattern's dots are joined by "-". */
    pattern: text(),
    pin: text(),
    /** the technician's share */
    commission: decimal(),
    /** `ok` or `bad` by the name of what was checked at intake */
    checks: mapOf(text()),
    withItems: list(text()),
  },
  {
    onRestore: 'keep',
    time: 'createdAt',
    load: 'history',
    order: newestFirst('createdAt'),
    indexes: { customer: (job) => phoneKeys(job.phone), number: (job) => unitNumberKeys(job) },
  },
)

export type RepairJob = DocOf<typeof repairJobs>

/** Cost of the parts taken from stock. */
export const stockPartsCost = (job: Pick<RepairJob, 'parts'>): number =>
  sumOf(job.parts, (part) => part.cost * part.qty)

/** What is still to be paid when the device is handed over. */
export const repairDue = (job: Pick<RepairJob, 'charges' | 'advanceBilled'>): number =>
  Math.max(0, job.charges - job.advanceBilled)

/** What the customer still owes, as the slip says it. */
export const repairBalance = (job: Pick<RepairJob, 'charges' | 'advance'>): number =>
  Math.max(0, job.charges - job.advance)

/** The work was promised for a time that has passed, and is not done. */
export const isLateJob = (job: RepairJob): boolean =>
  job.status === 'pending' && job.dueAt > 0 && job.dueAt < Date.now()

export const jobLabel = ({ jobNo, model }: RepairJob): string => (jobNo ? `#${jobNo} • ${model}` : model)

/** 0 for a job without a warranty, and before its delivery. */
export const repairWarrantyEnd = ({ deliveredAt, repairWarrantyDays }: RepairJob): number =>
  deliveredAt > 0 && repairWarrantyDays > 0 ? deliveredAt + repairWarrantyDays * dayLength : 0

const statusLabels: Record<string, string> = { pending: 'Pending', ready: 'Tayyar', delivered: 'Delivered' }

export const statusLabel = (status: string): string => statusLabels[status] ?? status

export const claimResults: Readonly<Record<string, string>> = {
  '': 'Abhi faisla nahi',
  repair: 'Repair kiya',
  replace: 'Badal diya',
  company: 'Company bheja',
  reject: 'Reject',
}

export const claimResultLabel = ({ claimResult }: RepairJob): string => claimResults[claimResult] ?? claimResult

export const patternDots = (pattern: string): number[] =>
  pattern
    .split('-')
    .map(Number)
    .filter((dot) => dot >= 1 && dot <= 9)

/** What only the shop's copy of the slip says. */
export function repairExtrasLines({ pattern, pin, checks, withItems }: RepairJob): string[] {
  const marked = (state: string) =>
    Object.keys(checks)
      .filter((item) => checks[item] === state)
      .join(', ')
  return filledRows([
    ['Pattern', patternDots(pattern).join(' > ')],
    ['PIN / password', pin],
    ['Theek', marked('ok')],
    ['Kharab (pehle se)', marked('bad')],
    ['Saath diya', withItems.join(', ')],
  ]).map(([label, value]) => `${label}: ${value}`)
}
