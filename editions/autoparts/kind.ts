/*
 * Describes the auto-parts shop to the shared shop template: the fields it adds to the stored
 * records, the kinds of customers it sells to, and how counter and deliveries behave under its
 * settings. The shared rules are spread first, so whatever is set after them replaces the
 * template's own. The type of the store is derived from the object, so a field added to a record
 * family reaches the screens that use `AutoPartsStore` without being declared again.
 */
import type { DocOf } from '#core/database/documents/docFamily.ts'
import { looseInteger, looseText, optional } from '#core/database/field.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import type { TradeKind } from '#editions/shopTemplate/BooksKind.ts'
import type { BooksStore } from '#editions/shopTemplate/BooksStore.ts'
import { displayName, whenPositive } from '#editions/shopTemplate/items/item.ts'
import type { PartyKind } from '#editions/shopTemplate/items/rates.ts'
import { tradeFamilies, tradeRules } from '#editions/shopTemplate/trade.ts'
import {
  fitsSummary,
  fullLabel,
  oemNumbers,
  type Part,
  partCategories,
  partFields,
  primaryPartNo,
} from './parts/part.ts'
import { settingsFields } from './settings/settings.ts'
import { words } from './words.ts'

const families = tradeFamilies('ap', {
  settings: settingsFields,
  item: partFields,
  customer: { city: looseText(), salesman: looseText() },
  bill: { salesman: optional(looseText()), smPct: whenPositive, tax: whenPositive },
  return: { reason: looseText('wapsi'), status: looseInteger() },
  delivery: { cartons: looseInteger(), salesman: looseText() },
})

const partyKinds: readonly PartyKind[] = [
  { key: 'retail', unitKey: 'r', label: 'Retail', customerLabel: 'Customer' },
  { key: 'mechanic', unitKey: 't', label: 'Mechanic', customerLabel: 'Mechanic', onUdhaar: true },
  { key: 'wholesale', unitKey: 'w', label: 'Wholesale', customerLabel: 'Fleet / wholesale' },
  { key: 'dealer', unitKey: 'dl', label: 'Dealer', customerLabel: 'Dealer' },
]

/** The auto-parts store as the template sees it. */
export const autoParts: TradeKind & { families: typeof families } = {
  ...tradeRules,
  id: 'autoparts',
  prefix: 'ap',
  families,
  words,
  partyKinds,
  // In retail mode the dealer kind is left out and the other three remain, wholesale included. In
  // any other mode all four are offered, in the order of the list above.
  offeredPartyKinds: ({ mode }: DocOf<typeof families.settings>) =>
    partyKinds.filter(({ key }) => key !== 'dealer' || mode !== 'retail'),
  categories: partCategories,
  lineName: displayName,
  sellingUnit: (part) => part.base,
  itemDetails: (part: Part) => [dotted(primaryPartNo(part), part.brand), fitsSummary(part)],
  searchText: (part: Part) => [part.partNo, part.oem, ...part.fits.map(fullLabel)].join(' '),
  // Blank numbers are dropped, so a part without any gives an empty list and not one that holds an
  // empty text.
  itemNumbers: (part: Part) => [part.partNo, ...oemNumbers(part)].filter(Boolean),
  // Recomputed from the settings. With `gst` off the percentage is undefined whatever `gstPct`
  // holds. A retail shop without salesmen passes undefined for them, while in other modes the list
  // is passed even when it is empty.
  counterOptions: ({ mode, gst, gstPct, salesmen }: DocOf<typeof families.settings>) => ({
    gstPercent: gst ? gstPct : undefined,
    salesmen: mode !== 'retail' || salesmen.length > 0 ? salesmen : undefined,
    delivery: mode === 'retail' ? undefined : ['Dealer order (bilty) bhi banayein', 'order banega'],
    freight: mode === 'retail' ? 'Kiraya' : 'Bilty',
    quotationFreight: 'Kiraya',
    siteIcon: 'autoparts',
    hint: `rate party ke hisaab se khud (retail / mechanic${mode === 'retail' ? '' : ' / dealer'})`,
  }),
  delivery: {
    name: 'Dealer order',
    action: 'Dealer order / bilty',
    // The position of a text in `steps` below is the number stored as an order's `step`: 0 is
    // packing and 3 is arrived. The dashboard and the order filters compare with these numbers, so
    // a step put in the middle would change the meaning of orders already stored.
    numberText: (no) => seriesText('SO-', no),
    steps: ['Packing ho rahi', 'Bilty ho gayi', 'Raste mein', 'Pohanch gaya'],
  },
}

export type AutoPartsStore = BooksStore<typeof autoParts>
