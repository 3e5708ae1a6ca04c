/*
 * Runs the article form's values through the real save on a test shop and checks what is stored.
 * Most tests start from the same four-product kurta, reopen it as the form would, change the
 * stored data behind the form's back and save again. That shows that an edit writes only the
 * difference between the opened and the typed values. The last table checks the form's own
 * refusals, for which no shop is needed.
 */
import { expect, test } from 'vitest'
import { liveDoc } from '#core/database/documents/documents.ts'
import { testShop } from '#core/database/testShop.ts'
import { extras } from '#core/products/productExtras.ts'
import { openingStock } from '../../products/openingStock.ts'
import { addVariant, variantsOf } from '../articles/articleWrites.ts'
import { garmentsData } from '../data.ts'
import {
  type ArticleValues,
  articleEntry,
  articleProblem,
  newArticleValues,
  storedArticleValues,
} from './articleValues.ts'

const blank = { isNew: true, variants: [], values: newArticleValues('Gents') }
/**
 * Two colours and two sizes make four combinations. Black S and White M have no entry in the grid
 * and take the usual 1 piece, while the typed "0" of White S counts as an entry and stays 0. Red
 * is not among the colours, so its 9 pieces are ignored.
 */
const kurta: ArticleValues = {
  ...blank.values,
  ...{ name: 'Kurta', purchase: '41.67', sale: '100', brand: ' Noor ', rack: 'A1' },
  sizes: ['S', 'M'],
  colours: ['Black', 'White'],
  grid: { 'Black|M': '4', 'White|S': '0', 'Red|S': '9' },
}
const bought = { ...openingStock, isPurchase: true, supplier: 'Noor Traders' }

/**
 * Saves the kurta as a new article with only the brand switch on, so the typed rack is not stored.
 * `variants` and `open` read the shop anew on each call; a test keeps the result of `open` when it
 * needs a form that has become out of date.
 */
function shopWithKurta(values = kurta) {
  const shop = testShop(garmentsData)
  const entry = articleEntry(values, blank, ['brand'], 'bill1')
  expect(shop.do.saveArticle(entry)).toBe(4)
  const variants = (name = 'Kurta') => shop.tx((tx) => variantsOf(tx, name))
  const open = () => ({ isNew: false, variants: variants(), values: storedArticleValues('Kurta', variants()) })
  return { shop, entry, variants, open }
}

test('an article that was bought just now has its pieces once, and the supplier is owed for them', () => {
  const { shop, entry, variants } = shopWithKurta({ ...kurta, stock: bought })
  // The same entry has no edit part, so a second save finds the name taken and is refused before
  // it writes anything.
  expect(shop.do.saveArticle(entry)).toHaveProperty('refused')
  expect(variants().map(({ product }) => product.stockQuantity)).toEqual([1, 4, 0, 1])
  // The bill covers 1 + 4 + 0 + 1 = 6 pieces at 41.67, which is 250.02. The pieces are already in
  // stock when the bill is saved, so it must not add them a second time.
  expect(shop.tx((tx) => tx.query('SELECT balanceToGive FROM suppliers'))).toEqual([{ balanceToGive: 250.02 }])
  const { uid } = variants()[3].product
  const stored = shop.tx((tx) => liveDoc(tx, extras, extras.keyOf(uid)))
  expect(stored).toMatchObject({ brand: 'Noor', rack: '' })
})

test('an edit writes what the user changed and adds the new combinations; the rest stays as it is by then', () => {
  const { shop, variants, open } = shopWithKurta()
  const opened = open()
  const { id, uid } = opened.variants[0].product
  // This purchase rate and the tag price below change after the form was opened. The form still
  // holds 41.67 and an empty tag price on both sides of its comparison, so neither is sent and
  // both new values survive.
  shop.do.updateProduct(id, { purchasePrice: 50 }, -1)
  shop.do.saveProductEntry({ product: { id }, extras: { mrp: 130 } })
  // The sale rate differs from the opened one for every size and is written to all of them. Size L
  // is new to the article, so Black L and White L are made with the usual 3 pieces each, which
  // gives the result 2.
  const edited = { ...opened.values, name: 'Kurta 2', sale: '120', sizes: ['S', 'M', 'L'], qtyEach: '3' }
  expect(shop.do.saveArticle(articleEntry(edited, opened, ['mrp'], 'unused'))).toBe(2)
  expect(shop.tx((tx) => liveDoc(tx, extras, extras.keyOf(uid)))?.mrp).toBe(130)
  expect(
    variants('Kurta 2').map(({ product: one }) => [one.name, one.purchasePrice, one.salePrice, one.stockQuantity]),
  ).toEqual([
    ['Kurta 2 - Black - S', 50, 120, 0],
    ['Kurta 2 - Black - M', 41.67, 120, 4],
    ['Kurta 2 - White - S', 41.67, 120, 0],
    ['Kurta 2 - White - M', 41.67, 120, 1],
    ['Kurta 2 - Black - L', 41.67, 120, 3],
    ['Kurta 2 - White - L', 41.67, 120, 3],
  ])
  // the form was opened on a name that is gone now
  expect(shop.do.saveArticle(articleEntry(edited, opened, [], 'unused'))).toHaveProperty('refused')
})

test('the wholesale rate is the sale rate until another is typed, and a rack that somebody else changed meanwhile stays', () => {
  const { shop, variants, open } = shopWithKurta()
  const opened = open()
  const { id, uid } = opened.variants[0].product
  shop.do.saveProductEntry({ product: { id }, extras: { rack: 'B2' } })
  const save = (change: Partial<ArticleValues>) =>
    shop.do.saveArticle(articleEntry({ ...opened.values, ...change }, opened, ['gws', 'rack', 'brand'], 'unused'))
  // The wholesale field is empty before and after, so no wholesale rate is sent and the stored one
  // follows the sale rate to 120. The rack is unchanged in the form too, which is why B2 stays.
  save({ sale: '120', brand: 'Sitara' })
  expect(variants().map(({ product }) => product.wholesalePrice)).toEqual([120, 120, 120, 120])
  expect(shop.tx((tx) => liveDoc(tx, extras, extras.keyOf(uid)))).toMatchObject({ brand: 'Sitara', rack: 'B2' })
  // This starts from the first opened values again, where the sale rate is 100 on both sides, so
  // only the wholesale rate is sent.
  save({ wholesale: '80' })
  expect(variants().map(({ product }) => product.wholesalePrice)).toEqual([80, 80, 80, 80])
  shop.do.updateProduct(variants()[1].product.id, { wholesalePrice: 90 })
  const typed = open()
  // The field shows 80, the rate of the first product, and is not retyped. The 90 of the second
  // product therefore survives the new sale rate.
  const dearer = { ...typed.values, sale: '150' }
  shop.do.saveArticle(articleEntry(dearer, typed, ['gws'], 'unused'))
  expect(variants().map(({ product }) => product.wholesalePrice)).toEqual([80, 90, 80, 80])
  // without its field it ends with its sale rate
  for (const [sale, wholesale] of [
    ['150', 80],
    ['160', 160],
  ] as const) {
    // With the switch off, the wholesale rate is reset only for sizes whose sale rate changes. The
    // form is opened anew each round: 150 is already stored and leaves 80 alone, while 160 is a
    // change and takes the wholesale rate with it.
    shop.do.saveArticle(articleEntry({ ...dearer, sale, lowAlert: '2' }, open(), [], 'unused'))
    expect(variants()[0].product.wholesalePrice).toBe(wholesale)
  }
})

test('switching the rates of single sizes off gives every size the common ones', () => {
  const { shop, variants, open } = shopWithKurta({
    ...kurta,
    hasSizeRates: true,
    sizeRates: { M: { purchase: '60', sale: '150' } },
  })
  // Size S has no rates of its own and was saved with the common 41.67 and 100. The products of M
  // differ from the first one, and that is how the opened form knows that sizes have their own
  // rates.
  const opened = open()
  expect(opened.values.hasSizeRates).toBe(true)
  shop.do.saveArticle(articleEntry({ ...opened.values, hasSizeRates: false }, opened, [], 'unused'))
  expect(new Set(variants().map(({ product }) => `${product.purchasePrice} ${product.salePrice}`))).toEqual(
    new Set(['41.67 100']),
  )
})

test('an article that does not come in every colour and size gets another one only where its pieces are typed', () => {
  const { shop, variants, open } = shopWithKurta()
  // What is left is Black S and Black M, and White L is added below. Both colours and all three
  // sizes are then known to the article, so its three gaps have no usual pieces and an empty grid
  // makes nothing.
  for (const { product } of variants().slice(2)) shop.do.deleteProduct(product.id)
  const white = shop.tx((tx) => addVariant(tx, { article: 'Kurta', color: 'White', size: 'L' }, { salePrice: 100 }))
  const opened = open()
  const save = (grid: ArticleValues['grid']) =>
    shop.do.saveArticle(articleEntry({ ...opened.values, season: 'Eid', grid }, opened, ['season'], 'unused'))
  expect(save({})).toBe(0)
  // A typed "0" makes the product with no stock, whereas an empty text counts as not typed. So
  // White S and White M are made and Black L is not.
  expect(save({ 'White|S': '0', 'White|M': '2', 'Black|L': '' })).toBe(2)
  expect(variants().map(({ product }) => [product.name, product.stockQuantity])).toEqual([
    ['Kurta - Black - S', 1],
    ['Kurta - Black - M', 4],
    [white.product.name, 0],
    ['Kurta - White - S', 0],
    ['Kurta - White - M', 2],
  ])
})

test('the colour in the name of a garment can be corrected, but not into that of another one', () => {
  const { shop, variants } = shopWithKurta()
  const { id } = variants()[0].product
  const rename = (name: string) => shop.do.saveProductEntry({ product: { id, name } })
  // White S exists already, and a difference in capitals does not make it another colour. The next
  // name is refused although no Black L exists, because it changes the size.
  expect(rename('Kurta - white - S')).toHaveProperty('refused')
  expect(rename('Kurta - Black - L')).toHaveProperty('refused')
  rename('Kurta - Navy Blue - S')
  expect(variants().map(({ variant }) => variant.color)).toEqual(['Navy Blue', 'Black', 'White', 'White'])
})

// Each row spoils one thing in a kurta that is otherwise complete, so the checks before the
// expected one pass. For example, 101 is just above the sale rate of 100, and S falls back to the
// common rate, which leaves M as the first size without one.
test.each<[Partial<ArticleValues>, string]>([
  [{ name: ' ' }, 'Article ka naam'],
  [{ sizes: [] }, 'aik size chunein'],
  [{ sale: '.' }, 'Sale qeemat likhein'],
  [{ hasSizeRates: true, sizeRates: { M: { purchase: '1', sale: '' } } }, 'Size M ki sale'],
  [{ minRate: '101' }, 'Kam se kam rate'],
  [{ newColour: 'Red' }, '"Red" add karein'],
  [{ stock: bought, purchase: '' }, 'khareed rate likhein'],
])('the form refuses %j', (change, text) => {
  expect(articleProblem({ ...kurta, ...change }, blank, ['minrate'])).toContain(text)
})
