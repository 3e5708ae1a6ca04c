import { liveDoc, upsertDoc } from '../database/documents/documents.ts'
import { tally } from '../database/documents/tallies.ts'
import { onlyOnce } from '../database/outbox.ts'
import { type Refused, refuse } from '../database/refusal.ts'
import type { Tx } from '../database/Tx.ts'
import { quantityText } from '../formats/numberText.ts'
import { roundMoney } from '../formats/rounding.ts'
import { isSameRate, nearZero } from '../formats/tolerances.ts'
import { type Supplier, suppliers } from '../khata/party.ts'
import { adjustSupplier, findOrCreateSupplier } from '../khata/supplierWrites.ts'
import { type Product, products } from '../products/product.ts'
import { withSaleRate } from '../products/productRates.ts'
import { adjustStock, updateProduct } from '../products/productWrites.ts'
import { unitStock } from '../serials/imeiRecord.ts'
import { type PurchaseBill, type PurchaseLine, purchaseBills, purchaseDue, purchaseTotal } from './purchaseBill.ts'

export interface PurchaseInput {
  /** made by the page before the user presses, so that the same press twice stores one bill */
  uid: string
  isReturn?: boolean
  lines: readonly PurchaseLine[]
  /** paid with the bill, or the cash that came back with a return */
  paid: number
  /** how; in cash without it */
  method?: string
  /** of another day; now without it */
  at?: number
  /** the supplier's own bill number */
  ref?: string
  note?: string
  /** none for goods bought from nobody in particular */
  supplierUid?: string
  /** a typed name: the supplier is added when there is none */
  supplierName?: string
  /** whether the bill's rates become the products' purchase rates */
  updateRates?: boolean
  /** new sale rates by product uid */
  saleRates?: Readonly<Record<string, number>>
  /** the goods were counted in when their products were made */
  stockAlreadyIn?: boolean
}

/** Goods bought or sent back: stock, rates, the bill and what the shop owes, all or nothing. */
export function savePurchaseBill(tx: Tx, input: PurchaseInput): PurchaseBill | Refused {
  const uid = `pb_${input.uid}`
  const stored = tx.getDoc('offers', uid)
  if (stored) return purchaseBills.read(stored)
  if (input.lines.length === 0) refuse('Kam az kam aik item daalein.')
  if (input.isReturn) checkReturnedStock(tx, input.lines)
  const supplier = supplierOf(tx, input)
  const lines = input.isReturn ? input.lines.map(sentBack) : input.lines
  for (const line of input.stockAlreadyIn ? [] : lines) {
    const product = boughtProduct(tx, line)
    if (!product) continue
    if (!input.isReturn) takeNewTerms(tx, product, line.r, input)
    moveBoughtStock(tx, product, line, input, supplier)
  }
  const paid = roundMoney(input.isReturn ? -Math.abs(input.paid) : Math.max(0, input.paid))
  return storePurchaseBill(tx, uid, supplier, {
    kind: input.isReturn ? 'return' : 'bill',
    at: input.at,
    ref: input.ref ?? '',
    lines: [...lines],
    total: purchaseTotal(lines),
    paid,
    method: input.method ?? 'cash',
    note: input.note ?? '',
  })
}

/** Stores a bill and puts what is not paid on the supplier's account. */
export function storePurchaseBill(
  tx: Tx,
  uid: string,
  supplier: Supplier | undefined,
  bill: Pick<PurchaseBill, 'kind' | 'ref' | 'lines' | 'total' | 'paid' | 'note'> &
    Partial<Pick<PurchaseBill, 'method' | 'at'>>,
): PurchaseBill {
  const party = { supplierUid: supplier?.uid ?? '', supplierName: supplier?.name ?? '' }
  upsertDoc(tx, purchaseBills.write({ ...bill, ...party, at: bill.at || tx.now }, uid))
  if (supplier) adjustSupplier(tx, supplier.id, purchaseDue(bill))
  return liveDoc(tx, purchaseBills, uid)!
}

/** Takes a bill back: its goods, its share of the supplier's account, and the bill itself from every list. */
export function deletePurchaseBill(tx: Tx, uid: string): Refused | undefined {
  const bill = liveDoc(tx, purchaseBills, uid)
  if (!bill) return undefined
  if (bill.kind === 'imei') {
    refuse('Ye mobile ka bill hai. Mobile ko IMEI stock se delete karein, bill khud theek ho jayega.')
  }
  // goods that go back are lines: a return without any is that of one phone or laptop
  if (bill.kind === 'return' && bill.lines.length === 0) {
    refuse('Mobile wapsi ki entry yahan se delete nahi hoti.')
  }
  onlyOnce(tx, bill, `${bill.supplierName}: purchase bill delete`, bill.total)
  const note = `Purchase bill delete${bill.ref && ` #${bill.ref}`}`
  for (const line of bill.lines) {
    const product = boughtProduct(tx, line)
    if (product) adjustStock(tx, product.id, -line.q, note, 'ADJUSTMENT')
  }
  const supplier = supplierOfRecord(tx, bill)
  if (supplier) adjustSupplier(tx, supplier.id, -purchaseDue(bill))
  upsertDoc(tx, purchaseBills.write({ deleted: true }, uid))
  return undefined
}

/** The supplier that a stored bill or payment names: by its key, or by its exact name where it has none. */
export function supplierOfRecord(tx: Tx, record: { supplierUid: string; supplierName: string }): Supplier | undefined {
  if (record.supplierUid) return tx.find(suppliers, 'uid', record.supplierUid)
  return record.supplierName ? tx.find(suppliers, 'name', record.supplierName) : undefined
}

function supplierOf(tx: Tx, { supplierUid, supplierName }: PurchaseInput): Supplier | undefined {
  if (supplierUid)
    return tx.find(suppliers, 'uid', supplierUid) ?? refuse('Ye supplier ab list mein nahi. Dobara chunein.')
  return supplierName?.trim() ? findOrCreateSupplier(tx, supplierName) : undefined
}

const boughtProduct = (tx: Tx, line: PurchaseLine): Product | undefined =>
  line.u ? tx.find(products, 'uid', line.u) : undefined

const sentBack = (line: PurchaseLine): PurchaseLine => ({ ...line, q: -Math.abs(line.q), pq: -Math.abs(line.pq) || 0 })

function checkReturnedStock(tx: Tx, lines: readonly PurchaseLine[]): void {
  const wanted = new Map<string, number>()
  for (const line of lines) {
    const quantity = (wanted.get(line.u) ?? 0) + Math.abs(line.q)
    wanted.set(line.u, quantity)
    const product = boughtProduct(tx, line)
    if (!product) continue
    if (quantity > product.stockQuantity + nearZero) {
      refuse(`${product.name}: stock sirf ${quantityText(product.stockQuantity)} hai.`)
    }
    // a phone or laptop goes back by its own number, or it would stay in the list of those in stock
    const numbered = tally(tx, unitStock.byProduct, product.uid)
    if (numbered > 0 && quantity > product.stockQuantity - numbered + nearZero) {
      refuse(`${product.name}: ise IMEI stock mein khol kar supplier ko wapas karein.`)
    }
  }
}

function moveBoughtStock(
  tx: Tx,
  product: Product,
  line: PurchaseLine,
  input: PurchaseInput,
  supplier?: Supplier,
): void {
  const kind = input.isReturn ? 'Purchase wapsi' : 'Purchase'
  const note = kind + (input.ref ? ` #${input.ref}` : '') + (supplier ? ` • ${supplier.name}` : '')
  adjustStock(tx, product.id, line.q, note, input.isReturn ? 'RETURN' : undefined)
}

/** The product takes the cost and the sale rate of the purchase. */
function takeNewTerms(tx: Tx, product: Product, rate: number, input: PurchaseInput): void {
  const saleRate = input.saleRates?.[product.uid] ?? 0
  const takesCost = input.updateRates && rate > 0 && !isSameRate(rate, product.purchasePrice)
  if (!takesCost && saleRate <= 0) return
  updateProduct(tx, product.id, {
    ...(takesCost && { purchasePrice: roundMoney(rate) }),
    ...(saleRate > 0 && withSaleRate(product, saleRate)),
  })
}
