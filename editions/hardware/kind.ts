/*
 * Puts together the object by which the trade template knows the hardware shop, from its document
 * families, party kinds, item rules and texts. The types of the store and of its settings are
 * derived from the families, so a family added here is known to them as well. The template's rules
 * are spread first, so that the entries after them win.
 */
import type { DocOf } from '#core/database/documents/docFamily.ts'
import { seriesText } from '#core/formats/numberText.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { TradeKind } from '#editions/shopTemplate/BooksKind.ts'
import type { BooksStore } from '#editions/shopTemplate/BooksStore.ts'
import { type StockItem, unitSummary } from '#editions/shopTemplate/items/item.ts'
import type { PartyKind } from '#editions/shopTemplate/items/rates.ts'
import { tradeFamilies, tradeRules } from '#editions/shopTemplate/trade.ts'
import { dayClosings } from './closing/dayClosing.ts'
import type { hardwareData } from './data.ts'
import { expenses } from './expenses/expense.ts'
import { hardwareCategories, itemFields, nameWithSize, sellingUnit } from './items/item.ts'
import { rateChanges } from './rates/rateChange.ts'
import { settingsFields } from './settings/settings.ts'
import { shades } from './shades/shade.ts'
import { words } from './words.ts'

/**
 * The empty objects add no fields to the template's documents. The shop's own families come after
 * the spread, so a name already used by the template would replace its family.
 */
const families = {
  ...tradeFamilies('hw', {
    settings: settingsFields,
    item: itemFields,
    customer: {},
    bill: {},
    return: {},
    delivery: {},
  }),
  shades,
  expenses,
  closings: dayClosings,
  rateChanges,
}

/**
 * The `unitKey` letters are also written out elsewhere, as `sellingUnit` reads `r`, so they cannot
 * be renamed here alone.
 */
const partyKinds: readonly PartyKind[] = [
  { key: 'retail', unitKey: 'r', label: 'Retail', customerLabel: 'Customer' },
  { key: 'thekedar', unitKey: 't', label: 'Thekedar', customerLabel: 'Thekedar', onUdhaar: true },
  { key: 'wholesale', unitKey: 'w', label: 'Wholesale', customerLabel: 'Wholesale' },
]

/**
 * Keeps the summary up to its first dot; when that is empty, `itemDetails` shows the base unit
 * instead.
 */
const unitDetail = (item: StockItem) => unitSummary(item).split(' • ')[0]

/** The hardware and paint store as the template sees it. */
export const hardware: TradeKind & { families: typeof families } = {
  ...tradeRules,
  id: 'hardware',
  prefix: 'hw',
  families,
  words,
  partyKinds,
  offeredPartyKinds: () => partyKinds,
  categories: hardwareCategories,
  lineName: nameWithSize,
  sellingUnit,
  itemDetails: (item) => [unitDetail(item) || item.base],
  unitDetail,
  searchText: () => '',
  itemNumbers: () => [],
  // Without the `hold` setting there is no key for held bills.
  counterOptions: ({ hold }: DocOf<typeof families.settings>) => ({
    heldBillsKey: hold ? 'hw_hold_v1' : undefined,
    delivery: ['Delivery slip bhi banayein', 'slip banegi'],
    freight: 'Delivery',
    quotesCart: true,
    hint: 'har item ka apna unit • rate customer ke hisaab se khud',
  }),
  delivery: {
    name: 'Delivery',
    action: 'Delivery slip',
    numberText: (no) => seriesText('D-', no, 3),
    steps: ['Order', 'Load ho gaya', 'Raste mein', 'Pohanch gaya'],
  },
}

export type HardwareStore = BooksStore<typeof hardware>

/** The template's operations and the hardware store's own. */
export const hardwareDb = (shop: ShopController) => shop.calls<typeof hardwareData>('hardware')
