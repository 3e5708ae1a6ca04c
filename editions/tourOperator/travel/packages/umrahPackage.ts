import type { DocOf } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText } from '#core/database/field.ts'
import { agencyRecords } from '../../access/record.ts'

export const packageStatuses = ['Active', 'Upcoming', 'Sold Out', 'Expired'] as const

/** An offer of the agency's catalogue. No money rests on it, so a restored backup may bring a deleted one back. */
export const umrahPackages = agencyRecords(
  'jd_cfg',
  'pkg_',
  {
    name: looseText(),
    days: looseInteger(),
    /** the "starting from" price; like the room rates, in rupees for one person */
    price: looseDecimal(),
    airline: looseText(),
    makkah_hotel: looseText(),
    madinah_hotel: looseText(),
    /** the hotels' distances, which only the flyer designer reads */
    makkah_dist: looseText(),
    madinah_dist: looseText(),
    details: looseText(),
    seats_total: looseInteger(),
    seats_booked: looseInteger(),
    status: looseText('Active'),
    price_sharing: looseDecimal(),
    price_quad: looseDecimal(),
    price_triple: looseDecimal(),
    price_double: looseDecimal(),
    price_child_nobed: looseDecimal(),
    price_infant: looseDecimal(),
  },
  { onRestore: 'revive' },
)

export type UmrahPackage = DocOf<typeof umrahPackages>

export const bannerSlot = 'banner'

export const roomRates = [
  { key: 'price_sharing', label: 'Sharing' },
  { key: 'price_quad', label: 'Quad Sharing' },
  { key: 'price_triple', label: 'Triple Sharing' },
  { key: 'price_double', label: 'Double / Couple' },
  { key: 'price_child_nobed', label: 'Child (no bed)' },
  { key: 'price_infant', label: 'Infant' },
] as const

/** A rate of 0 means that the package has no such room. */
export const offeredRates = (offer: UmrahPackage): { label: string; amount: number }[] =>
  roomRates.map(({ key, label }) => ({ label, amount: offer[key] })).filter(({ amount }) => amount > 0)

/** 0 to 1 */
export const seatFill = ({ seats_booked, seats_total }: UmrahPackage): number =>
  seats_total > 0 ? Math.min(1, Math.max(0, seats_booked / seats_total)) : 0

/** As it was set, except that a package whose seats are all booked is sold out by itself. */
export const packageStatus = (offer: UmrahPackage): string =>
  offer.status !== 'Expired' && seatFill(offer) === 1 ? 'Sold Out' : offer.status

export const isOnSale = (offer: UmrahPackage): boolean => !['Sold Out', 'Expired'].includes(packageStatus(offer))

/** The base price, or else the cheapest room for an adult. */
export function packagePerPilgrimPrice(offer: UmrahPackage): number {
  if (offer.price > 0) return offer.price
  const rooms = [offer.price_sharing, offer.price_quad, offer.price_triple, offer.price_double].filter(
    (rate) => rate > 0,
  )
  return rooms.length > 0 ? Math.min(...rooms) : 0
}
