import { changedValues } from '#core/database/documents/docFamily.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import type { Draft } from '../../posting/batch.ts'
import { packagePerPilgrimPrice, packageStatus, roomRates, type UmrahPackage } from './umrahPackage.ts'

const textKeys = ['name', 'airline', 'makkah_hotel', 'madinah_hotel', 'details', 'status'] as const
const countKeys = ['days', 'seats_total', 'seats_booked'] as const
const amountKeys = ['price', ...roomRates.map(({ key }) => key)] as const

/** A package as its form holds it. */
export type TypedPackage = Record<(typeof textKeys | typeof countKeys | typeof amountKeys)[number], string>

export function typedPackage(stored?: UmrahPackage): TypedPackage {
  const typed = Object.fromEntries([
    ...textKeys.map((key) => [key, stored?.[key] ?? '']),
    ...[...countKeys, ...amountKeys].map((key) => [key, numberFieldText(stored?.[key])]),
  ])
  return stored
    ? { ...typed, price: numberFieldText(packagePerPilgrimPrice(stored)), status: packageStatus(stored) }
    : { ...typed, days: '15', status: 'Active' }
}

/** All values of a new package; of a stored one only those that differ. */
export function packageChanges(typed: TypedPackage, stored?: UmrahPackage): Draft<UmrahPackage> {
  const values = Object.fromEntries([
    ...textKeys.map((key) => [key, typed[key].trim()]),
    ...[...countKeys, ...amountKeys].map((key) => [key, numberIn(typed[key])]),
  ])
  // What the form has worked out is not stored: more seats open a sold-out package again, and the price goes with the rooms.
  const shown = stored && { ...stored, status: packageStatus(stored), price: packagePerPilgrimPrice(stored) }
  return shown ? changedValues(shown, values) : values
}
