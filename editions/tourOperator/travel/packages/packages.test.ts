import { expect, test } from 'vitest'
import { findRecord, listAgencyRecords } from '../../access/record.ts'
import { pictureId, pictures } from '../../posting/pictures.ts'
import { testAgency } from '../../testAgency.ts'
import { packageChanges, type TypedPackage, typedPackage } from './typedPackage.ts'
import { packagePerPilgrimPrice, packageStatus, seatFill, type UmrahPackage, umrahPackages } from './umrahPackage.ts'

function storedPackage(values: Partial<UmrahPackage>) {
  const agency = testAgency()
  const id = agency.do.savePackage({ name: 'Rajab', ...values })
  const read = () => agency.tx((tx) => findRecord(tx, umrahPackages, id))!
  return { agency, id, read }
}

test.each([
  [{ seats_total: 0, seats_booked: 3 }, 0, 'Active'],
  [{ seats_total: 40, seats_booked: 10, status: 'Upcoming' }, 0.25, 'Upcoming'],
  [{ seats_total: 40, seats_booked: 45 }, 1, 'Sold Out'],
  [{ seats_total: 40, seats_booked: 40, status: 'Expired' }, 1, 'Expired'],
])('seats and status of %o', (values, fill, status) => {
  const offer = storedPackage(values).read()
  expect([seatFill(offer), packageStatus(offer)]).toEqual([fill, status])
})

test("without a base price the cheapest adult's room counts, also after an edit that left it in the form", () => {
  const { agency, id, read } = storedPackage({ price_quad: 150_000, price_double: 190_000, price_infant: 60_000 })
  const edit = (change: Partial<TypedPackage>) =>
    agency.do.savePackage(packageChanges({ ...typedPackage(read()), ...change }, read()), id)
  expect(typedPackage(read()).price).toBe('150000')
  edit({ seats_booked: '3' })
  edit({ price_quad: '180000' })
  expect(packagePerPilgrimPrice(read())).toBe(180_000)
  edit({ price: '175000' })
  expect(packagePerPilgrimPrice(read())).toBe(175_000)
})

test('more seats open a sold-out package again, and the edit keeps what changed meanwhile', () => {
  const { agency, id, read } = storedPackage({ seats_total: 40, seats_booked: 40, airline: 'PIA' })
  const opened = read()
  agency.do.savePackage({ airline: 'Saudia' }, id)
  agency.do.savePackage(packageChanges({ ...typedPackage(opened), seats_total: '50' }, opened), id)
  expect([packageStatus(read()), read().airline]).toEqual(['Active', 'Saudia'])
})

test('a double press stores one package with its banner; a blank name and missing rights are refused', () => {
  const agency = testAgency()
  const as = { newId: umrahPackages.newId() }
  expect(agency.do.savePackage({ name: '  ' }, as)).toEqual({ refused: 'Package Name zaroori hai' })
  for (const _ of [1, 2]) agency.do.savePackage({ name: 'Rajab' }, as, 'AAAA')
  agency.workWith('packages:v', 'packages:c')
  expect(agency.do.savePackage({ name: 'Shaban' }, as.newId)).toHaveProperty('refused')
  expect(agency.do.deletePackage(as.newId)).toHaveProperty('refused')
  expect(agency.tx((tx) => listAgencyRecords(tx, umrahPackages))).toMatchObject([{ name: 'Rajab' }])
  expect(agency.tx((tx) => findRecord(tx, pictures, pictureId(as.newId, 'banner')))?.b64).toBe('AAAA')
})
