import { enqueue, onlyOnce } from '../database/outbox.ts'
import { refuse } from '../database/refusal.ts'
import type { Tx } from '../database/Tx.ts'
import { quantityText } from '../formats/numberText.ts'
import { roundMoney, roundTo3Decimals } from '../formats/rounding.ts'
import { addCustomer, customerToBill } from '../khata/customerWrites.ts'
import { type Customer, customers } from '../khata/party.ts'
import { type Product, products } from '../products/product.ts'
import { addStockMove, moveStock } from '../products/productWrites.ts'
import {
  addedToKhata,
  addedToStock,
  isWalkInName,
  type Sale,
  type SaleItem,
  type StoredSaleItem,
  saleItems,
  sales,
  walkInCustomer,
} from './sale.ts'

/**
 * Stores a bill with its lines, takes the goods out of stock and puts what is due on the customer's account.
 * The stock is checked as it is now, not as the counter last saw it.
 */
export function addSale(
  tx: Tx,
  sale: Partial<Sale>,
  lines: readonly Partial<StoredSaleItem>[],
  negativeStockAllowed = false,
): Sale {
  const sold = readSoldProducts(tx, lines)
  if (!negativeStockAllowed) checkStock(sold)
  const stored = tx.insert(
    sales,
    sales.make({ timestamp: tx.now, ...sale, id: 0, uid: sale.uid || tx.newUid(), ...buyer(tx, sale) }),
  )
  for (const line of lines) {
    tx.insert(
      saleItems,
      saleItems.make({
        ...line,
        id: 0,
        saleId: stored.id,
        saleUid: stored.uid,
        uid: line.uid || tx.newUid(),
        productUid: line.productUid || sold.get(line.productId ?? 0)?.product?.uid || '',
      }),
    )
  }
  for (const line of lines) takeFromStock(tx, stored, saleItems.make(line), sold)
  addToCustomer(tx, stored, false)
  enqueue(tx, 'SALE', 'sale', stored.uid)
  return stored
}

/** Takes a whole bill back; false when there is none or it came back before. */
export function returnSale(tx: Tx, saleId: number): boolean {
  const sale = tx.get(sales, saleId)
  if (!sale || sale.isReturned) return false
  onlyOnce(tx, { uid: sale.uid }, `Bill ${sale.billNumber} ki wapsi`, sale.grandTotal)
  tx.update(sales, saleId, { isReturned: true, returnedAt: tx.now })
  for (const line of tx.list(saleItems, 'saleId', saleId)) putBackInStock(tx, sale, line)
  addToCustomer(tx, sale, true)
  if (sale.uid) enqueue(tx, 'RETURN', 'sale', sale.uid)
  return true
}

type Sold = Map<number, { product?: Product; wanted: number }>

function readSoldProducts(tx: Tx, lines: readonly Partial<SaleItem>[]): Sold {
  const sold: Sold = new Map()
  for (const { productId = 0, quantity = 0 } of lines) {
    const known = sold.get(productId)
    if (known) known.wanted += quantity
    else sold.set(productId, { product: productId ? tx.get(products, productId) : undefined, wanted: quantity })
  }
  return sold
}

function checkStock(sold: Sold): void {
  for (const { product, wanted } of sold.values()) {
    if (!product || product.isRental) continue
    if (roundTo3Decimals(product.stockQuantity) < roundTo3Decimals(wanted)) {
      const stock = quantityText(product.stockQuantity)
      refuse(`${product.name}: only ${stock} in stock (cart has ${quantityText(wanted)}).`)
    }
  }
}

/**
 * Who buys: the customer that the caller knows or the one of this name, a new one when something stays due, else only a
 * name on the bill.
 */
function buyer(tx: Tx, sale: Partial<Sale>): Pick<Sale, 'customerName' | 'customerUid'> {
  const name = (sale.customerName ?? '').trim()
  if (isWalkInName(name)) return { customerName: walkInCustomer, customerUid: '' }
  const known = customerToBill(tx, sale.customerUid, name)
  if (known) {
    const uid = known.uid || tx.newUid()
    if (!known.uid) tx.update(customers, known.id, { uid })
    return { customerName: name, customerUid: uid }
  }
  if (!((sale.balanceDue ?? 0) > 0)) return { customerName: name, customerUid: '' }
  const made = addCustomer(tx, { name, phone: sale.customerPhone ?? '' })
  return { customerName: name, customerUid: made.uid }
}

/** The products were read for the check, so each is written without being read again. */
function takeFromStock(tx: Tx, sale: Sale, line: SaleItem, sold: Sold): void {
  const quantity = addedToStock(line, false)
  const entry = sold.get(line.productId)!
  if (entry.product) {
    const stockQuantity = roundTo3Decimals(entry.product.stockQuantity + quantity)
    entry.product = tx.update(products, line.productId, { stockQuantity })
  }
  noteMove(tx, sale, line, 'SALE', quantity, entry.product)
}

function putBackInStock(tx: Tx, sale: Sale, line: SaleItem): void {
  const quantity = addedToStock(line, true)
  noteMove(tx, sale, line, 'RETURN', quantity, moveStock(tx, line.productId, quantity))
}

function noteMove(
  tx: Tx,
  sale: Sale,
  line: SaleItem,
  transactionType: 'SALE' | 'RETURN',
  quantity: number,
  product?: Product,
): void {
  const moved = product ?? { id: line.productId, name: line.productName }
  addStockMove(tx, moved, quantity, product?.stockQuantity ?? 0, {
    transactionType,
    referenceId: sale.billNumber,
    note: transactionType === 'SALE' ? `Sold to ${sale.customerName}` : `Return for Bill ${sale.billNumber}`,
    unitPrice: line.salePrice,
  })
}

function addToCustomer(tx: Tx, sale: Sale, isReturn: boolean): void {
  const stored = sale.customerUid ? tx.find(customers, 'uid', sale.customerUid) : undefined
  const customer = stored ?? (isReturn && sale.customerUid && sale.balanceDue > 0 ? bringBack(tx, sale) : undefined)
  if (!customer) return
  const added = addedToKhata(sale, isReturn)
  tx.update(customers, customer.id, {
    balanceToGet: roundMoney(customer.balanceToGet + added.balanceToGet),
    totalPurchases: roundMoney(customer.totalPurchases + added.totalPurchases),
  })
}

/** What a customer has paid on his khata is his when the goods come back, also if he was deleted since. */
function bringBack(tx: Tx, sale: Sale): Customer {
  const { customerName: name, customerPhone: phone, customerUid: uid, grandTotal: totalPurchases } = sale
  const customer = tx.insert(customers, customers.make({ uid, name, phone, totalPurchases, createdAt: tx.now }))
  // the server has kept his figures
  enqueue(tx, 'UPSERT', 'customer', uid)
  return customer
}
