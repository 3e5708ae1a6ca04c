import { type DocOf, docFamily, newestFirst } from '../database/documents/docFamily.ts'
import { decimal, flag, integer, list, text } from '../database/field.ts'
import { dotted, phoneKeys } from '../formats/texts.ts'

/** The tallies of the units in stock. `byProduct` counts them, `totals` has the keys `count` and `cost`. */
export const unitStock = {
  byNumber: 'imei.number',
  byProduct: 'imei.product',
  costByProduct: 'imei.cost',
  totals: 'imei.totals',
}

/** The key under which an IMEI or serial number is found, whatever blanks and dashes it was typed with. */
export const unitNumberKey = (number: string): string => number.toUpperCase().replace(/[^A-Z0-9]/g, '')

export function unitNumberKeys({ imei, imei2 }: { imei: string; imei2?: string }): string[] {
  return [...new Set([imei, imei2 ?? ''].map(unitNumberKey))].filter(Boolean)
}

/** Phones and laptops, each known by its own number. */
export const imeiUnits = docFamily(
  'imei',
  '',
  {
    /** IMEI 1, or the serial number in a shop that counts by serials */
    imei: text(),
    imei2: text(),
    model: text(),
    /** the product whose stock counts this unit */
    productUid: text(),
    purchasePrice: decimal(),
    salePrice: decimal(),
    supplier: text(),
    /** `stock`, `sold` or `supret` (went back to whom it came from, or is lost) */
    status: text('stock'),
    customerName: text(),
    phone: text(),
    soldAt: integer(),
    soldPrice: decimal(),
    /** it was sold at the rate of its model, whatever its own price */
    atModelRate: flag(),
    /** the rate that its model had when it was sold */
    modelRate: decimal(),
    saleUid: text(),
    /** the number that its bill names, where it was corrected since */
    billedImei: text(),
    warrantyMonths: integer(),
    /** when above 0 the months are 0 */
    warrantyDays: integer(),
    addedAt: integer(),
    note: text(),
    /** "PTA" or "Non-PTA" */
    pta: text(),
    ram: text(),
    storage: text(),
    color: text(),
    condition: text(),
    /** `supplier`, `used` (bought from a person) or `tradein` (taken in exchange at the counter) */
    source: text('supplier'),
    sellerName: text(),
    sellerCnic: text(),
    sellerPhone: text(),
    /** of one taken in exchange: the bill that took the place of its own when a part of the goods came back */
    givenFor: text(),
    /** the part of the cost paid at intake, and the part put on the supplier's account */
    paidCash: decimal(),
    supplierUdhaar: decimal(),
    /** set with a corrected price: it was not paid in full, even where nothing is owed at this price */
    boughtOnUdhaar: flag(),
    /** when the buyer brought it back with its bill */
    returnedAt: integer(),
    /** the purchase bill that lists this unit */
    pbId: text(),
    supRetAt: integer(),
    supRetAmount: decimal(),
    supRetNote: text(),
    sFather: text(),
    sAddress: text(),
    /** battery health in percent */
    battery: decimal(),
    withItems: list(text()),
  },
  {
    onRestore: 'keep',
    randomKeys: true,
    time: 'addedAt',
    load: 'history',
    order: newestFirst('addedAt'),
    postVersion: 2,
    indexes: { number: unitNumberKeys, buyer: (unit) => phoneKeys(unit.phone) },
    post: (unit, post) => {
      if (unit.status !== 'stock') return
      for (const key of unitNumberKeys(unit)) post(unitStock.byNumber, key, 1)
      post(unitStock.byProduct, unit.productUid, 1)
      post(unitStock.costByProduct, unit.productUid, unit.purchasePrice)
      post(unitStock.totals, 'count', 1)
      post(unitStock.totals, 'cost', unit.purchasePrice)
    },
  },
)

export type ImeiRecord = DocOf<typeof imeiUnits>

export const conditions = ['New', 'Box Pack', 'Used', 'Refurbished']

export const isUsedUnit = (unit: Pick<ImeiRecord, 'source' | 'condition'>): boolean =>
  unit.source !== 'supplier' || unit.condition === 'Used'

/** The note on a unit that was stolen, lost or broken. */
export const lostNote = 'Gum / kharab'

export const isLostUnit = (unit: Pick<ImeiRecord, 'status' | 'supRetNote'>): boolean =>
  unit.status === 'supret' && unit.supRetNote === lostNote

/** Where a unit is that left the stock and was not sold. */
export const whereItWent = (unit: Pick<ImeiRecord, 'status' | 'supRetNote' | 'source'>): string =>
  isLostUnit(unit) ? lostNote : `${unit.source === 'tradein' ? 'Customer' : 'Supplier'} ko wapas`

type Warranty = Pick<ImeiRecord, 'warrantyDays' | 'warrantyMonths'>

export const hasWarranty = (unit: Warranty): boolean => unit.warrantyDays > 0 || unit.warrantyMonths > 0

/** The moment a unit's warranty ends. A day that the last month lacks runs over into the next one. */
export function warrantyEnd(unit: Warranty & Pick<ImeiRecord, 'soldAt'>): number {
  const end = new Date(unit.soldAt)
  if (unit.warrantyDays > 0) return end.setDate(end.getDate() + unit.warrantyDays)
  return end.setMonth(end.getMonth() + unit.warrantyMonths)
}

export function warrantyText(unit: Warranty): string {
  if (unit.warrantyDays > 0) return `${unit.warrantyDays} din`
  return unit.warrantyMonths > 0 ? `${unit.warrantyMonths} mahine` : ''
}

/** What sets a unit apart from others of its model: "8GB • 128GB • Black • PTA". */
export const unitDetailLine = (unit: Pick<ImeiRecord, 'ram' | 'storage' | 'color' | 'pta'>): string =>
  dotted(unit.ram, unit.storage, unit.color, unit.pta)

/** Reasons to keep a phone out of the shop, one per number. */
export const blockedImeis = docFamily(
  'imei',
  'mblk_',
  { imei: text(), reason: text(), at: integer() },
  { order: newestFirst('at') },
)

/** Photos of a unit or a repair job, one document per slot. They stay out of memory until a screen asks. */
export const imeiTags = docFamily(
  'imei',
  'mph_',
  { kind: text('mph'), ref: text(), tag: text(), data: text(), at: integer() },
  { onRestore: 'keep', load: 'onDemand' },
)

export type ImeiTag = DocOf<typeof imeiTags>

export const imeiTagLabels: Readonly<Record<string, string>> = {
  phone1: 'Mobile (aage)',
  phone2: 'Mobile (peeche)',
  cnic1: 'CNIC (aage)',
  cnic2: 'CNIC (peeche)',
  seller: 'Bechne wala',
  before: 'Repair se pehle',
  after: 'Repair ke baad',
}
