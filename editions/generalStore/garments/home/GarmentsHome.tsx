/*
 * Builds the garment shop's home by giving the shared home its garment-specific parts: tiles,
 * cards, key figures and a side panel. The parts are passed as components, so the hooks inside
 * them run only where they are rendered. They read the stock, the bills and the low sizes
 * themselves and share nothing but the flag that hides amounts. Their links go through the menu.
 */
import { useMemo } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import type { Product } from '#core/products/product.ts'
import { piecesInStock } from '#core/products/stock/stockFigures.ts'
import { articleNames } from '#core/products/variants.ts'
import { saleExtras, saleExtrasUid } from '#core/sales/saleExtras.ts'
import { salesBetween } from '#core/sales/saleQueries.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { HintTile } from '#kit/surfaces/HintTile.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { ProfitCard, ReceivableTile, SaleCard, UdhaarCard } from '#shell/desktop/KpiCards.tsx'
import { type Reminder, Reminders, useSupplierReminder, useUdhaarReminder } from '#shell/desktop/Reminders.tsx'
import { useLowStockAlert, useUdhaarAlert } from '#shell/home/homeAlerts.ts'
import { type HiddenProps, ShopHome } from '#shell/home/ShopHome.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { billEntries } from '../../bills/menu.ts'
import { useUnitSale } from '../../counter/useUnitSale.ts'
import { productEntries } from '../../products/menu.ts'
import { useLowVariants } from '../articles/useArticles.ts'
import { garmentsEntries } from '../menu.ts'
import { GarmentsDay, TodaySalesCard } from './GarmentsDay.tsx'

export function GarmentsHome({ desktop }: { desktop: boolean }) {
  const alerts = [useLowStockAlert(), useUdhaarAlert()]
  return (
    <ShopHome
      desktop={desktop}
      alerts={alerts}
      sellUnit={useUnitSale()}
      Tiles={GarmentsTiles}
      Cards={GarmentsCards}
      Kpis={GarmentsKpis}
      Panel={GarmentsPanel}
    />
  )
}

function GarmentsCards({ hidden }: HiddenProps) {
  return (
    <>
      <TodaySalesCard hidden={hidden} />
      <LowSizesBanner />
    </>
  )
}

/**
 * Warns about sizes that are running out and renders nothing when there are none. That early
 * return has to stay below the hooks, which must run on every render.
 */
function LowSizesBanner() {
  const low = useLowVariants()
  // Without the articles entry in the user's menu there is no handler, and the banner only
  // informs.
  const open = useMenu().has(garmentsEntries.articles) ? showLowArticles : undefined
  if (low.length === 0) return null
  const title = `${low.length} sizes khatam ho rahe hain:`
  // The title gives the full count and the text at most four names. With 6 low sizes it says 6 and
  // lists four names followed by dots; with exactly 4 there are no dots.
  const names = firstNames(low, 4) + (low.length > 4 ? '...' : '')
  return <HintTile framed icon="warning" tone="danger" title={title} text={names} onOpen={open} />
}

/**
 * Opens the articles on their "low" part, so the user lands on the sizes the banner speaks of.
 */
const showLowArticles = () => openEntry(garmentsEntries.articles, { sub: 'low' })

const firstNames = (products: readonly Product[], count: number) =>
  products
    .slice(0, count)
    .map(({ name }) => name)
    .join(', ')

/**
 * The stock is rounded to whole pieces here, so 12.4 shows as 12, while the key figure card passes
 * the sum on unrounded.
 */
function GarmentsTiles({ hidden }: HiddenProps) {
  const { opener } = useMenu()
  const pieces = useShop(piecesInStock)
  return (
    <>
      <StatTile
        label="Total stock"
        value={`${quantityText(Math.round(pieces))} pcs`}
        onOpen={opener(productEntries.stock)}
      />
      <StatTile
        label="Exchange aaj"
        value={useExchangesToday()}
        valueTone="info"
        onOpen={opener(billEntries.exchange)}
      />
      <ReceivableTile hidden={hidden} tone="danger" />
    </>
  )
}

/** How many of today's bills were part of an exchange. */
function useExchangesToday(): number {
  // Looks up the extras of each of today's bills and counts those with `exFrom` set. A bill
  // without extras simply does not count. The list of bills is not read inside the calculation; it
  // is there to make the count run again when a bill is added or changed.
  const shop = useShopController()
  const sales = useShop((controller) => controller.sales)
  const extras = useDocs(saleExtras)
  const today = useToday()
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bills are those of this list
  return useMemo(
    () => salesBetween(shop, today.start, today.end).filter(({ uid }) => extras.get(saleExtrasUid(uid))?.exFrom).length,
    [shop, sales, extras, today],
  )
}

function GarmentsKpis({ hidden }: HiddenProps) {
  return (
    <>
      <SaleCard hidden={hidden} />
      <ProfitCard hidden={hidden} />
      <PiecesCard />
      <UdhaarCard hidden={hidden} />
    </>
  )
}

/**
 * Pairs the pieces in stock with the number of articles, where all sizes and colours under one
 * article name count once.
 */
function PiecesCard() {
  const { opener } = useMenu()
  const shop = useShopController()
  const pieces = useShop(piecesInStock)
  return (
    <StatTile
      form="kpi"
      icon="shirt"
      label="Total stock"
      value={`${quantityText(pieces)} pcs`}
      sub={`${articleNames(shop).length} articles`}
      onOpen={opener(garmentsEntries.articles)}
    />
  )
}

function GarmentsPanel({ hidden }: HiddenProps) {
  const low = firstNames(useLowVariants(), 3)
  // With nothing running low the joined names are an empty text and this becomes `false`. The
  // reminder list takes that as an entry without a reminder, so the two hooks beside it are still
  // called in the same order on every render.
  const sizes: Reminder | false = low !== '' && {
    icon: 'size',
    tone: 'warning',
    title: 'Size khatam ho rahe',
    text: low,
    leadsTo: garmentsEntries.sizeColorStock,
  }
  return (
    <>
      <GarmentsDay hidden={hidden} />
      <Reminders items={[sizes, useSupplierReminder(hidden), useUdhaarReminder(hidden)]} />
    </>
  )
}
