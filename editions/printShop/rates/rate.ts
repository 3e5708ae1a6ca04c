import { type DocOf, docFamily } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, oneOf, strictFlag } from '#core/database/field.ts'
import { shortNumberText } from '../records.ts'

export const unitField = oneOf('piece', 'sqft', 'sqin', 'pack', 'fixed')
export type PrintUnit = ReturnType<typeof unitField.read>

export const rates = docFamily(
  'xk_cfg',
  'rate_',
  {
    name: looseText(),
    cat: looseText('Other'),
    unit: unitField,
    pack: looseInteger(),
    rate: looseDecimal(),
    cost: looseDecimal(),
    stock: looseText(),
    use: looseDecimal(1),
    active: strictFlag(true),
  },
  { tag: 'rate', order: (a, b) => categoryPlace(a.cat) - categoryPlace(b.cat) || a.name.localeCompare(b.name) },
)

export type PrintRate = DocOf<typeof rates>

export const unitNames: Record<PrintUnit, string> = {
  sqft: 'Per sq ft (lambai x chaurai)',
  sqin: 'Per sq inch (lambai x chaurai)',
  piece: 'Per piece',
  pack: 'Per pack (cards, letterhead)',
  fixed: 'Fixed (ek hi raqam)',
}

export const isByArea = (unit: PrintUnit): boolean => unit === 'sqft' || unit === 'sqin'

/** The unit as it stands after a rate: "sq ft", "1000 pcs". */
export function unitLabel({ unit, pack }: Pick<PrintRate, 'unit' | 'pack'>): string {
  if (unit === 'pack') return pack > 0 ? `${pack} pcs` : 'pack'
  return { sqft: 'sq ft', sqin: 'sq in', piece: 'pc', fixed: 'kaam' }[unit]
}

/** "65 / sq ft"; a fixed charge stands alone. */
export const priceLabel = (charged: Pick<PrintRate, 'unit' | 'pack'>, price: number): string =>
  shortNumberText(price) + (charged.unit === 'fixed' ? '' : ` / ${unitLabel(charged)}`)

/** The markup on the cost. */
export const marginPct = ({ rate, cost }: PrintRate): number => (cost > 0 ? ((rate - cost) / cost) * 100 : 0)

const categoryIcons = new Map([
  ['Flex', 'flex'],
  ['Sticker', 'sticker'],
  ['Printing', 'printer'],
  ['Heat Press', 'shirt'],
  ['Design', 'design'],
])

export const usualCategories = [...categoryIcons.keys(), 'Other']
/** The usual categories in their order, and a shop's own after them. */
function categoryPlace(category: string): number {
  const place = usualCategories.indexOf(category)
  return place < 0 ? usualCategories.length : place
}

export const categoryIcon = (category: string): string => categoryIcons.get(category) ?? 'sheets'
export const categoriesOf = (list: readonly PrintRate[]): string[] => [...new Set(list.map(({ cat }) => cat))]

/** The unit as it stands after a quantity: the "x 1000 pcs" of "2 x 1000 pcs". */
export const countedUnit = (charged: Pick<PrintRate, 'unit' | 'pack'>): string =>
  (charged.unit === 'pack' && charged.pack > 0 ? 'x ' : '') + unitLabel(charged)
