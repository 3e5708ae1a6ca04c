/*
 * Turns a choice from the rate list, or a job described by hand, into a new order line. QuickPick
 * does it with chips on the page and pickLine with a search dialog; both offer only the active
 * rates and build the line with the shop's usual size unit. Nothing is stored here: the caller
 * receives the line through `onPick` or the promise, and has to add it to its own draft.
 */
import { useState } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup, Chips } from '#kit/buttons/Chips.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { pickRecord } from '#kit/pickers/pickRecord.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { lineOfRate, newLine, type PrintOrderLine, type SizeUnit, sizeUnitFor } from '../orders/orderLine.ts'
import {
  categoriesOf,
  categoryIcon,
  type PrintRate,
  type PrintUnit,
  priceLabel,
  rates,
  unitNames,
} from '../rates/rate.ts'
import { rateText } from '../rates/rateTexts.ts'
import { choicesOf } from '../recordForms.ts'

/**
 * Keeps the order of the khata's list, on which callers depend: the calculator takes the first
 * suitable rate as its default, and the chips show the first ones.
 */
export const activeRates = (khata: PrintKhata): PrintRate[] => khata.all(rates).filter(({ active }) => active)

/** The first rates of a category as chips; a press adds a line. */
export function QuickPick({ khata, onPick }: { khata: PrintKhata; onPick: (line: PrintOrderLine) => void }) {
  const [category, setCategory] = useState('')
  const offered = activeRates(khata)
  // Has to stay below the hook, since React needs the same hooks on each render even while the
  // list is empty.
  if (offered.length === 0) return null
  // Built from the active rates, so a category whose rates are all switched off gets no chip.
  const categories = [{ value: '', label: 'Sab' }, ...categoriesOf(offered).map((value) => ({ value, label: value }))]
  // The category is applied before the cut to 14. With 20 rates, 5 of them in one category, the
  // open list shows 14 and that category shows its 5.
  return (
    <>
      <Chips label="Qisam" form="solid" oneLine choices={categories} value={category} onChange={setCategory} />
      <ChipGroup label="Rate list">
        {offered
          .filter(({ cat }) => !category || cat === category)
          .slice(0, 14)
          .map((rate) => (
            <Chip
              key={rate.uid}
              icon={categoryIcon(rate.cat)}
              label={dotted(rate.name, priceLabel(rate, rate.rate))}
              onPress={() => onPick(lineOfRate(rate, khata.settings.sizeUnit))}
            />
          ))}
      </ChipGroup>
    </>
  )
}

/** Lets the user search the rate list, or describe a job that is not on it. */
export async function pickLine(khata: PrintKhata): Promise<PrintOrderLine | undefined> {
  const { sizeUnit } = khata.settings
  // Tells apart the two ways of ending without a rate: it is set when the user asked for a job
  // outside the list, and stays undefined when the dialog was just closed.
  let customName: string | undefined
  const rate = await pickRecord<PrintRate>({
    title: 'Line add karein',
    hint: 'Kaam / material dhoondein',
    none: 'Rate list mein aisa koi kaam nahi',
    records: activeRates(khata),
    recordKey: ({ uid }) => uid,
    texts: ({ name, cat }) => [name, [cat]],
    row: (rate) => (
      <>
        <IconBadge icon={categoryIcon(rate.cat)} size={32} />
        <TwoLineText title={rate.name} sub={rate.cat} />
        <Text size="heading">{rateText(rate)}</Text>
      </>
    ),
    more: (text, close) => (
      <Button
        icon="add"
        wide
        label="Alag kaam (rate list se bahar)"
        onPress={() => {
          // Set before closing, because the code after the await reads it to decide what comes
          // next.
          customName = text
          close()
        }}
      />
    ),
  })
  if (rate) return lineOfRate(rate, sizeUnit)
  // Compared with undefined and not tested for truth, so the button also works when nothing was
  // typed in the search; the form then opens with a blank name.
  return customName === undefined ? undefined : askCustomJob(customName, sizeUnit)
}

async function askCustomJob(name: string, usual: SizeUnit): Promise<PrintOrderLine | undefined> {
  const job = await openForm({
    title: 'Alag kaam',
    width: 440,
    saveLabel: 'Add karein',
    values: { name, unit: 'piece' as PrintUnit, price: '' },
    fields: (form) => (
      <>
        <TextField label="Kaam ka naam" {...bound(form, 'name')} />
        <Dropdown
          label="Unit"
          choices={choicesOf(unitNames)}
          value={form.values.unit}
          onChange={(unit) => form.set({ unit })}
        />
        <NumberField label="Rate" {...bound(form, 'price')} />
      </>
    ),
    // A name of spaces only gets the message instead of being accepted. The price is not checked,
    // so a job can be added without one.
    save: ({ name }) => (name.trim() ? undefined : 'Naam likhein'),
  })
  if (!job) return undefined
  const { unit, price } = job
  // The name is trimmed again here because the check above trims only for its test. The size unit
  // depends on the unit chosen in the form as well as on the shop's usual one.
  return newLine({ name: job.name.trim(), unit, price: numberIn(price), su: sizeUnitFor(unit, usual) })
}
