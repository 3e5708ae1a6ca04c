import { liveDoc, upsertDoc } from '../../../core/database/documents/documents.ts'
import { accepted, type Refused, refuse } from '../../../core/database/refusal.ts'
import type { Tx } from '../../../core/database/Tx.ts'
import { halfRupee, nearZero } from '../../../core/formats/tolerances.ts'
import { adjustStock } from '../../../core/products/productWrites.ts'
import { quickBill } from '../../../core/sales/checkout/quickBill.ts'
import { type Sale, sales } from '../../../core/sales/sale.ts'
import { nextRepairJobNo, type RepairJob, repairDue, repairJobs, stockPartsCost } from './repairJob.ts'

export interface RepairJobInput {
  /** the job's key; made by the page for a new one */
  uid: string
  fields: Partial<
    Omit<RepairJob, 'uid' | 'updatedAt' | 'parts' | 'advanceBilled' | 'advanceSaleUids' | 'deliveredAt' | 'saleUid'>
  >
  /** all parts that the job takes from stock */
  parts: RepairJob['parts']
  /** the key of the bill for an advance that has none yet; without it the advance is not billed */
  advanceSaleUid?: string
}

export interface SavedRepairJob {
  job: RepairJob
  /** the bill made for the advance */
  advanceSale?: Sale
}

/** Stores a repair job, moves its parts by what changed, and bills what was newly paid in advance. */
export function saveRepairJob(tx: Tx, input: RepairJobInput): SavedRepairJob | Refused {
  const stored = liveDoc(tx, repairJobs, input.uid)
  const jobNo = stored?.jobNo || input.fields.jobNo || nextRepairJobNo(tx.listDocs('repairs').map(repairJobs.read))
  moveParts(tx, stored?.parts ?? [], input.parts, `Repair job #${jobNo}`)
  const createdAt = stored?.createdAt ?? input.fields.createdAt ?? tx.now
  upsertDoc(tx, repairJobs.write({ ...input.fields, createdAt, jobNo, parts: input.parts }, input.uid))
  const job = liveDoc(tx, repairJobs, input.uid)!
  const unbilled = job.advance - job.advanceBilled
  if (!input.advanceSaleUid || unbilled <= halfRupee) return { job }
  const advanceSale = accepted(billRepairAdvance(tx, job.uid, unbilled, input.advanceSaleUid))
  return { job: liveDoc(tx, repairJobs, job.uid)!, advanceSale }
}

function moveParts(tx: Tx, before: RepairJob['parts'], now: RepairJob['parts'], note: string): void {
  const taken = new Map<number, number>()
  for (const part of now) taken.set(part.productId, (taken.get(part.productId) ?? 0) + part.qty)
  for (const part of before) taken.set(part.productId, (taken.get(part.productId) ?? 0) - part.qty)
  for (const [productId, quantity] of taken) {
    if (productId !== 0 && Math.abs(quantity) > nearZero) adjustStock(tx, productId, -quantity, note)
  }
}

/** Bills an advance, under a key made by the page so that the same press twice makes one bill. */
export function billRepairAdvance(tx: Tx, jobUid: string, amount: number, saleUid: string): Sale | Refused {
  const job = liveDoc(tx, repairJobs, jobUid) ?? refuse('Ye repair job ab maujood nahi.')
  if (job.advanceSaleUids.includes(saleUid)) return tx.find(sales, 'uid', saleUid)!
  if (!(amount > 0)) refuse('Advance ki raqam likhein.')
  const sale = quickBill(tx, {
    uid: saleUid,
    description: `Repair advance: ${job.model} (Job #${job.jobNo})`,
    amount,
    cost: 0,
    customer: job.customerName,
    phone: job.phone,
    onUdhaar: false,
    paidNow: amount,
  })
  const advanceBilled = job.advanceBilled + amount
  const advance = Math.max(job.advance, advanceBilled)
  const advanceSaleUids = [...job.advanceSaleUids, saleUid]
  upsertDoc(tx, repairJobs.write({ advanceBilled, advance, advanceSaleUids }, jobUid))
  return sale
}

export interface RepairDelivery {
  /** the key of the final bill */
  saleUid: string
  paidNow: number
  onUdhaar: boolean
}

/** Hands the device over: the job as it stands in the form is stored, and the rest is billed. */
export function deliverRepairJob(tx: Tx, input: RepairJobInput, delivery: RepairDelivery): Sale | Refused {
  const delivered = liveDoc(tx, repairJobs, input.uid)
  if (delivered?.status === 'delivered') {
    return tx.find(sales, 'uid', delivered.saleUid) ?? refuse('Ye job pehle deliver ho chuki hai.')
  }
  const { job } = accepted(saveRepairJob(tx, input))
  const sale = quickBill(tx, {
    uid: delivery.saleUid,
    description: `Repair: ${job.model}${job.problem && ` (${job.problem})`} Job #${job.jobNo}`,
    amount: repairDue(job),
    cost: job.partsCost + stockPartsCost(job),
    customer: job.customerName,
    phone: job.phone,
    onUdhaar: delivery.onUdhaar,
    paidNow: delivery.paidNow,
  })
  const handedOver = { status: 'delivered', deliveredAt: tx.now, saleUid: delivery.saleUid }
  upsertDoc(tx, repairJobs.write(handedOver, job.uid))
  return sale
}
