import { expect, test, vi } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { type Counter, changeLine, emptyCart } from '#editions/shopTemplate/counter/Counter.ts'
import { cartFigures, openCart, withItem, withLine, withParty } from '#editions/shopTemplate/counter/cart.ts'
import { chooseMethod } from '#editions/shopTemplate/counter/counterDialogs.tsx'
import { heldBills, holdCart, reopenHeldCart } from '#editions/shopTemplate/counter/heldBills.tsx'
import { heldCarts } from '#editions/shopTemplate/counter/heldCarts.ts'
import { saveCartAsBill } from '#editions/shopTemplate/counter/saveCart.ts'
import { searchItems } from '#editions/shopTemplate/items/itemSearch.ts'
import { billPaper } from '#editions/shopTemplate/papers/billPaper.ts'
import { customerBalance } from '#editions/shopTemplate/parties/balances.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { sharedValue } from '#kit/sharedValue.ts'
import { billLayout } from './billLayout.ts'
import { hardwareData } from './data.ts'
import { hardware } from './kind.ts'

vi.mock('#kit/overlays/confirm.tsx')
vi.mock('#kit/overlays/notice.ts')
vi.mock('#kit/overlays/openSheet.tsx')

async function hardwareShop() {
  const { books } = await testBooks(hardware, hardwareData)
  const units = [{ n: 'bori', f: 50, r: 1500 }]
  await books.db.addItem('item_cement', { name: 'Cement', size: '50 kg', base: 'kg', units, retail: 32, thekedar: 30 })
  await books.db.addItem('item_paint', { name: 'Emulsion', cat: 'paint', retail: 3400 })
  await books.db.addCustomer('cust_rafiq', { name: 'Rafiq', kind: 'thekedar', sites: ['Plot 45'] })
  const counter: Counter = {
    books,
    screens: { entries: {}, billLayout },
    opening: {},
    cart: sharedValue(openCart(books)),
  }
  const add = (id: string) => counter.cart.set(withItem(books, counter.cart.get(), books.items.get(id)!)[0])
  const reopen = (place: number) => {
    vi.mocked(openSheet).mockResolvedValueOnce(heldBills(heldCarts(counter))[place])
    return reopenHeldCart(heldCarts(counter))
  }
  return { books, counter, add, reopen }
}

test('a held bill comes back as it was, but for an item that was deleted', async () => {
  const { books, counter, add, reopen } = await hardwareShop()
  const terms = {
    paidNow: '500',
    discPct: 5,
    salesman: 'Asif',
    withGst: false,
    withDelivery: true,
    isUdhaarOfParty: true,
  }
  counter.cart.set({ ...openCart(books, { cust: 'cust_rafiq' }), ...terms, loc: 'godam' })
  for (const id of ['item_cement', 'item_paint', 'item_cement']) add(id)
  await Promise.all([holdCart(heldCarts(counter), 'F7'), holdCart(heldCarts(counter), 'F7')])
  expect(counter.cart.get()).toMatchObject({ lines: [], cust: '', method: 'cash', discPct: 0 })
  expect(JSON.parse(books.shop.prefs.text('hw_hold_v1'))).toMatchObject([
    {
      c: 'cust_rafiq',
      st: 'Plot 45',
      r: 'thekedar',
      m: 'udhaar',
      dp: 5,
      g: '500',
      lc: 'godam',
      l: [{ i: 'item_cement', u: 'bori', q: 2 }, {}],
    },
  ])
  await books.db.deleteItem('item_paint')
  await reopen(0)
  expect(counter.cart.get()).toMatchObject(terms)
  expect(cartFigures(books, counter.cart.get())).toMatchObject({ subtotal: 2 * 1406, disc: 141, paid: 500 })
  expect(notice).toHaveBeenLastCalledWith('1 item ab list mein nahi — bill se hata diye', true)
  expect(heldBills(heldCarts(counter))).toEqual([])
})

test('with twenty bills held the next stays at the counter, and can still be swapped for one of them', async () => {
  const { counter, add, reopen } = await hardwareShop()
  for (let qty = 1; qty <= 21; qty++) {
    add('item_paint')
    counter.cart.set(withLine(counter.cart.get(), 0, { qty }))
    await holdCart(heldCarts(counter), '')
  }
  expect(notice).toHaveBeenLastCalledWith('Zyada se zyada 20 bill ruk sakte hain', true)
  await reopen(4)
  expect(counter.cart.get().lines).toMatchObject([{ qty: 5 }])
  const held = heldBills(heldCarts(counter)).map(({ l }) => l[0].q)
  expect(held).toEqual([1, 2, 3, 4, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21])
})

test('a bill takes no price, discount or freight below 0', async () => {
  const { books } = await hardwareShop()
  const [line] = cartFigures(books, openCart(books, { lines: [{ item: 'item_cement', unit: 'bori', qty: 2 }] })).lines
  const below0 = [
    { lines: [{ ...line, price: -1_400 }] },
    { lines: [line], disc: -200 },
    { lines: [line], delivery: -1 },
  ]
  for (const values of below0)
    expect(await books.db.saveBill('bill_1', { paid: 9_000, ...values })).toHaveProperty('refused')
})

test('the slip numbers its lines, tells how it was paid, and shows that it is cancelled', async () => {
  const { books } = await hardwareShop()
  const cart = openCart(books, { lines: [{ item: 'item_cement', unit: 'bori', qty: 2, shade: 'Grey' }] })
  const bill = accepted(
    await books.db.saveBill(cart.uid, { lines: cartFigures(books, cart).lines, paid: 3000, given: 5000 }),
  )
  expect(billPaper(books, bill, billLayout).slip?.('58mm')).toContain(
    [
      '1. Cement 50 kg',
      '   2 bori x 1500           3,000',
      '   = 100 kg',
      '   Shade: Grey',
      '--------------------------------',
      'Subtotal                   3,000',
      '================================',
      'TOTAL Rs                   3,000',
      '================================',
      'Tareeqa                     Cash',
      'Cash                       5,000',
      'Wapas                      2,000',
    ].join('\n'),
  )
  const cancelled = billPaper(books, accepted(await books.db.setBillCancelled(bill.uid, true)), billLayout)
  expect(cancelled.slip?.('80mm')).toContain('*** CANCEL ***')
  expect(cancelled.receipt).toMatchObject({ stamp: 'CANCEL', total: 0, paidRows: [], settled: false })
})

test('an item named by the typed word comes before one that only shares its category', async () => {
  const { books } = await testBooks(hardware, hardwareData)
  for (const name of ['Bajri', 'Shaheen Cement']) await books.db.addItem(`item_${name}`, { name, cat: 'cement' })
  expect(searchItems(books, 'cement').map(({ name }) => name)).toEqual(['Shaheen Cement', 'Bajri'])
  expect(searchItems(books, 'shaheen-c').map(({ name }) => name)).toEqual(['Shaheen Cement'])
})

test.each([
  ['cash', '3000', { paid: 3400, given: 3000 }, 0],
  ['cash', '5000', { paid: 3400, given: 5000 }, 1600],
  ['udhaar', '400', { paid: 400, given: 0 }, 0],
  ['udhaar', '5000', { paid: 3400, given: 0 }, 1600],
])(
  'what is typed for a bill of 3,400 is money that came in now: %s, %s',
  async (method, typed, money, changeBefore) => {
    const { books, counter, add } = await hardwareShop()
    await books.db.changeItem('item_paint', { openD: 9 })
    await books.db.changeCustomer('cust_rafiq', { opening: -5000 })
    counter.cart.set({ ...openCart(books, { cust: 'cust_rafiq' }), method, given: typed, paidNow: typed })
    add('item_paint')
    expect(await saveCartAsBill(counter)).toMatchObject({ ...money, method, disc: 0 })
    expect(customerBalance(books, 'cust_rafiq')).toBe(-5000 + 3400 - money.paid)
    // for the cashier, until the next customer's first item
    expect(counter.cart.get()).toMatchObject({ lines: [], changeBefore })
  },
)

test('a bill without its lines is still its customer’s, and an emptied one is whose the counter was opened for', async () => {
  const { books, counter, add } = await hardwareShop()
  add('item_paint')
  counter.cart.set({ ...withParty(books, counter.cart.get(), 'cust_rafiq'), disc: 300 })
  changeLine(counter, 0, { qty: 0 })
  expect(counter.cart.get()).toMatchObject({ cust: 'cust_rafiq', disc: 300, lines: [] })
  emptyCart(counter)
  expect(counter.cart.get()).toMatchObject({ cust: '', method: 'cash', disc: 0 })
  emptyCart({ ...counter, opening: { cust: 'cust_rafiq', site: 'Plot 46' } })
  expect(counter.cart.get()).toMatchObject({ cust: 'cust_rafiq', site: 'Plot 46', method: 'udhaar' })
})

test('udhaar that a party’s kind has set goes with the party, and the key sets it for good', async () => {
  const { books, counter } = await hardwareShop()
  await books.db.addCustomer('cust_bilal', { name: 'Bilal', kind: 'retail' })
  const choose = (id: string) => counter.cart.set(withParty(books, counter.cart.get(), id))
  const method = () => counter.cart.get().method
  choose('cust_rafiq')
  expect(method()).toBe('udhaar')
  choose('cust_bilal')
  expect(method()).toBe('cash')
  choose('cust_rafiq')
  await chooseMethod(counter, 'udhaar')
  choose('cust_bilal')
  expect(method()).toBe('udhaar')
  counter.cart.set(openCart(books))
  vi.mocked(openSheet).mockResolvedValueOnce(undefined)
  await chooseMethod(counter, 'udhaar')
  expect(method()).toBe('cash')
})
