/*
 * Builds the sample agency in one transaction, after checking that there is no pilgrim or group
 * yet. Partners come first because every later step needs their ids, and the opening capital
 * follows before any trade.
 */
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { addDays } from '../access/dates.ts'
import { addActivity, openBatch } from '../posting/batch.ts'
import { type Demo, demoAgencyName, mayLoadDemoData } from './demo.ts'
import { addBookings, addInvoices, addSeatBlock } from './demoDocuments.ts'
import { addOfficeWork, addPartners, openBooks } from './demoOffice.ts'
import { addCounterSales, addTickets } from './demoSales.ts'
import { addGroups, addPackages } from './demoUmrah.ts'

/** Some weeks of a sample agency, entered through the operations that a clerk uses. The settings stay as they are. */
function loadTourDemoData(tx: Tx): void {
  const batch = openBatch(tx, 'owner')
  if (!mayLoadDemoData(tx)) refuse('Demo data sirf tab banta hai jab koi mutamer ya group na ho.')
  // All sample dates count from the batch's today, so the demo looks recent whenever it is loaded.
  const demo: Demo = { tx, day: (offset) => addDays(batch.today, offset), ...addPartners(tx) }
  openBooks(demo)
  const sales = [addGroups, addTickets, addInvoices, addBookings, addSeatBlock, addCounterSales]
  for (const add of [addPackages, ...sales, addOfficeWork]) add(demo)
  addActivity(batch, 'demo_data', demoAgencyName)
}

export const demoOperations = { writes: { loadTourDemoData } }
