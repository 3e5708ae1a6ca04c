import { type ComponentType, createContext, use, useMemo } from 'react'
import type { OwnCash } from '#core/closing/periodFigures.ts'
import type { DateRange } from '#core/formats/dates.ts'
import { type BusinessType, readBusinessType } from '#core/kinds.ts'
import type { ReceiptData } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { kindOf } from '#core/shop/shopOptions.ts'
import { useShop } from '#core/shop/useShop.ts'
import type { ShopCopyBlock } from '#documents/print/printBill.ts'
import type { SuggestionProvider } from '#kit/suggestions/Suggestion.ts'
import type { SearchGroup } from './desktop/searchPaletteResults.ts'
import type { RecordScreens } from './menu/recordScreens.tsx'
import type { ShopMenus } from './menu/ShopMenus.ts'
import type { SampleItem } from './settings/sampleReceipt.ts'

/**
 * How a business kind describes itself to the page, in its `edition.ts`. Every description is loaded at the start, so
 * screens and other large code stay behind `import()`.
 */
export interface Edition {
  /**
   * What the shop sees after sign-in. For a kind with `ownShell` this is its whole shell. For the others it is the home
   * tab of the main shell, and `desktop` says whether the desktop view is on.
   */
  home: () => Promise<ComponentType<{ desktop: boolean }>>
  /** Its entries, layouts and shortcuts in the main shell. A kind with `ownShell` hands them to `OwnShell` instead. */
  menus?: ShopMenus
  records?: Partial<RecordScreens>
  /** Further results for the main shell's search, after bills, people and products. */
  search?: readonly SearchGroup[]
  /** What text fields suggest, in place of the shop's products and customers. */
  suggestions?: (shop: ShopController) => SuggestionProvider
  /** The lines of the sample bill in the settings, in place of groceries. */
  sampleItems?: readonly SampleItem[]
  /** The sample in the settings, for a kind whose usual receipt is not a bill of products. */
  sampleReceipt?: (shop: ShopController) => Promise<ReceiptData>
  shopCopy?: ShopCopyBlock
  /** What mobile loads and SIMs earned in a period. They make no bills, so the profit and loss report adds it. */
  loadCommission?: (shop: ShopController, period: DateRange) => number
  /** Cash that moves through the shop's drawer by records of this kind. Home and day closing count it. */
  ownCash?: readonly OwnCash[]
  /** The page on which the kind counts its drawer. An add-on shares it. */
  closingPage?: () => Promise<ComponentType>
  /** Whether the customer, who sees the counter, must not see what a unit had cost. */
  hidesUnitCost?: (shop: ShopController) => boolean
}

export type Editions = Readonly<Record<BusinessType, Edition>>

export const EditionsContext = createContext<Editions | undefined>(undefined)

export function useEditions(): Editions {
  const editions = use(EditionsContext)
  if (!editions) throw new Error('This stands outside an EditionsContext.')
  return editions
}

/**
 * A kind's edition together with the account's add-on modules, which are named by kind. An add-on brings its record
 * screens, search groups and shop copy; where both have the same thing, the shop's own kind wins.
 */
export function editionWithAddOns(editions: Editions, kind: BusinessType, modules: readonly string[]) {
  const addOns = modules.map(readBusinessType).flatMap((module) => (module ? editions[module] : []))
  return addOns.reduce(withAddOn, editions[kind])
}

const withAddOn = (own: Edition, addOn: Edition): Edition => ({
  ...own,
  records: { ...addOn.records, ...own.records },
  search: [...new Set([...(own.search ?? []), ...(addOn.search ?? [])])],
  shopCopy: own.shopCopy ?? addOn.shopCopy,
  loadCommission: own.loadCommission ?? addOn.loadCommission,
  ownCash: [...new Set([...(own.ownCash ?? []), ...(addOn.ownCash ?? [])])],
  closingPage: own.closingPage ?? addOn.closingPage,
  hidesUnitCost: own.hidesUnitCost ?? addOn.hidesUnitCost,
})

/** The edition of the open shop, with its add-ons. Only for screens inside a shop. */
export function useEdition(): Edition {
  const editions = useEditions()
  const kind = useShop(kindOf)
  const modules = useShop((shop) => shop.features.modules)
  return useMemo(() => editionWithAddOns(editions, kind, modules), [editions, kind, modules])
}

/** A page built for one kind of business: `VITE_TALLIVO_KIND=mobile npm run build`. None in the general build. */
export const fixedBuildKind = readBusinessType(import.meta.env?.VITE_TALLIVO_KIND)
