import { accepted, isRefused } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { tourOperatorData } from '#editions/tourOperator/data.ts'
import { parties, partyReceipts } from '#editions/tourOperator/parties/party.ts'
import { suppliers } from '#editions/tourOperator/parties/supplier.ts'
import { documentKinds } from '#editions/tourOperator/travel/lineDocuments/documentFamilies.ts'
import { ticketPending } from '#editions/tourOperator/travel/payments/openDues.ts'
import { ticketPayments, tickets } from '#editions/tourOperator/travel/tickets/ticket.ts'
import type { Crew, Person, RushKind } from '../Crew.ts'
import { editInForm } from '../editInForm.ts'

const callsOf = (shop: ShopController) => shop.calls<typeof tourOperatorData>('caravo')
const client = parties.keyOf('ali')
const supplier = suppliers.keyOf('vendor')
const { family: invoices } = documentKinds.inv_

function issue(crew: Crew, { shop }: Person) {
  const fare = { client_id: client, supplier_id: supplier, net_fare: 9_000, markup: 1_000 }
  const ticket = { passenger_name: 'Passenger', pnr_code: crew.newKey(), ...fare }
  return callsOf(shop).saveTicket(ticket, { newId: tickets.keyOf(crew.newKey()) }, 4_000)
}

const receive = (crew: Crew, uid: string) => async (person: Person) => {
  const ticket = person.shop.docs.get(tickets, uid)
  const amount = ticket ? ticketPending(person.shop, ticket) : 0
  if (amount <= 0) return
  const answer = await callsOf(person.shop).receiveTicketPayment(uid, { amount, key: crew.newKey() } as never)
  if (!isRefused(answer)) crew.once(person, 'tickets paid', uid)
}

const line = (crew: Crew) => ({
  cat: 'misc',
  desc: crew.newKey(),
  detail: '',
  qty: 1,
  rate: '',
  sup: '',
  buy: 0,
  sell: 500,
})

const writeInvoice = (crew: Crew, { shop }: Person) =>
  callsOf(shop).saveDocument(
    { prefix: 'inv_', values: { type: 'misc', customer_id: client, lines: [line(crew)] } } as never,
    { newId: invoices.keyOf(crew.newKey()) },
  )

const editInvoice = (crew: Crew, uid: string) => (person: Person) =>
  editInForm(
    crew,
    () => person.shop.docs.get(invoices, uid),
    (lines) => [...lines, line(crew)] as typeof lines,
    (lines, seen) =>
      callsOf(person.shop).saveDocument({ prefix: 'inv_', values: { lines } } as never, uid, undefined, seen),
  )

export const tourOperator: RushKind = {
  async fill(shop) {
    accepted(await callsOf(shop).saveClient({ name: 'Ali' }, { newId: client }))
    accepted(await callsOf(shop).saveSupplier({ name: 'Falak Ticketing' }, { newId: supplier }))
  },
  work(crew) {
    const anyTicket = ({ shop }: Person) => crew.random.pick(shop.docs.of(tickets).rows.slice(0, 40))?.uid ?? ''
    const anyInvoice = ({ shop }: Person) => crew.random.pick(shop.docs.of(invoices).rows.slice(0, 10))?.uid ?? ''
    crew.allWork(
      [15, 45],
      [
        [5, (person) => issue(crew, person)],
        [3, (person) => crew.together(person, 0.1, receive(crew, anyTicket(person)))],
        [1, (person) => writeInvoice(crew, person)],
        [1, (person) => crew.together(person, 0.5, editInvoice(crew, anyInvoice(person)))],
      ],
    )
  },
  numbers(shop) {
    const receipts = [...shop.docs.of(ticketPayments).rows, ...shop.docs.of(partyReceipts).rows]
    return {
      tickets: shop.docs.of(tickets).rows.map(({ no }) => no),
      invoices: shop.docs.of(invoices).rows.map(({ doc_no }) => doc_no),
      receipts: receipts.map(({ rv }) => rv).filter((no) => no > 0),
    }
  },
}
