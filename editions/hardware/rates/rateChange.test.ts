import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { hardwareData } from '../data.ts'
import { hardware, hardwareDb } from '../kind.ts'
import { raisedRate } from './rateChange.ts'
import { changedItems, changeTitle, rateListText, withRaise } from './rateEdits.ts'

test.each([
  [95, 10, true, 105],
  [45, 10, true, 49.5],
  [44, 10, true, 48.5],
  [3, -5, false, 0],
  [3.2, 1, true, 3.2],
])('%d raised by %d (percent: %s) is %d', (rate, amount, isPercent, raised) => {
  expect(raisedRate(rate, { amount, isPercent })).toBe(raised)
})

test('a group’s rates rise with their packs, once, and go back once', async () => {
  const { books } = await testBooks(hardware, hardwareData)
  const db = hardwareDb(books.shop)
  const units = [
    { n: 'gallon', f: 4, r: 3_000 },
    { n: 'drum', f: 16 },
  ]
  const paint = { name: 'Emulsion', cat: 'paint', base: 'litre', retail: 800, thekedar: 0, cost: 600, units }
  accepted(await db.addItem('item_paint', paint))
  accepted(await db.addItem('item_gone', { name: 'Putty', retail: 100 }))
  accepted(await db.addItem('item_free', { name: 'Brush' }))
  const dearer = withRaise(new Map(), books.items.rows, ['retail'], { amount: 5, isPercent: false })
  expect(changedItems(books, dearer).map(({ item }) => item.name)).toEqual(['Brush', 'Emulsion', 'Putty'])
  accepted(await db.deleteItem('item_free'))
  const raise = { amount: 10, isPercent: true }
  const raised = (edits = new Map()) => new Map(withRaise(edits, books.items.rows, ['retail', 'thekedar'], raise))
  const changes = changedItems(books, raised(raised())).map(({ item, rates }) => ({ item: item.uid, rates }))
  accepted(await db.deleteItem('item_gone'))

  const save = () => db.applyRateChange('rate_1', changeTitle('Paint', raise), changes)
  await Promise.all([save(), save()])
  expect(books.items.rows).toMatchObject([{ ...paint, retail: 880, units: [{ r: 3_300 }, { r: undefined }] }])
  expect(books.rateChanges.rows).toMatchObject([{ title: 'Paint +10%', rows: [{ item: 'item_paint' }], undone: false }])
  expect(rateListText(books, books.items.rows)).toContain(
    '\n\n_Paint / Putty_\nEmulsion: Rs 880/litre (Rs 14,080/drum)\n\n',
  )
  const cheap = books.items.rows.map((item) => ({ ...item, retail: 0.4, units: [{ n: 'box', f: 144 }] }))
  expect(rateListText(books, cheap)).toContain('Emulsion: Rs 0.4/litre (Rs 57.6/box)\n')

  accepted(await db.undoRateChange('rate_1'))
  expect(books.items.rows).toMatchObject([paint])
  expect(await db.undoRateChange('rate_1')).toHaveProperty('refused')
})

test('undoing puts back what stood before the change, whatever was done since', async () => {
  const { books } = await testBooks(hardware, hardwareData)
  const db = hardwareDb(books.shop)
  const paint = { retail: 800, thekedar: 700, wholesale: 800, cost: 600, units: [{ n: 'gallon', f: 4, r: 3_000 }] }
  accepted(await db.addItem('item_paint', { name: 'Emulsion', ...paint }))
  accepted(await db.applyRateChange('rate_1', '', [{ item: 'item_paint', rates: { thekedar: 690, retail: 640 } }]))
  expect(books.items.rows).toMatchObject([{ retail: 640, thekedar: 690, wholesale: 800, units: [{ r: 2_400 }] }])
  accepted(await db.changeItem('item_paint', { cost: 690, units: [] }))
  accepted(await db.undoRateChange('rate_1'))
  expect(books.items.rows).toMatchObject([paint])
})
