import { type Field, listOf, looseDecimal, looseInteger, looseText, type ValuesOf } from '#core/database/field.ts'
import type { Category } from '#editions/shopTemplate/BooksKind.ts'
import { type StockItem, whenPositive } from '#editions/shopTemplate/items/item.ts'

/** A vehicle that a part fits: type, company, model (empty for all of the company), and the years from and to. */
const fitmentFields = { t: looseText('car'), mk: looseText(), md: looseText(), f: whenPositive, to: whenPositive }

export type VehicleFitment = Pick<ValuesOf<typeof fitmentFields>, 't' | 'mk' | 'md'> & { f?: number; to?: number }

export const partFields = {
  cat: looseText('other'),
  base: looseText('pc'),
  partNo: looseText(),
  /** the maker's and other numbers, separated by commas, slashes or semicolons */
  oem: looseText(),
  origin: looseText(),
  fits: listOf(fitmentFields) as Field<VehicleFitment[]>,
  /** in months */
  warranty: looseInteger(),
  mechanic: looseDecimal(),
  dealer: looseDecimal(),
}

export type Part = StockItem & ValuesOf<typeof partFields>

export const partCategories: readonly Category[] = [
  { key: 'engine', label: 'Engine', icon: 'engine', tone: 'kind', base: 'pc' },
  { key: 'brake', label: 'Brake', icon: 'brake', tone: 'red', base: 'set' },
  { key: 'suspension', label: 'Suspension / Steering', icon: 'suspension', tone: 'violet', base: 'pc' },
  { key: 'electrical', label: 'Electrical', icon: 'mistri', tone: 'cyan', base: 'pc', units: [{ n: 'box', f: 10 }] },
  { key: 'filter', label: 'Filter', icon: 'filter', tone: 'amber', base: 'pc', units: [{ n: 'dzn', f: 12 }] },
  { key: 'oil', label: 'Oil / Lubricant', icon: 'drop', tone: 'teal', base: 'can', units: [{ n: 'ctn', f: 6 }] },
  { key: 'body', label: 'Body / Light', icon: 'autoparts', tone: 'blue', base: 'pc' },
  { key: 'tyre', label: 'Tyre / Battery', icon: 'battery', tone: 'neutral', base: 'pc' },
  { key: 'bike', label: 'Bike parts', icon: 'bike', tone: 'pink', base: 'pc' },
  { key: 'other', label: 'Other', icon: 'parts', tone: 'slate', base: 'pc' },
]

export const oemNumbers = (part: Part): string[] =>
  part.oem
    .split(/[,/;]/)
    .map((number) => number.trim())
    .filter(Boolean)

export const primaryPartNo = (part: Part): string => part.partNo || (oemNumbers(part)[0] ?? '')

/** "2014-20", "1998-2004", "2014+", "tak 2020", or nothing. */
function yearLabel({ f: from, to }: VehicleFitment): string {
  if (!from) return to ? `tak ${to}` : ''
  if (!to) return `${from}+`
  if (from === to) return `${from}`
  return `${from}-${Math.floor(from / 100) === Math.floor(to / 100) ? String(to).slice(-2) : to}`
}

const shortLabel = (fit: VehicleFitment): string => `${fit.md || fit.mk} ${yearLabel(fit)}`.trim()

export const fullLabel = (fit: VehicleFitment): string => [fit.mk, fit.md, yearLabel(fit)].filter(Boolean).join(' ')

/** The first three vehicles, and how many more there are. */
export const fitsSummary = ({ fits }: Part): string =>
  fits.slice(0, 3).map(shortLabel).join(', ') + (fits.length > 3 ? ` +${fits.length - 3}` : '')
