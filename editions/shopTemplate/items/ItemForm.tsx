import { useMemo, useState } from 'react'
import { isRefused } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { useSeenRecord } from '#core/shop/useSeenRecord.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { FieldButton } from '#kit/fields/FieldButton.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { cameraScan } from '#kit/files/cameraScan.tsx'
import { priceText } from '#kit/formats/money.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useBarcodeField } from '#kit/keyboard/useBarcodeField.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { bound, usePageForm } from '#kit/shapes/usePageForm.ts'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { supplierChoices } from '../parties/balances.ts'
import { useGoodsPages, useTrade } from '../useBooks.ts'
import { categoryUnits, displayName, type StockItem } from './item.ts'
import {
  categoryDraft,
  draftOf,
  type ItemDraft,
  type UnitRow,
  usualBase,
  valuesOfDraft,
  withBase,
  withRetail,
} from './itemDraft.ts'

interface Opening {
  /** the item to change */
  item?: StockItem
  /** what a new one begins with */
  name?: string
  barcode?: string
  /** a purchase brings its stock in, so there is none at the start */
  inPurchase?: boolean
}

/** Answers the saved item, nothing when the user went back. */
export const openItemForm = (opening: Opening = {}) => openPage<StockItem>(<ItemForm {...opening} />)

function ItemForm({ item, inPurchase, ...first }: Opening) {
  const books = useTrade()
  const { kind } = books
  const own = useGoodsPages().form
  const { close } = usePage<StockItem>()
  const [uid] = useState(() => item?.uid ?? kind.families.items.newId())
  const form = usePageForm(() =>
    draftOf(kind, item ?? { ...first, cat: own.category, ...categoryUnits(kind, own.category) }),
  )
  const { seen, takeIn } = useSeenRecord(
    item,
    () => books.items.get(uid),
    (stored) => draftOf(kind, stored),
  )
  const save = async (draft: ItemDraft) => {
    const editing = seen && { item: seen, start: draftOf(kind, seen) }
    const values = valuesOfDraft(kind, draft, editing, own.wholeNumbers)
    const saved = await (seen ? books.db.changeItem(uid, values, seen) : books.db.addItem(uid, values))
    takeIn(saved, draft, form.set)
    if (isRefused(saved)) return saved.refused
    close(saved)
  }
  const base = form.values.base.trim() || usualBase(kind)
  return (
    <FormPage
      title={item ? `${kind.words.item} badlein` : `Naya ${kind.words.item.toLowerCase()}`}
      subtitle={item ? displayName(item) : kind.words.goods.form.subtitle}
      isChanged={form.changed.length > 0}
      saveLabel="Save"
      save={() => save(form.values)}
    >
      <Panes stackBelow={800} gap={12}>
        <Stack>
          <IdentityCard form={form} isNew={!item} />
          {own.card?.(form, books)}
          <UnitsCard form={form} base={base} isNew={!item} />
        </Stack>
        <Stack>
          <RatesCard form={form} base={base} item={seen} hidesCost={books.hidesCost && (seen?.cost ?? 0) > 0} />
          <StockCard form={form} base={base} asksOpening={!inPurchase} />
        </Stack>
      </Panes>
    </FormPage>
  )
}

interface CardProps {
  form: FormState<ItemDraft>
  /** the base unit as it is typed now */
  base: string
}

function IdentityCard({ form, isNew }: Pick<CardProps, 'form'> & { isNew: boolean }) {
  const { kind, items, settings } = useTrade()
  const own = useGoodsPages().form
  const words = kind.words.goods.form
  const groups = useMemo(() => [...new Set(items.rows.map(({ group }) => group))].filter(Boolean), [items])
  return (
    <SectionCard title={kind.words.item}>
      <Stack>
        <TextField label={words.name} autoFocus={isNew} {...bound(form, 'name')} />
        {own.numbers?.(form)}
        <Panes stackBelow={300}>
          <Dropdown
            label="Category"
            choices={kind.categories.map(({ key, label }) => ({ value: key, label }))}
            value={form.values.cat}
            onChange={(cat) => form.set(isNew ? categoryDraft(kind, cat) : { cat })}
          />
          <TextField
            label="Brand / company"
            hint={settings.brands.slice(0, 3).join(', ')}
            offers={settings.brands}
            {...bound(form, 'brand')}
          />
        </Panes>
        {own.details?.(form)}
        <Panes>
          <TextField
            label={words.group}
            hint={groups.slice(0, 2).join(', ') || words.sampleGroup}
            offers={groups}
            {...bound(form, 'group')}
          />
          <TextField label={words.size} isPrivate {...bound(form, 'size')} />
        </Panes>
        <Text size="small" tone="muted">
          {words.help}
        </Text>
      </Stack>
    </SectionCard>
  )
}

function UnitsCard({ form, base, isNew }: CardProps & { isNew: boolean }) {
  const { kind } = useTrade()
  const words = kind.words.goods.form
  const { units } = form.values
  const cell = (at: number, key: keyof UnitRow) => ({
    value: units[at][key],
    onChange: (text: string) => form.set({ units: units.with(at, { ...units[at], [key]: text }) }),
  })
  const add = () => form.set({ units: [...units, { name: '', factor: '', rate: '' }] })
  return (
    <SectionCard title="Units" subtitle="sab rate aur stock base unit mein">
      <Stack>
        <TextField
          label={words.base}
          isPrivate
          value={form.values.base}
          onChange={(text) => form.set(isNew ? withBase(kind, form.values, text) : { base: text })}
        />
        {units.map(({ name }, at) => (
          <Stack key={at} row gap={8} align="end">
            <Stack grow>
              <Panes stackBelow={360}>
                <TextField label={words.unit} isPrivate autoFocus={name === ''} {...cell(at, 'name')} />
                <NumberField label={`= kitne ${base}`} {...cell(at, 'factor')} />
                <NumberField label="Apna rate (opt.)" {...cell(at, 'rate')} />
              </Panes>
            </Stack>
            <Button
              kind="quiet"
              icon="delete"
              iconOnly
              enter="skip"
              label={`Unit ${at + 1} hatayein`}
              onPress={() => form.set({ units: units.toSpliced(at, 1) })}
            />
          </Stack>
        ))}
        <Stack row>
          <Button size="small" icon="add" enter="skip" label="Unit add karein" onPress={add} />
        </Stack>
      </Stack>
    </SectionCard>
  )
}

/** Only a cost that is stored is ever hidden: who enters a part knows what it has cost. */
function RatesCard({ form, base, item, hidesCost }: CardProps & { item?: StockItem; hidesCost: boolean }) {
  const { kind, settings } = useTrade()
  const partyKinds = kind.offeredPartyKinds(settings).slice(0, settings.rate3 ? undefined : 1)
  const typeRetail = (retail: string) => form.set(item ? withRetail(kind, item, form.values, retail) : { retail })
  // they follow it, and their card may be out of sight
  const unitRates = dotted(
    ...form.values.units.map(({ name, rate }) => !!rate && `${name} ${priceText(numberIn(rate))}`),
  )
  return (
    <SectionCard title={`Rate (1 ${base})`}>
      <Stack>
        <Grid columns={[2, 2]}>
          {!hidesCost && <NumberField label="Khareed / laagat" {...bound(form, 'cost')} />}
          {partyKinds.map(({ key, label }) => (
            <NumberField
              key={key}
              label={`${label} rate`}
              {...bound(form, key)}
              {...(key === 'retail' && {
                onChange: typeRetail,
                help: item && form.values.retail !== numberFieldText(item.retail) && unitRates,
              })}
            />
          ))}
        </Grid>
        {settings.rate3 && <NumberField label={`Wholesale kitne ${base} se (khud lagay)`} {...bound(form, 'wsMin')} />}
      </Stack>
    </SectionCard>
  )
}

function StockCard({ form, base, asksOpening }: CardProps & { asksOpening: boolean }) {
  const books = useTrade()
  const barcodeField = useBarcodeField((barcode) => form.set({ barcode }))
  const scan = async () => {
    const barcode = await cameraScan()
    if (barcode) form.set({ barcode })
  }
  return (
    <SectionCard title="Stock">
      <Stack>
        <Panes stackBelow={300}>
          <NumberField label={`Kam se kam (${base})`} {...bound(form, 'min')} />
          <TextField label="Rack / jagah" isPrivate {...bound(form, 'rack')} />
        </Panes>
        {!asksOpening ? (
          <Text size="label">Stock purchase ki miqdar se aayega.</Text>
        ) : books.settings.godam ? (
          <Panes>
            <NumberField label={`Shuru ka stock godam (${base})`} allowNegative {...bound(form, 'openG')} />
            <NumberField label={`Shuru ka stock dukaan (${base})`} allowNegative {...bound(form, 'openD')} />
          </Panes>
        ) : (
          <NumberField label={`Shuru ka stock (${base})`} allowNegative {...bound(form, 'openD')} />
        )}
        <Panes stackBelow={300}>
          <Dropdown label="Supplier" choices={supplierChoices(books)} {...bound(form, 'sup')} />
          <TextField
            ref={barcodeField}
            label="Barcode"
            isPrivate
            suffix={<FieldButton icon="barcode" label="Scan" mouseOnly onPress={scan} />}
            {...bound(form, 'barcode')}
          />
        </Panes>
        <TextField label="Note" lines={2} {...bound(form, 'note')} />
      </Stack>
    </SectionCard>
  )
}
