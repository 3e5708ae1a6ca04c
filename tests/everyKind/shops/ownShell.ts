/*
 * Holds the sample shops for a restaurant, a ticket agency, a printing press and a tour operator,
 * each of which works through its own calls and record families. Filling loads the kind's demo
 * data and, except in the restaurant, adds a regular customer under a fixed key. That key, or the
 * customer's name on an order, is how sales later tells the test's own records from the demo ones.
 * Selling repeats one fixed transaction under the caller's key, and traces turns the side effects,
 * such as log entries, ledger lines and running totals, back into a number of sales.
 */
import { readFields } from '#core/database/field.ts'
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { printShopData } from '#editions/printShop/data.ts'
import { customerBooks, customers } from '#editions/printShop/khata/customer.ts'
import { materials, stockMoves } from '#editions/printShop/materials/material.ts'
import { orders } from '#editions/printShop/orders/order.ts'
import { newLine } from '#editions/printShop/orders/orderLine.ts'
import { payments } from '#editions/printShop/payments/payment.ts'
import { restaurantCalls } from '#editions/restaurant/calls.ts'
import { menuItems } from '#editions/restaurant/dishes/menuItem.ts'
import { kitchenTickets } from '#editions/restaurant/kitchen/ticket.ts'
import { openOrdersBook, orderTotal, restaurantOrders } from '#editions/restaurant/orders/order.ts'
import { activities as airvaneLog } from '#editions/ticketAgency/activity/activity.ts'
import { agencyCalls as ticketAgencyCalls } from '#editions/ticketAgency/agency.ts'
import { parties as airParties, blankParty } from '#editions/ticketAgency/parties/party.ts'
import { payments as airPayments, type PaymentValues } from '#editions/ticketAgency/payments/payment.ts'
import { tickets as airTickets, type TicketValues } from '#editions/ticketAgency/tickets/ticket.ts'
import { agencyCalls as tourOperatorCalls } from '#editions/tourOperator/access/agency.ts'
import { parties } from '#editions/tourOperator/parties/party.ts'
import { supplierPayableTotal, suppliers } from '#editions/tourOperator/parties/supplier.ts'
import { ledgerLines } from '#editions/tourOperator/posting/ledgerLine.ts'
import { posSales } from '#editions/tourOperator/travel/counter/posSale.ts'
import { inventoryItems } from '#editions/tourOperator/travel/inventory/item.ts'
import { pricedLine } from '#editions/tourOperator/travel/lineDocuments/testLines.ts'
import { ticketPayments, tickets } from '#editions/tourOperator/travel/tickets/ticket.ts'
import { regular, type SampleShop, uidsOf } from './SampleShop.ts'

// The kinds with a shell and records of their own.

const ordersOfRegular = (shop: ShopController) =>
  uidsOf(shop.docs.of(restaurantOrders).rows.filter(({ customer }) => customer === regular))

/**
 * A base line that is spread into a new object for each order. Callers add the id, and trade also
 * replaces some fields; these have to stand after the spread, or the values here would win.
 */
const karahi = { m: '', n: 'Karahi', s: '', p: 1_400, c: 900, q: 1, note: '', st: 'Kitchen', r: 1 }

/** Each order goes to the kitchen and stays open. */
export const restaurant: SampleShop = {
  // The order paid here names no customer, so ordersOfRegular passes over it. Its total of 1,400
  // is the price of the one karahi without discount or delivery.
  async fill(shop) {
    const calls = restaurantCalls(shop)
    accepted(await calls.seedDemoMenu())
    const { order } = accepted(await calls.createOrder('paid', { type: 'take', lines: [{ ...karahi, id: 'paid' }] }))
    accepted(await calls.payOrder(order.uid, { discount: 0, delivery: 0, method: 'Cash', received: 0, total: 1_400 }))
  },
  // Nothing is paid here, and traces relies on that: it looks for the order among the open ones.
  async sell(shop, key) {
    const lines = [{ ...karahi, id: key }]
    return accepted(await restaurantCalls(shop).createOrder(key, { type: 'take', customer: regular, lines }))
  },
  // The dish is added before the order that refers to it by key. Three at 333.33 make 999.99, but
  // the total to pay is read from the stored order with orderTotal, so both sides work from the
  // same figure. No customer is named, so this order does not count as one of the regular's sales.
  async trade(shop, key) {
    const calls = restaurantCalls(shop)
    accepted(await calls.addMenuItem(menuItems.keyOf(key), { name: key, price: 333.33, active: true }))
    const lines = [{ ...karahi, id: key, m: menuItems.keyOf(key), n: key, p: 333.33, q: 3 }]
    const { order } = accepted(await calls.createOrder(key, { type: 'take', lines }))
    const total = orderTotal(order)
    accepted(await calls.payOrder(order.uid, { discount: 0, delivery: 0, method: 'Cash', received: 0, total }))
  },
  sales: ordersOfRegular,
  // An order counts only with exactly one kitchen ticket and a tally of exactly 1. Missing and
  // doubled parts therefore both lower the figure: of three orders, one with two tickets leaves a
  // count of 2.
  traces: (shop) => ({
    kitchen: ordersOfRegular(shop).filter((uid) => shop.docs.of(kitchenTickets).where('order', uid).length === 1)
      .length,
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
  // The ticket sells for 10,000 with 4,000 received, so 6,000 stay on credit. The regular is both
  // the buyer and the passenger, and traces searches the log texts for that name.
  async sell(shop, key) {
    const journey = { pnr: key.toUpperCase(), pax: regular, to: 'Dubai (DXB)', date: Date.now() }
    const price = { soldTo, supplier, cost: 9_000, sell: 10_000, received: 4_000, payType: 'credit' }
    const ticket = readFields(airTickets.fields, { ...journey, ...price }) as TicketValues
    return accepted(await ticketAgencyCalls(shop).addTicket(airTickets.keyOf(key), ticket))
  },
  // A buyer of its own is made under the key, so these tickets stay out of sales, which filters by
  // the regular's party. The payment of 333.33 is a third of the selling price of 999.99.
  async trade(shop, key) {
    const calls = ticketAgencyCalls(shop)
    const buyer = airParties.keyOf(key)
    accepted(await calls.addParty(buyer, { ...blankParty, type: 'customer', name: key, opening: 12.5 }))
    const journey = { pnr: key.toUpperCase(), pax: key, to: 'Dubai (DXB)', date: Date.now() }
    const price = { soldTo: buyer, supplier, cost: 900.75, sell: 999.99, payType: 'credit' }
    accepted(
      await calls.addTicket(
        airTickets.keyOf(key),
        readFields(airTickets.fields, { ...journey, ...price }) as TicketValues,
      ),
    )
    const payment = { dir: 'in', party: buyer, amount: 333.33, mode: 'cash', date: Date.now(), ref: '', note: '' }
    accepted(await calls.addPayment(airPayments.keyOf(key), payment as PaymentValues))
  },
  // The demo data may hold tickets too; the filter by buyer keeps the count to those sold to the
  // regular.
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
  // The single line is a fixed price without discount or tax, so the order comes to exactly 500,
  // the number by which traces divides the work.
  async sell(shop, key) {
    const lines = [newLine({ name: 'Design', unit: 'fixed', price: 500 })]
    const [date, terms] = [Date.now(), { disc: 0, taxPct: 0, staff: '', note: '' }]
    const order = { cust, date, due: date, status: 'design', lines, ...terms } as const
    return accepted(await printCalls(shop).addOrder(orders.keyOf(key), order, { amount: 200, method: 'cash', ref: '' }))
  },
  // The material is stored first because the order line and the later stock move point to it. The
  // size of 2.5 by 3.3 ft, taken three times, is 24.75 sqft. The order belongs to the same
  // customer as those of sell but has another price and no advance, so the divisors in traces do
  // not describe it.
  async trade(shop, key) {
    const calls = printCalls(shop)
    const stock = materials.keyOf(key)
    accepted(await calls.addRecord(materials.name, stock, { name: key, unit: 'sqft' }))
    const size = { unit: 'sqft', l: 2.5, w: 3.3, su: 'ft', qty: 3 } as const
    const lines = [newLine({ name: key, ...size, price: 33.33, stock })]
    const [date, terms] = [Date.now(), { disc: 0.5, taxPct: 16, staff: '', note: '' }]
    const order = { cust, date, due: date, status: 'design', lines, ...terms } as const
    accepted(await calls.addOrder(orders.keyOf(key), order, undefined))
    accepted(await calls.addProofPhoto(orders.keyOf(key), 'data:image/png;base64,'))
    accepted(await calls.addPayment({ cust, date, amount: 12.34, method: 'cash' }, payments.keyOf(key)))
    accepted(await calls.addRecord(stockMoves.name, stockMoves.keyOf(key), { stock, qty: 9.5, cost: 33.33, date }))
  },
  sales: (shop) => uidsOf(shop.docs.of(orders).rows.filter((order) => order.cust === cust)),
  // After three sales the customer's work is 1,500 and the paid sum 600, which gives 3 and 3, next
  // to three payment records. An advance added to the tally twice would show as 4 although the
  // orders still number three.
  traces: (shop) => ({
    advances: shop.docs.of(payments).rows.filter((payment) => payment.cust === cust).length,
    work: shop.tallies.get(customerBooks.work, cust) / 500,
    paid: shop.tallies.get(customerBooks.paid, cust) / 200,
  }),
}

/**
 * The names match the field names of the ticket records, so the objects below can use them in
 * shorthand.
 */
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
  // The fare of 9,000 and the markup of 1,000 make a price of 10,000. The advance is handed over
  // with the ticket in the same call, so the payment and its ledger line belong to this one
  // operation.
  async sell(shop, key) {
    const ticket = { passenger_name: regular, pnr_code: key, client_id, supplier_id, net_fare: 9_000, markup: 1_000 }
    return accepted(await tourOperatorCalls(shop).saveTicket(ticket, { newId: tickets.keyOf(key) }, advance))
  },
  // The item starts with 10 pieces, of which the counter sale takes 3: 99.99 less 0.5 is 99.49,
  // and after 9.99 received 89.50 stay on udhaar. The ticket is saved without an advance before
  // 333.33 is received for it. The last payment gets a key with a suffix, which keeps it apart
  // from the ticket payment made under the plain key.
  async trade(shop, key) {
    const calls = tourOperatorCalls(shop)
    const item_id = inventoryItems.keyOf(key)
    accepted(await calls.saveInventoryItem({ name: key, buy_rate: 21.75, sale_rate: 33.33 }, { newId: item_id }, 10))
    const buyer = { newId: posSales.keyOf(key), partyId: client_id, walkInName: '', mode: 'Udhaar' } as const
    accepted(
      await calls.savePosSale({ ...buyer, lines: [{ item_id, qty: 3, rate: 33.33 }], discount: 0.5, received: 9.99 }),
    )
    const ticket = { passenger_name: key, pnr_code: key, client_id, supplier_id, net_fare: 900.75, markup: 99.99 }
    accepted(await calls.saveTicket(ticket, { newId: tickets.keyOf(key) }, 0))
    accepted(await calls.receiveTicketPayment(tickets.keyOf(key), { amount: 333.33, key }))
    const lines = [pricedLine('visa', 99.99, 33.33, supplier_id)]
    accepted(await calls.saveDocument({ prefix: 'pnr_', values: { customer_id: client_id, lines } }))
    accepted(await calls.receivePartyPayment(client_id, { amount: 1_500.5, key: `${key}all` }))
  },
  sales: (shop) => uidsOf(shop.docs.of(tickets).rows.filter((ticket) => ticket.client_id === client_id)),
  // The advance serves as a marker: one payment and one ledger line of that amount are expected
  // for each sale. The supplier is the one added by fill, so what is payable to him grows by the
  // net fare: 18,000 after two sales, and 18,000 / 9,000 is 2.
  traces: (shop) => ({
    advances: shop.docs.of(ticketPayments).rows.filter((payment) => payment.amount_received === advance).length,
    ledger: shop.docs.of(ledgerLines).rows.filter(({ amount }) => amount === advance).length,
    supplier: supplierPayableTotal(shop, supplier_id) / 9_000,
  }),
}
