import { expect, test } from 'vitest'
import { testShop } from '#core/database/testShop.ts'
import { parseCsvRows } from '#documents/import/parseCsvRows.ts'
import { sheetRows } from '#documents/import/sheetRows.ts'
import { garmentsData } from '../data.ts'
import { articleSheet, groupArticles, readArticleImportRows, storedNames } from './articleSheet.ts'

const rows = readArticleImportRows(
  sheetRows(
    parseCsvRows(
      [
        'Article,Colour Code,Size,Qty,Purchase Price,Sale Price,Barcode',
        'Kurta,Black,S,2,300,500,036000291452',
        'Kurta,black,M,3,300,600,0036000291452',
        'Kurta,Red,m,do,300,"Rs 1,650",',
        'Kurta,,,5,300,700,',
        'Kurta,Red,L,1,300,,',
        ',Red,XL,1,300,500,',
      ].join('\n'),
    ),
    articleSheet,
  )!,
)

test('the preview names what will not be taken as it is written', () => {
  expect(rows.map((row) => row.problem ?? row.warning)).toEqual([
    undefined,
    undefined,
    expect.stringContaining('Qty "do"'),
    undefined,
    'Sale rate nahi hai',
    'Article ka naam nahi',
  ])
})

test.each(['Article No.', 'Design #'])('two articles of one description stay two, by their "%s"', (number) => {
  const file = parseCsvRows(`${number},Description,Size,Qty,Price\nK-1,Lawn Kurta,M,5,900\nK-2,Lawn Kurta,M,3,1200`)
  const read = readArticleImportRows(sheetRows(file, articleSheet)!)
  expect(testShop(garmentsData).do.importArticles(groupArticles(read, storedNames([]), 'Gents')).variants).toBe(2)
})

test('only the combinations of the file are made, at their own rates, whatever their letter case, and only once', () => {
  const shop = testShop(garmentsData)
  const good = rows.filter((row) => !row.problem)
  const goods = () =>
    shop
      .tx((tx) => tx.query("SELECT name, stockQuantity, salePrice, barcode = '036000291452' FROM products ORDER BY id"))
      .map(Object.values)
  expect(shop.do.importArticles(groupArticles(good, storedNames([]), 'Gents'))).toEqual({ articles: 1, variants: 4 })
  const expected = [
    ['Kurta - Black - S', 2, 500, 1],
    ['Kurta - Black - M', 3, 600, 0],
    ['Kurta - Red - M', 0, 1650, 0],
    ['Kurta - Free', 5, 700, 0],
  ]
  expect(goods()).toEqual(expected)
  const shouted = good.map((row) => ({ ...row, article: 'KURTA' }))
  expect(shop.do.importArticles(groupArticles(shouted, storedNames(['Kurta']), 'Gents'))).toEqual({
    articles: 0,
    variants: 0,
  })
  expect(goods()).toEqual(expected)
})
