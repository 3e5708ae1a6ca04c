import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { daysSince } from '../access/dates.ts'
import { findRecord } from '../access/record.ts'
import { type Party, parties } from '../parties/party.ts'
import { type PosSale, posSaleCustomerName, posSaleNumber, posSales } from '../travel/counter/posSale.ts'
import { type Group, groupBalance, groupDate, groups } from '../travel/groups/group.ts'
import {
  allDocuments,
  documentFamilies,
  documentKindLabel,
  findDocument,
} from '../travel/lineDocuments/documentFamilies.ts'
import { billedName } from '../travel/lineDocuments/documentTexts.ts'
import {
  documentDate,
  documentLeadPax,
  documentNumber,
  type LineDocument,
} from '../travel/lineDocuments/lineDocument.ts'
import { documentPending, openDues, type PartyDue, salePending, ticketPending } from '../travel/payments/openDues.ts'
import { partyBalanceOf } from '../travel/payments/partyBalance.ts'
import { type Ticket, ticketDisplayNumber, tickets } from '../travel/tickets/ticket.ts'

/** Something that is owed to the agency, with what stands for it. */
export interface Receivable {
  kind: 'group' | PartyDue['kind']
  id: string
  /** who is to pay */
  name: string
  title: string
  /** "yyyy-MM-dd HH:mm:ss" */
  dateTime: string
  outstanding: number
  party?: Party
  group?: Group
  ticket?: Ticket
  document?: LineDocument
}

export type OpenDocument = Receivable & { document: LineDocument }

/** The history that `receivables` needs to have been read. */
export const receivableFamilies = [tickets, groups, posSales, ...documentFamilies]

const titled = (...parts: string[]) => parts.filter(Boolean).join(' — ')
const timeAt = (date: string, made: string) => `${(date || made).slice(0, 10)} ${made.slice(11, 19) || '00:00:00'}`

const ofGroup = (shop: ShopController, group: Group): Receivable => ({
  kind: 'group',
  id: group.uid,
  name: group.leader || group.name,
  title: `Group ${group.name}`,
  dateTime: timeAt(groupDate(group), group.created_at),
  outstanding: groupBalance(shop, group),
  group,
})

const ofTicket = (ticket: Ticket, outstanding: number, party?: Party): Receivable => ({
  kind: 'ticket',
  id: ticket.uid,
  name: party?.name ?? ticket.passenger_name,
  title: titled(`Ticket ${ticketDisplayNumber(ticket)}`, ticket.passenger_name),
  dateTime: timeAt(ticket.posting_date, ticket.created_at),
  outstanding,
  party,
  ticket,
})

const ofDocument = (shop: ShopController, document: LineDocument, outstanding: number, party?: Party): Receivable => ({
  kind: 'document',
  id: document.uid,
  name: billedName(shop, document),
  title: titled(`${documentKindLabel(document)} ${documentNumber(document)}`, documentLeadPax(document)),
  dateTime: timeAt(documentDate(document), document.created_at),
  outstanding,
  party,
  document,
})

/** Of a customer who was deleted while he owed for it. */
const ofSale = (shop: ShopController, sale: PosSale): Receivable => ({
  kind: 'sale',
  id: sale.uid,
  name: posSaleCustomerName(shop, sale),
  title: posSaleNumber(sale),
  dateTime: timeAt(sale.posting_date, sale.created_at),
  outstanding: salePending(shop, sale),
})

function ofParty(shop: ShopController, party: Party, { kind, id, label, date, amount }: PartyDue): Receivable {
  const ticket = kind === 'ticket' ? findRecord(shop, tickets, id) : undefined
  if (ticket) return ofTicket(ticket, amount, party)
  const document = kind === 'document' ? findDocument(shop, id) : undefined
  if (document) return ofDocument(shop, document, amount, party)
  const title = kind === 'opening' ? 'Opening balance' : kind === 'entry' ? 'Khata' : label
  const { name, created_at } = party
  return { kind, id: `${kind} ${id}`, name, title, dateTime: timeAt(date, created_at), outstanding: amount, party }
}

/**
 * All that the agency is to get, the oldest first: of groups, parties and walk-ins. Who has paid too much counts as
 * nothing, and takes nothing off the others' debts.
 */
export function receivables(shop: ShopController): Receivable[] {
  const known = shop.docs.of(parties)
  const isStranger = (id: string) => known.get(id) === undefined
  const open = [
    ...shop.docs.of(groups).rows.map((group) => ofGroup(shop, group)),
    ...known.rows.flatMap((party) => openDues(shop, party).map((due) => ofParty(shop, party, due))),
    ...shop.docs
      .of(tickets)
      .rows.filter(({ client_id }) => isStranger(client_id))
      .map((ticket) => ofTicket(ticket, ticketPending(shop, ticket))),
    ...allDocuments(shop)
      .filter(({ customer_id }) => isStranger(customer_id))
      .map((document) => ofDocument(shop, document, documentPending(shop, document))),
    ...shop.docs
      .of(posSales)
      .rows.filter(({ client_id }) => isStranger(client_id))
      .map((sale) => ofSale(shop, sale)),
  ]
  return open.filter(({ outstanding }) => isDue(outstanding)).sort((a, b) => (a.dateTime < b.dateTime ? -1 : 1))
}

/** The invoices and vouchers that wait for money. */
export const openDocuments = (shop: ShopController): OpenDocument[] =>
  receivables(shop).filter((due): due is OpenDocument => due.document !== undefined)

/** What is outstanding for up to 15 days, up to 30, and longer. A debt without a readable date is of today. */
export function agingBuckets(open: readonly Pick<Receivable, 'dateTime' | 'outstanding'>[], today: string): number[] {
  const sums = [0, 0, 0]
  for (const [date, ofDay] of Map.groupBy(open, ({ dateTime }) => dateTime.slice(0, 10))) {
    const age = daysSince(date, today) ?? 0
    for (const { outstanding } of ofDay) sums[age <= 15 ? 0 : age <= 30 ? 1 : 2] += outstanding
  }
  return sums
}

/** Whoever owes something in all, with the first that he owes. Of a party it is what its khata says. */
export const debtors = (shop: ShopController) =>
  [...Map.groupBy(receivables(shop), ({ kind, id, party }) => party?.uid ?? `${kind} ${id}`).values()]
    .map(([first]) => ({
      ...first,
      balance: first.party ? partyBalanceOf(shop, first.party, true) : first.outstanding,
    }))
    .filter(({ balance }) => isDue(balance))

export const totalReceivable = (shop: ShopController): number => sumOf(debtors(shop), ({ balance }) => balance)
