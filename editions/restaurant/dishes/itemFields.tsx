import { useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup } from '#kit/buttons/Chips.tsx'
import { Stepper } from '#kit/buttons/Stepper.tsx'
import { RowTable } from '#kit/data/RowTable.tsx'
import { AddField } from '#kit/fields/AddField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { pickRecord } from '#kit/pickers/pickRecord.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { inventoryItems, stockChoices } from '../stock/stock.ts'
import { DishPhoto } from './DishPhoto.tsx'
import { dealTotals, type ItemDraft } from './itemDraft.ts'
import { type DealRow, hasSizes, type MenuItem, menuItemSeparatePrice, menuItems } from './menuItem.ts'

type Props = FormState<ItemDraft>

const RemoveButton = ({ name, onPress }: { name: string; onPress: () => unknown }) => (
  <Button label={`${name} hatayein`} icon="close" iconOnly size="small" kind="quiet" enter="skip" onPress={onPress} />
)

export function PriceFields({ values, set }: Props) {
  const isDeal = values.type === 'deal'
  const separate = dealTotals(isDeal ? values.dealRows : [], useDocs(menuItems).get)
  const price = numberIn(values.price)
  const cost = numberIn(values.cost) || separate.cost
  const saving = separate.price - price
  return (
    <>
      <Panes stackBelow={360}>
        <NumberField
          label={isDeal ? 'Deal price (Rs)' : 'Price (Rs)'}
          value={values.price}
          onChange={(price) => set({ price })}
        />
        <NumberField
          label={isDeal ? 'Cost (khali = items se khud)' : 'Cost / lagat (Rs)'}
          value={values.cost}
          onChange={(cost) => set({ cost })}
        />
      </Panes>
      {(price > 0 || separate.price > 0) && (
        <InfoBox icon="profit" tone={cost <= 0 ? 'neutral' : price >= cost ? 'success' : 'danger'}>
          Munafa: {cost > 0 ? money(price - cost) : '— (cost likhein)'}
        </InfoBox>
      )}
      {separate.price > 0 && (
        <InfoBox icon="gift" tone={saving > 0 ? 'success' : 'danger'}>
          Alag alag: {money(separate.price)} •{' '}
          {saving > 0 ? `Customer bachat: ${money(saving)}` : 'Deal price alag se zyada hai'}
        </InfoBox>
      )}
    </>
  )
}

export const SizeRows = ({ values, set }: Props) => (
  <RowTable
    noun="Size"
    atLeast={1}
    fields={[
      { key: 'n', label: 'Size' },
      { key: 'p', label: 'Price', kind: 'number' },
      { key: 'c', label: 'Cost', kind: 'number' },
    ]}
    rows={values.sizes}
    blank={() => ({ n: '', p: '', c: '' })}
    onChange={(sizes) => set({ sizes })}
  />
)

export function DealRows({ values: { dealRows, parts, cost }, set }: Props) {
  const menu = useDocs(menuItems)
  const [typed, setTyped] = useState('')
  // A cost that came from the rows follows them.
  const setRows = (rows: DealRow[]) =>
    set({ dealRows: rows, ...(numberIn(cost) === dealTotals(dealRows, menu.get).cost && { cost: '' }) })
  const withQuantity = (at: number, q: number) => setRows(dealRows.with(at, { ...dealRows[at], q: Math.round(q) }))
  const add = async () => {
    const chosen = await chooseDealItem(menu.rows)
    if (!chosen) return
    const at = dealRows.findIndex(({ m, s }) => m === chosen.item.uid && s === chosen.size)
    if (at >= 0) withQuantity(at, dealRows[at].q + 1)
    else setRows([...dealRows, { m: chosen.item.uid, s: chosen.size, q: 1 }])
  }
  const addPart = () => {
    if (typed.trim() && !parts.includes(typed.trim())) set({ parts: [...parts, typed.trim()] })
    setTyped('')
  }
  return (
    <>
      <SectionTitle trailing={<Button label="Menu se item add" icon="add" size="small" enter="skip" onPress={add} />}>
        Deal mein kya hai
      </SectionTitle>
      {dealRows.map(({ m, s, q }, at) => {
        const item = menu.get(m)
        const name = item ? [item.name, s].filter(Boolean).join(' — ') : 'Item hata diya gaya'
        return (
          <Stack key={`${m} ${s} ${at}`} row gap={8} align="center">
            <DishPhoto name={item?.name ?? '?'} photo={item?.photo} />
            <TwoLineText title={name} sub={`Alag price ${money(menuItemSeparatePrice(item, s).p)}`} />
            <Stepper whole label={name} min={1} value={q} onChange={(next) => withQuantity(at, next)} />
            <RemoveButton name={name} onPress={() => setRows(dealRows.toSpliced(at, 1))} />
          </Stack>
        )
      })}
      {parts.length > 0 && (
        <ChipGroup label="Hath se likhe hisse">
          {parts.map((part, at) => (
            <Chip key={part} label={part} icon="close" onPress={() => set({ parts: parts.toSpliced(at, 1) })} />
          ))}
        </ChipGroup>
      )}
      <AddField
        label="Ya hath se likhein: maslan 1 Raita"
        value={typed}
        onChange={setTyped}
        onAdd={addPart}
        onLeave={addPart}
      />
    </>
  )
}

const chooseDealItem = (items: readonly MenuItem[]) =>
  pickRecord({
    title: 'Deal mein item',
    hint: 'Item ka naam…',
    records: items
      .filter(({ type }) => type !== 'deal')
      .flatMap((item) => (hasSizes(item) ? item.sizes.map(({ n }) => n) : ['']).map((size) => ({ item, size }))),
    recordKey: ({ item, size }) => `${item.uid} ${size}`,
    texts: ({ item, size }) => [item.name, [size]],
    row: ({ item, size }) => (
      <>
        <DishPhoto name={item.name} photo={item.photo} size={44} />
        <TwoLineText title={item.name} sub={`${size} ${money(menuItemSeparatePrice(item, size).p)}`} />
      </>
    ),
  })

export function RecipeRows({ values: { recipe }, set }: Props) {
  const stock = useDocs(inventoryItems)
  const add = () =>
    openForm({
      title: 'Recipe item add',
      width: 400,
      saveLabel: 'Add',
      values: { item: stock.rows[0].uid, quantity: '' },
      fields: (form) => (
        <>
          <Dropdown
            label="Stock item"
            choices={stockChoices(stock.rows)}
            value={form.values.item}
            onChange={(item) => form.set({ item })}
          />
          <NumberField
            label="Qty per item (maslan 0.2)"
            value={form.values.quantity}
            onChange={(quantity) => form.set({ quantity })}
          />
        </>
      ),
      save: ({ item, quantity }) => {
        if (numberIn(quantity) <= 0) return 'Qty likhein'
        return void set({ recipe: [...recipe.filter(({ s }) => s !== item), { s: item, q: numberIn(quantity) }] })
      },
    })
  const hasStock = stock.rows.length > 0
  return (
    <>
      <SectionTitle>Recipe (har item par stock se katoti)</SectionTitle>
      {recipe.map(({ s, q }, at) => (
        <Stack key={`${s} ${at}`} row gap={8} align="center">
          <TwoLineText title={stock.get(s)?.name ?? '?'} sub={quantityText(q, stock.get(s)?.unit)} />
          <RemoveButton name={stock.get(s)?.name ?? '?'} onPress={() => set({ recipe: recipe.toSpliced(at, 1) })} />
        </Stack>
      ))}
      <Button
        label={hasStock ? 'Recipe item add' : 'Pehle Inventory mein stock items banayein'}
        icon="add"
        enter="skip"
        disabled={!hasStock}
        onPress={add}
      />
    </>
  )
}
