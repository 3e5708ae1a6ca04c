/*
 * Opens a form for one vehicle and turns the answer into a fitment that can be stored with a part.
 * The type and company typed so far decide which names are suggested, and a typed model can in
 * turn correct the type. The years stay plain text until saving, where they are checked, and are
 * read once more for the result.
 */
import { Chips } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import type { Part, VehicleFitment } from '../parts/part.ts'
import {
  buildVehicleIndex,
  companiesOf,
  isSameName,
  modelsOf,
  readYears,
  typeOfModel,
  vehicleTypes,
} from './vehicles.ts'

/** Without their icons, which leave a phone no room for "Rickshaw". */
const typeNames = vehicleTypes.map(({ value, label }) => ({ value, label }))

/** Asks for a vehicle that a part fits. */
export async function askVehicleFitment(parts: readonly Part[]): Promise<VehicleFitment | undefined> {
  // Built once for every type before the form opens, so that switching the type or typing a name
  // only looks things up.
  const indexes = Object.fromEntries(vehicleTypes.map(({ value }) => [value, buildVehicleIndex(parts, value)]))
  const typed = await openForm({
    title: 'Gari add karein',
    width: 460,
    saveLabel: 'Add karein',
    values: { type: 'car', company: '', model: '', years: '' },
    // Runs with the form's current values. With "car" and Honda, the model "CD 70" is found only
    // among the usual bikes, so the type becomes "bike" and the suggestions follow. A model that
    // is not a usual one leaves the type alone.
    fields: (form) => {
      const { type, company, model } = form.values
      return (
        <>
          <Segmented label="Gari ki qisam" choices={typeNames} wide {...bound(form, 'type')} />
          <NameField
            label="Company (Toyota, Honda ...)"
            known={companiesOf(indexes[type])}
            autoFocus
            {...bound(form, 'company')}
          />
          <NameField
            label="Model (Corolla, CD 70 ...)"
            known={modelsOf(indexes[type], company)}
            value={model}
            onChange={(model) => form.set({ model, type: typeOfModel(type, company.trim(), model.trim()) })}
          />
          <TextField label="Saal (2014-2020, 2018+ ya khali)" isPrivate {...bound(form, 'years')} />
        </>
      )
    },
    // A returned text is the reason for not saving. Empty years pass, because readYears gives an
    // empty object for them and undefined only for text it cannot read. The model may stay empty
    // too, which makes the part fit every model.
    save: ({ company, years }) => {
      if (!company.trim()) return 'Company likhein'
      if (!readYears(years)) return 'Saal aise likhein: 2016, 2014-2020 ya 2018+'
    },
  })
  // A form that ends without values gives undefined. Otherwise "2018+" adds f: 2018 and no end,
  // and empty years add neither bound.
  return typed && { t: typed.type, mk: typed.company.trim(), md: typed.model.trim(), ...readYears(typed.years) }
}

interface Props {
  label: string
  known: readonly string[]
  value: string
  onChange: (text: string) => void
  autoFocus?: boolean
}

/** A name that is typed, or taken from the chips under it. */
function NameField({ known, ...field }: Props) {
  const choices = known.slice(0, 14).map((value) => ({ value, label: value }))
  // Searched among all known names, not just the 14 that are offered, and regardless of case.
  const chosen = known.find((name) => isSameName(name, field.value.trim())) ?? ''
  return (
    <>
      <TextField isPrivate {...field} />
      {choices.length > 0 && (
        <Chips label={field.label.split(' ')[0]} choices={choices} value={chosen} onChange={field.onChange} />
      )}
    </>
  )
}
