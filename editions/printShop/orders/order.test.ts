import { expect, test } from 'vitest'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { savedMeanwhile } from '#core/database/documents/savedMeanwhile.ts'
import { accepted, isRefused, refusalOf } from '#core/database/refusal.ts'
import { testShop } from '#core/database/testShop.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { updateSettings } from '#editions/shared/settings/settingsDocument.ts'
import { printShopData } from '../data.ts'
import { editedValues, startDraft, typedOrder } from '../editor/orderDraft.ts'
import { materials } from '../materials/material.ts'
import { payments } from '../payments/payment.ts'
import { proofPhotos } from '../proofs/proofPhoto.ts'
import { rates } from '../rates/rate.ts'
import { printSettings } from '../settings/settings.ts'
import { testPrintShop } from '../testPrintShop.ts'
import { dueLabel } from './dueLabel.ts'
import { isLate, orders, orderTotal, type PrintOrder } from './order.ts'
import { lineAmount, lineSqFt, measureText, newLine, type PrintOrderLine } from './orderLine.ts'
import type { TypedOrder } from './orderWrites.ts'

test.each<[Partial<PrintOrderLine>, string, number, number]>([
  [{ unit: 'sqft', l: 10, w: 3, qty: 4, price: 65 }, '30 sq ft', 120, 7800],
  [{ unit: 'sqft', l: 120, w: 48, su: 'in', price: 28 }, '40 sq ft', 40, 1120],
  [{ unit: 'sqft', l: 300, w: 90, su: 'cm', price: 100 }, '29.06 sq ft', 29.06, 2906.26],
  [{ unit: 'sqin', l: 10, w: 4, price: 1 }, '5760 sq in', 40, 5760],
  [{ unit: 'sqft', l: 10, price: 65 }, '', 0, 0],
  [{ unit: 'piece', l: 10, w: 12, su: 'in', qty: 40, price: 180 }, '', 33.33, 7200],
  [{ unit: 'pack', pack: 1000, qty: 2, price: 1800 }, '2000 pcs', 0, 3600],
])('the line %j measures "%s", takes %d sq ft and costs %d', (values, measure, sqFt, amount) => {
  const line = newLine(values)
  expect([measureText(line), roundMoney(lineSqFt(line)), roundMoney(lineAmount(line))]).toEqual([measure, sqFt, amount])
})

test.each([
  [1000, 100, 16, 1044],
  [1000, 1200, 5, 0],
  [250, 0, 5, 263],
])('work for %d less %d with %d percent tax comes to %d', (price, disc, taxPct, total) => {
  expect(orderTotal({ lines: [newLine({ price })], disc, taxPct })).toBe(total)
})

test.each([
  [1, 18, 30, 'Kal 6:30 PM'],
  [0, 18, 0, 'Aaj 6 PM'],
  [1, 0, 0, 'Kal'],
  [-1, 23, 0, 'Kal tha'],
  [-4, 9, 0, '4 din late'],
])('a job due in %d days at %d:%d reads "%s"', (days, hour, minute, label) => {
  expect(dueLabel(new Date(2026, 2, 10 + days, hour, minute).getTime(), new Date(2026, 2, 10, 12).getTime())).toBe(
    label,
  )
})

test.each([
  [0, 0, 18, false],
  [0, 0, 23, false],
  [0, 9, 8, false],
  [0, 9, 10, true],
  [-1, 0, 0, true],
])('an order due in %d days at %d o’clock is late at %d o’clock: %s', (days, hour, now, late) => {
  const at = (day: number, hour: number) => new Date(2026, 2, 10 + day, hour).getTime()
  const order = orders.read({ collection: 'xk_ord', uid: '', updatedAt: 0, data: { due: at(days, hour) } })
  expect(isLate(order, at(0, now))).toBe(late)
})

test('a refused order stores nothing, and a second press of a good one stores nothing more', async () => {
  const { khata, typed, lineOf, tx } = await testPrintShop()
  const lines = [lineOf('Design charges')]
  const add = (values: Partial<TypedOrder>, amount = 0) =>
    khata.db.addOrder('ord_1', typed(values), { amount, method: 'jc', ref: '7' })
  expect(refusalOf(await add({ lines, cust: 'cust_gone' }))).toBe('Pehle customer chunein')
  expect(refusalOf(await add({ lines: [{ ...lines[0], qty: 0 }] }))).toBe('Kam az kam ek kaam (line) add karein')
  expect(refusalOf(await add({ lines: [lineOf('Flex China', { l: 3 })] }))).toBe(
    '"Flex China" ka size (lambai x chaurai) likhein',
  )
  expect(refusalOf(await add({ lines }, 510))).toBe('Advance total se zyada hai')
  expect([khata.all(orders), khata.all(payments)]).toEqual([[], []])

  await Promise.all([add({ lines }, 502), add({ lines }, 502)])
  expect(khata.all(payments)).toMatchObject([{ amount: 500, ord: 'ord_1', note: 'Advance INV-0001', method: 'jc' }])
  const stored = tx((open) => open.getDoc('xk_ord', 'ord_1'))?.data
  expect(stored).toMatchObject({ k: 'ord', no: 1, total: 500 })
  expect(stored?.lines).toEqual([
    {
      id: expect.any(String),
      rate: lines[0].rate,
      name: 'Design charges',
      cat: 'Design',
      unit: 'fixed',
      su: 'ft',
      qty: 1,
      price: 500,
      cost: 0,
    },
  ])
})

test('an edit keeps the step taken while it was open, and a status keeps its first time', async () => {
  const { khata, order, source } = await testPrintShop()
  const opened = await order(500)
  const draft = startDraft({ order: opened }, khata.settings)
  const start = source.time
  for (const status of ['design', 'order', 'design'] as const) {
    source.time++
    accepted(await khata.db.changeOrder(opened.uid, { status }))
  }
  const edit = editedValues(opened, typedOrder({ ...draft, disc: '50' }, 0), khata.settings)
  expect(await khata.db.changeOrder(opened.uid, edit)).toMatchObject({
    status: 'design',
    disc: 50,
    statusAt: { order: start, design: start + 1 },
  })
})

test('an order whose editor stayed open over night is of the day on which it is saved', async () => {
  const { khata } = await testPrintShop()
  const yesterday = Date.now() - 86_400_000
  const draft = startDraft({}, khata.settings, yesterday)
  expect(typedOrder(draft, 0).date).toBeGreaterThan(yesterday + 80_000_000)
  expect(typedOrder({ ...draft, date: yesterday }, 0).date).toBe(yesterday)
})

test('two people who edit one order, or move it on, do not undo each other', async () => {
  const { khata, order, lineOf } = await testPrintShop()
  const opened = await order(500)
  const { uid, lines } = opened
  const [banner, flex] = [lineOf('Flex China', { l: 3, w: 4 }), lineOf('Flex China', { l: 6, w: 10 })]
  const save = (added: PrintOrderLine, seen: PrintOrder) =>
    khata.db.changeOrder(uid, { lines: [...seen.lines, added] }, seen)
  const first = accepted(await save(banner, opened))
  expect(refusalOf(await save(flex, opened))).toBe(savedMeanwhile)
  expect(accepted(await save(flex, first)).lines).toMatchObject([...lines, banner, flex])

  accepted(await khata.db.moveOrder(uid, 'order', 'printing'))
  expect(refusalOf(await khata.db.moveOrder(uid, 'order', 'design'))).toBe('Ye kaam Printing ho chuka hai')
  expect(accepted(await khata.db.moveOrder(uid, 'printing', 'design')).status).toBe('design')
})

test('with the automatic use switched off new orders take no material, and older ones keep theirs', async () => {
  const { khata, order, lineOf } = await testPrintShop()
  const lines = [lineOf('Flex China', { l: 6, w: 10 })]
  await order(0, { lines })
  accepted(await updateSettings(khata.shop, printSettings, { autoStock: false }))
  await order(0, { lines })
  expect(khata.stockOf(khata.get(materials, lines[0].stock)!)).toMatchObject({ used: 10, left: 290 })
})

test('an order has only its own photos, and one that is no picture is never drawn', async () => {
  const { khata, order } = await testPrintShop()
  const [first, second] = [await order(1), await order(2)]
  const picture = 'data:image/jpeg;base64,AAAA'
  const gone = accepted(await khata.db.addProofPhoto(first.uid, picture))
  accepted(await khata.db.addProofPhoto(first.uid, 'https://example.com/spy.png'))
  accepted(await khata.db.addProofPhoto(second.uid, picture))
  accepted(await khata.db.deleteRecord(proofPhotos.name, gone))
  expect(await khata.db.proofPhotosOf(first.uid)).toMatchObject([{ label: 'v2', data: '' }])
  expect(await khata.db.proofPhotosOf(second.uid)).toMatchObject([{ label: 'v1', data: picture }])
})

test('demo data also works in a shop with rates of its own, but only once', async () => {
  const shop = testShop(printShopData)
  shop.do.addRecord(rates.name, 'rate_1', { name: 'Flex China', unit: 'piece', rate: 1 })
  shop.do.seedDemoData()
  expect(shop.tx((tx) => liveDocs(tx, orders)).map(orderTotal)).toEqual([7188, 2300, 7200, 1667, 8300, 21_600])
  expect(shop.tx((tx) => liveDocs(tx, rates))).toHaveLength(1)
  expect(isRefused(shop.do.seedDemoData())).toBe(true)
})
