import { localLink } from '#core/database/localLink.ts'
import { accepted } from '#core/database/refusal.ts'
import { testShop } from '#core/database/testShop.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { ticketAgencyData } from '#editions/ticketAgency/data.ts'
import { ledgerOf } from '#editions/ticketAgency/ledger/AgencyLedger.ts'
import { blankParty } from '#editions/ticketAgency/parties/party.ts'
import type { PaymentValues } from '#editions/ticketAgency/payments/payment.ts'
import type { Refund } from '#editions/ticketAgency/tickets/refund.ts'
import { type AirTicket, type TicketValues, tickets } from '#editions/ticketAgency/tickets/ticket.ts'
import { editDraft, ticketOfDraft } from '#editions/ticketAgency/tickets/ticketDraft.ts'

export const [agent, supplier] = ['party_agent', 'party_supplier']

export const noRefund: Refund = {
  status: 'refunded',
  statusAt: 0,
  statusNote: '',
  rfSup: 0,
  rfCust: 0,
  rfPen: 0,
  rfFee: 0,
  rfPaid: 0,
  rfMode: 'Cash',
  rfRef: '',
}

/** An agency with one agent and one supplier, and the page's view of it. */
export async function testAgency() {
  const { store, source, tx } = testShop(ticketAgencyData)
  const shop = new ShopController(localLink(store), { notice: () => {} } as unknown as Ports)
  await shop.readLists().all
  const calls = shop.calls<typeof ticketAgencyData>('airvane')
  accepted(await calls.addParty(agent, { ...blankParty, type: 'agent', name: 'Al-Noor', alsoSupplier: true }))
  accepted(await calls.addParty(supplier, { ...blankParty, type: 'supplier', name: 'Skyways', terms: 7 }))

  /** A credit ticket as the form would hand it over. */
  const ticket = (values: Partial<TicketValues> = {}): TicketValues => {
    const data = {
      pnr: 'K7QX2M',
      pax: 'Usman',
      to: 'Dubai (DXB)',
      soldTo: agent,
      supplier,
      cost: 9_000,
      sell: 10_000,
      payType: 'credit',
      date: source.time,
      ...values,
    }
    return ticketOfDraft(
      editDraft(tickets.read({ collection: 'zv_tix', uid: '', updatedAt: 0, data }), ledgerOf(shop).records.profile),
    )
  }
  const payment = (values: Partial<PaymentValues> = {}): PaymentValues => ({
    dir: 'in',
    party: agent,
    amount: 1_000,
    mode: 'Cash',
    date: source.time,
    ref: '',
    note: '',
    ...values,
  })
  return {
    ...{ shop, source, tx, calls, ticket, payment },
    ledger: () => ledgerOf(shop),
    issue: async (uid: string, values?: Partial<TicketValues>) => accepted(await calls.addTicket(uid, ticket(values))),
    refund: (seen: AirTicket, values: Partial<Refund>) =>
      calls.saveTicketRefund(seen, { ...noRefund, statusAt: source.time, ...values }),
  }
}

export type TestAgency = Awaited<ReturnType<typeof testAgency>>
