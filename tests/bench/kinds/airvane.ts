/*
 * Fills a ticket agency's shop with parties, tickets, payments and log entries, and tells the
 * benchmark which pages to open and which texts to wait for. The documents are stored directly, so
 * links and amounts agree only as far as the loops make them. Parties come first, because tickets
 * and payments refer to their uids.
 */
import type { Page } from 'playwright-core'
import { activities } from '#editions/ticketAgency/activity/activity.ts'
import { parties } from '#editions/ticketAgency/parties/party.ts'
import { payments } from '#editions/ticketAgency/payments/payment.ts'
import { tickets } from '#editions/ticketAgency/tickets/ticket.ts'
import type { ShopFiller } from '../fiveYearShop.ts'
import type { KindBench } from '../KindBench.ts'

/**
 * The menu waits for RV-29999 and P100000, which come from these sizes, and the heading repeats
 * them as text. Change them together.
 */
const size = { tickets: 40_000, payments: 30_000, parties: 2_000, suppliers: 20, log: 100_000 }
const names = ['Usman', 'Rehman', 'Sajid', 'Akram', 'Imran', 'Wahab', 'Nasreen', 'Farida']
const places = ['Dubai (DXB)', 'Jeddah (JED)', 'Doha (DOH)', 'Riyadh (RUH)', 'Muscat (MCT)']

function fill({ add, pick, timeOf }: ShopFiller): void {
  // The position decides the type: 0 to 19 are suppliers, 20 to 299 agents, the rest customers.
  // The code below finds suppliers by these positions.
  const ids = Array.from({ length: size.parties }, (_, at) => {
    const type = at < size.suppliers ? 'supplier' : at < 300 ? 'agent' : 'customer'
    return add(parties, { type, name: `${type} ${at}`, code: `P-${at}`, phone: `0300-${1_000_000 + at}`, terms: 15 })
  })
  // Skips the suppliers at the front and starts over after 1,980 buyers: number 1 gives position
  // 21, number 1,980 gives position 20.
  const buyer = (number: number) => ids[size.suppliers + (number % (size.parties - size.suppliers))]
  for (let no = 1; no <= size.tickets; no++) {
    const [date, cost] = [timeOf(no, size.tickets), 50_000 + pick(40_000)]
    const pax = `${names[pick(names.length)]} Khan ${no}`
    const journey = {
      pnr: `P${no}`,
      pax,
      airline: 'PIA',
      from: 'Peshawar (PEW)',
      to: places[pick(places.length)],
      travelDate: date,
      passport: `AB${no}`,
    }
    const sale = {
      soldTo: buyer(no),
      supplier: ids[no % size.suppliers],
      cost,
      sell: cost + 4_000,
      received: 40_000,
      payType: 'credit',
      terms: 15,
    } as const
    // Every 25th ticket is refunded, and the division numbers the credit notes without gaps:
    // ticket 25 gets 1, ticket 40,000 gets 1,600. For the others this is false, which spreads to
    // nothing.
    const refund =
      no % 25 === 0 && ({ status: 'refunded', statusAt: date, rfCust: 30_000, rfSup: 30_000, cnNo: no / 25 } as const)
    // The date is passed again as the time of storing; without it, add would stamp the document
    // with the present.
    add(tickets, { ...journey, ...sale, ...refund, no, date, createdAt: date, by: 'Rehmat Ali' }, date)
  }
  for (let no = 1; no <= size.payments; no++) {
    const date = timeOf(no, size.payments)
    // Every fifth payment goes out to a supplier. That includes number 30,000, so the last
    // incoming one is 29,999.
    const values =
      no % 5 === 0
        ? ({ dir: 'out', party: ids[pick(size.suppliers)], amount: 450_000 } as const)
        : ({ dir: 'in', party: buyer(pick(size.tickets)), amount: 56_000 } as const)
    add(payments, { ...values, no, date, createdAt: date, mode: 'Bank' }, date)
  }
  for (let no = 1; no <= size.log; no++) {
    const at = timeOf(no, size.log)
    add(
      activities,
      {
        at,
        user: 'owner',
        userName: 'Rehmat Ali',
        action: 'add',
        kind: 'ticket',
        text: `New ticket P${no} • Usman Khan • Rs 86500`,
        device: 'Web',
      },
      at,
    )
  }
}

const row = (name: string) => (page: Page) => page.locator('nav').getByText(name, { exact: true }).first()
const button = (name: string) => (page: Page) => page.getByRole('button', { name, exact: true }).last()

/**
 * The exact match matters: "supplier 1" is also how "supplier 10" to "supplier 19" begin.
 */
async function choose(page: Page, label: string, name: string): Promise<void> {
  await page.getByLabel(label).click()
  await page.getByRole('dialog').getByText(name, { exact: true }).click()
}

export const bench: KindBench = {
  shop: '40,000 tickets, 30,000 payments, 2,000 parties, 100,000 log entries',
  fill,
  mainJob: { button: 'New Ticket', ready: '[data-label="PNR"]' },
  search: {
    async prepare(page) {
      await row('Tickets')(page).click()
      await page.getByText('Total Tickets').waitFor()
      await page.getByLabel('PNR, passenger, party...').focus()
    },
    words: ['usman', 'sajid', 'akram'],
    results: 'tbody',
  },
  save: {
    async prepare(page, round) {
      await row('New Ticket')(page).click()
      const typed = {
        PNR: `NEW${round}`,
        'Passenger name': 'Haji Saleem',
        To: 'Dubai (DXB)',
        'Air bill (cost)': '80000',
        'Selling price': '86000',
      }
      // The attribute must match as a whole, so "To" does not also find "Sold to".
      for (const [label, text] of Object.entries(typed)) await page.locator(`[data-label="${label}"]`).fill(text)
      await choose(page, 'Sold to', 'agent 100')
      await choose(page, 'Supplier / vendor', 'supplier 1')
    },
    press: button('Save Ticket'),
    shows: 'Entered',
    leave: (page) => page.keyboard.press('Escape'),
  },
  menu: {
    Tickets: { press: row('Tickets'), shows: 'Total Tickets' },
    Customers: { press: row('Customers'), shows: '0 walk-in' },
    Payments: { press: row('Payments'), shows: 'RV-29999' },
    Profit: { press: row('Profit'), shows: 'Ticket-wise Profit' },
    'Activity Log': { press: row('Activity Log'), shows: 'New ticket P100000' },
    Dashboard: { press: row('Dashboard'), shows: 'Office Ledger' },
  },
  report: {
    async prepare(page) {
      await row('Reports')(page).click()
      await page.getByText('All Reports (Day Book)').click()
    },
    press: button('All'),
    shows: 'From start to',
  },
}
