import { readFields } from '#core/database/field.ts'
import { accepted, isRefused } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { ticketAgencyData } from '#editions/ticketAgency/data.ts'
import { type PartyValues, parties } from '#editions/ticketAgency/parties/party.ts'
import { type AgencyPayment, payments } from '#editions/ticketAgency/payments/payment.ts'
import { type TicketValues, tickets } from '#editions/ticketAgency/tickets/ticket.ts'
import type { Crew, Person, RushKind } from '../Crew.ts'

const callsOf = (shop: ShopController) => shop.calls<typeof ticketAgencyData>('airvane')
const [customer, supplier] = ['ali', 'vendor'].map(parties.keyOf)

function issue(crew: Crew, { shop }: Person) {
  const sale = { soldTo: customer, supplier, cost: 9_000, sell: 10_000, received: 4_000, payType: 'credit' }
  const values = { pnr: crew.newKey().toUpperCase(), pax: 'Passenger', to: 'Dubai (DXB)', date: Date.now(), ...sale }
  return callsOf(shop).addTicket(tickets.keyOf(crew.newKey()), readFields(tickets.fields, values) as TicketValues)
}

function pay(crew: Crew, { shop }: Person) {
  const dir = crew.random.chance(0.7) ? 'in' : 'out'
  const payment = { dir, party: customer, amount: 1_000, mode: 'Cash', date: Date.now(), ref: '', note: '' }
  return callsOf(shop).addPayment(payments.keyOf(crew.newKey()), payment as AgencyPayment)
}

const refund = (crew: Crew, uid: string) => async (person: Person) => {
  const ticket = person.shop.docs.get(tickets, uid)
  if (ticket?.status !== 'issued') return
  const money = { rfSup: 5_000, rfCust: 4_000, rfPen: 0, rfFee: 0, rfPaid: 0, rfMode: 'Cash', rfRef: '' } as const
  const values = { status: 'refunded', statusAt: Date.now(), statusNote: '', ...money } as const
  if (!isRefused(await callsOf(person.shop).saveTicketRefund(ticket, values))) crew.once(person, 'refunds', uid)
}

export const ticketAgency: RushKind = {
  async fill(shop) {
    for (const [uid, type] of [
      [customer, 'customer'],
      [supplier, 'supplier'],
    ]) {
      const party = readFields(parties.fields, { type, name: uid }) as PartyValues
      accepted(await callsOf(shop).addParty(uid, party))
    }
  },
  work(crew) {
    crew.allWork(
      [15, 45],
      [
        [6, (person) => issue(crew, person)],
        [3, (person) => pay(crew, person)],
        [
          1,
          (person) =>
            crew.together(person, 0.2, refund(crew, crew.random.pick(person.shop.docs.of(tickets).rows)?.uid)),
        ],
      ],
    )
  },
  numbers(shop) {
    const sold = shop.docs.of(tickets).rows
    const paid = (wanted: string) =>
      shop.docs
        .of(payments)
        .rows.filter(({ dir }) => dir === wanted)
        .map(({ no }) => no)
    const notes = sold.map(({ cnNo }) => cnNo).filter((no) => no > 0)
    return { invoices: sold.map(({ no }) => no), 'credit notes': notes, receipts: paid('in'), vouchers: paid('out') }
  },
}
