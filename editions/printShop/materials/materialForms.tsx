/*
 * Opens the forms that write materials, their stock moves and the level of an ink. The material
 * and stock forms hold numbers as typed text, and their save functions turn them into numbers,
 * return a sentence when something is missing, and otherwise hand the values to saveRecord. Stock
 * of rolls and counted goods changes through separate signed stockMoves records, while the level
 * of an ink is written on the material itself. The ink form can also lead on to the material form,
 * which opens once the first one has ended.
 */
import { Button } from '#kit/buttons/Button.tsx'
import { Chips, type Choice } from '#kit/buttons/Chips.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { Slider } from '#kit/fields/Slider.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Text } from '#kit/typography/Text.tsx'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { choicesOf, deleteRecord, saveRecord } from '../recordForms.ts'
import { deletedMeanwhile } from '../records.ts'
import { materials, type PrintMaterial, stockMoves, usualInkAlert } from './material.ts'

type Kind = PrintMaterial['kind']

const kindChoices = choicesOf<Kind>({ roll: 'Roll', count: 'Kaghaz / ginti wala', ink: 'Ink' })
const examples: Record<Kind, string> = { roll: 'Star Flex 10 ft roll', ink: 'Cyan', count: 'Art card 350g' }
const alertLabels: Record<Kind, string> = {
  roll: 'Kitne feet reh jayein to batao',
  count: 'Kitna reh jaye to batao',
  ink: 'Kitne % par batao (default 20)',
}
/**
 * Units that follow from the kind and override whatever was typed. A counted material has no
 * entry, so its own text is used: " ream " is saved as "ream" and a blank one as "pcs".
 */
const fixedUnits: Partial<Record<Kind, string>> = { roll: 'ft', ink: '%' }

/** The materials that orders and stock entries can draw on: all but the inks. */
export const materialChoices = (khata: PrintKhata): Choice<string>[] =>
  khata
    .all(materials)
    .filter(({ kind }) => kind !== 'ink')
    .map(({ uid, name }) => ({ value: uid, label: name }))

/**
 * Without a material this makes a new record, otherwise it changes the given one. The kind is a
 * default parameter, so a kind passed by the caller wins over the one stored on the material, and
 * a new material with no kind passed starts as a roll.
 */
export function editMaterial(
  khata: PrintKhata,
  material: PrintMaterial | undefined,
  kind: Kind = material?.kind ?? 'roll',
): Promise<unknown> {
  const { name = '', width, opening, alert } = material ?? {}
  // The stored unit is taken over from a counted material alone. Otherwise the "ft" of a roll or
  // the "%" of an ink would turn up in the unit field when the kind is switched to count.
  const unit = material?.kind === 'count' ? material.unit : 'pcs'
  return openForm({
    title: material ? 'Material edit' : 'Naya material',
    width: 480,
    values: {
      kind,
      name,
      unit,
      width: numberFieldText(width),
      opening: numberFieldText(opening),
      alert: numberFieldText(alert),
    },
    fields(form) {
      // This kind is the one now picked in the form and hides the parameter of the same name, so
      // fields, hint and labels change as soon as another chip is chosen.
      const { kind } = form.values
      return (
        <>
          <Chips label="Qisam" choices={kindChoices} value={kind} onChange={(kind) => form.set({ kind })} />
          <TextField label="Naam" required hint={examples[kind]} {...bound(form, 'name')} />
          {kind !== 'ink' && (
            <Panes stackBelow={0}>
              {kind === 'roll' ? (
                <NumberField label="Roll ki chaurai (ft)" {...bound(form, 'width')} />
              ) : (
                <TextField label="Unit (ream / sheet / pcs)" {...bound(form, 'unit')} />
              )}
              <NumberField
                label={kind === 'roll' ? 'Lambai (ft) shuru' : 'Shuru ka stock'}
                {...bound(form, 'opening')}
              />
            </Panes>
          )}
          <NumberField label={alertLabels[kind]} {...bound(form, 'alert')} />
        </>
      )
    },
    save({ kind, ...typed }) {
      const [name, width] = [typed.name.trim(), numberIn(typed.width)]
      if (!name) return 'Naam likhein'
      // materialUse divides by the width: 100 square feet on a 10 ft roll take 10 running feet.
      // With no width it would count the 100 square feet as feet, so a roll can't be saved without
      // one.
      if (kind === 'roll' && width <= 0) return 'Roll ki chaurai (feet) likhein'
      // Level and colour are passed for a new material only, so an edit doesn't send a full level
      // for an ink that is half used. A blank alert on an ink becomes 20, but a typed 0 stays 0. A
      // width typed before switching away from roll is saved along, though materialUse reads it
      // for rolls alone.
      return saveRecord(khata, materials, material, {
        ...(!material && { level: 100, color: '' }),
        name,
        kind,
        width,
        unit: fixedUnits[kind] ?? (typed.unit.trim() || 'pcs'),
        opening: numberIn(typed.opening),
        alert: typed.alert === '' && kind === 'ink' ? usualInkAlert : numberIn(typed.alert),
      })
    },
    onDelete:
      material &&
      (() =>
        deleteRecord(khata, materials, material.uid, {
          title: 'Material delete?',
          text: `"${name}" stock list se hat jaye ga.`,
        })),
  })
}

const directions = [
  { value: true, label: 'Maal aaya (+)' },
  { value: false, label: 'Kam hua (−)' },
]

/**
 * Records goods coming in or going out. A given material is preselected and the cursor starts at
 * the quantity; without one it starts at the material list.
 */
export async function addStockEntry(khata: PrintKhata, material?: PrintMaterial): Promise<void> {
  const offered = materialChoices(khata)
  // The form starts on the first offered material when none is given, so an empty list has to end
  // here. A shop that has nothing but inks gets the notice too, as inks are not offered.
  if (offered.length === 0) return notice('Pehle material add karein', true)
  await openForm({
    title: 'Maal add / kam',
    width: 460,
    values: { isIn: true, stock: material?.uid ?? offered[0].value, qty: '', cost: '', note: '' },
    fields(form) {
      const { isIn, stock } = form.values
      // Looked up again for the material now selected, so the quantity label follows the dropdown.
      // The quantity field keeps no minus sign: typing "-5" switches the direction to out and
      // leaves "5", so the direction alone carries the sign.
      const chosen = khata.get(materials, stock)
      return (
        <>
          <Chips label="Aaya ya kam hua" choices={directions} value={isIn} onChange={(isIn) => form.set({ isIn })} />
          <Dropdown
            label="Material"
            choices={offered}
            autoFocus={!material}
            value={stock}
            onChange={(stock) => form.set({ stock })}
          />
          <Panes stackBelow={0}>
            <NumberField
              label={chosen?.kind === 'count' ? `Tadaad (${chosen.unit})` : 'Feet'}
              required
              autoFocus={!!material}
              allowNegative
              value={form.values.qty}
              onChange={(qty) => form.set(qty.startsWith('-') ? { isIn: false, qty: qty.slice(1) } : { qty })}
            />
            {isIn && <NumberField label="Kul qeemat (optional)" {...bound(form, 'cost')} />}
          </Panes>
          <TextField label="Note (supplier / wajah)" {...bound(form, 'note')} />
        </>
      )
    },
    save({ isIn, stock, ...typed }) {
      const qty = numberIn(typed.qty)
      if (qty <= 0) return 'Tadaad likhein'
      // The material may have been deleted while the form stood open, and a move must not be saved
      // for a record that is gone.
      if (!khata.get(materials, stock)) return deletedMeanwhile
      // The sign is put on here: 5 going out is saved as -5. Its cost is set to 0 even if a price
      // was typed before the direction was switched, because that field is then hidden. The
      // posting of stockMoves counts positive quantities alone as stock in.
      const amounts = isIn ? { qty, cost: numberIn(typed.cost) } : { qty: -qty, cost: 0 }
      return saveRecord(khata, stockMoves, undefined, { stock, ...amounts, date: Date.now(), note: typed.note.trim() })
    },
  })
}

/**
 * Sets the level of an ink as judged by eye. The form's values hold the level and nothing else, so
 * that is all its save passes on.
 */
export async function setInkLevel(khata: PrintKhata, ink: PrintMaterial): Promise<void> {
  let wantsEdit = false
  await openForm({
    title: `${ink.name} ink kitni hai?`,
    width: 420,
    values: { level: ink.level },
    fields: ({ values: { level }, set }) => (
      <>
        <Text size="figure" align="center">
          {Math.round(level)}%
        </Text>
        <Slider label={ink.name} colour={ink.color} value={level} onChange={(level) => set({ level })} />
        <Button icon="drop" label="Nayi bhar di (100%)" wide enter="skip" onPress={() => set({ level: 100 })} />
      </>
    ),
    save: (values) => saveRecord(khata, materials, ink, values),
    otherSave: {
      label: 'Edit',
      // Takes the place of the normal save, so a slider position that was moved but not saved is
      // not written. It just sets the flag that is read after the form has ended.
      save() {
        wantsEdit = true
        return undefined
      },
    },
  })
  // Waits for openForm to finish first, so the two forms follow one another instead of lying on
  // top of each other.
  if (wantsEdit) await editMaterial(khata, ink)
}
