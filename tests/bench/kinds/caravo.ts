/*
 * Builds a tour operator's books in a test agency, round by round, and then copies its documents
 * into the shop to be measured. Each round moves the agency's clock forward and does its payments
 * and sales in one transaction. The sales loops share one source of names, parties and suppliers.
 * The counts and amounts in these loops also decide several texts that the menu waits for, so a
 * change in one needs a look at the other.
 */
import type { Page } from 'playwright-core'
import type { Tx } from '#core/database/Tx.ts'
import { saveExpense } from '#editions/tourOperator/accounts/expenses/operations.ts'
import { tourOperatorData } from '#editions/tourOperator/data.ts'
import { paySupplier } from '#editions/tourOperator/khata/suppliers/operations.ts'
import { parties } from '#editions/tourOperator/parties/party.ts'
import { accounts } from '#editions/tourOperator/posting/accounts.ts'
import { stampRecord } from '#editions/tourOperator/posting/batch.ts'
import { agencyCollections } from '#editions/tourOperator/shell/settings/backupOperations.ts'
import { testAgency } from '#editions/tourOperator/testAgency.ts'
import { receiveGroupPayment, saveGroup } from '#editions/tourOperator/travel/groups/operations.ts'
import { documentOperations } from '#editions/tourOperator/travel/lineDocuments/operations.ts'
import { pricedLine } from '#editions/tourOperator/travel/lineDocuments/testLines.ts'
import { saveMutamer } from '#editions/tourOperator/travel/pilgrims/operations.ts'
import { ticketOperations } from '#editions/tourOperator/travel/tickets/operations.ts'
import { receiveTicketPayment } from '#editions/tourOperator/travel/tickets/paymentOperations.ts'
import type { ShopFiller } from '../fiveYearShop.ts'
import type { KindBench } from '../KindBench.ts'

/** A round is some days of work: 100 sales documents, 500 ledger lines and 200 activity entries. */
const size = { rounds: 300, parties: 3_000, agents: 300, suppliers: 20 }
const names = ['Usman', 'Rehman', 'Sajid', 'Akram', 'Imran', 'Wahab', 'Nasreen', 'Farida']

/**
 * What the loops draw from. A name or a party uses up numbers from pick, so one more call changes
 * all that is drawn later; a supplier follows from its offset alone.
 */
interface Chance {
  name(): string
  party(): string
  supplier(offset: number): string
}

/** Of every ten sales, one is left partly unpaid, and one is paid at once. */
const laterPayment = (at: number) => at % 10 > 1

function sellTickets(tx: Tx, round: number, { name, party, supplier }: Chance): void {
  for (let at = 0; at < 48; at++) {
    const journey = { pnr_code: `P${round}X${at}`, airline: 'PIA', source: 'ISB', destination: 'JED' }
    const price = { net_fare: 80_000, taxes: 12_000, markup: 6_000, pay_type: 'Credit', terms: 15 }
    const ticket = { passenger_name: name(), client_id: party(), supplier_id: supplier(at), ...journey, ...price }
    // A ticket sells for 80,000 + 12,000 + 6,000 = 98,000. Where at ends in 1, all of it is paid
    // here; otherwise 40,000 is, and the later 58,000 settles the rest. Where at ends in 0,
    // nothing follows: five tickets a round, or the 1500 credit tickets in the menu after 300
    // rounds.
    const id = ticketOperations.writes.saveTicket(tx, ticket, '', at % 10 === 1 ? 98_000 : 40_000)
    if (laterPayment(at)) receiveTicketPayment(tx, id, { amount: 58_000 })
  }
}

function sellDocuments(tx: Tx, { name, party, supplier }: Chance): void {
  const { saveDocument, receiveDocumentPayment } = documentOperations.writes
  for (let at = 0; at < 50; at++) {
    // With inv_ listed twice, a round has 20 invoices and 10 of each other sort. Over 300 rounds
    // that makes the 6,000 invoices and 3,000 packages whose last numbers the menu waits for.
    const prefix = (['inv_', 'inv_', 'pkv_', 'hbk_', 'vt_'] as const)[at % 5]
    // The first and third line share a supplier, and the second has the next one, so each document
    // owes two suppliers.
    const lines = ['hotel', 'visa', 'transport'].map((cat, line) =>
      pricedLine(cat, 50_000, 44_000, supplier(at + (line % 2))),
    )
    const values = { type: prefix === 'inv_' ? 'general' : '', customer_id: party(), lead_pax: name(), lines }
    // Three lines at 50,000 make 150,000: paid at once where at ends in 1, otherwise 50,000 now
    // and 100,000 later. Where at ends in 0, the 100,000 stays open.
    const id = saveDocument(tx, { prefix, values }, '', {
      amount: at % 10 === 1 ? 150_000 : 50_000,
      account: accounts.cash,
    })
    if (laterPayment(at)) receiveDocumentPayment(tx, id, { amount: 100_000, account: accounts.bank })
  }
}

function sellGroups(tx: Tx, round: number, { name, supplier }: Chance): void {
  for (let at = 0; at < 2; at++) {
    const group = { name: `Karwan ${round}-${at}`, leader: name(), buy_price: 500_000, sale_price: 560_000 }
    // The 200,000 paid here and the 360,000 below add up to the sale price, so no group keeps a
    // balance.
    const group_id = saveGroup(tx, { ...group, supplier_id: supplier(at) }, '', 200_000)
    receiveGroupPayment(tx, group_id, { amount: 360_000 })
    for (const seat of [1, 2]) saveMutamer(tx, { name: name(), passport_no: `AB${round}${at}${seat}`, group_id })
  }
}

function payBills(tx: Tx, round: number, { supplier }: Chance): void {
  // Ten of the 20 suppliers are paid in each round, in turn: round 1 reaches 10 to 19, round 2
  // reaches 0 to 9.
  for (let at = 0; at < 10; at++)
    paySupplier(tx, supplier(round * 10 + at), { amount: 1_100_000, mode: 'Bank Transfer' })
  for (let at = 0; at < 6; at++) saveExpense(tx, { category: 'Marketing', title: 'Banners', amount: 9_000 })
}

/** The books are written by the agency's own operations, so every record has the lines that belong to it. */
function fill({ add, pick, timeOf }: ShopFiller): void {
  const agency = testAgency()
  // The clock is set back five years before the first record, so that suppliers and parties are
  // older than every sale.
  agency.source.time = timeOf(0, size.rounds)
  const supplierIds = Array.from({ length: size.suppliers }, (_, at) => agency.addSupplier(`Supplier ${at}`))
  const partyIds = agency.inBatch((batch) =>
    Array.from({ length: size.parties }, (_, at) => {
      const party_type = at < size.agents ? 'Agent' : 'Customer'
      return stampRecord(batch, parties, { name: `${party_type} ${at}`, party_type, contact: `0399-${1_000_000 + at}` })
        .uid
    }),
  )
  const chance: Chance = {
    name: () => `${names[pick(names.length)]} Khan`,
    // Half of the draws take an agent, and the other half anyone, agents included. So the 300
    // agents get about 55 percent of these sales, and their accounts grow much longer than a
    // customer's.
    party: () => partyIds[pick(pick(2) ? size.agents : size.parties)],
    supplier: (offset) => supplierIds[offset % size.suppliers],
  }
  for (let round = 1; round <= size.rounds; round++) {
    // A round lies about six days after the one before (1,826 / 300), and round 300 falls on the
    // present.
    agency.source.time = timeOf(round, size.rounds)
    agency.tx((tx) => {
      // Tickets must stay last: the activity log is expected to show the later payment of the
      // final ticket, P300X47, whose 47 does not end in 0 or 1.
      payBills(tx, round, chance)
      sellGroups(tx, round, chance)
      sellDocuments(tx, chance)
      sellTickets(tx, round, chance)
    })
  }
  // Uid and time are copied along, because records refer to each other by uid, and add would
  // otherwise stamp them with the present. Each document needs a family that recognizes it;
  // without one, add fails on undefined.
  for (const collection of agencyCollections)
    for (const doc of agency.tx((tx) => tx.listDocs(collection)))
      add<unknown>(tourOperatorData.families.find((family) => family.has(doc))!, doc.data, doc.updatedAt, doc.uid)
}

const row = (name: string) => (page: Page) => page.locator('aside nav').getByText(name, { exact: true }).last()

/**
 * The name may be a part of the label here, in any case of letters, and the last match is taken.
 */
const button = (name: string) => (page: Page) => page.getByRole('button', { name }).last()

export const bench: KindBench = {
  shop: '30,000 sales documents, 150,000 ledger lines, 3,000 parties, 60,000 activity entries',
  fill,
  mainJob: { button: ['Quick Actions', 'Issue Ticket'], ready: '[data-label="Passenger Name *"]' },
  search: {
    async prepare(page) {
      await row('Flight Tickets')(page).click()
      await page.getByPlaceholder('PNR, ticket no').focus()
    },
    words: ['usman', 'sajid', 'akram'],
    results: 'tbody',
  },
  save: {
    async prepare(page, round) {
      // The first round finds the form already open, as the main job has led to it. Later rounds
      // start from the page that follows a saved ticket, and open it anew.
      if (round > 0) await button('Issue New Ticket')(page).click()
      const typed = { 'Passenger Name': `Haji Saleem ${round}`, 'Purchase Price': '80000', 'Sale Price': '86000' }
      for (const [label, text] of Object.entries(typed)) await page.getByLabel(label).first().fill(text)
      await page.getByLabel('Supplier / Vendor').first().press('Space')
      await page.getByRole('dialog').getByText('Supplier 7', { exact: true }).click()
    },
    press: button('Save Ticket'),
    shows: 'PNR / Ticket',
  },
  menu: {
    'Flight Tickets': { press: row('Flight Tickets'), shows: '1500 credit tickets' },
    'General Invoices': { press: row('General Invoices'), shows: 'GINV-6000' },
    'Tour Groups': { press: row('Tour Groups'), shows: 'Karwan 300-1' },
    'Package Entry': { press: row('Package Entry'), shows: 'PKG-V-3000' },
    Customers: { press: row('Customers'), shows: 'active this month' },
    Payments: { press: row('Payments (RV / PV)'), shows: 'RV-25800' },
    'Financial Ledger': { press: row('Financial Ledger'), shows: 'Unreceived inflows' },
    'Chart of Accounts': { press: row('Chart of Accounts'), shows: ' Records)' },
    'Activity Log': { press: row('Activity Log'), shows: 'P300X47 +58,000' },
    Dashboard: { press: row('Dashboard'), shows: 'din late' },
  },
  report: {
    prepare: (page) => row('Reports')(page).click(),
    // without its first day, the ticket sales report begins with the first ticket
    press: (page) => page.getByRole('button', { name: 'Saaf karein' }).first(),
    shows: 'mein se pehli 500 rows',
  },
}
