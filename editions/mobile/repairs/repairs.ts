import { currencyIn } from '#core/database/currencyIn.ts'
import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, nextNo, removeDoc } from '#core/database/documents/familyDocs.ts'
import { withIds } from '#core/database/documents/listItems.ts'
import { markedNumber } from '#core/database/documents/numberMark.ts'
import { withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { onlyOnce } from '#core/database/outbox.ts'
import { accepted, type Refused, refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { fallsShort, halfRupee, isPositive, nearZero } from '#core/formats/tolerances.ts'
import { products } from '#core/products/product.ts'
import { adjustStock } from '#core/products/productWrites.ts'
import { quickBill } from '#core/sales/checkout/quickBill.ts'
import { returnBill, storedWaysBack } from '#core/sales/returns/returnBill.ts'
import { type Sale, saleItems, sales } from '#core/sales/sale.ts'
import { deleteImeiTags, type Photos, saveImeiTags } from '../stock/imeiTags.ts'
import { type RepairJob, repairDue, repairJobs, stockPartsCost } from './repairJob.ts'

export interface RepairJobInput {
  /** the job's key; made by the page for a new one */
  uid: string
  fields: Partial<
    Omit<RepairJob, 'uid' | 'updatedAt' | 'parts' | 'advanceBilled' | 'advanceSaleUids' | 'deliveredAt' | 'saleUid'>
  >
  /** the form was opened on a stored job, which must still be there */
  wasStored?: boolean
  /** all parts that the job takes from stock; without them they stay as they are */
  parts?: RepairJob['parts']
  /** those that the form had seen: what somebody else has added meanwhile stays */
  partsSeen?: RepairJob['parts']
  photos?: Photos
  /** the key of the bill for an advance that has none yet; without it the advance is not billed */
  advanceSaleUid?: string
  /** an advance that is new does not go into the drawer */
  advanceByBank?: boolean
}

export interface SavedRepairJob {
  job: RepairJob
  /** the bill made for the advance */
  advanceSale?: Sale
}

/** Stores a repair job, moves its parts by what changed, and bills what was newly paid in advance. */
export function saveRepairJob(tx: Tx, input: RepairJobInput): SavedRepairJob | Refused {
  checkAdvance(tx, input)
  return storeJob(tx, input)
}

function checkAdvance(tx: Tx, { uid, fields }: RepairJobInput): void {
  const { advanceBilled = 0 } = liveDoc(tx, repairJobs, uid) ?? {}
  if (fallsShort(fields.advance ?? advanceBilled, advanceBilled))
    refuse(`Advance ${currencyIn(tx)} ${amountText(advanceBilled)} ki raseed ban chuki hai - is se kam nahi ho sakta.`)
}

/** The same, and an advance that is less than what was billed of it is given back. */
function storeJob(tx: Tx, input: RepairJobInput): SavedRepairJob {
  const stored = liveDoc(tx, repairJobs, input.uid)
  if (input.wasStored && !stored) refuse('Ye repair job ab maujood nahi.')
  if (stored?.status === 'delivered') refuse('Ye job pehle deliver ho chuki hai.')
  const isLess = stored && fallsShort(input.fields.advance ?? stored.advance, stored.advanceBilled)
  // what stays of an advance stays where it was paid
  const byBank = isLess ? giveBackAdvance(tx, stored) : input.advanceByBank
  const jobNo = stored?.jobNo || input.fields.jobNo || nextJobNo(tx)
  const { parts: typed, partsSeen } = input
  const before = stored?.parts ?? []
  const parts = withIds(tx, typed && partsSeen ? withNewer(typed, partsSeen, before) : (typed ?? before), before)
  moveParts(tx, before, parts, jobNo)
  const values = { ...input.fields, jobNo, parts, ...(!stored && { no: Number(jobNo) || 0 }) }
  if (stored) {
    const { status, ...others } = values
    changeDoc(tx, repairJobs, input.uid, others)
    // A device that another counter has handed over meanwhile stays delivered.
    if (status) changeDoc(tx, repairJobs, input.uid, { status }, { status: ['pending', 'ready'] })
  } else createDoc(tx, repairJobs, values, input.uid)
  saveImeiTags(tx, input.uid, input.photos ?? {})
  const job = liveDoc(tx, repairJobs, input.uid)!
  const unbilled = job.advance - job.advanceBilled
  if (!input.advanceSaleUid || unbilled <= halfRupee) return { job }
  const advanceSale = accepted(billRepairAdvance(tx, job.uid, unbilled, input.advanceSaleUid, byBank))
  return { job: liveDoc(tx, repairJobs, job.uid)!, advanceSale }
}

/** The number after the highest one in use. */
function nextJobNo(tx: Tx): string {
  // Every job that has `no` has a random key. Saying so lets the index find the highest without reading all jobs.
  const next = nextNo(tx, { ...repairJobs, randomKeys: true })
  if (next > 1) return String(markedNumber(tx, next))
  // Jobs from a backup may lack `no`; they are all read until the first new job has one.
  const [{ highest }] = tx.query<{ highest: number | null }>(
    `SELECT max(no) AS highest FROM (
      SELECT iif(json_valid(data), CAST(json_extract(data, '$.jobNo') AS INTEGER), 0) AS no FROM docs WHERE col = 'repairs'
    ) WHERE no < 1e9`,
  )
  return String(markedNumber(tx, (highest ?? 0) + 1))
}

function moveParts(tx: Tx, before: RepairJob['parts'], now: RepairJob['parts'], jobNo: string): void {
  const taken = new Map<number, number>()
  const take = ({ productUid, productId }: RepairJob['parts'][number], quantity: number) => {
    // A product has another id on every device; only its uid is the same.
    const id = productUid ? tx.find(products, 'uid', productUid)?.id : productId
    if (id) taken.set(id, (taken.get(id) ?? 0) + quantity)
  }
  for (const part of now) take(part, part.qty)
  for (const part of before) take(part, -part.qty)
  for (const [productId, quantity] of taken) {
    if (Math.abs(quantity) > nearZero) adjustStock(tx, productId, -quantity, `Repair job #${jobNo}`)
  }
}

/** Removes a job for which no money was taken; its parts go back into stock. */
export function deleteRepairJob(tx: Tx, uid: string): Refused | undefined {
  const job = liveDoc(tx, repairJobs, uid)
  if (!job) return undefined
  if (job.advanceBilled > 0 || job.status === 'delivered') refuse('Is job ka bill ban chuka hai, delete nahi ho sakti.')
  onlyOnce(tx, job, `Repair job #${job.jobNo} delete`)
  moveParts(tx, job.parts, [], job.jobNo)
  deleteImeiTags(tx, uid)
  removeDoc(tx, repairJobs, uid)
  return undefined
}

const advanceLine = 'Repair advance: '
const deliveryLine = 'Repair: '

/** Bills an advance, under a key made by the page so that the same press twice makes one bill. */
export function billRepairAdvance(
  tx: Tx,
  jobUid: string,
  amount: number,
  saleUid: string,
  byBank = false,
): Sale | Refused {
  const job = liveDoc(tx, repairJobs, jobUid) ?? refuse('Ye repair job ab maujood nahi.')
  if (job.advanceSaleUids.includes(saleUid)) return tx.find(sales, 'uid', saleUid)!
  if (!(amount > 0)) refuse('Advance ki raqam likhein.')
  const sale = quickBill(tx, {
    uid: saleUid,
    description: `${advanceLine}${job.model} (Job #${job.jobNo})`,
    amount,
    cost: 0,
    customer: job.customerName,
    phone: job.phone,
    onUdhaar: false,
    paidNow: amount,
    byBank,
  })
  const advanceBilled = job.advanceBilled + amount
  const advance = Math.max(job.advance, advanceBilled)
  const advanceSaleUids = [...job.advanceSaleUids, saleUid]
  upsertDoc(tx, repairJobs.write({ advanceBilled, advance, advanceSaleUids }, jobUid))
  return sale
}

/** The customer gets his advance back. What he leaves of it is billed anew. True when all had been paid by bank. */
function giveBackAdvance(tx: Tx, { advanceSaleUids }: RepairJob): boolean {
  const inCash: number[] = []
  for (const uid of advanceSaleUids) {
    const sale = tx.find(sales, 'uid', uid)
    if (!sale || sale.isReturned) continue
    if (tx.list(saleItems, 'saleId', sale.id).length > 1) {
      refuse(`Bill #${sale.billNumber} par advance ke saath aur maal bhi hai. Advance us bill se wapas karein.`)
    }
    inCash.push(storedWaysBack(tx, sale).cash)
    returnBill(tx, sale.id)
  }
  return inCash.length > 0 && !inCash.some(isPositive)
}

const lineOf = (tx: Tx, sale: Sale, name: string) =>
  tx.list(saleItems, 'saleId', sale.id).find((line) => line.productName.startsWith(name))

const jobOfBill = (tx: Tx, { uid }: Sale) =>
  tx
    .query<{ uid: string }>("SELECT uid FROM docs WHERE col = 'repairs' AND instr(data, ?) > 0", uid)
    .map((row) => liveDoc(tx, repairJobs, row.uid))
    .find((job) => uid && (job?.saleUid === uid || job?.advanceSaleUids.includes(uid)))

/** An advance that was paid back no longer counts for its job. What an exchange keeps of it moves to the new bill. */
export function takeBackAdvance(tx: Tx, returned: Sale, replacement?: Sale): void {
  const advanceOn = (sale: Sale) => lineOf(tx, sale, advanceLine)?.totalPrice ?? 0
  const billed = advanceOn(returned)
  const job = billed > 0 && jobOfBill(tx, returned)
  if (!job) return
  const kept = replacement ? advanceOn(replacement) : 0
  const less = (amount: number) => Math.max(0, roundMoney(amount - billed + kept))
  const advanceSaleUids = job.advanceSaleUids.filter((uid) => uid !== returned.uid)
  if (replacement && kept > 0) advanceSaleUids.push(replacement.uid)
  changeDoc(tx, repairJobs, job.uid, {
    // a delivered job goes on saying what was paid for it
    advance: job.status === 'delivered' ? job.advance : less(job.advance),
    advanceBilled: less(job.advanceBilled),
    advanceSaleUids,
  })
}

/** The bill of a delivery came back: the device is in the shop again, ready, with its parts and what was paid in advance. */
export function takeBackDelivery(tx: Tx, returned: Sale, replacement?: Sale): void {
  const job = lineOf(tx, returned, deliveryLine) && jobOfBill(tx, returned)
  if (!job) return
  const isKept = replacement && lineOf(tx, replacement, deliveryLine)
  changeDoc(
    tx,
    repairJobs,
    job.uid,
    isKept
      ? { saleUid: replacement.uid }
      : { status: 'ready', deliveredAt: 0, saleUid: '', advance: job.advanceBilled },
  )
}

interface RepairDelivery {
  /** the key of the final bill */
  saleUid: string
  paidNow: number
  onUdhaar: boolean
  /** it does not go into the drawer */
  byBank?: boolean
}

/** Hands the device over: the job as it stands in the form is stored, and the rest is billed or given back. */
export function deliverRepairJob(tx: Tx, input: RepairJobInput, delivery: RepairDelivery): Sale | Refused {
  const delivered = liveDoc(tx, repairJobs, input.uid)
  if (delivered?.status === 'delivered') {
    return tx.find(sales, 'uid', delivered.saleUid) ?? refuse('Ye job pehle deliver ho chuki hai.')
  }
  if (delivered) onlyOnce(tx, delivered, `Repair job #${delivered.jobNo} deliver`, repairDue(delivered))
  checkAdvance(tx, input)
  const { charges = 0, advance = 0 } = { ...delivered, ...input.fields }
  const fields = { ...input.fields, advance: Math.min(advance, charges) }
  const { job } = storeJob(tx, { ...input, fields })
  const sale = quickBill(tx, {
    uid: delivery.saleUid,
    description: `${deliveryLine}${job.model}${job.problem && ` (${job.problem})`} Job #${job.jobNo}`,
    amount: repairDue(job),
    cost: job.partsCost + stockPartsCost(job),
    customer: job.customerName,
    phone: job.phone,
    onUdhaar: delivery.onUdhaar,
    paidNow: delivery.paidNow,
    byBank: delivery.byBank,
  })
  const handedOver = { status: 'delivered', deliveredAt: tx.now, saleUid: delivery.saleUid }
  upsertDoc(tx, repairJobs.write(handedOver, job.uid))
  return sale
}
