/*
 * Edits one rate in a form, or makes a new one. startOf turns the stored rate into the texts that
 * the fields hold, and typedRate turns them back into numbers, both for saving and for the labels
 * that change while the user types. RateFields shows further fields depending on the unit and on
 * the kind of material chosen.
 */
import { Chips } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { namedChoices } from '#kit/fields/namedChoices.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { materials } from '../materials/material.ts'
import { materialChoices } from '../materials/materialForms.tsx'
import { choicesOf, deleteRecord, saveRecord } from '../recordForms.ts'
import { shortNumberText } from '../records.ts'
import { countedUnit, isByArea, type PrintRate, rates, unitLabel, unitNames, usualCategories } from './rate.ts'

/**
 * Numbers become text so that a field can be empty or half typed. A stored pack of 0, which rates
 * with other units have, starts as 1000, so that switching to packs begins with a usable size.
 */
const startOf = ({ name, cat, unit, pack, rate, cost, stock, use, active }: PrintRate) => ({
  ...{ name, cat, unit, stock, active },
  pack: String(pack || 1000),
  rate: numberFieldText(rate),
  cost: numberFieldText(cost),
  use: String(use),
})

type Typed = ReturnType<typeof startOf>

/**
 * The pack size is kept only for the unit "pack": with "1000" still in the hidden field, a rate
 * per sq ft is saved with 0. An empty use counts as 1, while a typed 0 stays 0.
 */
const typedRate = (typed: Typed) => ({
  ...typed,
  name: typed.name.trim(),
  pack: typed.unit === 'pack' ? numberIn(typed.pack) : 0,
  rate: numberIn(typed.rate),
  cost: numberIn(typed.cost),
  use: typed.use === '' ? 1 : numberIn(typed.use),
})

export function editRate(khata: PrintKhata, rate?: PrintRate): Promise<unknown> {
  // A new rate goes through rates.make, so the fields not given here get the family's defaults,
  // such as active being on. usualCategories[0] is "Flex".
  const start = startOf(rate ?? rates.make({ cat: usualCategories[0], unit: 'sqft' }))
  return openForm({
    title: rate ? 'Rate edit' : 'Naya rate',
    values: start,
    // The category is the one the form started with, not the current one, so a shop's own category
    // remains on offer after another chip is tapped.
    fields: (form) => <RateFields khata={khata} form={form} ownCategory={start.cat} />,
    save(typed) {
      const values = typedRate(typed)
      // The name is already trimmed, so one made of spaces counts as missing.
      if (!values.name) return 'Naam likhein'
      // The rate must be above 0, but the cost may stay empty, since a margin is shown only where
      // there is a cost.
      return values.rate > 0 ? saveRecord(khata, rates, rate, values) : 'Rate likhein'
    },
    onDelete:
      rate &&
      (() =>
        deleteRecord(khata, rates, rate.uid, {
          title: 'Rate delete?',
          text: `"${rate.name}" rate list se hat jaye ga. Purane bills par asar nahi.`,
        })),
  })
}

function RateFields({ khata, form, ownCategory }: { khata: PrintKhata; form: FormState<Typed>; ownCategory: string }) {
  const { values, set } = form
  // The label follows what is typed: choosing packs of 500 makes the price field read "/ 500 pcs"
  // before anything is saved.
  const unit = unitLabel(typedRate(values))
  const material = khata.get(materials, values.stock)
  // The unit decides how stock is used: by area, a counted material is taken per piece, otherwise
  // per counted unit, such as "x 1000 pcs" for a pack.
  const isSized = isByArea(values.unit)
  // what is charged by its area takes as much for each piece, whatever its size
  const usedFor = isSized ? 'piece' : countedUnit(typedRate(values))
  // A counted material asks how much each unit uses. A roll shows a hint instead, as its length
  // follows from area and width: 12 sq ft on a roll 3 ft wide takes 4 ft. A unit without a size
  // gives no area to reckon from.
  return (
    <>
      <TextField label="Kaam / material ka naam" required {...bound(form, 'name')} />
      <Chips
        label="Qisam"
        choices={namedChoices(usualCategories, ownCategory)}
        value={values.cat}
        onChange={(cat) => set({ cat })}
      />
      <Dropdown
        label="Kis hisaab se"
        choices={choicesOf(unitNames)}
        value={values.unit}
        onChange={(unit) => set({ unit })}
      />
      {values.unit === 'pack' && <NumberField whole label="Ek pack mein kitne (pcs)" {...bound(form, 'pack')} />}
      <Panes stackBelow={0}>
        <NumberField label="Rate (customer)" required suffix={`/ ${unit}`} {...bound(form, 'rate')} />
        <NumberField label="Laagat (cost)" {...bound(form, 'cost')} />
      </Panes>
      <Dropdown
        label="Stock se kam ho (optional)"
        choices={[{ value: '', label: 'Koi nahi' }, ...materialChoices(khata)]}
        value={values.stock}
        onChange={(stock) => set({ stock })}
      />
      {material?.kind === 'count' && (
        <NumberField label={`Har 1 ${usedFor} par kitna ${material.unit} lagta hai`} {...bound(form, 'use')} />
      )}
      {material?.kind === 'roll' && (
        <InfoBox>
          {isSized
            ? `Order mein jitne sq ft lagein ge, roll se utne feet (sq ft / ${shortNumberText(material.width)} ft) khud kam ho jayein ge.`
            : 'Is rate ke order mein size nahi likha jata, is liye roll khud kam nahi ho ga.'}
        </InfoBox>
      )}
      <Switch label="Rate chalu hai" on={values.active} onChange={(active) => set({ active })} />
    </>
  )
}
