/*
 * Turns the text typed in the search palette into one ordered list of entries. The text is trimmed
 * and lowered once, then matched against the menu entries, bills, people and goods in that order,
 * and last against the groups that the caller adds. The search is a generator, so whoever drives
 * it can pause between yields, and the list comes out as its return value. Bills, people and goods
 * are skipped where their opener is missing, since such an entry could not be opened.
 */
import { quantityText } from '#core/formats/numberText.ts'
import { findProducts, productTexts } from '#core/products/productSearch.ts'
import { isWalkInName } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { findRecords, searchRecords } from '#kit/formats/matchesSearch.ts'
import { money } from '#kit/formats/money.ts'
import type { SearchPaletteEntry } from '#kit/shells/openSearchPalette.tsx'
import type { RecordOpeners } from '../menu/recordScreens.tsx'

/** Finds one sort of record for a text, which is trimmed and in lower case. */
export type SearchGroup = (shop: ShopController, openers: RecordOpeners, text: string) => SearchPaletteEntry[]

const suggested = 9
/** the search for bills stops at this many results */
const enough = 40
const mostProducts = 12

/** What a typed text finds: entries of the menus first, then bills, people and goods. */
export function* searchPaletteResults(
  shop: ShopController,
  menu: readonly SearchPaletteEntry[],
  openers: RecordOpeners,
  typed: string,
  ownGroups: readonly SearchGroup[] = [],
): Generator<void, SearchPaletteEntry[]> {
  // Blanks alone count as nothing typed, so they give the first nine menu entries and no record is
  // searched.
  const text = typed.trim().toLowerCase()
  if (!text) return menu.slice(0, suggested)
  const found = findRecords(menu, text, (entry) => entry.texts)
  // Menu hits use up room for bills: with 3 of them the limit is 40 + 1 - 3 = 38.
  const bills = yield* findBills(shop, openers, text, enough + 1 - found.length)
  const results = [...found, ...bills, ...(yield* findPeople(shop, openers, text))]
  for (const find of [findGoods, ...ownGroups]) {
    // Pauses before each group, because a group is a plain function that runs in one go.
    yield
    results.push(...find(shop, openers, text))
  }
  return results
}

function* findBills(
  shop: ShopController,
  { sale: open }: RecordOpeners,
  text: string,
  most: number,
): Generator<void, SearchPaletteEntry[]> {
  if (!open) return []
  const found = yield* searchRecords(shop.sales.rows, text, ({ billNumber }) => [billNumber], most)
  return found.map(({ id, billNumber, customerName, grandTotal }) => ({
    icon: 'sales_list',
    title: `Bill ${billNumber}`,
    subtitle: `${isWalkInName(customerName) ? 'Walk-in' : customerName} • ${money(grandTotal)}`,
    texts: [billNumber],
    group: 'Bill',
    open: () => open({ id }),
  }))
}

interface Party {
  id: number
  name: string
  phone: string
}

function* findPeople(
  shop: ShopController,
  { customer, supplier }: RecordOpeners,
  text: string,
): Generator<void, SearchPaletteEntry[]> {
  const textsOf = ({ name, phone }: Party) => [name, phone]
  // The subtitle is passed as a function and read through a getter, so the balance is formatted
  // when a row asks for it. Copying an entry by spread would run the getter at once.
  const entryOf = (party: Party, icon: string, subtitle: () => string, open: (key: { id: number }) => void) => ({
    icon,
    title: party.name,
    // all who are found are listed, and few of them are seen
    get subtitle() {
      return subtitle()
    },
    texts: textsOf(party),
    group: 'Customer / Supplier',
    open: () => open({ id: party.id }),
  })
  const customers = customer ? yield* searchRecords(shop.customers.rows, text, textsOf) : []
  const suppliers = supplier ? yield* searchRecords(shop.suppliers.rows, text, textsOf) : []
  return [
    ...customers.map((party) => {
      const lena = () => (party.balanceToGet > 0 ? ` • lena ${money(party.balanceToGet)}` : '')
      // The assertion on the opener holds because the list stays empty when there is none.
      return entryOf(party, 'customers', () => `customer${lena()}`, customer!)
    }),
    ...suppliers.map((party) => {
      const dena = () => (party.balanceToGive > 0 ? ` • dena ${money(party.balanceToGive)}` : '')
      return entryOf(party, 'suppliers', () => `supplier khata${dena()}`, supplier!)
    }),
  ]
}

const findGoods = (shop: ShopController, { product: open }: RecordOpeners, text: string): SearchPaletteEntry[] =>
  open
    ? findProducts(shop, text, mostProducts).map((product) => ({
        icon: 'product',
        title: product.name,
        subtitle: `Stock ${quantityText(product.stockQuantity, product.unit)} • ${money(product.salePrice)}`,
        texts: productTexts(shop, product),
        group: 'Item',
        open: () => open({ id: product.id }),
      }))
    : []
