/*
 * Runs checkouts, quick bills and returns against a test shop and compares the answers with what
 * is then stored: stock, khata balances, bill numbers, credit notes and the documents beside a
 * bill. Each test starts from its own counter(), so its numbers follow from the two products made
 * there. Answers go through stored() where a bill is expected, and are compared directly where a
 * refusal is. Steps within a test build on each other, so their order matters.
 */
import { expect, test } from 'vitest'
import { liveDoc } from '../../database/documents/documents.ts'
import type { Refused } from '../../database/refusal.ts'
import { testShop } from '../../database/testShop.ts'
import { customers } from '../../khata/party.ts'
import { type Product, products } from '../../products/product.ts'
import { stockMoves } from '../../products/stock/stockMove.ts'
import { shopSettings, shopSettingsUid } from '../../shop/shopSettings.ts'
import { billAddOns } from '../billAddOns.ts'
import { keepBillSequence } from '../billNumber.ts'
import { creditNoteIn, creditNoteRemaining, creditNotes } from '../returns/creditNote.ts'
import { type Sale, sales } from '../sale.ts'
import { saleExtras } from '../saleExtras.ts'
import { addSale } from '../saleWrites.ts'
import type { CounterBill } from './counterBill.ts'
import { quickBill } from './quickBill.ts'
import { testBill } from './testBill.ts'

/**
 * Gives a new shop with 10 kg of sugar at 100 and 3 tea at 500. Expected totals and refusals in
 * the tests are worked out from these figures, so changing them breaks many assertions.
 */
function counter() {
  const shop = testShop()
  const sugar = shop.do.saveProductEntry({
    product: { name: 'Sugar', purchasePrice: 90, salePrice: 100, stockQuantity: 10, unit: 'kg' },
  })
  const tea = shop.do.saveProductEntry({
    product: { name: 'Tea', purchasePrice: 400, salePrice: 500, stockQuantity: 3 },
  })
  let keys = 0
  // Each call takes a new key, so it stands for a new bill. To press twice on the same bill, a
  // test passes the same input object again.
  const bill = (goods: [Product, number][], values?: Partial<CounterBill>) => testBill(`bill${++keys}`, goods, values)
  // Reads the row again by id, since the product object in hand was made before any sale.
  const stockOf = (product: Product) => shop.tx((tx) => tx.get(products, product.id)!.stockQuantity)
  return { shop, sugar, tea, bill, stockOf }
}

/**
 * Narrows the answer to a sale; a refusal is thrown with its own text, so the failing test shows
 * why.
 */
const stored = (answer: Sale | Refused): Sale => {
  if ('refused' in answer) throw new Error(answer.refused)
  return answer
}

test('a bill takes its goods out of stock and the same press twice makes one bill', () => {
  const { shop, sugar, tea, bill, stockOf } = counter()
  const input = bill([
    [sugar, 2.5],
    [tea, 1],
  ])
  const sale = stored(shop.do.checkout(input))
  // 2.5 × 100 + 500 = 750 for the goods and 2.5 × 90 + 400 = 625 for their cost, which leaves 125.
  expect(sale).toMatchObject({ grandTotal: 750, totalCost: 625, totalProfit: 125, cashReceived: 750, changeGiven: 0 })
  expect(sale.billNumber).toMatch(/^[A-Z2-9]{3}-00001$/)
  expect(shop.do.checkout(input)).toEqual(sale)
  // Stock went down once for two presses: 10 − 2.5 and 3 − 1. The next bill being 00002 shows that
  // the repeat took no number either.
  expect([stockOf(sugar), stockOf(tea)]).toEqual([7.5, 2])
  expect(stored(shop.do.checkout(bill([[tea, 1]]))).billNumber).toMatch(/-00002$/)
})

test('a bill that the stock does not cover leaves nothing behind, not even its number', () => {
  const { shop, sugar, tea, bill, stockOf } = counter()
  const answer = shop.do.checkout(
    bill(
      [
        [sugar, 1],
        [tea, 4],
      ],
      { customer: 'Ali', paymentMethod: 'Udhaar' },
    ),
  )
  expect(answer).toEqual({ refused: 'Tea: only 3 in stock (cart has 4).' })
  // Sugar stands before tea in the cart and was in stock, yet the refusal over tea leaves it at
  // 10.
  expect(stockOf(sugar)).toBe(10)
  expect(shop.tx((tx) => [tx.list(customers, 'name', 'Ali'), tx.listDocs('offers')])).toEqual([[], []])
  shop.do.setPreferences({ allow_negative_stock: true })
  // Still the first number, so the refused bill did not use one up. With negative stock allowed, 3
  // − 4 gives −1.
  expect(stored(shop.do.checkout(bill([[tea, 4]]))).billNumber).toMatch(/-00001$/)
  expect(stockOf(tea)).toBe(-1)
})

test('a khata that opens under a mobile number can be reminded there', () => {
  const { shop, sugar, bill } = counter()
  stored(shop.do.checkout(bill([[sugar, 1]], { customer: '0300-1234567', paymentMethod: 'Udhaar' })))
  expect(shop.tx((tx) => tx.list(customers, 'name', '0300-1234567'))).toMatchObject([
    { phone: '0300-1234567', balanceToGet: 100 },
  ])
})

test('the next number is above every stored bill of this device', () => {
  const { shop, sugar, bill } = counter()
  shop.do.setPreferences({ bill_device_code: 'K7M', bill_sequence: 12 })
  // Only 20 counts as the highest here: 7 is lower, 99X is not a plain number and XYZ is another
  // device's code. It also beats the stored sequence of 12, so 21 follows.
  for (const billNumber of ['K7M-00020', 'k7m-00007', 'K7M-99X', 'XYZ-00090']) {
    shop.tx((tx) => addSale(tx, { billNumber }, []))
  }
  expect(stored(shop.do.checkout(bill([[sugar, 1]]))).billNumber).toBe('K7M-00021')
  shop.tx((tx) => {
    // Called before the sales are cleared; numbering then goes on at 22 although no stored bill is
    // left to count from.
    keepBillSequence(tx)
    tx.clear('sales')
  })
  expect(stored(shop.do.checkout(bill([[sugar, 1]]))).billNumber).toBe('K7M-00022')
})

test('what is due goes on the khata, and the bill remembers what was due before', () => {
  const { shop, sugar, bill } = counter()
  // The spaces are trimmed from the stored name, and the later "Ali" finds the same khata in spite
  // of its capital letter.
  const udhaar = { customer: ' ali ', paymentMethod: 'Udhaar', cashReceived: 200 }
  const first = stored(shop.do.checkout(bill([[sugar, 5]], udhaar)))
  expect(first).toMatchObject({ amountPaid: 200, balanceDue: 300, customerName: 'ali' })
  const second = stored(shop.do.checkout(bill([[sugar, 1]], { ...udhaar, customer: 'Ali', cashReceived: 0 })))
  expect(second.customerUid).toBe(first.customerUid)
  // Due is 500 − 200 = 300 from the first bill plus 100 from the second. Purchases count the full
  // 500 + 100, paid or not.
  expect(shop.tx((tx) => tx.find(customers, 'uid', first.customerUid))).toMatchObject({
    balanceToGet: 400,
    totalPurchases: 600,
  })
  expect(shop.tx((tx) => liveDoc(tx, saleExtras, `sx_${second.uid}`)?.prevDue)).toBe(300)
  // Nothing was due before the first bill, so no extras document is written for it.
  expect(shop.tx((tx) => liveDoc(tx, saleExtras, `sx_${first.uid}`))).toBeUndefined()
})

test('a credit note pays up to what is left on it, as stored now', () => {
  const { shop, sugar, bill } = counter()
  shop.do.upsertDoc(creditNotes.write({ code: 'CN-000001', amount: 300, uses: [] }, 'cn_1'))
  // The remaining amount is what the counter believes. It is right for the first bill, which uses
  // 250, and out of date for the next, when only 50 is left.
  const creditNote = { uid: 'cn_1', remaining: 300 }
  const sale = stored(shop.do.checkout(bill([[sugar, 2.5]], { creditNote })))
  expect(sale).toMatchObject({ grandTotal: 250, amountPaid: 250, cashReceived: 0 })
  expect(shop.tx((tx) => liveDoc(tx, saleExtras, `sx_${sale.uid}`))).toMatchObject({ cnUsed: 'CN-000001', cnAmt: 250 })
  expect(shop.do.checkout(bill([[sugar, 1]], { creditNote }))).toEqual({
    refused: 'Credit Note CN-000001 par ab PKR 50 baqi hain. Bill dobara dekhein.',
  })
  const rest = { uid: 'cn_1', remaining: 50 }
  // the other counter's list of uses took the place of this one's; the bills still tell what is left
  shop.do.upsertDoc(creditNotes.write({ uses: [] }, 'cn_1'))
  expect(shop.do.checkout(bill([[sugar, 1]], { creditNote }))).toHaveProperty('refused')
  // The note gives its last 50 and the other 50 of this 100 bill comes in as cash.
  expect(stored(shop.do.checkout(bill([[sugar, 1]], { creditNote: rest }))).cashReceived).toBe(50)
  shop.do.returnBill(sale.id)
  // Returning the first bill gives its 250 back to the note, while the 50 used by the last bill
  // stays spent.
  expect(creditNoteRemaining(shop.tx((tx) => creditNoteIn(tx, 'cn_1')!))).toBe(250)
})

test('only what a bill really has is written beside it', () => {
  const { shop, sugar, bill } = counter()
  const charges = [
    { n: 'Delivery', a: 50 },
    { n: 'Packing', a: 0 },
  ]
  const sale = stored(shop.do.checkout(bill([[sugar, 1]], { charges })))
  const doc = shop.tx((tx) => tx.getDoc('offers', `bx_${sale.uid}`)!)
  // Packing at 0 is dropped, and add-ons the bill does not have get no key at all, not even an
  // empty one.
  expect(Object.keys(doc.data).sort()).toEqual(['charges', 'k', 'uid', 'updatedAt'])
  expect(billAddOns.read(doc).charges).toEqual([{ n: 'Delivery', a: 50 }])
  const plain = stored(shop.do.checkout(bill([[sugar, 1]])))
  expect(shop.tx((tx) => tx.getDoc('offers', `bx_${plain.uid}`))).toBeUndefined()
})

test('a bill comes back once, with its goods, its khata and its phones', () => {
  const { shop, tea, bill, stockOf } = counter()
  const phone = { imei: '356', model: 'Tea', status: 'stock', purchasePrice: 410 }
  const [uid] = shop.do.writeDocs([{ collection: 'imei', data: phone }])
  const input = bill([[tea, 1]], { customer: 'Sana', paymentMethod: 'Udhaar', warrantyMonths: 12 })
  const lines = [{ ...input.lines[0], units: [uid] }]
  const sale = stored(shop.do.checkout({ ...input, lines }))
  const unit = () => shop.tx((tx) => tx.getDoc('imei', uid)!.data)
  expect(unit()).toMatchObject({ status: 'sold', saleUid: sale.uid, warrantyMonths: 12, customerName: 'Sana' })
  // A new uid makes this another bill, not a repeated press. Two tea are still in stock, so the
  // refusal comes from the phone, which is already sold.
  expect(shop.do.checkout({ ...input, uid: 'again', lines })).toHaveProperty('refused')
  expect(shop.do.returnBill(sale.id)).toBe(true)
  // The second return answers false and changes nothing: stock stays at 3 rather than 4, and the
  // balance at 0.
  expect(shop.do.returnBill(sale.id)).toBe(false)
  expect(unit()).toMatchObject({ status: 'stock', saleUid: '' })
  expect(stockOf(tea)).toBe(3)
  expect(shop.tx((tx) => tx.find(customers, 'name', 'Sana')!.balanceToGet)).toBe(0)
  // Moves are found by bill number, and there is just one for the sale and one for the return.
  expect(shop.tx((tx) => tx.list(stockMoves, 'referenceId', sale.billNumber).map((move) => move.note))).toEqual([
    'Sold to Sana',
    `Return for Bill ${sale.billNumber}`,
  ])
})

test('a quick bill on udhaar needs a name', () => {
  const { shop } = counter()
  const input = { uid: 'q', description: 'Repair', amount: 500, cost: 100, phone: '', onUdhaar: true, paidNow: 0 }
  // The walk-in name counts as no name, whatever its case. The refused try stores nothing, so the
  // same uid can be used for Omar next.
  expect(shop.tx((tx) => quickBill(tx, { ...input, customer: 'walk-in customer' }))).toEqual({
    refused: 'Udhaar ke liye customer ka naam likhein.',
  })
  expect(stored(shop.tx((tx) => quickBill(tx, { ...input, customer: 'Omar' })))).toMatchObject({
    balanceDue: 500,
    totalProfit: 400,
  })
  // paidNow is still 0 here, but off udhaar the whole 500 counts as paid.
  const cash = stored(shop.tx((tx) => quickBill(tx, { ...input, uid: 'q2', customer: '', onUdhaar: false })))
  expect(cash).toMatchObject({ amountPaid: 500, cashReceived: 500, paymentMethod: 'Cash' })
  expect(shop.tx((tx) => tx.list(sales, 'customerName', 'Omar'))).toHaveLength(1)
})

test('a limit that blocks holds against the balance as it is stored, and an own limit goes first', () => {
  const { shop, tea, bill, stockOf } = counter()
  const { id } = shop.do.addCustomer({ name: 'Saleem', balanceToGet: 500 })
  const sell = (values = {}) =>
    shop.do.checkout(bill([[tea, 1]], { customer: 'saleem', paymentMethod: 'Udhaar', ...values }))
  shop.do.upsertDoc(shopSettings.write({ defaultLimit: 1000, blockOverLimit: true }, shopSettingsUid))
  // 500 owed already plus 500 for the tea is exactly 1000, and reaching the limit is still
  // allowed. The next one would make 1500 and is refused.
  stored(sell())
  expect(sell()).toEqual({
    refused:
      'Saleem ki udhaar limit PKR 1000 hai.\nPehle se baqi 1000, is bill ke baad 1500 ho jayega.\nBill nahi ban sakta (limit).',
  })
  expect(stockOf(tea)).toBe(2)
  // Cash adds nothing to the khata, so the limit does not stop it.
  stored(sell({ paymentMethod: 'Cash' }))
  // The customer's own limit of 0 takes the place of the shop's 1000 and does not block, so the
  // last tea goes on udhaar.
  shop.do.setCustomerCreditLimit(id, 0)
  stored(sell())
})
