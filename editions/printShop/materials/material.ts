import { type DocOf, docFamily, newestFirst, oldestFirst } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, oneOf } from '#core/database/field.ts'
import { shortNumberText } from '../records.ts'

export const materials = docFamily(
  'xk_cfg',
  'stk_',
  {
    name: looseText(),
    kind: oneOf('count', 'roll', 'ink'),
    /** of a roll, in feet */
    width: looseDecimal(),
    unit: looseText('pcs'),
    opening: looseDecimal(),
    alert: looseDecimal(),
    /** of an ink, in percent */
    level: looseDecimal(100),
    color: looseText(),
    createdAt: looseInteger(),
  },
  {
    tag: 'stk',
    time: 'createdAt',
    keptOnRestore: ['opening', 'level'],
    order: oldestFirst('createdAt'),
  },
)

export type PrintMaterial = DocOf<typeof materials>

export const usualInkAlert = 20

/** Tallies by material. Orders post both square feet and units, since only the material knows which of them it loses. */
export const materialBooks = { sqFt: 'xk.sqft', units: 'xk.units', moved: 'xk.moved', stockIn: 'xk.stockIn' }

export const stockMoves = docFamily(
  'xk_log',
  'mov_',
  { stock: looseText(), qty: looseDecimal(), cost: looseDecimal(), date: looseInteger(), note: looseText() },
  {
    tag: 'mov',
    load: 'history',
    onRestore: 'keep',
    order: newestFirst('date'),
    post({ stock, qty }, post) {
      post(materialBooks.moved, stock, qty)
      if (qty > 0) post(materialBooks.stockIn, stock, qty)
    },
  },
)

/** What work of so many square feet and counted units takes of a material. An ink is set by eye. */
export function materialUse({ kind, width }: PrintMaterial, sqFt: number, units: number): number {
  if (kind === 'roll') return width > 0 ? sqFt / width : sqFt
  return kind === 'ink' ? 0 : units
}

export const materialAmount = ({ unit }: PrintMaterial, amount: number): string => `${shortNumberText(amount)} ${unit}`
