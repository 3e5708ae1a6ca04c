import { expect, test, vi } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { updateSettings } from '#editions/shared/settings/settingsDocument.ts'
import { type Counter, changeLine } from '#editions/shopTemplate/counter/Counter.ts'
import {
  type CounterOpening,
  cartFigures,
  openCart,
  withItem,
  withLine,
  withParty,
} from '#editions/shopTemplate/counter/cart.ts'
import { chooseMethod } from '#editions/shopTemplate/counter/counterDialogs.tsx'
import { heldBills, holdCart, reopenHeldCart } from '#editions/shopTemplate/counter/heldBills.tsx'
import { heldCarts } from '#editions/shopTemplate/counter/heldCarts.ts'
import { keepOpenCart } from '#editions/shopTemplate/counter/openCart.ts'
import { saveCartAsBill } from '#editions/shopTemplate/counter/saveCart.ts'
import { searchItems } from '#editions/shopTemplate/items/itemSearch.ts'
import { billPaper } from '#editions/shopTemplate/papers/billPaper.ts'
import { customerBalance } from '#editions/shopTemplate/parties/balances.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { inform, notice } from '#kit/overlays/notice.ts'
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
  expect(cancelled.slip?.('80mm')).toContain('*** CANCELLED ***')
  expect(cancelled.receipt).toMatchObject({ stamp: 'CANCELLED', total: 0, paidRows: [], settled: false })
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
  ['udhaar', '5000', { paid: 3400, given: 0 }, 0],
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

test('the bill that was open when the window or the power went waits among the held ones', async () => {
  const { books, counter, add } = await hardwareShop()
  keepOpenCart(heldCarts(counter), 'hw')
  add('item_paint')
  const stored = () => books.shop.prefs.text('hw_open_cart_v1')
  await expect.poll(stored).toContain('item_paint')
  const next = await hardwareShop()
  await next.books.shop.prefs.set({ hw_open_cart_v1: stored() })
  keepOpenCart(heldCarts(next.counter), 'hw')
  await expect.poll(() => heldBills(heldCarts(next.counter))).toMatchObject([{ l: [{ i: 'item_paint', q: 1 }] }])
  expect(next.counter.cart.get().lines).toEqual([])
  const without = await hardwareShop()
  await updateSettings(without.books.shop, hardware.families.settings, { hold: false })
  await without.books.shop.prefs.set({ hw_open_cart_v1: stored() })
  keepOpenCart(heldCarts(without.counter), 'hw')
  expect(without.counter.cart.get().lines).toMatchObject([{ item: 'item_paint' }])
  // the power may go again before anything is changed
  await expect.poll(() => without.books.shop.prefs.text('hw_open_cart_v1')).toContain('item_paint')
  changeLine(counter, 0, { qty: 0 })
  await expect.poll(stored).toBe('')
})

test('a quotation that the power cut left open can be sold, also in a shop without held bills', async () => {
  const { books, counter } = await hardwareShop()
  await updateSettings(books.shop, hardware.families.settings, { hold: false })
  const lines = [{ item: 'item_paint', unit: 'piece', qty: 1 }]
  const left = sharedValue(openCart(books, { lines, asQuotation: true }))
  keepOpenCart(heldCarts({ ...counter, cart: left }), 'hw', true)
  const stored = books.shop.prefs.text('hw_open_cart_v1')
  const holding = await hardwareShop()
  await holding.books.shop.prefs.set({ hw_open_cart_v1: stored })
  keepOpenCart(heldCarts(holding.counter), 'hw')
  await expect.poll(() => heldBills(heldCarts(holding.counter))).toMatchObject([{ isQuotation: true }])
  const next = await hardwareShop()
  await updateSettings(next.books.shop, hardware.families.settings, { hold: false })
  await next.books.shop.prefs.set({ hw_open_cart_v1: stored })
  keepOpenCart(heldCarts(next.counter), 'hw')
  vi.mocked(confirm).mockResolvedValueOnce(true)
  expect(await saveCartAsBill(next.counter)).toMatchObject({ lines: [{ item: 'item_paint' }] })
  expect(next.books.shop.prefs.text('hw_open_cart_v1')).toBe('')
})

test('bills that were open over other pages are kept beside the counter’s, until their page is left', async () => {
  const { books, counter, add } = await hardwareShop()
  const stored = () => books.shop.prefs.text('hw_open_cart_v1')
  const openOver = (opening: CounterOpening) => {
    const page = { ...counter, opening, cart: sharedValue(openCart(books, opening)) }
    return { page, leave: keepOpenCart(heldCarts(page), 'hw', true)! }
  }
  const lines = [{ item: 'item_cement', unit: 'bori', qty: 2 }]
  keepOpenCart(heldCarts(counter), 'hw')
  add('item_paint')
  const { page } = openOver({ cust: 'cust_rafiq', lines })
  const given = openOver({ lines })
  const asQuotation = openOver({ lines, asQuotation: true })
  await expect.poll(stored).toContain('item_paint')
  expect(JSON.parse(stored())).toHaveLength(4)
  asQuotation.leave()
  expect(JSON.parse(stored())).toHaveLength(3)
  given.leave()
  expect(JSON.parse(stored())).toHaveLength(2)

  const next = await hardwareShop()
  await next.books.shop.prefs.set({ hw_open_cart_v1: stored() })
  keepOpenCart(heldCarts(next.counter), 'hw', true)
  const goods = () => heldBills(heldCarts(next.counter)).map(({ c, l }) => [c, l[0].i])
  await expect.poll(goods).toEqual(
    expect.arrayContaining([
      ['', 'item_paint'],
      ['cust_rafiq', 'item_cement'],
    ]),
  )
  await expect.poll(() => next.books.shop.prefs.text('hw_open_cart_v1')).toBe('')

  // without held bills the counter opens one, and the other when it is opened again
  const without = await hardwareShop()
  await updateSettings(without.books.shop, hardware.families.settings, { hold: false })
  await without.books.shop.prefs.set({ hw_open_cart_v1: stored() })
  const opened = [1, 2, 3].map(() => {
    const cart = sharedValue(openCart(without.books))
    keepOpenCart(heldCarts({ ...without.counter, cart }), 'hw')
    return cart.get().lines[0]?.item
  })
  expect(opened.toSorted()).toEqual(['item_cement', 'item_paint', undefined])
  expect(JSON.parse(without.books.shop.prefs.text('hw_open_cart_v1'))).toHaveLength(2)

  await books.db.changeItem('item_cement', { openD: 500 })
  expect(await saveCartAsBill(page)).toMatchObject({ cust: 'cust_rafiq' })
  expect(stored()).not.toContain('item_cement')
})

test('a bill whose last line is removed is the next customer’s, unless it was begun from a khata, and a quotation that is changed stays that one', async () => {
  const { books, counter, add } = await hardwareShop()
  const terms = { disc: 300, delivery: 500, given: '5000', note: 'Gate par' }
  add('item_paint')
  counter.cart.set({ ...withParty(books, counter.cart.get(), 'cust_rafiq'), ...terms })
  changeLine(counter, 0, { qty: 0 })
  expect(counter.cart.get()).toMatchObject({ cust: '', method: 'cash', disc: 0, delivery: 0, given: '', note: '' })
  expect(inform).toHaveBeenLastCalledWith('Rafiq bhi bill se hat gaye')
  // a wrong item on the counter that was opened from his khata
  const opening = { cust: 'cust_rafiq', site: 'Plot 46', lines: [{ item: 'item_paint', unit: 'piece', qty: 1 }] }
  const page = { ...counter, opening, cart: sharedValue({ ...openCart(books, opening), disc: 300 }) }
  changeLine(page, 0, { qty: 0 })
  expect(page.cart.get()).toMatchObject({ cust: 'cust_rafiq', site: 'Plot 46', method: 'udhaar', lines: [], disc: 0 })
  const { lines } = cartFigures(books, openCart(books, { lines: [{ item: 'item_paint', unit: 'piece', qty: 1 }] }))
  const quotation = accepted(await books.db.addQuotation('quo_1', { cust: 'cust_rafiq', lines }))
  counter.cart.set(openCart(books, { from: { quotation, to: 'edit' } }))
  changeLine(counter, 0, { qty: 0 })
  expect(counter.cart.get()).toMatchObject({ uid: 'quo_1', cust: 'cust_rafiq', lines: [] })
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
