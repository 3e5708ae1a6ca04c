import { type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, removeDoc } from '#core/database/documents/familyDocs.ts'
import { decimal, integer, text } from '#core/database/field.ts'
import { onlyOnce } from '#core/database/outbox.ts'
import { accepted, type Refused, refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { type DateRange, dayKey, isWithin } from '#core/formats/dates.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { exceeds } from '#core/formats/tolerances.ts'
import { billNow } from '#core/khata/openBills.ts'
import { findOrCreateSupplier, supplierByName } from '#core/khata/supplierWrites.ts'
import { purchaseBills } from '#core/purchases/purchaseBill.ts'
import { deletePurchaseBill, storePurchaseBill } from '#core/purchases/purchaseWrites.ts'
import { quickBill } from '#core/sales/checkout/quickBill.ts'
import { returnBill } from '#core/sales/returns/returnBill.ts'
import { type Sale, saleItems, sales } from '#core/sales/sale.ts'
import { countIn, daysOfBill } from '#core/sales/saleQueries.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { recordOfBill } from '../sale/recordOfBill.ts'

/** Work done at the counter on a phone or PC. */
export const serviceRecords = docFamily(
  'imei',
  'svc_',
  {
    type: text('Other'),
    detail: text(),
    customerName: text(),
    phone: text(),
    device: text(),
    charge: decimal(),
    cost: decimal(),
    /** how the cost was paid: `cash`, `udhaar`, or `none` for credit that was bought earlier */
    costMode: text('cash'),
    supplierUid: text(),
    supplierName: text(),
    /** by the customer, at once */
    paid: decimal(),
    /** the customer's bill; the id holds only on the device that made it */
    saleId: integer(),
    saleUid: text(),
    /** the purchase bill of the cost */
    pbId: text(),
    at: integer(),
    note: text(),
  },
  { onRestore: 'keep', load: 'history', order: newestFirst('at'), deletion: 'mark' },
)

export type ServiceRecord = DocOf<typeof serviceRecords>

export const serviceTypes = [
  'Windows install',
  'Account banana',
  'Software / Flashing',
  'FRP / Lock',
  'Data / Backup',
  'Other',
]

export const costModes: Readonly<Record<string, string>> = {
  cash: 'Galla se cash diya',
  udhaar: 'Supplier ka udhaar',
  none: 'Pehle se (credit / balance)',
}

export const serviceLabel = ({ type, detail }: Pick<ServiceRecord, 'type' | 'detail'>): string =>
  detail ? `${type} • ${detail}` : type

/** Whether it can leave the list: what came back on another day counts there with a minus. */
const leavesList = (sale: Sale | undefined, now: number): boolean =>
  !sale || dayKey(sale.timestamp) === dayKey(sale.returnedAt || now)

/** Its bill, which counts on the day of the service, also where an exchange has put it in the place of the first one. */
const billOf = (sale: Sale | undefined, { at: timestamp }: ServiceRecord): Sale | undefined =>
  sale && { ...sale, timestamp }

/** The days on which a service counts. */
export function daysOfService(shop: ShopController, service: ServiceRecord): number | readonly number[] {
  const sale = billOf(shop.sales.byUid(service.saleUid), service)
  return sale ? daysOfBill(sale) : service.at
}

/** A service as it stands now: its bill tells whether it came back, and what is still open. */
export function serviceNow(shop: ShopController, service: ServiceRecord) {
  const { saleUid, pbId, charge, paid } = service
  const sale = billOf(shop.sales.byUid(saleUid), service)
  const isReturned = sale?.isReturned ?? false
  const unpaid = Math.max(0, roundMoney(charge - paid))
  // other goods on its bill may be owed, too
  const udhaar = sale ? Math.min(billNow(shop, sale).balanceDue, unpaid) : unpaid
  const hasRest = leavesList(sale, 0) || shop.docs.get(purchaseBills, pbId) !== undefined
  return { sale, isReturned, mayDelete: !isReturned || hasRest, udhaar }
}

/** What services brought and cost in a period: one whose bill came back counts with a minus on that day. */
export function serviceTotals(shop: ShopController, services: readonly ServiceRecord[], period: DateRange) {
  const total = (amountOf: (service: ServiceRecord) => number) =>
    sumOf(services, (service) => {
      const { sale } = serviceNow(shop, service)
      return amountOf(service) * (sale ? countIn(period, sale) : Number(isWithin(period, service.at)))
    })
  return { charges: total(({ charge }) => charge), costs: total(({ cost }) => cost) }
}

const serviceLine = 'Service: '

/** The keys are made by the page, so that the same press twice stores one service. Without `paid` all is paid. */
type ServiceInput = Omit<ServiceRecord, 'supplierUid' | 'saleId' | 'pbId' | 'at' | 'updatedAt' | 'paid'> & {
  paid?: number
  /** it does not go into the drawer */
  byBank?: boolean
}

/** Stores a service with its customer's bill and, for its cost, a purchase bill. */
export function saveService(tx: Tx, input: ServiceInput): Sale | Refused {
  const made = tx.find(sales, 'uid', input.saleUid)
  if (made) return made
  const { uid, byBank, ...service } = cleanService(input)
  const { charge, cost, costMode, paid, device, customerName } = service
  if (!(charge > 0)) refuse('Charges likhein')
  if (cost < 0) refuse('Kharcha ghalat hai')
  if (cost > 0 && costMode === 'udhaar' && !service.supplierName)
    refuse('Udhaar kharche ke liye supplier / server ka naam likhein')
  const description = `${serviceLine}${serviceLabel(service)}${device && ` (${device})`}`
  const sale = accepted(
    quickBill(tx, {
      uid: service.saleUid,
      description,
      amount: charge,
      cost,
      customer: customerName,
      phone: service.phone,
      onUdhaar: exceeds(charge, paid),
      paidNow: paid,
      byBank,
    }),
  )

  const hasBill = cost > 0 && costMode !== 'none'
  const supplier = service.supplierName
    ? (hasBill ? findOrCreateSupplier : supplierByName)(tx, service.supplierName)
    : undefined
  const pbId = hasBill ? purchaseBills.keyOf(sale.uid) : ''
  if (hasBill) {
    const lines = [{ u: '', n: description, q: 1, r: cost, p: '', pq: 0 }]
    const note = `${customerName || 'Walk-in'} ki service`
    storePurchaseBill(tx, pbId, supplier, {
      kind: 'svc',
      ref: '',
      lines,
      total: cost,
      paid: costMode === 'cash' ? cost : 0,
      note,
    })
  }
  const party = { supplierUid: supplier?.uid ?? '', supplierName: supplier?.name ?? service.supplierName }
  createDoc(tx, serviceRecords, { ...service, ...party, saleId: sale.id, pbId, at: tx.now }, uid)
  return sale
}

function cleanService(input: ServiceInput) {
  const charge = roundMoney(input.charge)
  return {
    ...input,
    type: input.type.trim() || 'Other',
    detail: input.detail.trim(),
    customerName: input.customerName.trim(),
    phone: input.phone.trim(),
    device: input.device.trim(),
    supplierName: input.supplierName.trim(),
    note: input.note.trim(),
    charge,
    cost: roundMoney(input.cost),
    paid: Math.min(Math.max(roundMoney(input.paid ?? charge), 0), charge),
  }
}

/** Takes a service back, with its bill and its purchase bill. One of an earlier day stays listed there as taken back. */
export function deleteService(tx: Tx, uid: string): Refused | undefined {
  const service = liveDoc(tx, serviceRecords, uid)
  if (!service) return undefined
  const sale = service.saleUid ? tx.find(sales, 'uid', service.saleUid) : undefined
  if (sale && !sale.isReturned && tx.list(saleItems, 'saleId', sale.id).length > 1)
    refuse(`Bill #${sale.billNumber} par service ke saath aur maal bhi hai. Service us bill se wapas karein.`)
  // its bill can also come back by itself
  const ended = sale && !sale.isReturned ? { uid: sale.uid } : service
  onlyOnce(tx, ended, `${service.type} delete`, service.charge)
  if (leavesList(billOf(sale, service), tx.now)) removeDoc(tx, serviceRecords, uid)
  if (sale) returnBill(tx, sale.id)
  return service.pbId ? deletePurchaseBill(tx, service.pbId) : undefined
}

/** A service that stays, while other goods are taken, goes on with the new bill. */
export function moveServiceToNewBill(tx: Tx, returned: Sale, replacement?: Sale): void {
  const lines = replacement ? tx.list(saleItems, 'saleId', replacement.id) : []
  if (!replacement || !lines.some(({ productName }) => productName.startsWith(serviceLine))) return
  const service = recordOfBill(tx, serviceRecords, returned)
  if (service) changeDoc(tx, serviceRecords, service, { saleUid: replacement.uid, saleId: replacement.id })
}
