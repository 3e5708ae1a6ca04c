/*
 * Defines the stored form of a table and the four writes on tables and sections. Each write first
 * asks staffAtCounter for the 'tables' permission and then works inside the given transaction. A
 * table gets its place here when it is added or changes section, so callers need not know the
 * layout.
 */
import { type DocOf, docFamily } from '#core/database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, liveDocs, removeDoc } from '#core/database/documents/familyDocs.ts'
import { talliesOf } from '#core/database/documents/tallies.ts'
import { looseDecimal, looseInteger, looseText, oneOf, within } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { openOrdersBook, restaurantOrders } from '../orders/order.ts'
import { restaurantSettings, restaurantSettingsOf } from '../settings/settings.ts'
import { staffAtCounter } from '../staff/staffUser.ts'

/**
 * Names are sorted with numbers read as numbers, so T-2 comes before T-10.
 */
export const diningTables = docFamily(
  'qd_cfg',
  'table_',
  {
    name: looseText('Table'),
    section: looseText('Indoor'),
    seats: within(1, 40, looseInteger(4)),
    shape: oneOf('square', 'round', 'long'),
    /** the place on the floor plan, as parts of its free width and height */
    x: within(0, 1, looseDecimal()),
    y: within(0, 1, looseDecimal()),
  },
  { tag: 'table', order: (a, b) => a.name.localeCompare(b.name, 'en', { numeric: true }) },
)

export type DiningTable = DocOf<typeof diningTables>

export const tableGone = 'Yeh table delete ho chuka hai'

/** Five in a row, and further tables between them. */
const places = [0, 0.5].flatMap((aside) =>
  [0, 1, 2, 3].flatMap((row) =>
    [0, 1, 2, 3, 4].map((column) => ({
      x: Math.min(0.05 + (column + aside) * 0.22, 1),
      y: Math.min(0.08 + (row + aside) * 0.3, 1),
    })),
  ),
)

/** The next place of a section at which no other table is hidden. */
function placeIn(tx: Tx, section: string): Pick<DiningTable, 'x' | 'y'> {
  const tables = liveDocs(tx, diningTables).filter((table) => table.section === section)
  // Two tables overlap only when they are close in both directions. Places (0.05, 0.08) and (0.16,
  // 0.23) differ by 0.11 and 0.15, so both can be used.
  const hides = (place: Pick<DiningTable, 'x' | 'y'>) =>
    tables.some(({ x, y }) => Math.abs(x - place.x) < 0.1 && Math.abs(y - place.y) < 0.14)
  // The search starts at the place numbered by the count, then goes through the whole list again:
  // with 3 tables it tries the fourth place first. The second pass finds gaps left by deleted or
  // moved tables, and covers a section with more tables than the 40 places.
  const next = places.slice(tables.length).concat(places)
  // When every place is covered, the table is still added and overlaps another one; it can be
  // dragged away afterwards.
  return next.find((place) => !hides(place)) ?? next[0]
}

function addTable(tx: Tx, uid: string, table: Pick<DiningTable, 'name' | 'section' | 'seats' | 'shape'>): void {
  staffAtCounter(tx, 'tables')
  // The place is found in the same transaction that creates the table, so it takes the tables
  // already stored into account.
  createDoc(tx, diningTables, { ...table, ...placeIn(tx, table.section) }, uid)
}

function changeTable(tx: Tx, uid: string, changes: Partial<DiningTable>): void {
  staffAtCounter(tx, 'tables')
  const { section } = changes
  // Naming the section the table is already in is no move and keeps its place. On a real move the
  // new place is spread last and replaces any x and y in the changes, as the old place may be
  // taken in the other section.
  const moves = section !== undefined && section !== liveDoc(tx, diningTables, uid)?.section
  if (!changeDoc(tx, diningTables, uid, moves ? { ...changes, ...placeIn(tx, section) } : changes)) refuse(tableGone)
}

function deleteTable(tx: Tx, uid: string): void {
  staffAtCounter(tx, 'tables')
  // The open orders are found through the keys of their tallies, and each is looked up to compare
  // its table. Without this check an open bill would point to a table that is gone.
  if ([...talliesOf(tx, openOrdersBook).keys()].some((order) => liveDoc(tx, restaurantOrders, order)?.table === uid))
    refuse('Is table par bill khula hai')
  removeDoc(tx, diningTables, uid)
}

function addTableSection(tx: Tx, name: string): void {
  staffAtCounter(tx, 'tables')
  const { sections } = restaurantSettingsOf(tx)
  // An existing name causes no write. The comparison is exact, so 'roof' and 'Roof' are two
  // sections.
  if (!sections.includes(name)) upsertDoc(tx, restaurantSettings.write({ sections: [...sections, name] }))
}

export const tableOperations = { writes: { addTable, changeTable, deleteTable, addTableSection } }
