import { looseDecimal, looseText } from '#core/database/field.ts'
import type { Category } from '#editions/shopTemplate/BooksKind.ts'
import { allUnits, type StockItem } from '#editions/shopTemplate/items/item.ts'

export const itemFields = { cat: looseText('hardware'), base: looseText('piece'), thekedar: looseDecimal() }

export const hardwareCategories: readonly Category[] = [
  { key: 'cement', label: 'Cement / Bajri', icon: 'cement', tone: 'orange', base: 'bori' },
  { key: 'sariya', label: 'Sariya / Steel', icon: 'steel', tone: 'indigo', base: 'kg', units: [{ n: 'ton', f: 1000 }] },
  {
    key: 'paint',
    label: 'Paint / Putty',
    icon: 'paint',
    tone: 'pink',
    base: 'litre',
    units: [
      { n: 'gallon', f: 4 },
      { n: 'drum', f: 16 },
    ],
  },
  { key: 'pipe', label: 'Pipe / Fitting', icon: 'pipe', tone: 'cyan', base: 'ft', units: [{ n: 'length', f: 13 }] },
  { key: 'sanitary', label: 'Sanitary', icon: 'sanitary', tone: 'blue', base: 'piece' },
  { key: 'electric', label: 'Electric / Wiring', icon: 'mistri', tone: 'amber', base: 'piece' },
  { key: 'tiles', label: 'Tiles / Marble', icon: 'tiles', tone: 'teal', base: 'box' },
  { key: 'hardware', label: 'Hardware', icon: 'hardware', tone: 'violet', base: 'piece', units: [{ n: 'dzn', f: 12 }] },
  { key: 'tools', label: 'Tools / Auzaar', icon: 'tools', tone: 'green', base: 'piece' },
  { key: 'other', label: 'Other', icon: 'bricks', tone: 'slate', base: 'piece' },
]

/** "PVC Pipe 4 inch": on stored lines, in tables and in exports. */
export const nameWithSize = ({ name, size }: StockItem): string =>
  size && !name.includes(size) ? `${name} ${size}` : name

/** The first unit with a retail rate of its own, such as the bori of cement that is counted in kg; else the base unit. */
export const sellingUnit = (item: StockItem): string => allUnits(item).find((unit) => unit.r)?.n ?? item.base
