import { refusalOf } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import type { Choice } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { type PharmacyStore, pharmacyCalls } from '../kind.ts'
import { formUnitWord, type Medicine, stockText } from '../medicines/medicine.ts'
import type { Correction } from '../medicines/medicineWrites.ts'
import { batchKey, batchName, type MedicineBatch, otherExpiry } from './batches.ts'
import { expiryProblem, expiryText, parseExpiry } from './expiry.ts'
import { batchesOf, medicineStock } from './stock.ts'
import { correctionReasons, stockMoves } from './stockMove.ts'

const modes: Choice<Correction['mode']>[] = [
  { value: 'set', label: 'Asal ginti' },
  { value: 'add', label: '+ Barhayein' },
  { value: 'sub', label: '- Kam karein' },
]

/** Pieces without a number are counted together, of whatever expiry they are. */
const hasManyExpiries = ({ parts = [] }: MedicineBatch) => parts.filter(({ stock }) => stock > 0).length > 1

/** "B12 • Exp 03/2026 • 2 patta" */
export const batchChoices = (medicine: Medicine, batches: readonly MedicineBatch[]): Choice<number>[] =>
  batches.map((batch, value) => {
    const expiry = hasManyExpiries(batch) ? '' : `Exp ${expiryText(batch.exp)}`
    return { value, label: dotted(batchName(batch), expiry, stockText(medicine, batch.stock)) }
  })

/** Counts one batch of a medicine, or adds to it or takes from it. */
export async function openStockAdjust(books: PharmacyStore, medicine: Medicine): Promise<void> {
  const uid = stockMoves.newId()
  const all = batchesOf(books, medicine.uid, true).filter(({ key, stock }) => key || stock !== 0)
  // After some years most batches are long empty.
  const batches = all.toSorted((a, b) => Number(a.stock === 0) - Number(b.stock === 0))
  const choices = [...batchChoices(medicine, batches), { value: batches.length, label: '+ Naya batch' }]
  const piece = formUnitWord(medicine.form)
  await openForm({
    title: `Stock theek — ${medicine.name}`,
    subtitle: `Kul: ${stockText(medicine, medicineStock(books, medicine.uid))}`,
    width: 520,
    values: { at: 0, batch: '', expiry: '', mode: modes[0].value, qty: '', reason: 'theek' },
    fields: (form) => {
      const { at, mode, batch } = form.values
      const stock = (batches[at] ?? batches.find(({ key }) => key === batchKey(batch)))?.stock ?? 0
      const asked =
        mode === 'set' ? `Asal mein kitni ${piece} hain (abhi ${stockText(medicine, stock)})` : `Kitni ${piece}`
      return (
        <>
          <Dropdown label="Batch" choices={choices} {...bound(form, 'at')} />
          {at === batches.length && (
            <Panes stackBelow={300}>
              <TextField label="Naya batch #" capitals isPrivate {...bound(form, 'batch')} />
              <TextField label="Expiry (MM/YYYY)" keys="text" isPrivate {...bound(form, 'expiry')} />
            </Panes>
          )}
          <Segmented label="Tabdeeli" choices={modes} wide {...bound(form, 'mode')} />
          <NumberField whole label={asked} {...bound(form, 'qty')} />
          <Dropdown label="Wajah" choices={correctionReasons} {...bound(form, 'reason')} />
        </>
      )
    },
    async save({ at, batch, expiry, mode, qty, reason }) {
      if (typedNumber(qty) === undefined) return 'Tadaad likhein'
      const known = batches[at]
      const problem = known ? undefined : (expiryProblem(expiry) ?? otherExpiry(batches, batch, parseExpiry(expiry)))
      if (problem) return problem
      const named = known ? { batch: known.text, exp: known.key ? known.exp : 0 } : { batch, exp: parseExpiry(expiry) }
      const correction = { med: medicine.uid, ...named, mode, qty: numberIn(qty), reason }
      return refusalOf(await pharmacyCalls(books).correctStock(uid, correction))
    },
  })
}
