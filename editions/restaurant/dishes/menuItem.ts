import { type DocOf, docFamily } from '#core/database/documents/docFamily.ts'
import { list, listOf, looseDecimal, looseInteger, looseText, oneOf, strictFlag } from '#core/database/field.ts'
import { joinInOrder } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'

export const menuItems = docFamily(
  'qd_cfg',
  'menu_',
  {
    name: looseText(),
    cat: looseText(),
    station: looseText('Kitchen'),
    type: oneOf('normal', 'sizes', 'deal'),
    price: looseDecimal(),
    cost: looseDecimal(),
    /** stock item, and how much of it goes into one */
    recipe: listOf({ s: looseText(), q: looseDecimal() }),
    /** menu item, size and quantity of what a deal contains */
    dealRows: listOf({ m: looseText(), s: looseText(), q: looseInteger(1) }),
    /** name, price and cost of each size */
    sizes: listOf({ n: looseText(), p: looseDecimal(), c: looseDecimal() }),
    /** what a deal contains: a text for each deal row, then the hand-written parts */
    deal: list(looseText()),
    desc: looseText(),
    barcode: looseText(),
    active: strictFlag(true),
    /** "asset:" and the name of a built-in picture, or a data URL */
    photo: looseText(),
    sort: looseInteger(),
  },
  { tag: 'menu', order: (a, b) => a.sort - b.sort || a.name.localeCompare(b.name) },
)

export type MenuItem = DocOf<typeof menuItems>
export type DealRow = MenuItem['dealRows'][number]

export const hasSizes = (item: MenuItem): boolean => item.type === 'sizes' && item.sizes.length > 0

/** "2 Zinger Burger + 1 Large Fries". */
export const dealText = ({ deal }: Pick<MenuItem, 'deal'>): string => joinInOrder(deal, ' + ')

/** What a deal on an order consists of, for the kitchen. */
export function dealContents(shop: ShopController, { m }: { m: string }): string {
  const item = shop.docs.get(menuItems, m)
  return item ? dealText(item) : ''
}

export const startingPrice = (item: MenuItem): number =>
  hasSizes(item) ? Math.min(...item.sizes.map(({ p }) => p)) : item.price

/** Price and cost of one, in this size if the item has it. */
export const menuItemSeparatePrice = (item: MenuItem | undefined, size: string): { p: number; c: number } =>
  item?.sizes.find(({ n }) => n === size) ?? { p: item?.price ?? 0, c: item?.cost ?? 0 }

export const builtInPhotos = 'deal zinger pizza biryani karahi seekh naan fries shawarma margarita drink'.split(' ')
