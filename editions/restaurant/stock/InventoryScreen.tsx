import { changedValues } from '#core/database/documents/docFamily.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { restaurantCalls } from '../calls.ts'
import { fieldText, notDeleted } from '../forms.ts'
import { showTextSlip } from '../papers/slipChoosers.tsx'
import { stockListText } from '../papers/slipTexts.ts'
import { ModuleOff } from '../settings/ModuleOff.tsx'
import { currentBalances, type InventoryItem, inventoryItems, isLowStock, stockUnits } from './stock.ts'

const stockText = (quantity: number, { unit }: InventoryItem) => quantityText(roundMoney(quantity), unit)

export function InventoryScreen() {
  const shop = useShopController()
  const items = useDocs(inventoryItems)
  const balances = useShop(currentBalances)
  if (!balances) return <LoadingPage title="Inventory" />
  const balanceOf = (item: InventoryItem) => balances.get(item.uid) ?? 0
  const isLow = (item: InventoryItem) => isLowStock(item, balanceOf(item))
  const value = items.rows.reduce((sum, item) => sum + Math.max(balanceOf(item), 0) * item.rate, 0)
  return (
    <ListPage
      title="Inventory"
      subtitle={() => `${items.rows.length} stock items`}
      rows={items.rows}
      rowKey={({ uid }) => uid}
      search={{ hint: 'Stock item dhoondein…', texts: ({ name }) => [name] }}
      filters={[
        {
          label: 'Stock',
          choices: [
            { value: 'all', label: 'Sab' },
            { value: 'low', label: 'Kam stock', keeps: isLow },
          ],
        },
      ]}
      figures={(_, { filters, choose }) => (
        <Grid columns={[3, 3]} gap={8}>
          <StatTile label="Items" value={items.rows.length} />
          <StatTile
            label="Kam stock"
            valueTone="danger"
            value={items.rows.filter(isLow).length}
            onOpen={() => choose('Stock', filters[0] === 'Sab' ? 'low' : 'all')}
          />
          <StatTile label="Stock value" valueTone="success" value={<Money amount={value} />} />
        </Grid>
      )}
      actions={(found) => [
        {
          label: 'Stock print',
          icon: 'printer',
          run: () => showTextSlip(shop, 'Stock', stockListText(shop, found, balances)),
        },
      ]}
      add={{ label: 'Stock item add', icon: 'add', run: () => editInventoryItem(shop) }}
      onOpen={(item) => editInventoryItem(shop, item, balanceOf(item))}
      empty={{
        icon: 'stocks',
        title: 'Koi stock item nahi',
        text: '(Chicken, Oil, Flour, Cheese …)',
        notFound: 'Koi stock item nahi',
      }}
      row={(item) => (
        <>
          <IconBadge icon={isLow(item) ? 'warning' : 'stocks'} tone={isLow(item) ? 'danger' : 'success'} size={40} />
          <TwoLineText
            title={item.name}
            sub={`Min ${stockText(item.low, item)} • Rate ${money(item.rate)}/${item.unit}`}
          />
          {isLow(item) && <Pill tone="danger">Kam</Pill>}
          <Text size="name" tone={isLow(item) ? 'danger' : 'ink'}>
            {stockText(balanceOf(item), item)}
          </Text>
          <Button
            label="Ginti (count) update"
            icon="tally"
            iconOnly
            size="small"
            onPress={() => countStock(shop, item, balanceOf(item))}
          />
        </>
      )}
    >
      <ModuleOff module="inventory" name="Inventory" />
    </ListPage>
  )
}

function editInventoryItem(shop: ShopController, item?: InventoryItem, balance = 0): Promise<unknown> {
  const { uid, name, unit, low, rate } = item ?? inventoryItems.make({}, inventoryItems.newId())
  const calls = restaurantCalls(shop)
  const start = { name, unit, counted: fieldText(balance), low: fieldText(low), rate: fieldText(rate) }
  const stored = ({ name, unit, counted, low, rate }: typeof start) => ({
    name: name.trim(),
    unit,
    counted: numberIn(counted),
    low: numberIn(low),
    rate: numberIn(rate),
  })
  const remove = async () =>
    (await confirmDelete({ title: `${start.name} delete?`, text: 'Stock item hat jaye ga' }))
      ? refusalOf(await calls.deleteInventoryItem(uid))
      : notDeleted
  return openForm({
    title: item ? 'Stock item edit' : 'Naya stock item',
    width: 420,
    values: start,
    fields: ({ values, set }) => (
      <>
        <TextField label="Naam (maslan Chicken)" value={values.name} onChange={(name) => set({ name })} />
        <Chips label="Unit" choices={textChoices(stockUnits)} value={values.unit} onChange={(unit) => set({ unit })} />
        <NumberField
          label={`Abhi stock (${values.unit})`}
          allowNegative={balance < 0}
          value={values.counted}
          onChange={(counted) => set({ counted })}
        />
        <NumberField label={`Kam stock alert (${values.unit})`} value={values.low} onChange={(low) => set({ low })} />
        <NumberField label={`Rate per ${values.unit} (Rs)`} value={values.rate} onChange={(rate) => set({ rate })} />
      </>
    ),
    otherSave: item && { label: 'Delete', save: remove },
    // A stock that the user has left as it was shown is no new count.
    save: async (values) => {
      const typed = stored(values)
      if (!typed.name) return 'Naam likhein'
      if (values.counted !== start.counted && typedNumber(values.counted) === undefined) return 'Abhi stock likhein'
      const changes = item ? changedValues(stored(start), typed) : typed
      return refusalOf(await calls.saveInventoryItem(uid, changes, !item))
    },
  })
}

const countStock = (shop: ShopController, item: InventoryItem, balance: number) =>
  openForm({
    title: `${item.name} - asal ginti`,
    subtitle: `App ke hisaab se: ${stockText(balance, item)}`,
    width: 380,
    values: { counted: fieldText(Math.max(balance, 0)) },
    fields: ({ values, set }) => (
      <NumberField
        label={`Abhi kitna hai (${item.unit})`}
        value={values.counted}
        onChange={(counted) => set({ counted })}
      />
    ),
    save: async ({ counted }) => {
      const there = typedNumber(counted)
      // An empty field must not empty the shelf.
      if (there === undefined) return 'Abhi kitna hai likhein'
      return refusalOf(await restaurantCalls(shop).saveInventoryItem(item.uid, { counted: there }))
    },
  })
