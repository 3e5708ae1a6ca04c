import { readFields } from '../../../core/database/field.ts'
import { accepted } from '../../../core/database/refusal.ts'
import type { ShopController } from '../../../core/shop/ShopController.ts'
import type { printShopData } from '../../../editions/printShop/data.ts'
import { customerBooks, customers } from '../../../editions/printShop/khata/customer.ts'
import { orders } from '../../../editions/printShop/orders/order.ts'
import { newLine } from '../../../editions/printShop/orders/orderLine.ts'
import { payments } from '../../../editions/printShop/payments/payment.ts'
import { restaurantCalls } from '../../../editions/restaurant/calls.ts'
import { kitchenTickets } from '../../../editions/restaurant/kitchen/ticket.ts'
import { openOrdersBook, restaurantOrders } from '../../../editions/restaurant/orders/order.ts'
import { activities as airvaneLog } from '../../../editions/ticketAgency/activity/activity.ts'
import { agencyCalls as ticketAgencyCalls } from '../../../editions/ticketAgency/agency.ts'
import { blankParty } from '../../../editions/ticketAgency/parties/party.ts'
import { tickets as airTickets, type TicketValues } from '../../../editions/ticketAgency/tickets/ticket.ts'
import { agencyCalls as tourOperatorCalls } from '../../../editions/tourOperator/agency.ts'
import { parties } from '../../../editions/tourOperator/books/parties/party.ts'
import { ledgerLines } from '../../../editions/tourOperator/books/posting/ledgerLine.ts'
import { supplierPayableTotal, suppliers } from '../../../editions/tourOperator/books/suppliers/supplier.ts'
import { ticketPayments, tickets } from '../../../editions/tourOperator/travel/tickets/ticket.ts'
import { regular, type SampleShop, uidsOf } from './SampleShop.ts'

// The kinds with a shell and records of their own.

const ordersOfRegular = (shop: ShopController) =>
  uidsOf(shop.docs.of(restaurantOrders).rows.filter(({ customer }) => customer === regular))

const karahi = { m: '', n: 'Karahi', s: '', p: 1_400, c: 900, q: 1, note: '', st: 'Kitchen', r: 1 }

/** Each order goes to the kitchen and stays open. */
export const restaurant: SampleShop = {
  async fill(shop) {
    const calls = restaurantCalls(shop)
    accepted(await calls.seedDemoMenu())
    const { order } = accepted(await calls.createOrder('paid', { type: 'take', lines: [{ ...karahi, id: 'paid' }] }))
    accepted(await calls.payOrder(order.uid, { discount: 0, delivery: 0, method: 'Cash', received: 0, total: 1_400 }))
  },
  async sell(shop, key) {
    const lines = [{ ...karahi, id: key }]
    return accepted(await restaurantCalls(shop).createOrder(key, { type: 'take', customer: regular, lines }))
  },
  sales: ordersOfRegular,
  traces: (shop) => ({
    kitchen: shop.docs.of(kitchenTickets).rows.filter(({ status }) => status === 'new').length,
    openBills: ordersOfRegular(shop).filter((uid) => shop.tallies.get(openOrdersBook, uid) === 1).length,
  }),
}

const [soldTo, supplier] = ['party_regular', 'party_vendor']

export const ticketAgency: SampleShop = {
  async fill(shop) {
    const calls = ticketAgencyCalls(shop)
    accepted(await calls.addAgencyDemoData())
    accepted(await calls.addParty(soldTo, { ...blankParty, type: 'customer', name: regular }))
    accepted(await calls.addParty(supplier, { ...blankParty, type: 'supplier', name: 'Falak Ticketing' }))
  },
  async sell(shop, key) {
    const journey = { pnr: key.toUpperCase(), pax: regular, to: 'Dubai (DXB)', date: Date.now() }
    const price = { soldTo, supplier, cost: 9_000, sell: 10_000, received: 4_000, payType: 'credit' }
    const ticket = readFields(airTickets.fields, { ...journey, ...price }) as TicketValues
    return accepted(await ticketAgencyCalls(shop).addTicket(airTickets.keyOf(key), ticket))
  },
  sales: (shop) => uidsOf(shop.docs.of(airTickets).rows.filter((ticket) => ticket.soldTo === soldTo)),
  traces: (shop) => ({
    log: shop.docs.of(airvaneLog).rows.filter(({ kind, text }) => kind === 'ticket' && text.includes(regular)).length,
  }),
}

const printCalls = (shop: ShopController) => shop.calls<typeof printShopData>('inkvora')
const cust = customers.keyOf('regular')

/** Each order is for 500, with an advance of 200. */
export const printingPress: SampleShop = {
  async fill(shop) {
    accepted(await printCalls(shop).seedDemoData())
    accepted(await printCalls(shop).addRecord(customers.name, cust, { name: regular }))
  },
  async sell(shop, key) {
    const lines = [newLine({ name: 'Design', unit: 'fixed', price: 500 })]
    const [date, terms] = [Date.now(), { disc: 0, taxPct: 0, staff: '', note: '' }]
    const order = { cust, date, due: date, status: 'design', lines, ...terms } as const
    return accepted(await printCalls(shop).addOrder(orders.keyOf(key), order, { amount: 200, method: 'cash', ref: '' }))
  },
  sales: (shop) => uidsOf(shop.docs.of(orders).rows.filter((order) => order.cust === cust)),
  traces: (shop) => ({
    advances: shop.docs.of(payments).rows.filter((payment) => payment.cust === cust).length,
    work: shop.tallies.get(customerBooks.work, cust) / 500,
    paid: shop.tallies.get(customerBooks.paid, cust) / 200,
  }),
}

const [client_id, supplier_id] = [parties.keyOf('regular'), suppliers.keyOf('vendor')]
/** no other payment has this amount */
const advance = 4_321

export const tourOperator: SampleShop = {
  async fill(shop) {
    const calls = tourOperatorCalls(shop)
    accepted(await calls.loadTourDemoData())
    accepted(await calls.saveClient({ name: regular }, { newId: client_id }))
    accepted(await calls.saveSupplier({ name: 'Falak Ticketing' }, { newId: supplier_id }))
  },
  async sell(shop, key) {
    const ticket = { passenger_name: regular, pnr_code: key, client_id, supplier_id, net_fare: 9_000, markup: 1_000 }
    return accepted(await tourOperatorCalls(shop).saveTicket(ticket, { newId: tickets.keyOf(key) }, advance))
  },
  sales: (shop) => uidsOf(shop.docs.of(tickets).rows.filter((ticket) => ticket.client_id === client_id)),
  traces: (shop) => ({
    advances: shop.docs.of(ticketPayments).rows.filter((payment) => payment.amount_received === advance).length,
    ledger: shop.docs.of(ledgerLines).rows.filter(({ amount }) => amount === advance).length,
    supplier: supplierPayableTotal(shop, supplier_id) / 9_000,
  }),
}
