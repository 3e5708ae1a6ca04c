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

/** A new table goes to the next place of its section: five in a row. */
function addTable(tx: Tx, uid: string, table: Pick<DiningTable, 'name' | 'section' | 'seats' | 'shape'>): void {
  staffAtCounter(tx, 'tables')
  const count = liveDocs(tx, diningTables).filter(({ section }) => section === table.section).length
  const place = { x: 0.05 + (count % 5) * 0.22, y: Math.min(0.08 + Math.floor(count / 5) * 0.3, 1) }
  createDoc(tx, diningTables, { ...table, ...place }, uid)
}

function changeTable(tx: Tx, uid: string, changes: Partial<DiningTable>): void {
  staffAtCounter(tx, 'tables')
  if (!changeDoc(tx, diningTables, uid, changes)) refuse(tableGone)
}

function deleteTable(tx: Tx, uid: string): void {
  staffAtCounter(tx, 'tables')
  if ([...talliesOf(tx, openOrdersBook).keys()].some((order) => liveDoc(tx, restaurantOrders, order)?.table === uid))
    refuse('Is table par bill khula hai')
  removeDoc(tx, diningTables, uid)
}

function addTableSection(tx: Tx, name: string): void {
  staffAtCounter(tx, 'tables')
  const { sections } = restaurantSettingsOf(tx)
  if (!sections.includes(name)) upsertDoc(tx, restaurantSettings.write({ sections: [...sections, name] }))
}

export const tableOperations = { writes: { addTable, changeTable, deleteTable, addTableSection } }
