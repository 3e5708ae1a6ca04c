import { expect, test } from 'vitest'
import { dayFigures } from '../../closing/periodFigures.ts'
import { localLink } from '../../database/localLink.ts'
import { accepted } from '../../database/refusal.ts'
import { testShop } from '../../database/testShop.ts'
import { roundTo3Decimals } from '../../formats/rounding.ts'
import { customers } from '../../khata/party.ts'
import type { BusinessType } from '../../kinds.ts'
import { extras } from '../../products/productExtras.ts'
import { packs, packUid } from '../../products/productPack.ts'
import { billWhatsAppText } from '../../receipts/billWhatsAppText.ts'
import { buildEstimateSlip, buildSaleReceipt } from '../../receipts/saleReceipt.ts'
import { imeiUnits } from '../../serials/imeiRecord.ts'
import type { Ports } from '../../shop/ports.ts'
import { ShopController } from '../../shop/ShopController.ts'
import { shopSettingsUid } from '../../shop/shopSettings.ts'
import { billLineOf } from '../billLine.ts'
import { completeSale } from '../checkout/completeSale.ts'
import { estimatesOf, loadEstimateIntoCart, saveEstimate } from '../estimates/cartEstimates.ts'
import { heldBills, heldBillTotal, holdBill, resumeHeldBill } from '../held/holdAndResume.ts'
import { offers } from '../offers/offer.ts'
import { creditNotes, creditNotesOf, owedOnNotes } from '../returns/creditNote.ts'
import { moneyBackLines } from '../returns/moneyBackText.ts'
import { returnWithNotice } from '../returns/returnWithNotice.ts'
import { saleExtras, saleExtrasUid } from '../saleExtras.ts'
import { topSellerIds } from '../topSellers.ts'
import {
  addToCart,
  type Cart,
  changeCart,
  clearCart,
  createCart,
  noteScanned,
  quantityForMoney,
  refreshCartLines,
  scanToCart,
  setCartQty,
  toggleWholesaleMode,
  updateCartLine,
} from './cart.ts'
import { cartFigures } from './cartFigures.ts'
import { productInfoLine } from './productInfoLine.ts'
import { loadSaleIntoCart } from './repeatSale.ts'

async function openCounter(kind: BusinessType = 'general') {
  const data = testShop()
  data.source.time = Date.now()
  data.do.upsertDoc({ collection: 'profile', uid: 'main', data: { businessType: kind, email: 'a@b.pk' } })
  const sugar = data.do.saveProductEntry({
    product: { name: 'Sugar', salePrice: 100, wholesalePrice: 90, stockQuantity: 3, unit: 'Kg' },
  })
  const soap = data.do.saveProductEntry({
    product: { name: 'Soap', salePrice: 50, purchasePrice: 40, stockQuantity: 30, barcode: '777' },
  })
  const said: string[] = []
  const printed: number[] = []
  const ports = {
    notice: (text) => said.push(text),
    warn: (text) => said.push(`warning: ${text}`),
    feedback: ({ title }) => said.push(`${title}`),
    playBeep: () => said.push('beep'),
    printBill: (id) => printed.push(id),
  } as Partial<Ports> as Ports
  const shop = new ShopController(localLink(data.store), ports)
  await shop.readPreferences()
  await shop.readLists().all
  return { data, shop, sugar, soap, said, printed, quantities: () => shop.cart.lines.map((line) => line.quantity) }
}

test('more than is left is refused; of loose goods the rest is sold, and the cashier hears that it is less', async () => {
  const { shop, sugar, soap, said, quantities } = await openCounter()
  const added = [addToCart(shop, sugar, 5), addToCart(shop, soap, 31), addToCart(shop, sugar, 5)]
  expect([added, quantities()]).toEqual([[true, false, false], [3]])
  expect(said).toEqual(['Itna stock nahi', 'Itna stock nahi', 'Itna stock nahi'])
  setCartQty(shop, sugar.id, 1.5)
  expect(quantities()).toEqual([1.5])
  await shop.prefs.set({ allow_negative_stock: true })
  expect(addToCart(shop, soap, 31)).toBe(true)
  setCartQty(shop, sugar.id, 0)
  expect(quantities()).toEqual([31])
})

test('a scanned code adds its product at the rate of now and beeps; an expired one is told once', async () => {
  const { shop, soap, said, quantities } = await openCounter()
  await shop.db.updateProduct(soap.id, { expiryDate: '2020-01-01' })
  expect(scanToCart(shop, ' 777 ')?.id).toBe(soap.id)
  await shop.db.updateProduct(soap.id, { salePrice: 60 })
  // the packet's code begins with zeros that a spreadsheet has dropped
  expect([scanToCart(shop, '00777')?.id, scanToCart(shop, '778')]).toEqual([soap.id, undefined])
  expect(quantities()).toEqual([2])
  expect(cartFigures(shop).grandTotal).toBe(120)
  expect(said.filter((text) => text.includes('expire'))).toEqual([
    'warning: Dhyan dein: Soap expire ho chuka hai (2020-01-01)',
  ])
  expect(said.filter((text) => text === 'beep')).toHaveLength(2)
})

test('the shop decides by its own fields on least rates, wholesale quantities and item discounts', async () => {
  const { shop, soap } = await openCounter()
  await shop.db.upsertDoc(extras.write({ minRate: 45, wsQty: 12, disc: 5 }, `px_${soap.uid}`))
  await shop.db.updateProduct(soap.id, { wholesalePrice: 44 })
  const product = shop.products.get(soap.id)!
  addToCart(shop, product, 12)
  expect(cartFigures(shop).grandTotal).toBe(600)
  expect(updateCartLine(shop, soap.id, { quantity: 12, rate: 30 })).toBe(true)
  await shop.db.upsertDoc({ collection: 'offers', uid: 'st_fld', data: { on: ['minrate', 'wsqty', 'tax'] } })
  expect(updateCartLine(shop, soap.id, { quantity: 12, rate: 44.998 })).toBe(false)
  expect(updateCartLine(shop, soap.id, { quantity: 12, rate: 45 })).toBe(true)
  expect(updateCartLine(shop, soap.id, { quantity: 12 })).toBe(true)
  expect(cartFigures(shop).grandTotal).toBe(528)
  setCartQty(shop, soap.id, 0)
  addToCart(shop, product, 2)
  expect(cartFigures(shop).grandTotal).toBe(90)
  // twelve cost the same whether they are scanned one by one or typed
  addToCart(shop, product, 10)
  expect(cartFigures(shop).grandTotal).toBe(528)
  setCartQty(shop, soap.id, 11)
  expect(cartFigures(shop).grandTotal).toBe(495)
  updateCartLine(shop, soap.id, { quantity: 11, rate: 46 })
  toggleWholesaleMode(shop)
  expect(cartFigures(shop).grandTotal).toBe(506)
})

test('one who buys enough of an item for its wholesale rate pays retail for the others, also when that takes more by now', async () => {
  const { shop, soap, sugar } = await openCounter()
  await shop.db.updateProduct(soap.id, { wholesalePrice: 44 })
  await shop.db.upsertDoc({ collection: 'offers', uid: 'st_fld', data: { on: ['wsqty'] } })
  const wholesaleFrom = (wsQty: number) => shop.db.upsertDoc(extras.write({ wsQty }, `px_${soap.uid}`))
  await wholesaleFrom(10)
  addToCart(shop, shop.products.get(soap.id)!, 10)
  await wholesaleFrom(20)
  addToCart(shop, sugar, 1)
  expect(cartFigures(shop).grandTotal).toBe(540)
})

test('the checkout shows what is then stored, once however often it is pressed', async () => {
  const { data, shop, sugar, soap, printed } = await openCounter()
  await shop.prefs.set({ bt_auto_print: true })
  await shop.db.upsertDoc(creditNotes.write({ code: 'CN-000001', amount: 30, uses: [] }, 'cn_1'))
  addToCart(shop, sugar, 1)
  addToCart(shop, soap, 2)
  changeCart(shop, { customer: 'Ali', paymentMethod: 'Udhaar', creditNote: 'cn_1', salesman: 'Bilal', discount: 20 })
  const shown = cartFigures(shop)
  expect(shown).toMatchObject({ grandTotal: 180, note: 30, balanceDue: 150 })
  const [first, second] = await Promise.all([completeSale(shop), completeSale(shop)])
  expect(first).toMatchObject({ grandTotal: shown.grandTotal, balanceDue: 150, amountPaid: 30 })
  expect(second).toHaveProperty('refused')
  expect(shop.cart).toMatchObject({ lines: [], salesman: 'Bilal', customer: 'Walk-in Customer', paymentMethod: 'Cash' })
  const [sale] = shop.sales.rows
  expect(printed).toEqual([sale.id])
  expect(shop.products.get(soap.id)?.stockQuantity).toBe(28)
  expect(buildSaleReceipt(shop, sale)).toMatchObject({ stamp: 'UDHAAR', total: 180 })
  expect(buildSaleReceipt(shop, sale).summaryRows).toContainEqual(['Credit Note CN-000001', '- PKR 30'])
  const today = new Date(data.source.time).setHours(0, 0, 0, 0)
  expect(dayFigures(shop, today)).toMatchObject({ udhaarGiven: 150, cashSale: 0, bills: 1 })
  expect([await returnWithNotice(shop, sale.id), await returnWithNotice(shop, sale.id)]).toEqual([true, false])
})

test('a bill that could not be stored keeps the cart, and its answer lost on the way makes no second one', async () => {
  const { shop, soap } = await openCounter()
  addToCart(shop, soap, 1)
  const { run } = shop.link
  shop.link.run = async (...call) => {
    await run(...call)
    throw new Error('no answer')
  }
  expect(await completeSale(shop)).toEqual({ refused: 'Bill could not be saved: no answer' })
  expect(shop.cart).toMatchObject({ saving: false, lines: [{ quantity: 1 }] })
  shop.link.run = run
  expect(await completeSale(shop)).toMatchObject({ grandTotal: 50 })
  await shop.readLists().all
  expect(shop.sales.rows).toHaveLength(1)
})

test('bills are put aside and taken back; the cart in between takes their place', async () => {
  const { shop, sugar, soap, said, quantities } = await openCounter()
  const pack = { k: 'pack' as const, productUid: soap.uid, name: 'Carton', size: 12, rate: 500, wsRate: 0 }
  await shop.db.upsertDoc(packs.write(pack, packUid(soap.uid)))
  addToCart(shop, sugar, 1)
  addToCart(shop, soap, 1)
  updateCartLine(shop, soap.id, { quantity: 24, pack })
  changeCart(shop, { discount: 10 })
  expect([await holdBill(shop, ' '), await holdBill(shop, '')]).toEqual([true, false])
  expect(heldBills(shop)).toMatchObject([{ label: 'Bill 1', discount: 10, lines: [{ t: 100 }, { t: 1000 }] }])
  addToCart(shop, soap, 3)
  changeCart(shop, { customer: 'Ali' })
  await shop.db.deleteProduct(sugar.id)
  await resumeHeldBill(shop, heldBills(shop)[0].id)
  expect(said.at(-1)).toContain('Kuch items')
  expect(cartFigures(shop)).toMatchObject({ subtotal: 1000, discount: 10 })
  expect([quantities(), heldBills(shop).map((bill) => bill.label)]).toEqual([[24], ['Ali']])
  await shop.db.upsertDoc({ collection: 'profile', uid: 'main', data: { email: 'next@shop.pk' } })
  expect(heldBills(shop)).toEqual([])
})

test('a bill that was put aside comes back with all that was agreed on it', async () => {
  const { shop, soap } = await openCounter()
  addToCart(shop, soap, 30)
  const terms = {
    charges: [{ n: 'Delivery', a: 300 }],
    pays: [{ n: 'JazzCash', a: 500 }],
    remarks: 'Shaam ko',
    salesman: 'Bilal',
    estimate: 'es_1',
  }
  changeCart(shop, { ...terms, customer: 'Ali' })
  noteScanned(shop, soap.id, 'unit')
  const { grandTotal } = cartFigures(shop)
  await holdBill(shop, '')
  changeCart(shop, { salesman: 'Noor' })
  expect(heldBillTotal(shop, heldBills(shop)[0])).toBe(grandTotal)
  await resumeHeldBill(shop, heldBills(shop)[0].id)
  const lines = [{ quantity: 30, scanned: ['unit'] }]
  expect([shop.cart, cartFigures(shop).grandTotal]).toMatchObject([{ ...terms, lines, customer: 'Ali' }, 1800])
})

test('an offer that runs is given until somebody types a discount', async () => {
  const { shop, soap } = await openCounter()
  const {
    uid,
    updatedAt: _,
    ...eid
  } = offers.read({ collection: 'offers', uid: 'eid', updatedAt: 0, data: { percent: 10 } })
  await shop.db.saveOffer(uid, eid, true)
  addToCart(shop, soap, 2)
  expect(cartFigures(shop)).toMatchObject({ discount: 10, grandTotal: 90 })
  addToCart(shop, soap, 2)
  expect(cartFigures(shop).grandTotal).toBe(180)
  changeCart(shop, { discount: 0 })
  expect(cartFigures(shop).grandTotal).toBe(200)
})

test.each([
  ['as it is', {}, 'Sale', 9],
  ['rounded off', { roundsOff: true }, '', 0],
  ['less than was typed', { discount: 30 }, '', 0],
])('the bill names an offer that was given: %s', async (_, terms, offer, offerAmt) => {
  const { shop, soap } = await openCounter()
  const sale9 = offers.read({ collection: 'offers', uid: 'eid', updatedAt: 0, data: { percent: 9 } })
  await shop.db.saveOffer('eid', sale9, true)
  addToCart(shop, soap, 2)
  changeCart(shop, { ...terms, customer: 'Ali' })
  const { uid } = accepted(await completeSale(shop))
  const extras = shop.docs.get(saleExtras, saleExtrasUid(uid))
  expect([extras?.offer ?? '', extras?.offerAmt ?? 0]).toEqual([offer, offerAmt])
})

test.each<[string, Partial<Cart>, number, number]>([
  ['a percent', { discount: 10, inPercent: true }, 15, 5],
  ['an offer that is rounded', { roundsOff: true }, 20, 10],
])('the discount follows the bill, also out of the held ones: %s', async (_, terms, before, after) => {
  const { shop, sugar, soap } = await openCounter()
  const eid = offers.read({ collection: 'offers', uid: 'eid', updatedAt: 0, data: { percent: 9 } })
  await shop.db.saveOffer('eid', eid, true)
  addToCart(shop, sugar, 1)
  addToCart(shop, soap, 1)
  changeCart(shop, terms)
  expect(cartFigures(shop).discount).toBe(before)
  await holdBill(shop, '')
  expect(heldBillTotal(shop, heldBills(shop)[0])).toBe(150 - before)
  await resumeHeldBill(shop, heldBills(shop)[0].id)
  setCartQty(shop, sugar.id, 0)
  expect(cartFigures(shop).discount).toBe(after)
})

test('an estimate has the GST of its bill, and its percent holds for the goods that are taken', async () => {
  const { shop, sugar, soap } = await openCounter()
  await shop.db.upsertDoc({ collection: 'offers', uid: shopSettingsUid, data: { gstOn: true } })
  await shop.db.upsertDoc(extras.write({ gst: 10 }, `px_${sugar.uid}`))
  addToCart(shop, sugar, 1)
  addToCart(shop, soap, 1)
  changeCart(shop, { discount: 10, inPercent: true })
  const estimate = (await saveEstimate(shop, 'Ali', ''))!
  expect(buildEstimateSlip(shop, estimate)).toMatchObject({ total: 144 })
  await loadEstimateIntoCart(shop, estimate)
  expect(cartFigures(shop).grandTotal).toBe(144)
  setCartQty(shop, soap.id, 0)
  expect(cartFigures(shop).grandTotal).toBe(99)
})

test('an offer adds nothing to a bargained or a wholesale rate, neither on the bill nor when goods come back', async () => {
  const { data, shop, sugar, soap } = await openCounter()
  const eid = offers.read({ collection: 'offers', uid: 'eid', updatedAt: 0, data: { percent: 50 } })
  await shop.db.saveOffer('eid', eid, true)
  addToCart(shop, sugar, 1)
  addToCart(shop, soap, 10)
  updateCartLine(shop, soap.id, { quantity: 10, rate: 45 })
  expect(cartFigures(shop)).toMatchObject({ discount: 50, grandTotal: 500 })
  const sale = accepted(await completeSale(shop))
  const [sold] = shop.saleItems.where('saleId', sale.id).filter(({ productId }) => productId === sugar.id)
  const back = { uid: 'back', oldSaleId: sale.id, returned: { [sold.id]: 1 }, newLines: [] }
  expect(data.do.completeExchange({ ...back, onKhata: false, paidNow: 0, refundMode: 'cash' })).toMatchObject({
    cashBack: 50,
  })
  toggleWholesaleMode(shop)
  addToCart(shop, sugar, 1)
  expect(cartFigures(shop)).toMatchObject({ discount: 0, grandTotal: 90 })
})

test('each of "buy 2, get 2" brings back a quarter of what was paid for all four', async () => {
  const { shop, soap } = await openCounter()
  const given = { kind: 'bxgy', buyQty: 2, freeQty: 2 }
  await shop.db.saveOffer('2+2', offers.read({ collection: 'offers', uid: '2+2', updatedAt: 0, data: given }), true)
  addToCart(shop, soap, 4)
  let sale = accepted(await completeSale(shop))
  const refunds: number[] = []
  for (const pieces of [1, 1, 2]) {
    const returned = { [shop.saleItems.where('saleId', sale.id)[0].id]: pieces }
    const terms = { newLines: [], onKhata: false, paidNow: 0, refundMode: 'cash' } as const
    const answer = await shop.db.completeExchange({ uid: `${sale.uid}+`, oldSaleId: sale.id, returned, ...terms })
    const { toPay, cashBack, newSaleId } = accepted(answer)
    refunds.push(cashBack - toPay)
    if (newSaleId) sale = shop.sales.get(newSaleId)!
  }
  expect(refunds).toEqual([25, 25, 50])
})

test('one of "buy 2, get 2" takes nothing off what other goods bring back', async () => {
  const { shop, soap, sugar } = await openCounter()
  const given = { kind: 'bxgy', buyQty: 2, freeQty: 2, category: 'Soap' }
  await shop.db.updateProduct(soap.id, { category: 'Soap' })
  await shop.db.saveOffer('2+2', offers.read({ collection: 'offers', uid: '2+2', updatedAt: 0, data: given }), true)
  addToCart(shop, shop.products.get(soap.id)!, 4)
  addToCart(shop, sugar, 2)
  const sale = accepted(await completeSale(shop))
  const items = shop.saleItems.where('saleId', sale.id)
  const returned = Object.fromEntries(items.map(({ id, productId }) => [id, productId === soap.id ? 1 : 2]))
  const terms = { newLines: [], onKhata: false, paidNow: 0, refundMode: 'cash' } as const
  const { cashBack } = accepted(await shop.db.completeExchange({ uid: 'back', oldSaleId: sale.id, returned, ...terms }))
  expect(cashBack).toBe(soap.salePrice / 2 + sugar.salePrice * 2)
})

test('what the customer owed before a bill stands under its total, also when it is printed again', async () => {
  const { data, shop, soap } = await openCounter()
  const sell = async (pieces: number) => {
    data.source.time++
    addToCart(shop, soap, pieces)
    changeCart(shop, { customer: 'Ali', paymentMethod: 'Udhaar', cashReceived: 0 })
    return accepted(await completeSale(shop))
  }
  const before = await sell(10)
  const sale = await sell(2)
  const { summaryRows, paidRows, dueRow } = buildSaleReceipt(shop, sale)
  expect(summaryRows.map(([label]) => label)).toEqual(['Kul items', 'Sub Total'])
  expect([...paidRows, dueRow]).toEqual([
    ['Paid', 'PKR 0'],
    ['UDHAAR (BAQI)', 'PKR 100'],
    ['Pichla baqi', 'PKR 500'],
    ['KUL BAQI (udhaar)', 'PKR 600'],
  ])
  const text = () => billWhatsAppText(shop, sale, shop.saleItems.where('saleId', sale.id))
  const asMade = /Total: PKR 100.*Baqi \(udhaar\): PKR 100.*Pichla baqi: PKR 500\nKUL BAQI \(udhaar\): PKR 600/s
  expect(text()).toMatch(asMade)
  await sell(4)
  expect(text()).toMatch(asMade)
  // an exchange puts the old debt on a new bill
  const [{ id }] = shop.saleItems.where('saleId', before.id)
  const swap = { returned: { [id]: 1 }, newLines: [billLineOf({ product: soap, quantity: 1, wholesale: false })] }
  data.source.time++
  const terms = { onKhata: true, paidNow: 0, refundMode: 'cash' } as const
  accepted(await shop.db.completeExchange({ uid: 'swapped', oldSaleId: before.id, ...swap, ...terms }))
  expect(text()).toMatch(asMade)
  await shop.db.receiveCustomerPayment({ uid: 'paid', customerId: shop.customers.rows[0].id, amount: 800, note: '' })
  expect(text()).not.toContain('baqi')
  await sell(14)
  expect(text()).not.toContain('baqi')
})

test('two laptops of one model sell at its rate, and each comes back with what it had cost', async () => {
  const { shop, soap } = await openCounter('computer')
  const prices = { cheap: { purchasePrice: 60, salePrice: 100 }, dear: { purchasePrice: 200, salePrice: 300 } }
  const laptops = Object.entries(prices).map(([imei, price]) =>
    imeiUnits.write({ ...price, imei, productUid: soap.uid }),
  )
  await shop.db.writeDocs(laptops)
  addToCart(shop, soap, 2)
  changeCart(shop, { discount: 10, inPercent: true })
  const sale = accepted(await completeSale(shop, { units: { [soap.id]: shop.docs.of(imeiUnits).rows } }))
  expect(sale).toMatchObject({ grandTotal: 90, totalProfit: -170 })
  const item = shop.saleItems.where('saleId', sale.id).find(({ productName }) => productName.includes('cheap'))!
  const back = { uid: 'back', oldSaleId: sale.id, returned: { [item.id]: 1 }, newLines: [] }
  const terms = { onKhata: false, paidNow: 0, refundMode: 'cash' } as const
  expect(await shop.db.completeExchange({ ...back, ...terms })).toMatchObject({ cashBack: 45 })
  expect(shop.sales.byUid('back')).toMatchObject({ grandTotal: 45, totalProfit: -155 })
})

test('the offer on a phone with a discount of its own is the one that the checkout showed', async () => {
  const { shop, soap } = await openCounter()
  await shop.db.upsertDoc({ collection: 'offers', uid: 'st_fld', data: { on: ['tax'] } })
  await shop.db.upsertDoc(extras.write({ disc: 5 }, `px_${soap.uid}`))
  await shop.db.saveOffer(
    'eid',
    offers.read({ collection: 'offers', uid: 'eid', updatedAt: 0, data: { percent: 10 } }),
    true,
  )
  await shop.db.writeDocs([imeiUnits.write({ imei: '1', productUid: soap.uid })])
  addToCart(shop, soap, 1)
  expect(cartFigures(shop).grandTotal).toBe(40.5)
  const choice = { units: { [soap.id]: shop.docs.of(imeiUnits).rows } }
  expect(await completeSale(shop, choice)).toMatchObject({ grandTotal: 40.5 })
})

test('the difference of an exchange that is paid by card is not in the drawer', async () => {
  const { data, shop, soap, sugar } = await openCounter()
  addToCart(shop, soap, 1)
  const sale = accepted(await completeSale(shop))
  const newLines = [billLineOf({ product: sugar, quantity: 1, wholesale: false })]
  const back = { uid: 'new', oldSaleId: sale.id, returned: {}, newLines, byBank: true }
  await shop.db.completeExchange({ ...back, onKhata: false, paidNow: 0, refundMode: 'cash' })
  const today = new Date(data.source.time).setHours(0, 0, 0, 0)
  expect(dayFigures(shop, today)).toMatchObject({ sales: 150, cashSale: 50, cardOnline: 100, expected: 50 })
})

test.each([
  ['by card', { paymentMethod: 'Card' }, 'Bank / wallet se wapas karein: PKR 100', 150],
  ['with a credit note', { creditNote: 'cn_1' }, 'Credit Note CN-000001 par wapas: PKR 100', 100],
])('what was paid %s goes back so with the rest of the goods, also when others came back before', async (...row) => {
  const [, way, told, onNote] = row
  const { data, shop, soap } = await openCounter()
  await shop.db.upsertDoc(creditNotes.write({ code: 'CN-000001', amount: 150, uses: [] }, 'cn_1'))
  addToCart(shop, soap, 3)
  changeCart(shop, way)
  const sale = accepted(await completeSale(shop))
  const [{ id }] = shop.saleItems.where('saleId', sale.id)
  const part = { uid: 'new', oldSaleId: sale.id, returned: { [id]: 1 }, newLines: [], byBank: true }
  const terms = { onKhata: false, paidNow: 0, refundMode: 'cash' } as const
  const { newSaleId } = accepted(await shop.db.completeExchange({ ...part, ...terms }))
  expect(moneyBackLines(shop, shop.sales.get(newSaleId!)!)).toEqual([told])
  await shop.db.returnBill(newSaleId!)
  const today = new Date(data.source.time).setHours(0, 0, 0, 0)
  expect(dayFigures(shop, today)).toMatchObject({ refunds: 0, expected: 0 })
  expect(owedOnNotes(creditNotesOf(shop))).toBe(onNote)
})

test('who has paid a bill on udhaar since has an advance when its goods come back, and people are told', async () => {
  const { data, shop, soap } = await openCounter()
  addToCart(shop, soap, 2)
  changeCart(shop, { customer: 'Ali', paymentMethod: 'Udhaar' })
  const sale = accepted(await completeSale(shop))
  const [{ id }] = shop.customers.rows
  await shop.db.receiveCustomerPayment({ uid: 'paid', customerId: id, amount: 60, method: 'cash', note: '' })
  expect(moneyBackLines(shop, sale)).toEqual([
    'Customer ka udhaar bhi kam ho jayega: PKR 40',
    'Customer ke khate mein jama hoga (advance): PKR 60',
  ])
  const returned = Object.fromEntries(shop.saleItems.where('saleId', sale.id).map((item) => [item.id, item.quantity]))
  const back = { uid: 'back', oldSaleId: sale.id, returned, newLines: [] }
  const terms = { onKhata: false, paidNow: 0, refundMode: 'cash' } as const
  expect(data.do.completeExchange({ ...back, ...terms })).toMatchObject({ cashBack: 0 })
  expect(data.tx((tx) => tx.get(customers, id)!.balanceToGet)).toBe(-60)
})

test('a price that is corrected while the bill is open holds for it, except on a line with a typed one', async () => {
  const { shop, sugar, soap } = await openCounter()
  addToCart(shop, sugar, 1)
  addToCart(shop, soap, 1)
  updateCartLine(shop, soap.id, { quantity: 1, rate: 45 })
  await shop.db.updateProduct(sugar.id, { salePrice: 110 })
  await shop.db.updateProduct(soap.id, { salePrice: 70 })
  refreshCartLines(shop)
  expect(cartFigures(shop).grandTotal).toBe(155)
})

test('a carton and single pieces of the same goods are sold at their own rates', async () => {
  const { shop, soap } = await openCounter()
  const pack = { k: 'pack' as const, productUid: soap.uid, name: 'Carton', size: 12, rate: 500, wsRate: 0 }
  await shop.db.upsertDoc(packs.write(pack, packUid(soap.uid)))
  addToCart(shop, soap, 1)
  updateCartLine(shop, soap.id, { quantity: 12, pack })
  addToCart(shop, soap, 12)
  expect(cartFigures(shop).grandTotal).toBe(500 + 600)
  setCartQty(shop, soap.id, 23)
  const sale = accepted(await completeSale(shop))
  const sold = shop.saleItems.where('saleId', sale.id).map((item) => [item.productName, item.quantity, item.totalPrice])
  expect(sold).toEqual([
    ['Soap (1 Carton)', 12, 500],
    ['Soap', 11, 550],
  ])
})

test.each([
  ['sugar', 165, 100, 0.606],
  ['a spice', 6000, 20, 0.003],
  ['less than a gram', 12_000, 5, 0.001],
  ['so much that it is wholesale', 105, 2000, 20.833],
])('goods that are asked for by money cost that, however the bill is made: %s', async (_, salePrice, money, grams) => {
  const { data, shop, sugar } = await openCounter()
  await shop.db.updateProduct(sugar.id, { salePrice, wholesalePrice: 96 }, 87)
  await shop.db.upsertDoc({ collection: 'offers', uid: 'st_fld', data: { on: ['wsqty'] } })
  await shop.db.upsertDoc(extras.write({ wsQty: 15 }, `px_${sugar.uid}`))
  const product = shop.products.get(sugar.id)!
  addToCart(shop, product, 1)
  updateCartLine(shop, sugar.id, { quantity: quantityForMoney(shop, product, money)! })
  // confirmed as it is shown
  setCartQty(shop, sugar.id, roundTo3Decimals(shop.cart.lines[0].quantity))
  await holdBill(shop, '')
  await resumeHeldBill(shop, heldBills(shop)[0].id)
  await loadEstimateIntoCart(shop, (await saveEstimate(shop, '', ''))!)
  const first = accepted(await completeSale(shop))
  await loadSaleIntoCart(shop, first.id)
  const again = accepted(await completeSale(shop))
  expect([first.grandTotal, again.grandTotal]).toEqual([money, money])
  const [item] = shop.saleItems.where('saleId', first.id)
  expect([item.quantity, shop.products.get(sugar.id)!.stockQuantity]).toEqual([grams, 90 - 2 * grams])
  const back = { uid: 'back', oldSaleId: first.id, returned: { [item.id]: grams }, newLines: [] }
  const terms = { onKhata: false, paidNow: 0, refundMode: 'cash' } as const
  expect(data.do.completeExchange({ ...back, ...terms })).toMatchObject({ cashBack: money })
})

test('an estimate with a percent that was rounded off is billed for what it says', async () => {
  const { shop, soap } = await openCounter()
  addToCart(shop, soap, 3)
  changeCart(shop, { discount: 7, inPercent: true, roundsOff: true })
  const quoted = cartFigures(shop).grandTotal
  await loadEstimateIntoCart(shop, (await saveEstimate(shop, 'Ali', ''))!)
  expect([quoted % 10, cartFigures(shop).grandTotal]).toEqual([0, quoted])
})

test('an estimate is billed with the offer that runs then, unless somebody typed that it has none', async () => {
  const { shop, soap } = await openCounter()
  const eid = offers.read({ collection: 'offers', uid: 'eid', updatedAt: 0, data: { percent: 50 } })
  const totals: number[] = []
  for (const discount of [undefined, 0]) {
    addToCart(shop, soap, 1)
    changeCart(shop, { discount })
    const estimate = (await saveEstimate(shop, 'Ali', ''))!
    await shop.db.saveOffer('eid', eid, true)
    await loadEstimateIntoCart(shop, estimate)
    totals.push(cartFigures(shop).grandTotal)
    clearCart(shop)
  }
  expect(totals).toEqual([25, 50])
})

test('an estimate is numbered, loaded with its special rates only, and told its bill, which takes its phone', async () => {
  const { shop, sugar, soap } = await openCounter()
  addToCart(shop, sugar, 2)
  addToCart(shop, soap, 1)
  updateCartLine(shop, soap.id, { quantity: 1, rate: 45 })
  const estimate = (await saveEstimate(shop, 'Ali', '0300 1234567'))!
  expect([estimate.no, shop.cart.lines.length]).toEqual([1, 0])
  await shop.db.updateProduct(sugar.id, { salePrice: 110 })
  await shop.db.updateProduct(sugar.id, { salePrice: 100 })
  expect(await loadEstimateIntoCart(shop, estimate)).toBe(0)
  expect(shop.cart.lines.map((line) => line.rate)).toEqual([undefined, 45])
  changeCart(shop, { paymentMethod: 'Udhaar' })
  const sale = accepted(await completeSale(shop))
  expect(estimatesOf(shop)[0].billNo).toBe(sale.billNumber)
  expect([sale, shop.customers.rows[0]]).toMatchObject([{ customerPhone: '0300 1234567' }, { phone: '0300 1234567' }])
  for (const _press of [1, 2]) await loadSaleIntoCart(shop, shop.sales.rows[0].id)
  expect([cartFigures(shop).grandTotal, heldBills(shop)]).toEqual([245, []])
  const next = await saveEstimate(shop, '', '')
  expect(next?.no).toBe(2)
})

test('after the last line is removed the next customer begins', async () => {
  const { shop, sugar } = await openCounter()
  addToCart(shop, sugar, 1)
  changeCart(shop, { customer: 'Ali', discount: 20, estimate: 'es_1', creditNote: 'cn_1', paymentMethod: 'Udhaar' })
  setCartQty(shop, sugar.id, 0)
  expect(shop.cart).toEqual(createCart())
})

test.each<[string, (shop: ShopController) => Promise<unknown>]>([
  ['stored', completeSale],
  ['put aside', (shop) => holdBill(shop, '')],
  ['quoted', (shop) => saveEstimate(shop, '', '')],
])('what is scanned while a bill is %s is the next one', async (_, take) => {
  const { shop, sugar, soap } = await openCounter()
  addToCart(shop, sugar, 1)
  addToCart(shop, soap, 2)
  changeCart(shop, { customer: 'Ali', discount: 20 })
  const taken = take(shop)
  scanToCart(shop, '777')
  expect(await taken).not.toHaveProperty('refused')
  expect(shop.cart).toMatchObject({ customer: 'Walk-in Customer', saving: false, lines: [{ quantity: 1 }] })
  expect(cartFigures(shop).grandTotal).toBe(50)
})

test("the salesman stays through every kind of loaded bill, another bill's estimate does not", async () => {
  const { shop, soap } = await openCounter()
  changeCart(shop, { salesman: 'Bilal' })
  addToCart(shop, soap, 1)
  await completeSale(shop)
  await loadSaleIntoCart(shop, shop.sales.rows[0].id)
  await holdBill(shop, '')
  addToCart(shop, soap, 2)
  await loadEstimateIntoCart(shop, (await saveEstimate(shop, 'Ali', ''))!)
  setCartQty(shop, soap.id, 0)
  await resumeHeldBill(shop, heldBills(shop)[0].id)
  expect(shop.cart).toMatchObject({ salesman: 'Bilal', estimate: '', customer: 'Walk-in Customer', lines: [{}] })
})

test("a new shop's first sale is among the top sellers at once", async () => {
  const { shop, soap } = await openCounter()
  expect(topSellerIds(shop)).toEqual([])
  addToCart(shop, soap, 1)
  await completeSale(shop)
  await expect.poll(() => topSellerIds(shop)).toEqual([soap.id])
})

test('a wholesale bill that was put aside goes on as one after a retail customer', async () => {
  const { shop, sugar, soap } = await openCounter('distributor')
  await shop.db.updateProduct(soap.id, { wholesalePrice: 45 })
  toggleWholesaleMode(shop)
  addToCart(shop, sugar, 1)
  await holdBill(shop, '')
  toggleWholesaleMode(shop)
  await resumeHeldBill(shop, heldBills(shop)[0].id)
  const totals = [
    () => addToCart(shop, sugar, 1),
    () => addToCart(shop, shop.products.get(soap.id)!, 1),
    () => updateCartLine(shop, soap.id, { quantity: 2 }),
    () => toggleWholesaleMode(shop),
    () => toggleWholesaleMode(shop),
  ].map((act) => [act(), cartFigures(shop).grandTotal].at(1))
  expect(totals).toEqual([180, 225, 270, 270, 300])
  clearCart(shop)
  addToCart(shop, sugar, 1)
  expect(cartFigures(shop).grandTotal).toBe(100)
})

test('wholesale mode prices the whole cart; a counter without options has no tax, whatever is stored', async () => {
  const { shop, sugar } = await openCounter('mobile')
  addToCart(shop, sugar, 2)
  toggleWholesaleMode(shop)
  await shop.db.upsertDoc({ collection: 'offers', uid: shopSettingsUid, data: { gstOn: true } })
  await shop.db.upsertDoc(extras.write({ gst: 10 }, `px_${sugar.uid}`))
  expect(cartFigures(shop).grandTotal).toBe(180)
  expect(productInfoLine(shop, sugar)).toBe('Stock 3 Kg  •  Khareed PKR 0  •  Sale 100  •  WS 90')
})
