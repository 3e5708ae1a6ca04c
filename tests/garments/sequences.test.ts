import fc from 'fast-check'
import { expect, test } from 'vitest'
import { type TestShop, testShop } from '#core/database/testShop.ts'
import { combinationKey, garmentVariants, variantName } from '#core/products/variants.ts'
import { variantsOf } from '#editions/generalStore/garments/articles/articleWrites.ts'
import { garmentsData } from '#editions/generalStore/garments/data.ts'
import {
  articleEntry,
  newArticleValues,
  storedArticleValues,
} from '#editions/generalStore/garments/editor/articleValues.ts'
import { openingStock } from '#editions/generalStore/products/openingStock.ts'
import { storeSteps } from '../sequences/counterSteps.ts'
import { invariants } from '../sequences/invariants.ts'
import { type Choices, pick, type World, worldOf } from '../sequences/world.ts'

type Shop = TestShop<typeof garmentsData>
type Step = (shop: Shop, choices: Choices, key: string) => () => unknown

const names = ['Kurta', 'Polo', 'Jeans']
const sizeSets = [['S'], ['S', 'M'], ['m', 'L']]
const colourSets = [[], ['Black'], ['black', 'Red']]

const articleSteps: Record<string, Step> = {
  make: (shop, [a, b, c], key) => {
    const blank = newArticleValues('Gents')
    const stock = { ...openingStock, isPurchase: a % 2 === 0, supplier: 'Noor' }
    const typed = { name: pick(names, a), sizes: pick(sizeSets, b), colours: pick(colourSets, c), stock }
    const values = { ...blank, ...typed, purchase: '33.33', sale: '90', qtyEach: '9' }
    return () => shop.do.saveArticle(articleEntry(values, { isNew: true, variants: [], values: blank }, [], key))
  },
  edit: (shop, [a, b, c], key) => {
    const variants = shop.tx((tx) => variantsOf(tx, pick(names, a)))
    const values = storedArticleValues(pick(names, a), variants)
    const edited = { ...values, name: pick(names, b), sale: '120', sizes: [...values.sizes, ...pick(sizeSets, c)] }
    return () => shop.do.saveArticle(articleEntry(edited, { isNew: false, variants, values }, [], key))
  },
  import: (shop, [a, b, c]) => {
    const article = pick(names, a)
    const details = {
      article,
      category: '',
      barcode: `${c % 3}`,
      brand: 'Noor',
      season: '',
      qty: 4,
      purchase: 40,
      sale: 80,
    }
    const rows = pick(sizeSets, b).map((size, place) => ({
      ...details,
      size,
      colour: pick(['', 'RED', 'Black'], c + place),
    }))
    return () => shop.do.importArticles([{ article, category: 'Gents', rows }])
  },
  stockIn: (shop, [a, b]) => {
    const variants = shop.tx((tx) => variantsOf(tx, pick(names, a)))
    return () => shop.do.saveArticleStock(Object.fromEntries(variants.map(({ product }) => [product.id, b % 4])), '')
  },
  delete:
    (shop, [a]) =>
    () =>
      shop.do.deleteArticle(pick(names, a)),
}

/** Each variant is one product of its name, and no combination or barcode exists twice. */
function checkArticles(world: World): void {
  const variants = world.docs(garmentVariants)
  const products = world.products().filter(({ name }) => name !== 'Belt')
  const named = variants.map(({ uid, article, color, size }) => [uid, variantName(article, color, size)])
  expect(Object.fromEntries(products.map(({ uid, name }) => [uid, name]))).toEqual(Object.fromEntries(named))
  const combinations = variants.map(({ article, color, size }) => `${article}|${combinationKey(color, size)}`)
  expect(new Set(combinations).size).toBe(variants.length)
  expect(new Set(products.map(({ barcode }) => barcode)).size).toBe(products.length)
}

test('articles made, changed, imported, deleted and sold in any order keep the books right', () => {
  const step = fc.record({
    name: fc.constantFrom(...Object.keys(articleSteps), ...Object.keys(storeSteps)),
    choices: fc.array(fc.nat(999), { minLength: 10, maxLength: 10 }),
    isTwice: fc.boolean(),
  })
  const property = fc.property(fc.array(step, { minLength: 8, maxLength: 24 }), (sequence) => {
    const shop = testShop(garmentsData)
    let keys = 0
    // the counter's steps use only the operations that every shop has
    const world = worldOf(shop as unknown as World['shop'], () => `k${++keys}k`)
    shop.do.saveProductEntry({ product: { name: 'Belt', purchasePrice: 20, salePrice: 50, stockQuantity: 40 } })
    for (const name of ['Ali', 'Sana', 'Umar']) shop.do.addCustomer({ name })
    for (const { name, choices, isTwice } of sequence) {
      const press =
        articleSteps[name]?.(shop, choices, world.newKey()) ??
        storeSteps[name as keyof typeof storeSteps](world, choices)
      press?.()
      if (isTwice) press?.()
    }
    expect(invariants.flatMap((check) => check(world))).toEqual([])
    checkArticles(world)
    shop.store.close()
  })
  fc.assert(property, { numRuns: 40, seed: 7 })
})
