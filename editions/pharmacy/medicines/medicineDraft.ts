import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { nameOrBarcode } from '#core/products/nameOrBarcode.ts'
import { numberFieldText, numberIn, wholeIn } from '#kit/formats/typedNumber.ts'
import { comesInStrips, formInName, type Medicine } from './medicine.ts'

/** Distributors count bottles and tubes one by one. */
const usualBox = (form: string) => (comesInStrips(form) ? 10 : 1)

/** A medicine as its form holds it; a new one begins with the name or barcode that was searched for. */
export function medicineDraft(medicine: Medicine | undefined, searched = '') {
  const { name = '', barcode = '' } = medicine ?? nameOrBarcode(searched)
  const { formula = '', company = '', rack = '', form = formInName(name), dist = '' } = medicine ?? {}
  const { perPatta = 10, perDabba = usualBox(form), minStock = 0, schedule = false, narcotic = false } = medicine ?? {}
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

/** A new medicine's box follows its form until another size is typed. */
export const withForm = ({ form: before, perDabba }: MedicineDraft, form: string): Partial<MedicineDraft> => ({
  form,
  ...(perDabba === String(usualBox(before)) && { perDabba: String(usualBox(form)) }),
})

/** A new medicine's form follows its name until another one is chosen. */
export const withName = (draft: MedicineDraft, name: string): Partial<MedicineDraft> => ({
  name,
  ...(draft.form === formInName(draft.name) && withForm(draft, formInName(name))),
})

const packOf = (text: string) => wholeIn(text, 1, 1, 1000)

export function medicineOf(draft: MedicineDraft) {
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
