import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { nameOrBarcode } from '#core/products/nameOrBarcode.ts'
import type { Values } from '#editions/shopTemplate/records.ts'
import { numberFieldText, numberIn, wholeIn } from '#kit/formats/typedNumber.ts'
import { comesInStrips, type Medicine } from './medicine.ts'

/** A medicine as its form holds it; a new one begins with the name or barcode that was searched for. */
export function medicineDraft(medicine: Medicine | undefined, searched = '') {
  const { name = '', barcode = '' } = medicine ?? nameOrBarcode(searched)
  const { formula = '', company = '', rack = '', form = 'tab', dist = '' } = medicine ?? {}
  const { perPatta = 10, perDabba = 10, minStock = 0, schedule = false, narcotic = false } = medicine ?? {}
  return {
    name,
    formula,
    company,
    rack,
    form,
    barcode,
    dist,
    schedule,
    narcotic,
    perPatta: String(perPatta),
    perDabba: String(perDabba),
    tp: numberFieldText(medicine?.tp),
    rate: numberFieldText(medicine?.rate),
    /** in strips, where it has any */
    minimum: numberFieldText(roundTo3Decimals(minStock / perPatta)),
    batch: '',
    expiry: '',
    opening: '',
  }
}

export type MedicineDraft = ReturnType<typeof medicineDraft>

const packOf = (text: string) => wholeIn(text, 1, 1, 1000)

export function medicineOf(draft: MedicineDraft): Omit<Values<Medicine>, 'createdAt'> {
  const { form, dist, schedule, narcotic } = draft
  const perPatta = comesInStrips(form) ? packOf(draft.perPatta) : 1
  return {
    form,
    dist,
    schedule,
    narcotic,
    perPatta,
    name: draft.name.trim(),
    formula: draft.formula.trim(),
    company: draft.company.trim(),
    barcode: draft.barcode.trim(),
    rack: draft.rack.trim().toUpperCase(),
    perDabba: packOf(draft.perDabba),
    rate: numberIn(draft.rate),
    tp: numberIn(draft.tp),
    minStock: Math.round(numberIn(draft.minimum) * perPatta),
  }
}
