/*
 * Shows the stock list as a table, with a card form of each item beside the row form. The rows
 * must arrive with their stock already worked out; prices, profit and value are computed from them
 * on each render, and cost figures are left out for a user who may not see costs. Row buttons,
 * card buttons and the row menu take their actions from one list, so the three agree on what a
 * user may do. Opening a row leads to the item's history, while the actions lead to dialogs, to
 * the POS page or to the delete call.
 */
import { accepted } from '#core/database/refusal.ts'
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { signTone } from '#kit/theme/styling.ts'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls, useAgency } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { openRowMenu, type RowAction, RowActions } from '../../access/listParts.tsx'
import { useCostVisible } from '../../access/Profit.tsx'
import { mayOpenRoute, navigateTo } from '../../access/routes.ts'
import { supplierName } from '../../parties/supplier.ts'
import { isService, itemUnitCost, stockIsLeft } from './item.ts'
import { showItemHistoryDialog } from './itemHistory.tsx'
import { ItemStatus, ItemThumbnail, marginText, type StockedItem, StockLabel } from './itemParts.tsx'
import { showBuyStockDialog } from './showBuyStockDialog.tsx'
import { showItemDialog } from './showItemDialog.tsx'

/**
 * The stock is checked before the question, so nobody confirms a delete that would then be
 * refused. The figure is the one the row was drawn with; the delete operation reads the stock
 * again. A stock of 0 or below passes, and so does a service whatever its figure.
 */
async function deleteItem(shop: ShopController, item: StockedItem): Promise<void> {
  if (!isService(item) && item.stock > 0) return notice(stockIsLeft, true)
  if (await confirmDelete({ title: `${item.name} list se hatayein?` }))
    accepted(await agencyCalls(shop).deleteInventoryItem(item.uid))
}

/**
 * An action the user has no right to becomes false in the list and is handed on that way. History
 * stands without a condition, so the list holds at least one real action. Buying is offered for
 * goods only, since a service has no stock to fill.
 */
const itemActions = (shop: ShopController, item: StockedItem): RowAction[] => [
  hasAgencyRight(shop, 'inventory:c') &&
    !isService(item) && { label: 'Buy more', icon: 'purchase', run: () => showBuyStockDialog(shop, { item }) },
  mayOpenRoute(shop, 'pos') && { label: 'Sell (POS)', icon: 'sale', run: () => navigateTo('pos', '', item.uid) },
  hasAgencyRight(shop, 'inventory:e') && { label: 'Edit', icon: 'edit', run: () => showItemDialog(shop, item) },
  { label: 'History / Adjust', icon: 'clock', run: () => showItemHistoryDialog(item) },
  hasAgencyRight(shop, 'inventory:d') && {
    label: 'Delete',
    icon: 'delete',
    kind: 'danger',
    run: () => deleteItem(shop, item),
  },
]

/**
 * The cost is the moving average, or the buy rate while there is no average. With a sale rate of
 * 250 and an average of 80 this gives 170; it falls below 0 when an item sells under its cost.
 */
const profitEach = (item: StockedItem) => item.sale_rate - itemUnitCost(item)

/** A stock below 0 is worth nothing. */
export const unitsHeld = (item: StockedItem): number => (isService(item) ? 0 : Math.max(0, item.stock))

/**
 * The const assertion keeps align as the literal 'right'; as a plain string it would not fit the
 * column type.
 */
const figure = (label: string, width: number, cell: Column<StockedItem>['cell']) =>
  ({ label, width, cell, align: 'right' }) as const

/**
 * Buy, Profit and Value depend on showsCost: without it their places hold false, which the filter
 * at the end removes.
 */
function columnsOf(shop: ShopController, showsCost: boolean): Column<StockedItem>[] {
  const nameCell = (item: StockedItem) => (
    <Stack row gap={8}>
      <ItemThumbnail item={item} size={42} />
      <Stack gap={0}>
        <Text size="name">{item.name}</Text>
        <Text size="label">{dotted(item.sku, item.category)}</Text>
      </Stack>
    </Stack>
  )
  // At a cost of 80 and a sale rate of 250 this shows 170 with 68% below it. The share is hidden
  // without a sale rate, where marginText could only say 0%.
  const profitCell = (item: StockedItem) => (
    <>
      <Text tone={signTone(profitEach(item))}>{amountText(profitEach(item))}</Text>
      {item.sale_rate > 0 && <Text size="label">{marginText(itemUnitCost(item), item.sale_rate)}</Text>}
    </>
  )
  // Five units at 80 show 400. A stock of -3 shows 0, because unitsHeld cuts it off.
  const valueCell = (item: StockedItem) => (isService(item) ? '—' : amountText(unitsHeld(item) * itemUnitCost(item)))
  const columns: (Column<StockedItem> | false)[] = [
    { label: 'Item', flex: 5, cell: nameCell, sortBy: ({ name }) => name.toLowerCase() },
    { label: 'Supplier', flex: 2, cell: (item) => supplierName(shop, item.supplier_id) || '—' },
    showsCost && figure('Buy', 56, (item) => (item.buy_rate ? amountText(item.buy_rate) : '—')),
    figure('Sale', 56, (item) => amountText(item.sale_rate)),
    showsCost && figure('Profit', 56, profitCell),
    { label: 'Stock', width: 90, cell: (item) => <StockLabel item={item} />, sortBy: ({ stock }) => stock },
    showsCost && figure('Value', 72, valueCell),
    { label: 'Status', width: 72, cell: (item) => <ItemStatus item={item} /> },
    figure('Actions', 196, (item) => <RowActions actions={itemActions(shop, item)} />),
  ]
  return columns.filter((column) => column !== false)
}

export function ItemTable({ items, empty }: { items: readonly StockedItem[]; empty: string }) {
  const { shop } = useAgency()
  const showsCost = useCostVisible()
  // Unlike the table, the card has no supplier or stock value, and it writes a buy rate of 0 as an
  // amount instead of a dash.
  const card = (item: StockedItem) => (
    <RecordCard
      leading={<ItemThumbnail item={item} size={44} />}
      title={item.name}
      subtitle={dotted(item.sku, item.category)}
      trailing={<ItemStatus item={item} />}
      figures={[
        ...(showsCost ? [{ label: 'Buy', value: amountText(item.buy_rate) }] : []),
        { label: 'Sale', value: amountText(item.sale_rate) },
        ...(showsCost ? [{ label: 'Profit', value: amountText(profitEach(item)) }] : []),
        { label: 'Stock', value: <StockLabel item={item} /> },
      ]}
      actions={<RowActions actions={itemActions(shop, item)} />}
    />
  )
  return (
    <DataTable
      label="Stock List"
      columns={columnsOf(shop, showsCost)}
      rows={items}
      rowKey={({ uid }) => uid}
      rowHeight={60}
      minWidth={980}
      card={card}
      empty={empty}
      onOpen={showItemHistoryDialog}
      onMore={(item) => openRowMenu(item.name, itemActions(shop, item))}
    />
  )
}
