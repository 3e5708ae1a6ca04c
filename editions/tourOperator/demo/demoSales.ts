/*
 * Sells the sample air tickets and counter goods through the ordinary ticket, stock and till
 * operations. Tickets are issued from a table, after which one is refunded and another deleted.
 * Goods are bought into stock first, and each purchase yields a small function that makes sale
 * lines for that item.
 */
import { type CounterSale, counterOperations } from '../travel/counter/operations.ts'
import { posSales } from '../travel/counter/posSale.ts'
import { inventoryOperations } from '../travel/inventory/operations.ts'
import { ticketOperations } from '../travel/tickets/operations.ts'
import type { Demo } from './demo.ts'

/** Days ago, passenger, buyer, airline, destination, cost, margin and the part that has been paid. */
const sampleTickets = [
  [48, 'IMRAN SADIQ', 'firm', 'Emirates', 'DXB', 96_000, 7_000, 1],
  [27, 'WAQAS ALI', 'farAgent', 'PIA', 'RUH', 88_000, 5_000, 0.5],
  [18, 'SANA JAVED', 'agent', 'Qatar Airways', 'DOH', 132_000, 8_000, 0],
  [9, 'KAMRAN BUTT', 'firm', 'Turkish Airlines', 'IST', 214_000, 12_000, 0.5],
  [3, 'GUL ZAMAN', 'farAgent', 'Saudia', 'JED', 148_000, 9_000, 1],
  [0, 'HINA RASHID', undefined, 'Airblue', 'KHI', 31_000, 2_500, 1],
] as const

export function addTickets({ tx, day, party, supplier }: Demo): void {
  const { saveTicket, refundTicket, deleteTicket } = ticketOperations.writes
  // `at` keeps the papers distinct: index 0 gives the code K2D7Q1 and index 5 gives K7D7Q6. A part
  // paid below 1 makes the ticket a credit sale with 15 days' terms. The second sample costs
  // 88,000 with a margin of 5,000, so half of 93,000, or 46,500, is received.
  const issue = (at: number, sample: (typeof sampleTickets)[number], passenger_name: string = sample[1]) => {
    const [ago, , buyer, airline, destination, cost, markup, paidPart] = sample
    const journey = { airline, source: 'ISB', destination, trip_type: 'Return', travel_date: day(20 - ago) }
    const papers = {
      pnr_code: `K${at + 2}D7Q${at + 1}`,
      ticket_no: `000-241870${310 + at}`,
      passport_no: `ZZ52003${at}4`,
    }
    const price = { net_fare: cost - 12_000, taxes: 12_000, markup, pay_type: paidPart < 1 ? 'Credit' : 'Full' }
    // The last sample names no buyer, so its client id is empty.
    const trade = { client_id: buyer ? party[buyer] : '', supplier_id: supplier.airline, posting_date: day(-ago) }
    const terms = paidPart < 1 ? 15 : 0
    return saveTicket(
      tx,
      { passenger_name, ...journey, ...papers, ...price, ...trade, terms },
      '',
      (cost + markup) * paidPart,
    )
  }
  // Just the first id is kept, and it is the oldest ticket because the table runs from old to new.
  // Of the 88,000 granted to the customer, 50,000 is paid at once.
  const [oldest] = sampleTickets.map((sample, at) => issue(at, sample))
  const refund = { customerRefund: 88_000, supplierRefund: 84_000, payNow: 50_000 }
  refundTicket(tx, oldest, { ...refund, status: 'Refunded', notes: 'Safar mansookh' })
  // The index after the last sample gives this second copy of a ticket its own numbers. It is
  // deleted as soon as it is saved.
  deleteTicket(tx, issue(sampleTickets.length, sampleTickets[2], 'SANA JAVAID'))
}

const sampleGoods = [
  ['Ihram Set', 'Ihram', 40, 1_650, 2_400],
  ['Saudi SIM', 'SIM', 25, 2_100, 2_800],
  ['Travel Bag', 'Bags', 6, 3_200, 4_500],
] as const

export function addCounterSales({ tx, day, party, supplier }: Demo): void {
  const { saveInventoryItem, buyStock } = inventoryOperations.writes
  // Every purchase pays 15,000 now, and each total is higher: the bags cost 6 × 3,200 = 19,200,
  // leaving 4,200 owed to the supplier.
  const [ihram, sim, bag] = sampleGoods.map(([name, category, quantity, buy_rate, sale_rate]) => {
    const item = { name, category, buy_rate, sale_rate, kind: 'stock', unit: 'pcs', low_alert: 5 } as const
    const itemId = saveInventoryItem(tx, item)
    buyStock(tx, {
      supplierId: supplier.goods,
      itemId,
      item,
      quantity,
      date: day(-15),
      paidNow: 15_000,
      mode: 'Cash',
      note: '',
    })
    return (qty: number) => ({ item_id: itemId, qty, rate: sale_rate })
  })
  const sell = (sale: Omit<CounterSale, 'newId' | 'walkInName'>) =>
    counterOperations.writes.savePosSale(tx, { ...sale, newId: tx.newDocId(posSales.prefix), walkInName: '' })
  // Two sets and one SIM come to 7,600, and the discount of 100 makes the 7,500 received. The next
  // sale totals 18,600 with 10,000 received, and takes the bags from 6 to 4, under the alert level
  // of 5.
  sell({ lines: [ihram(2), sim(1)], discount: 100, mode: 'Cash', received: 7_500 })
  sell({ partyId: party.family, lines: [ihram(4), bag(2)], discount: 0, mode: 'Udhaar', received: 10_000 })
}
