import { quantityText } from '#core/formats/numberText.ts'
import { findProducts } from '#core/products/productSearch.ts'
import { isWalkInName } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { matchesSearch } from '#kit/formats/matchesSearch.ts'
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
export function searchPaletteResults(
  shop: ShopController,
  menu: readonly SearchPaletteEntry[],
  openers: RecordOpeners,
  typed: string,
  ownGroups: readonly SearchGroup[] = [],
): SearchPaletteEntry[] {
  const text = typed.trim().toLowerCase()
  if (!text) return menu.slice(0, suggested)
  const found = menu.filter(({ title, name = '' }) => `${title} ${name}`.toLowerCase().includes(text))
  const bills = findBills(shop, openers, text, enough + 1 - found.length)
  const others = [findPeople, findGoods, ...ownGroups].flatMap((find) => find(shop, openers, text))
  return [...found, ...bills, ...others]
}

function findBills(
  shop: ShopController,
  { sale: open }: RecordOpeners,
  text: string,
  most: number,
): SearchPaletteEntry[] {
  const found: SearchPaletteEntry[] = []
  if (!open) return found
  for (const { id, billNumber, customerName, grandTotal } of shop.sales.rows) {
    if (found.length >= most) break
    if (!billNumber.toLowerCase().includes(text)) continue
    found.push({
      icon: 'sales_list',
      title: `Bill ${billNumber}`,
      subtitle: `${isWalkInName(customerName) ? 'Walk-in' : customerName} • ${money(grandTotal)}`,
      group: 'Bill',
      open: () => open({ id }),
    })
  }
  return found
}

interface Party {
  id: number
  name: string
  phone: string
}

function findPeople(shop: ShopController, { customer, supplier }: RecordOpeners, text: string): SearchPaletteEntry[] {
  const matches = matchesSearch(text)
  const isMeant = ({ name, phone }: Party) => matches(name, phone)
  const entryOf = ({ id, name }: Party, icon: string, subtitle: string, open: (key: { id: number }) => void) => ({
    icon,
    title: name,
    subtitle,
    group: 'Customer / Supplier',
    open: () => open({ id }),
  })
  const customers = customer ? shop.customers.rows.filter(isMeant) : []
  const suppliers = supplier ? shop.suppliers.rows.filter(isMeant) : []
  return [
    ...customers.map((party) => {
      const lena = party.balanceToGet > 0 ? ` • lena ${money(party.balanceToGet)}` : ''
      return entryOf(party, 'customers', `customer${lena}`, customer!)
    }),
    ...suppliers.map((party) => {
      const dena = party.balanceToGive > 0 ? ` • dena ${money(party.balanceToGive)}` : ''
      return entryOf(party, 'suppliers', `supplier khata${dena}`, supplier!)
    }),
  ]
}

const findGoods = (shop: ShopController, { product: open }: RecordOpeners, text: string): SearchPaletteEntry[] =>
  open
    ? findProducts(shop, text, mostProducts).map(({ id, name, stockQuantity, unit, salePrice }) => ({
        icon: 'product',
        title: name,
        subtitle: `Stock ${quantityText(stockQuantity, unit)} • ${money(salePrice)}`,
        group: 'Item',
        open: () => open({ id }),
      }))
    : []
