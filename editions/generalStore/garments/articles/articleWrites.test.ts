import { expect, test } from 'vitest'
import { liveDoc } from '#core/database/documents/documents.ts'
import { type TestShop, testShop } from '#core/database/testShop.ts'
import { garmentVariants } from '#core/products/variants.ts'
import { garmentsData } from '../data.ts'
import { type ArticleInput, createArticle, editArticle } from './articleWrites.ts'

const kurta: ArticleInput = {
  article: ' Kurta ',
  category: '',
  colors: ['Black', ' Black', 'White', ''],
  sizes: ['S', 'M'],
  purchasePrice: 500,
  salePrice: 900,
  costBySize: {},
  priceBySize: { M: 1000 },
  wholesale: 0,
  grid: { 'Black|S': 1, 'Black|M': 4, 'White|S': 1, 'White|M': 1 },
  image: '',
  lowAlert: 1,
}

const create = (shop: TestShop<typeof garmentsData>, input: ArticleInput) => shop.tx((tx) => createArticle(tx, input))

const goods = (shop: TestShop<typeof garmentsData>) =>
  shop
    .tx((tx) => tx.query('SELECT name, salePrice, wholesalePrice, stockQuantity FROM products ORDER BY id'))
    .map(Object.values)

test('an article has one product for each colour and size, each made once', () => {
  const shop = testShop(garmentsData)
  expect(create(shop, kurta)).toHaveLength(4)
  expect(goods(shop)).toEqual([
    ['Kurta - Black - S', 900, 900, 1],
    ['Kurta - Black - M', 1000, 1000, 4],
    ['Kurta - White - S', 900, 900, 1],
    ['Kurta - White - M', 1000, 1000, 1],
  ])
  expect(create(shop, { ...kurta, colors: ['black', 'Red'], grid: { 'black|S': 1, 'Red|S': 1 } })).toHaveLength(1)
  expect(create(shop, { ...kurta, article: 'Sock', colors: [], sizes: ['Free'], grid: { '|Free': 1 } })).toHaveLength(1)
  expect(goods(shop).at(-1)?.[0]).toBe('Sock - Free')
})

test('an article is renamed and priced as a whole, but never onto another one', () => {
  const shop = testShop(garmentsData)
  create(shop, { ...kurta, colors: ['Black'] })
  create(shop, { ...kurta, article: 'Shalwar', colors: ['Black'] })
  const edit = { category: '', costBySize: {}, priceBySize: { M: 1100 }, wholesaleBySize: {}, image: '', lowAlert: 2 }
  const rename = (newArticle: string) => shop.tx((tx) => editArticle(tx, { ...edit, article: 'Kurta', newArticle }))
  expect(rename('Shalwar')).toHaveProperty('refused')
  rename('Kurta 2')
  expect(goods(shop).slice(0, 2)).toEqual([
    ['Kurta 2 - Black - S', 900, 900, 1],
    ['Kurta 2 - Black - M', 1100, 1100, 4],
  ])
  expect(shop.do.deleteArticle('Kurta 2')).toBe(2)
  expect(shop.do.deleteArticle('Kurta 2')).toBe(0)
  expect(goods(shop)).toHaveLength(2)
})

test('a size that was deleted by itself goes with its article, since reports tell what it sold', () => {
  const shop = testShop(garmentsData)
  const [{ product }] = create(shop, kurta)
  const article = () => shop.tx((tx) => liveDoc(tx, garmentVariants, product.uid)?.article)
  shop.do.deleteProduct(product.id)
  const edit = { category: '', costBySize: {}, priceBySize: {}, wholesaleBySize: {} }
  shop.tx((tx) => editArticle(tx, { ...edit, article: 'Kurta', newArticle: 'Kurta 2' }))
  expect(article()).toBe('Kurta 2')
  shop.do.deleteArticle('Kurta 2')
  expect(article()).toBeUndefined()
})
