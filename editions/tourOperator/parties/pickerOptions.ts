import type { ShopController } from '#core/shop/ShopController.ts'
import type { Party as PickerOption } from '#kit/pickers/pickParty.tsx'
import { findRecord, listAgencyRecords } from '../access/record.ts'
import { parties } from './party.ts'
import { type Supplier, suppliers } from './supplier.ts'

export const partyTypes = ['Agent', 'Customer', 'Walk-in'] as const

/** Begins the id of a supplier that is offered as a party but has no party record yet. */
export const supplierOptionPrefix = 'sup:'

/** The parts that are there, in one line. */
export const detailLine = (...parts: (string | false | undefined)[]): string => parts.filter(Boolean).join(' · ')

/** The parties by type, and on request the suppliers that are not yet a party. */
export function partyPickerOptions(shop: ShopController, withSuppliers = false): PickerOption[] {
  const all = listAgencyRecords(shop, parties)
  const clients = partyTypes.flatMap((type) =>
    all
      .filter((party) => party.party_type === type)
      .map(({ uid, name, city, contact, code, sup_link }) => ({
        id: uid,
        name,
        group: type,
        detail: detailLine(city, contact, code && `#${code}`, findRecord(shop, suppliers, sup_link) && '+SUP'),
      })),
  )
  if (!withSuppliers) return clients
  const unlinked = listAgencyRecords(shop, suppliers).filter(({ cli_link }) => !findRecord(shop, parties, cli_link))
  return [
    ...clients,
    ...unlinked.map((supplier) => ({ ...supplierOption(shop, supplier), id: supplierOptionPrefix + supplier.uid })),
  ]
}

export const supplierPickerOptions = (shop: ShopController): PickerOption[] =>
  listAgencyRecords(shop, suppliers).map((supplier) => supplierOption(shop, supplier))

function supplierOption(shop: ShopController, supplier: Supplier): PickerOption {
  const client = findRecord(shop, parties, supplier.cli_link)
  const { city, contact, code } = client ?? supplier
  const detail = detailLine(city, contact, `#${code || supplier.no}`, client && '+SUP')
  return { id: supplier.uid, name: supplier.name, group: 'Supplier', detail }
}
