import { dayClosings, dayClosingUid, storeClosings } from '#core/closing/dayClosing.ts'
import { closingDifference, dayFigures } from '#core/closing/periodFigures.ts'
import { accepted } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { dayKey, dayStart } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { Customer } from '#core/khata/party.ts'
import { customerKhata, supplierKhata, totalReceivable } from '#core/khata/shopKhata.ts'
import { applyStockCount } from '#core/products/bulk/bulkInSlices.ts'
import { packOf } from '#core/products/packsAndExtras.ts'
import { purchaseLineOf } from '#core/purchases/purchaseBill.ts'
import type { PurchaseInput } from '#core/purchases/purchaseWrites.ts'
import { buildSaleReceipt } from '#core/receipts/saleReceipt.ts'
import { billLineOf } from '#core/sales/billLine.ts'
import { addToCart, changeCart, clearCart, updateCartLine } from '#core/sales/cart/cart.ts'
import { unitParts } from '#core/sales/cart/cartLine.ts'
import { completeSale } from '#core/sales/checkout/completeSale.ts'
import type { ExchangeInput } from '#core/sales/returns/exchange.ts'
import { usualTerms } from '#core/sales/returns/returnPolicy.ts'
import { totalIn } from '#core/sales/saleQueries.ts'
import type { ImeiRecord } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { returnPolicyOf, traitsOf } from '#core/shop/shopOptions.ts'
import { shopSettings, shopSettingsUid } from '#core/shop/shopSettings.ts'
import { profitAndLoss } from '#editions/generalStore/reports/salesFigures.ts'
import { productCount, typedCount } from '#editions/generalStore/stock/stockCount.ts'
import { type Counter, type Goods, NotForThisKind, type Terms, type Way } from '../Counter.ts'
import { databaseBackup } from './backups.ts'
import { dueOn, result } from './read.ts'

/** The general store, and all kinds that sell through its counter. Of phones, `inHand` gives those that are taken next. */
export function mainShell(shop: ShopController, goods = 'Cheeni', inHand?: (pieces: number) => ImeiRecord[]): Counter {
  const { db } = shop
  const key = systemSource.newUid
  const product = (wanted: Goods = 'usual') =>
    shop.products.rows.find(({ name }) => name === (wanted === 'usual' ? goods : 'Chai'))!
  const customer = (name = 'Ali') => shop.customers.rows.find((one) => one.name === name)
  const karim = () => shop.suppliers.rows[0]
  const bill = (uid: string) => shop.sales.byUid(uid)!
  const khataOf = (one: Customer) => customerKhata(shop, one).at(-1)?.balance ?? 0

  /** The cart goes through the checkout. */
  async function checkOut(way: string, { paid = 0, discount }: Terms, name = 'Ali'): Promise<string> {
    const paymentMethod = { cash: 'Cash', bank: 'Online', udhaar: 'Udhaar' }[way]
    changeCart(shop, { customer: name, paymentMethod, cashReceived: paid, discount })
    return accepted(await completeSale(shop)).uid
  }
  /** Goods of a bill come back, and others may be taken. Money goes back in cash, also where a credit note is usual. */
  async function exchange(uid: string, pieces: number, wanted: Goods, newLines: ExchangeInput['newLines']) {
    const { id } = bill(uid)
    let left = pieces
    const returned: Record<number, number> = {}
    for (const item of shop.saleItems.where('saleId', id)) {
      if (item.productId !== product(wanted).id) continue
      returned[item.id] = Math.min(item.quantity, left)
      left -= returned[item.id]
    }
    const terms = { ...usualTerms(returnPolicyOf(shop), bill(uid)), paidNow: 0, refundMode: 'cash' } as const
    const input = { uid: key(), oldSaleId: id, returned, newLines, ...terms }
    const { newSaleId } = accepted(await db.completeExchange(input))
    return newSaleId ? shop.sales.get(newSaleId)!.uid : uid
  }
  const buy = async (line: ReturnType<typeof purchaseLineOf>, paid: number, more: Partial<PurchaseInput> = {}) =>
    accepted(await db.savePurchaseBill({ uid: key(), lines: [line], paid, supplierUid: karim().uid, ...more })).uid
  async function receive(amount: number, way: Way): Promise<string> {
    const payment = { uid: key(), customerId: customer()!.id, amount, method: way, note: '' }
    return accepted(await db.receiveCustomerPayment(payment)).uid
  }
  async function paySupplier(payment: number, way: Way): Promise<void> {
    const bill = { uid: key(), supplierId: karim().id, bill: 0, payment, method: way, note: '' }
    accepted(await db.recordSupplierBill(bill))
  }

  return {
    async open() {
      const cheeni = { name: goods, purchasePrice: 600, salePrice: 1_000, stockQuantity: 100 }
      const pack = { name: 'Carton', size: 10, rate: 10_000, wsRate: 0 }
      accepted(await db.saveProductEntry({ product: cheeni, pack }))
      const chai = { name: 'Chai', purchasePrice: 900, salePrice: 1_500, stockQuantity: 100 }
      accepted(await db.saveProductEntry({ product: chai }))
      for (const name of ['Ali', 'Sana']) accepted(await db.addCustomer({ name }))
      accepted(await db.addSupplier({ name: 'Karim' }))
    },
    figures(day) {
      const closing = dayFigures(shop, day.start)
      const counted = storeClosings(shop).find((one) => one.day === dayKey(day.start))
      const sheet = result(profitAndLoss(shop, day))
      const ali = customer()
      const khatas = sumOf(shop.customers.rows, (one) => Math.max(khataOf(one), 0))
      return {
        stock: product().stockQuantity,
        owes: ali && { list: ali.balanceToGet, khata: khataOf(ali) },
        receivable: { home: totalReceivable(shop).total, khatas },
        owed: { list: karim().balanceToGive, khata: supplierKhata(shop, karim()).at(-1)?.balance ?? 0 },
        drawer: closing.expected,
        difference: counted && closingDifference(shop, counted),
        bank: closing.cardOnline,
        sale: {
          home: closing.sales,
          'profit and loss': sheet.net,
          'sales list': totalIn(day, shop.sales.rows, ({ grandTotal }) => grandTotal),
        },
        profit: { home: closing.profit, 'profit and loss': sheet.profit },
        netProfit: sheet.netProfit,
      }
    },

    async sell(pieces, way, terms = {}) {
      clearCart(shop)
      addToCart(shop, product(), pieces)
      if (terms.price) updateCartLine(shop, product().id, { quantity: pieces, rate: terms.price })
      return checkOut(way, terms)
    },
    async sellBox(loose) {
      clearCart(shop)
      addToCart(shop, product(), 1)
      updateCartLine(shop, product().id, { quantity: 10 + loose, pack: packOf(shop, product()), loose })
      return checkOut('udhaar', {})
    },
    async sellBoth(terms) {
      clearCart(shop)
      addToCart(shop, product(), 3)
      addToCart(shop, product('dearer'), 1)
      return checkOut('cash', terms)
    },
    async sellToBilal(pieces) {
      clearCart(shop)
      addToCart(shop, product(), pieces)
      await checkOut('udhaar', {}, 'Bilal')
      return customer('Bilal')!.balanceToGet
    },
    asks: (uid) => dueOn(buildSaleReceipt(shop, bill(uid))),
    takeBack: async (uid) => accepted(await db.returnBill(bill(uid).id)),
    takeBackPart: (uid, pieces, wanted = 'usual') => exchange(uid, pieces, wanted, []),
    exchange(uid, quantity, wanted) {
      const line = { product: product(wanted), quantity, wholesale: false }
      return exchange(uid, quantity, 'usual', unitParts(line, inHand?.(quantity)).map(billLineOf))
    },

    receive,
    deletePayment: async (uid) => accepted(await db.deleteCustomerPayment(uid)),
    payOut: (amount) => receive(-amount, 'cash'),
    deleteAli: async () => accepted(await db.deleteCustomer(customer()!.id)),
    openAli: async (balance) => accepted(await db.updateCustomer(customer()!.id, {}, balance)),
    openKarim: async (balance) => accepted(await db.updateSupplier(karim().id, {}, balance)),

    buy: (pieces, paid) => buy(purchaseLineOf(product(), pieces, 600), paid),
    buyByBank: (pieces) => buy(purchaseLineOf(product(), pieces, 600), pieces * 600, { method: 'bank' }),
    buyBox: () => buy(purchaseLineOf(product(), 1, 6_000, packOf(shop, product())), 0),
    buyAt: (rate, price) =>
      buy(purchaseLineOf(product(), 10, rate), 0, { updateRates: true, saleRates: { [product().uid]: price } }),
    sendBack: (pieces, cash) => buy(purchaseLineOf(product(), pieces, 600), cash, { isReturn: true }),
    deletePurchase: async (uid) => accepted(await db.deletePurchaseBill(uid)),
    async correctGoods(uid) {
      accepted(await db.deletePurchaseBill(uid))
      await buy(purchaseLineOf(product('dearer'), 10, 900), 0)
    },
    async correctPieces(uid, pieces) {
      accepted(await db.deletePurchaseBill(uid))
      await buy(purchaseLineOf(product(), pieces, 600), 0)
    },
    paySupplier,
    getBack: (amount) => paySupplier(-amount, 'cash'),

    count: (pieces) =>
      applyStockCount(shop, new Map([[product().id, productCount(typedCount(product(), String(pieces)))]])),
    throwAway: async (pieces) => accepted(await db.adjustStock(product().id, -pieces, 'Toot gaya')),
    throwExpired: async () => accepted(await db.writeOffExpired(product().id, product().stockQuantity)),
    setPrice: async (salePrice) => accepted(await db.saveProductEntry({ product: { id: product().id, salePrice } })),
    async chargeGst(gst) {
      if (!traitsOf(shop).hasFullCounter) throw new NotForThisKind('no GST')
      accepted(await db.saveProductEntry({ product: { id: product().id }, extras: { gst } }))
      accepted(await db.upsertDoc(shopSettings.write({ gstOn: true }, shopSettingsUid)))
    },
    spend: async (amount) => accepted(await db.saveExpense({ title: 'Chai', amount })),
    spendOn: async ({ start }, amount) =>
      accepted(await db.saveExpense({ title: 'Chai', amount, dateTimestamp: start })).uid,
    correctExpense: async (uid, amount) => accepted(await db.saveExpense({ ...shop.expenses.byUid(uid)!, amount })),
    deleteExpense: async (uid) => accepted(await db.deleteExpense(shop.expenses.byUid(uid)!.id)),
    ...databaseBackup(shop),
    async closeDay(counted) {
      const { opening } = dayFigures(shop, dayStart(dayKey(Date.now())))
      const values = {
        k: 'dclose',
        opening,
        counted,
        closed: true,
        note: '',
        at: Date.now(),
      } as const
      accepted(await db.upsertDoc(dayClosings.write(values, dayClosingUid(dayKey(Date.now())))))
    },
  }
}
