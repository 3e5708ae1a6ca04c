import {
  type DataMap,
  looseDecimal,
  looseInteger,
  looseText,
  oneOf,
  readFields,
  type ValuesOf,
} from '#core/database/field.ts'
import { isByArea, type PrintRate, type PrintUnit, unitField, unitLabel } from '../rates/rate.ts'
import { shortNumberText } from '../records.ts'

export const sizeUnitField = oneOf('ft', 'in', 'cm')
export type SizeUnit = ReturnType<typeof sizeUnitField.read>

export const sizeUnitNames: Record<SizeUnit, string> = { ft: 'ft', in: 'inch', cm: 'cm' }
const unitsPerFoot: Record<SizeUnit, number> = { ft: 1, in: 12, cm: 30.48 }

/** A line copies all it needs of its rate, so that later changes of the rate list leave old bills alone. */
export const lineFields = {
  rate: looseText(),
  name: looseText(),
  cat: looseText('Other'),
  unit: unitField,
  pack: looseInteger(),
  l: looseDecimal(),
  w: looseDecimal(),
  su: sizeUnitField,
  qty: looseDecimal(1),
  price: looseDecimal(),
  cost: looseDecimal(),
  stock: looseText(),
  use: looseDecimal(1),
  note: looseText(),
}

export type PrintOrderLine = ValuesOf<typeof lineFields> & { id?: string }

export const newLine = (values: Partial<PrintOrderLine>): PrintOrderLine => readFields(lineFields, values)

/** Whoever charges by the square inch measures in inches, whatever the shop's usual unit is. */
export const sizeUnitFor = (unit: PrintUnit, usual: SizeUnit): SizeUnit => (unit === 'sqin' ? 'in' : usual)

export const lineOfRate = (rate: PrintRate, usual: SizeUnit): PrintOrderLine =>
  newLine({ ...rate, rate: rate.uid, price: rate.rate, su: sizeUnitFor(rate.unit, usual) })

/** The line as it is stored: without the keys that say nothing. */
export function storedLine({ pack, l, w, stock, use, note, ...line }: PrintOrderLine): DataMap {
  return {
    ...line,
    name: line.name.trim(),
    ...(pack > 0 && { pack }),
    ...(l > 0 && { l }),
    ...(w > 0 && { w }),
    ...(stock && { stock }),
    ...(use !== 1 && { use }),
    ...(note.trim() && { note: note.trim() }),
  }
}

export const hasSize = ({ l, w }: PrintOrderLine): boolean => l > 0 && w > 0

const sqFtPerPiece = (line: PrintOrderLine) => (hasSize(line) ? (line.l * line.w) / unitsPerFoot[line.su] ** 2 : 0)

export const sqInchesPerSqFt = 144

/** In square inches for a line that is charged by them, else in square feet. */
const areaPerPiece = (line: PrintOrderLine): number => sqFtPerPiece(line) * (line.unit === 'sqin' ? sqInchesPerSqFt : 1)

/** Square feet of all pieces, however the line is charged. */
export const lineSqFt = (line: PrintOrderLine): number => sqFtPerPiece(line) * line.qty

const chargedUnits = (line: PrintOrderLine) => (isByArea(line.unit) ? areaPerPiece(line) : 1) * line.qty

export const lineAmount = (line: PrintOrderLine): number => chargedUnits(line) * line.price
export const lineCost = (line: PrintOrderLine): number => chargedUnits(line) * line.cost

/** "10 x 3", without the unit. */
export const sidesText = (line: PrintOrderLine, between = ' x '): string =>
  hasSize(line) ? shortNumberText(line.l) + between + shortNumberText(line.w) : ''

export const sizeText = (line: PrintOrderLine): string =>
  hasSize(line) ? `${sidesText(line)} ${sizeUnitNames[line.su]}` : ''

export const isPacked = ({ unit, pack }: PrintOrderLine) => unit === 'pack' && pack > 0

/** Cards come by the thousand: two packs are 2,000. */
export const piecesText = (line: PrintOrderLine): string =>
  shortNumberText(isPacked(line) ? line.qty * line.pack : line.qty)

/** The area of one piece, or the pieces in the line's packs. */
export function measureText(line: PrintOrderLine): string {
  if (isByArea(line.unit)) return hasSize(line) ? `${shortNumberText(areaPerPiece(line))} ${unitLabel(line)}` : ''
  return isPacked(line) ? `${piecesText(line)} pcs` : ''
}
