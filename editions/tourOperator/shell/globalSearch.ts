/*
 * Searches pilgrims, tickets, vouchers, groups, parties and other documents for a typed text and
 * returns hits that carry the route to open. `source` turns the description of one family into a
 * finder, which checks the user's rights before it reads any rows. The finders are generators:
 * searchRecords sets the pauses, and yield* passes them up through globalSearch to whoever drives
 * the search. The hits are the generator's return value, so a plain for...of loop over it would
 * lose them.
 */
import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type SearchedTexts, searchRecords } from '#kit/formats/matchesSearch.ts'
import { isModuleVisible, type Module, mayOpenRoute, type Route } from '../access/routes.ts'
import { parties } from '../parties/party.ts'
import { groups } from '../travel/groups/group.ts'
import { documentKindLabel, documentKinds } from '../travel/lineDocuments/documentFamilies.ts'
import {
  type DocumentValues,
  documentCustomerName,
  documentLeadPax,
  documentNumber,
} from '../travel/lineDocuments/lineDocument.ts'
import { pilgrims } from '../travel/pilgrims/pilgrim.ts'
import { ticketDisplayNumber, tickets } from '../travel/tickets/ticket.ts'

interface SearchHit {
  kind: string
  title: string
  subtitle: string
  /** by what it was found */
  texts: SearchedTexts
  route: Route
}

export const shortestQuery = 2

interface Source<V> {
  family: DocFamily<V>
  /** only who may see this module finds its records */
  module: Module
  /** how the module shows one record; without it, or without the right to it, a hit leads to the list */
  sub?: string
  /** its own number or name first */
  texts: (record: Doc<V>) => SearchedTexts
  /**
   * Leaves out `route` and `texts`, which `source` fills in for every family in the same way.
   */
  describe: (record: Doc<V>, shop: ShopController) => Omit<SearchHit, 'route' | 'texts'>
}

type Finder = (shop: ShopController, query: string, cap: number) => Generator<void, SearchHit[]>

function source<V>({ family, module, sub, texts, describe }: Source<V>): Finder {
  return function* (shop, query, cap) {
    // Checked on every search, not once when the finder is made, because the finders are built at
    // load time, before any shop is known.
    if (!isModuleVisible(shop, module)) return []
    // Asked once for the whole search: the answer depends on the module and its page, not on the
    // single record.
    const opensRecord = sub !== undefined && mayOpenRoute(shop, module, sub)
    const found = yield* searchRecords(shop.docs.of(family).rows, query, texts, cap)
    return found.map((record) => ({
      ...describe(record, shop),
      texts: texts(record),
      route: opensRecord ? { module, sub, id: record.uid } : { module, sub: '', id: '' },
    }))
  }
}

const findPilgrims = source({
  family: pilgrims,
  module: 'mutamers',
  sub: 'edit',
  texts: ({ name, passport_no, phone, mofa_no, visa_no, pnr }) => [name, passport_no, phone, mofa_no, visa_no, pnr],
  describe: ({ name, passport_no, status }) => ({
    kind: 'Mutamer',
    title: name,
    subtitle: dotted(passport_no, status),
  }),
})

const findTickets = source({
  family: tickets,
  module: 'tickets',
  sub: 'view',
  // The names and passports of all passengers are included, so a ticket is also found by someone
  // other than the one in its title.
  texts: (ticket) => [
    ticket.passenger_name,
    ticket.pnr_code,
    ticketDisplayNumber(ticket),
    ticket.passport_no,
    ticket.contact,
    ...ticket.pax.flatMap(({ name, passport }) => [name, passport]),
  ],
  describe: (ticket) => ({
    kind: 'Ticket',
    title: ticket.passenger_name,
    subtitle: dotted(ticket.pnr_code, ticketDisplayNumber(ticket), ticket.sector),
  }),
})

const findGroups = source({
  family: groups,
  module: 'groups',
  sub: 'view',
  texts: ({ name, leader, code }) => [name, leader, code],
  describe: ({ name, leader, code }) => ({ kind: 'Group', title: name, subtitle: dotted(leader, code) }),
})

/**
 * Both modules show the same family, so the two finders differ just in the right they check and
 * the place they lead to.
 */
const partiesIn = (module: Module) =>
  source({
    family: parties,
    module,
    sub: 'view',
    texts: ({ name, contact, code, city }) => [name, contact, code, [city]],
    describe: (party) => ({
      kind: party.party_type,
      title: party.name,
      subtitle: dotted(party.code, party.contact, party.city),
    }),
  })

/**
 * findParties runs one of these two, since running both would list each party twice. If neither
 * module is visible, the clients finder gives an empty list by its own check.
 */
const [findAgents, findClients] = [partiesIn('agents'), partiesIn('clients')]

/** Either list shows any party, and the agency may have switched one of them off. */
const findParties: Finder = (shop, ...asked) =>
  (isModuleVisible(shop, 'agents') ? findAgents : findClients)(shop, ...asked)

/**
 * documentKinds supplies the family and module for the prefix. Without `sub` a hit leads to the
 * module's list, as for `pnr_` and `blk_` below.
 */
const documentsOf = (prefix: keyof typeof documentKinds, sub?: string) =>
  source<DocumentValues & { pnr?: string }>({
    ...documentKinds[prefix],
    sub,
    texts: (document) => [
      documentNumber(document),
      document.manual_no,
      documentLeadPax(document),
      document.customer_name,
      document.pnr,
    ],
    describe: (document, shop) => ({
      kind: documentKindLabel(document),
      title: documentNumber(document),
      subtitle: dotted(documentLeadPax(document), documentCustomerName(shop, document), document.pnr),
    }),
  })

/**
 * The order matters: when there are more hits than fit, the kinds further up win. `vch_` is not
 * here because it has its own entry and limit in `sources`.
 */
const documentFinders = [
  documentsOf('hbk_', 'edit'),
  documentsOf('vt_', 'edit'),
  documentsOf('inv_', 'edit'),
  documentsOf('pkv_', 'edit'),
  documentsOf('pnr_'),
  documentsOf('blk_'),
]

const findDocuments: Finder = function* (shop, query, cap) {
  const hits: SearchHit[] = []
  // Each kind may bring up to the full cap, and the cut comes afterwards. With a cap of 8, five
  // hits from the first kind and six from the second leave five and three.
  for (const find of documentFinders) hits.push(...(yield* find(shop, query, cap)))
  return hits.slice(0, cap)
}

/**
 * The order here is the order of the results. A limit per kind keeps a common text from filling
 * the list with one sort of record; together they allow 8 + 6 + 6 + 5 + 5 + 8 = 38 hits.
 */
const sources: readonly [Finder, cap: number][] = [
  [findPilgrims, 8],
  [findTickets, 6],
  [documentsOf('vch_', 'edit'), 6],
  [findGroups, 5],
  [findParties, 5],
  [findDocuments, 8],
]

/** The first few records of each kind that hold the text, as far as the user at work may see them. */
export function* globalSearch(shop: ShopController, text: string): Generator<void, SearchHit[]> {
  const hits: SearchHit[] = []
  // Spaces do not count towards the length, so ` a ` finds nothing, but the text is passed on as
  // typed.
  if (text.trim().length < shortestQuery) return hits
  for (const [find, cap] of sources) hits.push(...(yield* find(shop, text, cap)))
  return hits
}
