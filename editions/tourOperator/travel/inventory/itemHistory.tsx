/*
 * Shows the stock history of an item in a sheet and offers buying, selling and adjusting from
 * there. The sheet finds the current record by the id of the item it was opened with, and the list
 * of movements is read from the books once their record families are loaded. An adjustment is
 * typed as a plain quantity; the chosen reason decides its sign before it goes to the adjustStock
 * call. That call stores the movement, from which the stock shown here follows.
 */
import { refusalOf } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { dayStart, formatDate } from '#core/formats/dates.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { Cell } from '#kit/data/ListRow.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { agencyCalls, useAgency, useFromBooks } from '../../access/agency.ts'
import { findRecord } from '../../access/record.ts'
import { mayOpenRoute, navigateTo } from '../../access/routes.ts'
import { type InventoryItem, inventoryItems, isService, itemStock, openingStockReason } from './item.ts'
import { ItemThumbnail } from './itemParts.tsx'
import { showBuyStockDialog } from './showBuyStockDialog.tsx'
import { type StockHistoryRow, stockFamilies, stockHistory } from './stockHistory.ts'

/**
 * Each kind a history row can have needs a tone here, since HistoryRow looks it up without a
 * fallback.
 */
const kindTones = { BUY: 'success', SALE: 'info', ADJ: 'warning' } as const

/**
 * Cuts the moment by position: '2026-01-25T14:05' gives the day from its first ten characters and
 * '14:05' from places 11 to 16. Text that is no readable day is shown as it stands. Incoming goods
 * get a plus sign; for outgoing ones the minus is part of the number.
 */
function HistoryRow({ when, kind, title, detail, change }: StockHistoryRow) {
  const day = dayStart(when.slice(0, 10))
  return (
    <Stack row gap={8}>
      <Cell width={58} align="start">
        <Pill tone={kindTones[kind]}>{kind}</Pill>
      </Cell>
      <TwoLineText title={title} sub={dotted(day ? formatDate(day, 'd MMM yyyy') : when, when.slice(11, 16), detail)} />
      <Text size="name" tone={signTone(change)}>
        {change > 0 && '+'}
        {quantityText(change)}
      </Text>
    </Stack>
  )
}

/**
 * The loaded check comes first, so rows is false until the record families are there and the dots
 * appear. Only a loaded but empty history shows the text for none, so a slow load is not mistaken
 * for an item without movements.
 */
export function StockHistory({ itemId = '', most, none }: { itemId?: string; most: number; none: string }) {
  const rows = useFromBooks((shop) => shop.docs.loaded(...stockFamilies) && stockHistory(shop, itemId, most), `${most}`)
  if (!rows || rows.length === 0) return <Text tone="muted">{rows ? none : '…'}</Text>
  return (
    <Stack>
      {rows.map((row) => (
        <HistoryRow key={row.uid} {...row} />
      ))}
    </Stack>
  )
}

/** Whether each reason adds to the stock or takes from it. */
const adjustments: Record<string, 1 | -1> = {
  'Damage / Lost': -1,
  'Ginti kam nikli (−)': -1,
  'Office use / Gift (−)': -1,
  'Ginti zyada nikli (+)': 1,
  [openingStockReason]: 1,
}

/**
 * The key is made once for each opened dialog, outside the save function. A second press therefore
 * sends the same key, and adjustStock returns without storing another movement.
 */
function showStockAdjustDialog(shop: ShopController, item: InventoryItem) {
  const key = systemSource.newUid()
  return openForm({
    title: `Stock Adjust — ${item.name}`,
    subtitle: `Abhi stock: ${quantityText(itemStock(shop, item), item.unit)}`,
    icon: 'adjust',
    width: 460,
    values: { reason: 'Damage / Lost', quantity: '' },
    // The choices are the keys of adjustments, so the lookup on saving finds a sign for each of
    // them. The starting reason must be one of these keys too.
    fields: ({ values, set }) => (
      <>
        <Dropdown
          label="Wajah"
          choices={textChoices(Object.keys(adjustments))}
          value={values.reason}
          onChange={(reason) => set({ reason })}
        />
        <NumberField
          label="Quantity"
          required
          autoFocus
          value={values.quantity}
          onChange={(quantity) => set({ quantity })}
        />
      </>
    ),
    // Three units with 'Damage / Lost' are sent as -3, and with 'Ginti zyada nikli (+)' as 3. A
    // reason missing from the table would give NaN, which adjustStock refuses like a quantity of
    // 0.
    save: async ({ reason, quantity }) =>
      refusalOf(
        await agencyCalls(shop).adjustStock(item.uid, {
          key,
          reason,
          quantity: adjustments[reason] * numberIn(quantity),
        }),
      ),
  })
}

export const showItemHistoryDialog = (item: InventoryItem) =>
  openSheet({ title: item.name, width: 600, content: (close) => <ItemHistory opened={item} close={close} /> })

/** A well-sold item has thousands of rows. */
const historyLength = 300

function ItemHistory({ opened, close }: { opened: InventoryItem; close: () => void }) {
  const { shop, can } = useAgency()
  // The record is looked up again on each render, so a rate or photo saved while the sheet is open
  // can appear. If the item has been deleted meanwhile, the copy it was opened with is shown.
  const item = findRecord(shop, inventoryItems, opened.uid) ?? opened
  const isGoods = !isService(item)
  const stock = isGoods ? quantityText(itemStock(shop, item)) : '∞'
  function sell() {
    close()
    navigateTo('pos', '', item.uid)
  }
  // Buying appears only with 'inventory:c', the right that buyStock asks for. Adjusting has no
  // check here because adjustStock asks merely for the right to see the inventory.
  return (
    <Stack gap={16}>
      <Stack row>
        <ItemThumbnail item={item} size={48} />
        <Text size="name">{dotted(item.sku, `Stock ${stock}`, `Sale ${money(item.sale_rate)}`)}</Text>
      </Stack>
      <Stack row gap={8} wrap>
        {isGoods && can('inventory:c') && (
          <Button label="+ Buy more" kind="primary" onPress={() => showBuyStockDialog(shop, { item })} />
        )}
        {mayOpenRoute(shop, 'pos') && <Button label="Sell (POS)" icon="sale" onPress={sell} />}
        {isGoods && <Button label="Stock Adjust" icon="adjust" onPress={() => showStockAdjustDialog(shop, item)} />}
      </Stack>
      <Text size="heading" as="h3">
        Stock history (latest upar)
      </Text>
      <StockHistory itemId={item.uid} most={historyLength} none="Abhi koi movement nahi." />
    </Stack>
  )
}
