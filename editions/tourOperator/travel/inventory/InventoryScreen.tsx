/*
 * Shows the stock of the agency: summary figures, a searchable list, the latest movements and a
 * short help text. Items come from the books, and the search narrows the list only, while the
 * figures count all items. Buying, creating, editing and the history happen in dialogs, which are
 * opened by buttons, by the search field or by the route. Figures that reveal cost are drawn only
 * while cost may be seen.
 */
import { useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { recordMeant } from '#kit/formats/matchesSearch.ts'
import { money } from '#kit/formats/money.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { useAgency, useFromBooks } from '../../access/agency.ts'
import { useMdPasswordAction } from '../../access/mdPassword.tsx'
import { useCostVisible } from '../../access/Profit.tsx'
import { findRecord } from '../../access/record.ts'
import { mayOpenRoute, navigateTo, type Route } from '../../access/routes.ts'
import { supplierOptionPrefix } from '../../parties/pickerOptions.ts'
import { ItemTable, unitsHeld } from './ItemTable.tsx'
import { inventoryItems, isService, itemUnitCost } from './item.ts'
import { StockHistory, showItemHistoryDialog } from './itemHistory.tsx'
import { isLow, itemTexts, type StockedItem, stockedItems, useItemFilter } from './itemParts.tsx'
import { showBuyStockDialog } from './showBuyStockDialog.tsx'
import { showItemDialog } from './showItemDialog.tsx'

/**
 * Opens the dialog that the route asks for. An `edit` or `view` whose item is not found opens
 * nothing, while `buy` and `new` work without an item.
 */
function openRoute(shop: ShopController, sub: string, id: string): unknown {
  const item = findRecord(shop, inventoryItems, id)
  // The id may name an item to buy more of or, with a prefix, a supplier to buy from. The dialog
  // gets both readings, and `item` is empty when the id does not belong to one.
  if (sub === 'buy') return showBuyStockDialog(shop, { item, supplierId: id.replace(supplierOptionPrefix, '') })
  if (sub === 'new') return showItemDialog(shop)
  if (sub === 'edit' && item) return showItemDialog(shop, item)
  if (sub === 'view' && item) return showItemHistoryDialog(item)
}

/**
 * For an inventory without any items; when there are items but the search matches none, the table
 * gets a shorter text.
 */
const noItems = 'Abhi koi item nahi. "+ Buy (saman)" se supplier se khareedein ya "+ Naya Item" banayein.'

/**
 * `sub` and `id` come from the route, so a link can lead straight to a dialog on top of this
 * screen.
 */
export function InventoryScreen({ sub, id }: Route) {
  const { shop, can } = useAgency()
  const items = useFromBooks(stockedItems)
  const [text, setText] = useState('')
  // The hook gives both the items that pass and the chips that set the filter, so the two cannot
  // drift apart.
  const { found, chips } = useItemFilter(items, text, true)
  // The one item that the search text points to, looked for only among those that pass the filter.
  // Submitting the search opens its history; without such an item, submitting does nothing.
  const meant = recordMeant(found, text, itemTexts)
  useOpenedRecord(sub, () => openRoute(shop, sub, id))
  // Both hooks run on every drawing, although the password action is used only while costs are
  // hidden, because React needs the same hooks in the same order each time.
  const [showsCost, mdPassword] = [useCostVisible(), useMdPasswordAction()]
  // Entries that do not apply are `false` and are filtered out below. That filter removes nothing
  // but `false`, so a missing password action has to be turned into it by `?? false`.
  const actions: (PageAction | false)[] = [
    !showsCost && (mdPassword ?? false),
    can('inventory:c') && { label: '+ Naya Item / Service', icon: 'product', run: () => showItemDialog(shop) },
    mayOpenRoute(shop, 'pos') && { label: 'Open POS', icon: 'sale', run: () => navigateTo('pos') },
  ]
  // The floating buy button needs the same right as adding an item, so whoever lacks it sees
  // neither.
  return (
    <Page
      title="Inventory (Stock)"
      subtitle="Supplier se khareeda saman khud yahan aata hai — POS se becho, profit khud calculate."
      actions={actions.filter((action) => action !== false)}
      floating={
        can('inventory:c')
          ? { label: '+ Buy (saman)', icon: 'purchase', run: () => showBuyStockDialog(shop) }
          : undefined
      }
    >
      <Stack gap={16}>
        <StockFigures items={items} />
        <SectionCard title="Stock List" icon="stocks">
          <Stack>
            <Panes shares={[1, 2]} stackBelow={700}>
              <SearchField
                label="Search"
                size="small"
                hint="Item, SKU ya barcode search…"
                value={text}
                onChange={setText}
                onSubmit={meant && (() => showItemHistoryDialog(meant))}
                isPrivate={false}
              />
              {chips}
            </Panes>
            <ItemTable items={found} empty={items.length > 0 ? 'Koi item nahi mila.' : noItems} />
          </Stack>
        </SectionCard>
        <Panes shares={[2, 1]} stackBelow={700} gap={14}>
          <SectionCard title="Stock Movement (latest upar)" icon="transactions">
            <StockHistory most={8} none="Abhi koi buy / sale nahi." />
          </SectionCard>
          <SectionCard title="Kaise kaam karta hai" icon="help">
            <Stack gap={8}>
              <InfoBox icon="purchase" tone="success">
                Buy (saman) → stock barhta hai + supplier khate mein Dena
              </InfoBox>
              <InfoBox icon="sale">POS sale → stock kam + profit khud ledger mein</InfoBox>
              <InfoBox icon="ledger" tone="warning">
                Udhaar sale → agent / customer ke khate mein Lena
              </InfoBox>
            </Stack>
          </SectionCard>
        </Panes>
      </Stack>
    </Page>
  )
}

/**
 * Expected profit is the sale value less the cost of the units held. 10 units that cost 50 and
 * sell for 70 give 500, 700 and a profit of 200. It is a forecast for the stock on hand, not what
 * sales have earned so far.
 */
function StockFigures({ items }: { items: readonly StockedItem[] }) {
  const showsCost = useCostVisible()
  // Services are counted apart so that the first tile can split its total: 12 items with 2
  // services read "10 stock • 2 service".
  const services = items.filter(isService).length
  const cost = sumOf(items, (item) => unitsHeld(item) * itemUnitCost(item))
  const sale = sumOf(items, (item) => unitsHeld(item) * item.sale_rate)
  // The tile's number counts every low item, though only a few are named below it.
  const low = items.filter(isLow)
  // Names the first three low items in list order, not the three with the least stock. With none
  // it is empty, which turns the tile to its success tone and shows "sab theek".
  const lowest = dotted(...low.slice(0, 3).map(({ name, stock }) => `${name} (${quantityText(stock)})`))
  const kinds = `${items.length - services} stock • ${services} service`
  // The column count has to match the tiles: five with the two cost tiles, three without them. A
  // tile added here needs both numbers raised.
  return (
    <Grid columns={[2, showsCost ? 5 : 3]}>
      <StatTile form="compact" icon="product" label="Total Items" value={items.length} sub={kinds} />
      {showsCost && (
        <StatTile form="compact" icon="warehouse" label="Stock Value (Cost)" value={money(cost)} sub="buy rate se" />
      )}
      <StatTile form="compact" icon="sale" label="Sale Value" value={money(sale)} sub="sale rate se" />
      {showsCost && (
        <StatTile
          form="compact"
          icon="profit"
          tone="success"
          label="Expected Profit"
          value={money(sale - cost)}
          sub="stock bik jaye to"
        />
      )}
      <StatTile
        form="compact"
        icon="warning"
        tone={lowest ? 'danger' : 'success'}
        valueTone={lowest ? 'danger' : undefined}
        label="Low / Out of Stock"
        value={low.length}
        sub={lowest || 'sab theek'}
      />
    </Grid>
  )
}
