import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import type { RateHintProps } from '#editions/shopTemplate/items/GoodsPages.ts'
import { displayName, sameGroup } from '#editions/shopTemplate/items/item.ts'
import type { ItemDraft } from '#editions/shopTemplate/items/itemDraft.ts'
import { StockText } from '#editions/shopTemplate/items/itemParts.tsx'
import { lastSaleDate } from '#editions/shopTemplate/stock/stock.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Cell } from '#kit/data/ListRow.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { FactRows } from '#kit/typography/FactRows.tsx'
import { Price } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { AutoPartsStore } from '../kind.ts'
import { askVehicleFitment } from '../vehicles/askVehicleFitment.tsx'
import { vehicleTypeOf } from '../vehicles/vehicles.ts'
import { fullLabel, oemNumbers, type Part, primaryPartNo, type VehicleFitment } from './part.ts'

// What a part has on the template's pages beyond any other item.

const fitmentText = (fit: VehicleFitment) => `${vehicleTypeOf(fit.t).label}: ${fullLabel(fit)}`

export interface ShownPart {
  books: AutoPartsStore
  item: Part
  show: (id: string) => void
}

export function FitmentCard({ books, item: part }: ShownPart) {
  const { fits, partNo, origin, warranty } = part
  const oem = oemNumbers(part).join(', ')
  const lastSale = lastSaleDate(books, part.uid)
  const days = (Date.now() - lastSale) / dayLength
  const never = books.bills.loaded ? 'Kabhi nahi' : '…'
  return (
    <SectionCard
      title="KIS GARI KA (FITMENT)"
      subtitle={fits.length > 0 ? `${fits.length} gari` : 'abhi koi gari nahi'}
    >
      <Stack gap={8}>
        <Stack row gap={8} wrap>
          {fits.length === 0 && <Text tone="muted">"Badlein" mein "Gari add karein" se gari lagayein.</Text>}
          {fits.map((fit, at) => (
            <Pill key={at} tone="kind">
              {fitmentText(fit)}
            </Pill>
          ))}
        </Stack>
        <FactRows
          facts={[
            ['Part no.', partNo],
            ['OEM no.', oem],
            ['Origin', origin],
            ['Warranty', warranty > 0 && `${warranty} mahine`],
            [
              'Aakhri bikri',
              lastSale ? `${dateText(lastSale)} (${Math.max(Math.floor(days), 0)} din)` : never,
              lastSale && days > books.settings.deadDays ? 'warning' : undefined,
            ],
          ]}
        />
      </Stack>
    </SectionCard>
  )
}

/** The same part of other brands, the cheapest first. */
export function AlternatesCard({ books, item, show }: ShownPart) {
  const group = sameGroup(books.items, item).toSorted((a, b) => a.retail - b.retail)
  if (group.length < 2) return null
  return (
    <SectionCard title="DOOSRE BRAND (ALTERNATE)" subtitle={`same part • ${group.length} brand`}>
      <Stack gap={8}>
        {group.map((part) => (
          <Card key={part.uid} flat space="small" selected={part === item} onOpen={() => show(part.uid)}>
            <Stack row align="center">
              <TwoLineText title={dotted(part.brand || displayName(part), part.origin)} sub={primaryPartNo(part)} />
              <Price amount={part.retail} />
              <Cell width={64}>
                <StockText books={books} item={part} />
              </Cell>
            </Stack>
          </Card>
        ))}
      </Stack>
    </SectionCard>
  )
}

type PartForm = FormState<ItemDraft<Part>>

export const numberFields = (form: PartForm) => (
  <Panes>
    <TextField label="Part no. (90915-YZZE1)" isPrivate {...bound(form, 'partNo')} />
    <TextField label="OEM / doosre number (comma se)" isPrivate {...bound(form, 'oem')} />
  </Panes>
)

const origins = ['', 'Genuine', 'Japan', 'Thailand', 'Taiwan', 'China', 'Local', 'Kabli'].map((value) => ({
  value,
  label: value || '—',
}))

export const originFields = (form: PartForm) => (
  <Panes stackBelow={300}>
    <Dropdown label="Origin" choices={origins} {...bound(form, 'origin')} />
    <NumberField label="Warranty (mahine)" {...bound(form, 'warranty')} />
  </Panes>
)

export function fitmentFields({ values: { fits }, set }: PartForm, books: AutoPartsStore) {
  const add = async () => {
    const fit = await askVehicleFitment(books.items.rows)
    if (fit && !fits.some((other) => fitmentText(other) === fitmentText(fit))) set({ fits: [...fits, fit] })
  }
  return (
    <SectionCard title="Kis gari ka (fitment)" subtitle={`${fits.length} gari`}>
      <Stack row gap={8} wrap>
        {fits.map((fit, at) => (
          <Button
            key={fitmentText(fit)}
            size="small"
            pill
            icon="close"
            enter="skip"
            label={fitmentText(fit)}
            onPress={() => set({ fits: fits.toSpliced(at, 1) })}
          />
        ))}
        <Button size="small" icon="add" enter="skip" label="Gari add karein" onPress={add} />
      </Stack>
    </SectionCard>
  )
}

/** Reminds of the retail rate when the supplier's rate has risen by more than half a percent. */
export function RateRise({ item: { cost }, line: { rate, f } }: RateHintProps) {
  const rise = cost > 0 ? ((rate / f - cost) / cost) * 100 : 0
  if (rise <= 0.5) return null
  return <Text size="small" tone="warning">{`↑ Rate ${amountText(rise, 1)}% barh gaya — retail bhi barhayein?`}</Text>
}
