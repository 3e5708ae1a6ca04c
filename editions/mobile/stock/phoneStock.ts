import { deleteDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import { tally } from '#core/database/documents/tallies.ts'
import { onlyOnce } from '#core/database/outbox.ts'
import { type Refused, refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { trimmed } from '#core/formats/texts.ts'
import { adjustSupplier, findOrCreateSupplier } from '#core/khata/supplierWrites.ts'
import { type Product, products } from '#core/products/product.ts'
import { addProduct, adjustStock, generateBarcode, updateProduct } from '#core/products/productWrites.ts'
import { storePurchaseBill } from '#core/purchases/purchaseWrites.ts'
import { type ImeiRecord, imeiUnits, lostNote, unitNumberKeys, unitStock } from '#core/serials/imeiRecord.ts'
import { unitNumberWord } from '#core/serials/imeiRules.ts'
import { billedNumber, getUnit, refuseIfInStock } from '#core/serials/imeiUnits.ts'
import { deleteImeiTags, type Photos, saveImeiTags } from './imeiTags.ts'
import { addToPurchaseBill, correctPurchase, hasSerialNumbers, supplierOfUnit, undoPurchase } from './unitPurchase.ts'

/** What is typed about a phone or laptop; `uid` is made by the page, so that the same press twice takes in one. */
export type UnitIntake = Pick<ImeiRecord, 'uid' | 'imei' | 'model' | 'purchasePrice'> &
  Partial<
    Omit<
      ImeiRecord,
      'status' | 'productUid' | 'addedAt' | 'pbId' | 'saleUid' | 'soldAt' | 'soldPrice' | 'returnedAt' | 'updatedAt'
    >
  > & { photos?: Photos }

/**
 * Takes units into stock: each adds one to the product of its model, and what was not paid goes on the supplier's
 * account. With a bill's key units of one supplier are listed on that purchase bill, which further calls may continue.
 * `method` says how it was paid.
 */
export function stockImeiUnits(
  tx: Tx,
  intakes: readonly UnitIntake[],
  billUid = '',
  method = 'cash',
): Refused | undefined {
  const serials = hasSerialNumbers(tx)
  const fresh = intakes.filter((intake) => !tx.getDoc('imei', intake.uid))
  const models = productsByName(
    tx,
    fresh.map((intake) => modelKey(intake.model)),
  )
  const stored = fresh.map((intake) => storeUnit(tx, intake, models, serials, billUid && `pb_i${billUid}`))
  const billed = stored.filter((unit) => unit.pbId)
  if (billed.length > 0) addToPurchaseBill(tx, billed, { method })
  return undefined
}

function storeUnit(
  tx: Tx,
  { photos = {}, ...intake }: UnitIntake,
  models: Map<string, Product>,
  serials: boolean,
  billUid: string,
): ImeiRecord {
  const { uid, source = 'supplier' } = intake
  refuseIfInStock(tx, unitNumberKeys(intake))
  const purchasePrice = roundMoney(intake.purchasePrice)
  const udhaar = Math.min(Math.max(roundMoney(intake.supplierUdhaar ?? 0), 0), purchasePrice)
  const supplierName = intake.supplier?.trim() ?? ''
  if (source === 'supplier' && supplierName) adjustSupplier(tx, findOrCreateSupplier(tx, supplierName).id, udhaar)
  const unit: Partial<ImeiRecord> = {
    ...trimmed(intake),
    ...(serials && { pta: '' }),
    productUid: countUnit(tx, intake, models, serials).uid,
    purchasePrice,
    supplier: supplierName,
    status: 'stock',
    source,
    addedAt: tx.now,
    paidCash: intake.paidCash ?? roundMoney(purchasePrice - udhaar),
    supplierUdhaar: udhaar,
    pbId: source === 'tradein' ? '' : billUid,
  }
  upsertDoc(tx, imeiUnits.write(unit, uid))
  saveImeiTags(tx, uid, photos)
  return getUnit(tx, uid)!
}

const modelKey = (model: string): string => model.trim().toLowerCase()

/** The products of these names, by name, found in one walk over the table. */
function productsByName(tx: Tx, names: readonly string[]): Map<string, Product> {
  const rows = tx.query(
    'SELECT * FROM products WHERE LOWER(TRIM(name)) IN (SELECT value FROM json_each(?)) ORDER BY id DESC',
    JSON.stringify(names),
  )
  return new Map(rows.map(products.read).map((product) => [modelKey(product.name), product]))
}

/** A unit that the shop had already, for which nothing is paid now. */
const isOwned = ({ paidCash, supplierUdhaar = 0 }: UnitIntake): boolean => paidCash === 0 && supplierUdhaar <= 0

/**
 * One more of its model in stock; a model that is new to the shop becomes a product. A unit that the shop had already may
 * be one of those that the product counts: then only its number is new.
 */
function countUnit(tx: Tx, intake: UnitIntake, models: Map<string, Product>, serials: boolean): Product {
  const key = modelKey(intake.model)
  const product = models.get(key) ?? addModel(tx, intake, serials)
  models.set(key, product)
  const unnumbered = tx.get(products, product.id)!.stockQuantity - tally(tx, unitStock.byProduct, product.uid)
  if (!isOwned(intake) || unnumbered < 1) adjustStock(tx, product.id, 1, `${unitNumberWord(serials)} ${intake.imei}`)
  priceModel(tx, product.uid, intake.salePrice)
  return product
}

/** Its first unit is counted in by itself: a product stays when the press that made it is left out, and a piece does not. */
const addModel = (tx: Tx, { model, purchasePrice, salePrice = 0 }: UnitIntake, serials: boolean): Product =>
  addProduct(tx, {
    name: model.trim(),
    category: serials ? 'Laptops / PC' : 'Mobiles',
    barcode: generateBarcode(tx),
    purchasePrice,
    salePrice,
    wholesalePrice: salePrice,
    lowStockAlert: 1,
  })

/** The counter sells a model at its product's rate. One without a rate takes the first that is entered for a unit. */
function priceModel(tx: Tx, productUid: string, salePrice = 0): void {
  const product = productUid && salePrice > 0 ? tx.find(products, 'uid', productUid) : undefined
  if (product && product.salePrice <= 0) updateProduct(tx, product.id, { salePrice, wholesalePrice: salePrice })
}

/**
 * A unit counts for its model. With a corrected one it leaves its product, which takes the name if it had no other. A sold one
 * moves no stock until it comes back.
 */
function productOfModel(tx: Tx, unit: ImeiRecord, edited: ImeiRecord): string {
  const key = modelKey(edited.model)
  const old = unit.productUid ? tx.find(products, 'uid', unit.productUid) : undefined
  if (unit.status === 'supret' || !old || !key || key === modelKey(unit.model)) return unit.productUid
  const models = productsByName(tx, [key])
  if (models.get(key)?.uid === old.uid) return old.uid
  if (unit.status === 'sold') return (models.get(key) ?? addModel(tx, edited, hasSerialNumbers(tx))).uid
  if (!models.has(key) && old.stockQuantity === 1 && isOnlyUnitOf(tx, old)) {
    updateProduct(tx, old.id, { name: edited.model.trim() })
    return old.uid
  }
  adjustStock(tx, old.id, -1, `${unit.model} se ${edited.model.trim()}`)
  // it was paid for before, and is one more of its model in any case
  return countUnit(tx, { ...edited, paidCash: undefined }, models, hasSerialNumbers(tx)).uid
}

const isOnlyUnitOf = (tx: Tx, { uid }: Product): boolean =>
  tx.query(
    // the key is tested first, so that the photos in this collection are never read
    "SELECT uid FROM docs WHERE col = 'imei' AND instr(uid, '_') = 0 AND json_extract(data, '$.productUid') = ? LIMIT 2",
    uid,
  ).length === 1

type UnitEdit = Partial<Omit<UnitIntake, 'uid' | 'source' | 'paidCash' | 'supplierUdhaar'>>

/** Corrects what was typed about a unit. Its purchase is booked as it would have been with the right price and supplier. */
export function editImeiUnit(tx: Tx, uid: string, { photos = {}, ...edited }: UnitEdit): Refused | undefined {
  const unit = getUnit(tx, uid) ?? refuse('Ye mobile ab record mein nahi hai.')
  const isRebooked =
    roundMoney(edited.purchasePrice ?? unit.purchasePrice) !== unit.purchasePrice ||
    (edited.supplier ?? unit.supplier) !== unit.supplier ||
    modelKey(edited.model ?? unit.model) !== modelKey(unit.model)
  if (isRebooked) onlyOnce(tx, unit, `${unit.model}: khareed theek ki`, edited.purchasePrice)
  const own = unitNumberKeys(unit)
  if (unit.status === 'stock')
    refuseIfInStock(
      tx,
      unitNumberKeys({ ...unit, ...edited }).filter((key) => !own.includes(key)),
    )
  const productUid = productOfModel(tx, unit, { ...unit, ...edited })
  changeDoc(tx, imeiUnits, uid, {
    ...edited,
    productUid,
    ...(unit.status === 'sold' && { billedImei: billedNumber(unit) }),
    ...correctPurchase(tx, unit, { ...unit, ...edited, productUid }),
  })
  priceModel(tx, productUid, edited.salePrice)
  saveImeiTags(tx, uid, photos)
  return undefined
}

/** Removes a unit. One still in stock also leaves the stock, its purchase bill and the supplier's account. */
export function deleteImeiUnit(tx: Tx, uid: string): void {
  const unit = getUnit(tx, uid)
  if (!unit) return
  onlyOnce(tx, unit, `${unit.model} delete`, unit.purchasePrice)
  if (unit.status === 'stock') {
    const product = unit.productUid ? tx.find(products, 'uid', unit.productUid) : undefined
    if (product) adjustStock(tx, product.id, -1, `IMEI ${unit.imei} delete`)
    undoPurchase(tx, unit)
  }
  deleteImeiTags(tx, uid)
  deleteDoc(tx, 'imei', uid)
}

/** Takes a unit in stock out of it. */
function leaveStock(tx: Tx, uid: string, why: string): ImeiRecord {
  const unit = getUnit(tx, uid)
  if (unit?.status !== 'stock') refuse('Ye mobile stock mein nahi hai')
  onlyOnce(tx, unit, `${unit.model}: ${why}`, unit.purchasePrice)
  const product = unit.productUid ? tx.find(products, 'uid', unit.productUid) : undefined
  if (product) adjustStock(tx, product.id, -1, `IMEI ${unit.imei} ${why}`)
  return unit
}

/** A unit was stolen, lost or broken: its purchase stays as it was. */
export function writeOffImeiUnit(tx: Tx, uid: string): Refused | undefined {
  const { purchasePrice } = leaveStock(tx, uid, lostNote)
  const lost = { status: 'supret', supRetAt: tx.now, supRetAmount: purchasePrice, supRetNote: lostNote }
  upsertDoc(tx, imeiUnits.write(lost, uid))
  return undefined
}

/** Sends a unit back to its supplier, whose account goes down by what it had cost. One from nobody in particular brings cash. */
export function returnUnitToSupplier(tx: Tx, uid: string): Refused | undefined {
  const unit = leaveStock(tx, uid, 'supplier wapsi')
  const supplier = supplierOfUnit(tx, unit) ?? (unit.supplier ? findOrCreateSupplier(tx, unit.supplier) : undefined)
  if (unit.purchasePrice > 0) {
    const note = `Mobile wapas: ${unit.model} (IMEI ${unit.imei})`
    const total = -roundMoney(unit.purchasePrice)
    const paid = supplier ? 0 : total
    storePurchaseBill(tx, `pb_r${tx.newUid()}`, supplier, { kind: 'return', ref: '', lines: [], total, paid, note })
  }
  const back = { status: 'supret', supRetAt: tx.now, supRetAmount: unit.purchasePrice, supRetNote: '' }
  upsertDoc(tx, imeiUnits.write(back, uid))
  return undefined
}
