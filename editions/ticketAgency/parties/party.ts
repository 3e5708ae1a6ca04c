import { alphabetical, type DocOf, docFamily } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, oneOf, strictFlag } from '#core/database/field.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { toldAmount } from '../ledger/entries.ts'

const fields = {
  type: oneOf('customer', 'agent', 'supplier'),
  name: looseText(),
  code: looseText(),
  phone: looseText(),
  city: looseText(),
  /** credit days of what is bought from the party, and of items sold to it */
  terms: looseInteger(),
  /** above 0 the party owes the agency */
  opening: looseDecimal(),
  note: looseText(),
  /** a one-time customer */
  walkIn: strictFlag(),
  alsoSupplier: strictFlag(),
  createdAt: looseInteger(),
}

export const parties = docFamily('zv_cfg', 'party_', fields, {
  order: alphabetical('name'),
  deletion: 'mark',
  keptOnRestore: ['opening'],
  tells: ({ name, opening }) => ({ name, opening: toldAmount(opening) }),
})

export type AgencyParty = DocOf<typeof parties>
export type PartyValues = Omit<AgencyParty, 'uid' | 'updatedAt' | 'createdAt'>
export type PartyType = AgencyParty['type']

export const partyTypes = {
  agent: { label: 'Agent', plural: 'Agents', prefix: 'AG' },
  supplier: { label: 'Supplier', plural: 'Suppliers', prefix: 'SP' },
  customer: { label: 'Customer', plural: 'Customers', prefix: 'CU' },
} as const

export const blankParty: PartyValues = {
  type: 'customer',
  name: '',
  code: '',
  phone: '',
  city: '',
  terms: 0,
  opening: 0,
  note: '',
  walkIn: false,
  alsoSupplier: false,
}

/** An agent or customer from whom the agency also buys: one account with a receivable and a payable side. */
export const isTwoSided = (party: PartyValues): boolean => party.alsoSupplier && party.type !== 'supplier'

export const isSupplier = (party: PartyValues): boolean => party.alsoSupplier || party.type === 'supplier'

/** The receivable side, the payable side, or the whole account. */
export type Side = 'agent' | 'sup' | ''

/** The side that a party shows in the list of this type. */
export const sideInList = (party: PartyValues, list: PartyType): Side =>
  isTwoSided(party) ? (list === 'supplier' ? 'sup' : 'agent') : ''

export function nextPartyCode(all: readonly Pick<AgencyParty, 'code'>[], type: PartyType): string {
  const { prefix } = partyTypes[type]
  const pattern = new RegExp(`^${prefix}-(\\d+)$`)
  const highest = all.reduce((most, { code }) => Math.max(most, Number(pattern.exec(code)?.[1] ?? 0)), 0)
  return seriesText(`${prefix}-`, highest + 1, 3)
}

export const partyNameOf = (party: AgencyParty | undefined, id: string): string =>
  party?.name ?? (id ? 'Deleted party' : 'Walk-in')
