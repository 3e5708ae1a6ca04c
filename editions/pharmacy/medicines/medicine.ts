import { alphabetical, type DocOf } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, strictFlag, within } from '#core/database/field.ts'
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { booksFamily } from '#editions/shopTemplate/records.ts'

/** How many smaller units a larger one holds. */
export const packSize = within(1, Infinity, looseInteger())

/** Prices, stock and the minimum count in pieces: one tablet, or one bottle, tube, vial or sachet. */
const medicineFields = {
  name: looseText(),
  /** the salt with its strength; medicines of one formula can replace each other */
  formula: looseText(),
  company: looseText(),
  form: looseText('tab'),
  rack: looseText(),
  /** pieces in one strip, and strips in one box */
  perPatta: packSize,
  perDabba: packSize,
  /** the retail price and the trade price */
  rate: looseDecimal(),
  tp: looseDecimal(),
  minStock: looseInteger(),
  schedule: strictFlag(),
  narcotic: strictFlag(),
  barcode: looseText(),
  /** its usual distributor */
  dist: looseText(),
  createdAt: looseInteger(),
}

export const medicines = booksFamily('md_cfg', 'med_', [medicineFields, {}], {
  tag: 'med',
  lookups: ['barcode'],
  order: alphabetical('name'),
})

export type Medicine = DocOf<typeof medicines>
export type Packing = Pick<Medicine, 'form' | 'perPatta' | 'perDabba'>

export const dosageForms = [
  { value: 'tab', label: 'Tablet', piece: 'goli' },
  { value: 'cap', label: 'Capsule', piece: 'goli' },
  { value: 'syrup', label: 'Syrup', piece: 'bottle' },
  { value: 'inj', label: 'Injection', piece: 'vial' },
  { value: 'drops', label: 'Drops', piece: 'bottle' },
  { value: 'cream', label: 'Cream / Gel', piece: 'tube' },
  { value: 'inhaler', label: 'Inhaler', piece: 'inhaler' },
  { value: 'sachet', label: 'Sachet', piece: 'sachet' },
  { value: 'other', label: 'Other', piece: 'piece' },
]

const formOf = (form: string) => dosageForms.find(({ value }) => value === form) ?? dosageForms.at(-1)!

export const dosageFormLabel = (form: string): string => formOf(form).label

export const formUnitWord = (form: string): string => formOf(form).piece

export const comesInStrips = (form: string): boolean => form === 'tab' || form === 'cap'

export const needsPrescription = ({ schedule, narcotic }: Medicine): boolean => schedule || narcotic

/** The pieces in one `goli`, `patta` or `dabba`. */
export function unitFactor({ perPatta, perDabba }: Packing, unit: string): number {
  if (unit === 'dabba') return perPatta * perDabba
  return unit === 'patta' ? perPatta : 1
}

/** Smallest first. Without `loose` no strip is broken. */
export function saleUnits({ perPatta, perDabba }: Packing, loose = true): string[] {
  const units = [(loose || perPatta === 1) && 'goli', perPatta > 1 && 'patta', perPatta * perDabba > 1 && 'dabba']
  return units.filter((unit) => unit !== false)
}

/** A unit as it is shown: the `goli` of a syrup is a bottle. */
export const unitWord = (medicine: Packing | undefined, unit: string): string =>
  medicine && unit === 'goli' ? formUnitWord(medicine.form) : unit

export function unitChoice(medicine: Packing, unit: string): { value: string; label: string } {
  const word = unitWord(medicine, unit)
  return { value: unit, label: word.charAt(0).toUpperCase() + word.slice(1) }
}

/** "2 dabba 3 patta 4 goli"; the plain number for a medicine that has been deleted. */
export function stockText(medicine: Packing | undefined, pieces: number): string {
  if (!medicine || pieces === 0) return String(pieces)
  if (pieces < 0) return piecesText(medicine, pieces)
  const parts: string[] = []
  let rest = pieces
  const size = (unit: string) => unitFactor(medicine, unit)
  // what is in boxes of a single strip is counted in strips
  for (const unit of saleUnits(medicine).sort((a, b) => size(b) - size(a))) {
    if (rest < size(unit)) continue
    parts.push(`${amountText(Math.trunc(rest / size(unit)))} ${unitWord(medicine, unit)}`)
    rest %= size(unit)
  }
  return parts.join(' ')
}

/** "234 goli" */
export const piecesText = ({ form }: Packing, pieces: number): string => `${amountText(pieces)} ${formUnitWord(form)}`

/** "1 Dabba = 10 Patte = 100 Goli" */
export function packingText(medicine: Packing): string {
  const { perPatta, perDabba } = medicine
  const pieces = `${perPatta * perDabba} ${unitChoice(medicine, 'goli').label}`
  if (perPatta * perDabba === 1) return pieces
  return perPatta > 1 ? `1 Dabba = ${perDabba} Patte = ${pieces}` : `1 Dabba = ${pieces}`
}

/** "Paracetamol 500mg • Noor Pharma • Rack A-2" */
export const medicineDetail = ({ formula, company, rack }: Medicine): string =>
  dotted(formula, company, rack && `Rack ${rack}`)

/** "Profit 20.0%", of the retail price. */
export const profitText = (rate: number, tp: number): string =>
  `Profit ${amountText(rate > 0 ? ((rate - tp) / rate) * 100 : 0, 1)}%`
