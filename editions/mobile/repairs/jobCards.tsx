import { useMemo } from 'react'
import { daysLaterAt } from '#core/formats/dates.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { unitCategories } from '#core/serials/imeiRules.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { hasUnitsInStock } from '#editions/generalStore/checkout/ImeiChooserScreen.tsx'
import { PaymentWay } from '#editions/generalStore/closing/PaymentWay.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { PatternPad } from '#kit/fields/PatternPad.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { pickRecord } from '#kit/pickers/pickRecord.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { ChipsField, FormCard, ToggleChips } from '../forms/fields.tsx'
import { PhotoSlotGrid, useStoredPhotos } from '../forms/photos.tsx'
import type { BoundForm } from '../forms/useForm.ts'
import { mobileFeatures } from '../settings/mobileSettings.ts'
import { type JobValues, jobFigures } from './jobForm.tsx'
import { slipBalance } from './jobSlip.ts'
import { claimResults, patternDots, type RepairJob, repairJobs, repairWarrantyEnd, statusLabel } from './repairJob.ts'

interface Props {
  form: BoundForm<JobValues>
  /** as it is stored; none for a new one */
  job?: RepairJob
}

const duePresets = { Aaj: 0, Kal: 1, '2 din': 2, '3 din': 3, '7 din': 7 }

/** A phone is promised for the evening of its day. */
const eveningOf = (at: number, days = 0): number => daysLaterAt(at, days, 20)

export function TechnicianCard({ form: { values, set, bind } }: Props) {
  const jobs = useDocs(repairJobs)
  const names = useMemo(() => [...new Set(jobs.rows.map((job) => job.technician))].filter(Boolean).slice(0, 6), [jobs])
  const days = Object.entries(duePresets).map(([label, later]) => ({ label, value: eveningOf(Date.now(), later) }))
  return (
    <FormCard title="Technician + wapsi" icon="mistri">
      <Panes>
        <TextField label="Technician ka naam" offers={names} {...bind('technician')} />
        <DateField
          label="Wapsi ki tareekh"
          clearable
          value={values.dueAt}
          onChange={(day) => set({ dueAt: day && eveningOf(day) })}
        />
      </Panes>
      {names.length > 0 && (
        <Chips label="Technician" enter="skip" choices={textChoices(names)} {...bind('technician')} />
      )}
      <Chips
        label="Wapsi"
        enter="skip"
        choices={days}
        value={values.dueAt && eveningOf(values.dueAt)}
        onChange={(dueAt) => set({ dueAt })}
      />
    </FormCard>
  )
}

const pickRepairPart = (shop: ShopController) =>
  pickRecord({
    title: 'Stock se part',
    hint: 'Screen, battery, charging port...',
    records: shop.products.rows.filter(
      (product) => !unitCategories.includes(product.category) && !hasUnitsInStock(shop, product),
    ),
    recordKey: (product) => product.id,
    texts: (product) => [product.name, product.barcode],
    row: (product) => (
      <TwoLineText
        title={product.name}
        sub={`Stock ${quantityText(product.stockQuantity)} • laagat ${money(product.purchasePrice)}`}
      />
    ),
    limit: 50,
    none: 'Koi part nahi mila. Products mein add karein.',
  })

export function MoneyCard({ form: { values, set, bind }, job }: Props) {
  const shop = useShopController()
  const { advance, balance, cost, profit } = jobFigures(values)
  const { parts } = values
  const billed = job?.advanceBilled ?? 0
  const isOpen = job?.status !== 'delivered'
  const owed = useShop((shop) => (isOpen ? balance : slipBalance(shop, job)))
  async function addPart() {
    const product = await pickRepairPart(shop)
    if (product)
      set({
        parts: [
          ...parts,
          { productUid: product.uid, productId: product.id, name: product.name, qty: 1, cost: product.purchasePrice },
        ],
      })
  }
  return (
    <FormCard title="Paise" icon="cash_in">
      <Panes stackBelow={0}>
        <NumberField label="Charges" {...bind('charges')} />
        <NumberField label="Advance" {...bind('advance')} />
      </Panes>
      {isOpen && isDue(advance - billed) && <PaymentWay {...bind('method')} />}
      <NumberField label="Bahar se parts ki laagat" {...bind('partsCost')} />
      <SectionTitle
        trailing={isOpen && <Button size="small" icon="add" label="Part lagayein" enter="skip" onPress={addPart} />}
      >
        Stock se parts
      </SectionTitle>
      {parts.map((part, place) => (
        <Stack key={place} row justify="space-between">
          <TwoLineText title={part.name} sub={`${quantityText(part.qty)} x ${money(part.cost)}`} />
          {isOpen && (
            <Button
              size="small"
              icon="close"
              iconOnly
              label={`${part.name} hatayein`}
              enter="skip"
              onPress={() => set({ parts: parts.toSpliced(place, 1) })}
            />
          )}
        </Stack>
      ))}
      <InfoBox icon="calculator">
        Baqi: {money(owed)} • Laagat: {money(cost)} • Munafa: {money(profit)}
        {billed > 0 && <Text size="small">Advance ki raseed ban chuki: {money(billed)}</Text>}
        {isOpen && isDue(advance - billed) && (
          <Text size="small">Save par {money(advance - billed)} advance ki raseed banegi.</Text>
        )}
      </InfoBox>
    </FormCard>
  )
}

const warranties = [0, 7, 15, 30, 90].map((value) => ({ value, label: value ? `${value} din` : 'Nahi' }))
const statuses = ['pending', 'ready'].map((value) => ({ value, label: statusLabel(value) }))
const results = Object.entries(claimResults).map(([value, label]) => ({ value, label }))

export function StatusCard({ form: { values, set, bind }, job }: Props) {
  const isDelivered = job?.status === 'delivered'
  const end = job ? repairWarrantyEnd(job) : 0
  return (
    <FormCard title="Warranty aur status" icon="warranty">
      <ChipsField
        label="Repair warranty"
        choices={warranties}
        value={values.repairWarrantyDays}
        onChange={(repairWarrantyDays) => set({ repairWarrantyDays })}
      />
      <ChipsField label="Status" choices={statuses} {...bind('status')} value={isDelivered ? '' : values.status}>
        <Chip label={statusLabel('delivered')} selected={isDelivered} disabled onPress={() => undefined} />
      </ChipsField>
      {values.claim && <ChipsField label="Claim ka nateeja" choices={results} {...bind('claimResult')} />}
      <TextField label="Note" {...bind('note')} />
      {end > 0 && <Text tone="success">Repair warranty: {dateText(end)} tak</Text>}
    </FormCard>
  )
}

const repairSlots = ['before', 'after']
const checkedItems = [
  'Display',
  'Touch',
  'Speaker',
  'Mic',
  'Camera',
  'Charging',
  'Battery',
  'Network',
  'WiFi',
  'Buttons',
  'Fingerprint',
  'Body',
]
const leftItems = ['SIM', 'Memory card', 'Cover', 'Charger', 'Battery', 'Box']
const checkIcons: Record<string, IconKey> = { ok: 'done', bad: 'cancelled' }

/** What is noted when the phone is taken in: its lock, its state, and what was left with it. */
export function RepairExtrasEditor({ form: { values, set, bind }, jobUid }: Pick<Props, 'form'> & { jobUid?: string }) {
  const { pattern, checklist, photos } = useShop(mobileFeatures)
  function stepCheck(item: string) {
    const { [item]: state, ...others } = values.checks
    set({ checks: state === 'bad' ? others : { ...values.checks, [item]: state ? 'bad' : 'ok' } })
  }
  return (
    <FormCard title="Mobile ki halat" icon="repair">
      {pattern && (
        <>
          <Text size="label">Lock (pattern / PIN)</Text>
          <Stack row wrap align="flex-start">
            <PatternPad value={patternDots(values.pattern)} onChange={(dots) => set({ pattern: dots.join('-') })} />
            <TextField label="PIN / password" isPrivate {...bind('pin')} />
          </Stack>
        </>
      )}
      {checklist && (
        <>
          <Text size="label">Check list (customer ke saamne) - tap: Theek / Kharab</Text>
          <Stack row wrap gap={8}>
            {checkedItems.map((item) => {
              const state = values.checks[item]
              return (
                <Chip
                  key={item}
                  icon={checkIcons[state] ?? 'minus'}
                  label={
                    state ? (
                      <Text as="span" size="small" tone={state === 'bad' ? 'danger' : 'success'}>
                        {item}: {state === 'bad' ? 'Kharab' : 'Theek'}
                      </Text>
                    ) : (
                      item
                    )
                  }
                  selected={!!state}
                  enter="skip"
                  onPress={() => stepCheck(item)}
                />
              )
            })}
          </Stack>
          <ToggleChips
            label="Saath kya diya"
            items={leftItems}
            value={values.withItems}
            onChange={(withItems) => set({ withItems })}
          />
        </>
      )}
      {photos && values.status !== 'delivered' && (
        <>
          <Text size="label">Photos</Text>
          <PhotoSlotGrid
            slots={repairSlots}
            owner={jobUid}
            changed={values.photos}
            onChange={(changed) => set({ photos: changed })}
          />
        </>
      )}
      <NumberField label="Technician commission (Rs)" {...bind('commission')} />
    </FormCard>
  )
}

/** The photos of a delivered job can still be opened, although its form is locked. */
export function DeliveredPhotos({ jobUid }: { jobUid: string }) {
  const photos = useStoredPhotos(jobUid)
  const slots = Object.keys(photos)
  return (
    slots.length > 0 && (
      <FormCard title="Photos" icon="photo">
        <PhotoSlotGrid slots={slots} changed={photos} />
      </FormCard>
    )
  )
}
