/*
 * Checks how a stored draft becomes a flyer, how the WhatsApp message is built from that flyer,
 * and which catalogue packages become rows. The first two tests hand literal drafts to the flyer
 * functions, while the last one saves packages through a test agency and reads them back in a
 * transaction.
 */
import { expect, test } from 'vitest'
import { listAgencyRecords } from '../../access/record.ts'
import { testAgency } from '../../testAgency.ts'
import { umrahPackages } from '../packages/umrahPackage.ts'
import { buildFlyerWhatsAppText, flyerOfDraft, rowsOfPackages } from './flyer.ts'

const lines = { brand: 'Noor Travels', wa: '0399-1', email: 'noor@example.com', addr: 'Multan' }

// Missing, empty or non-array `packages` bring the four sample rows. An array with entries counts
// as saved rows even if none is usable, so `[7, null]` gives 0 rows and no samples.
test.each([
  [{}, 4],
  [{ packages: [] }, 4],
  [{ packages: 'damaged' }, 4],
  [{ packages: [7, null] }, 0],
  [{ packages: [7, { h1: 'Wafa' }] }, 1],
])('the draft %o opens with %i rows', (draft, rows) => {
  expect(flyerOfDraft(draft, lines).packages).toHaveLength(rows)
})

test('a text that was saved empty stays empty, and its line is left out of the message', () => {
  const row = { type: 'Quint', h1: 'Wafa', m1: '(1 km)', h2: 'Taiba', r1: 313, expiry: 'Feb' }
  const flyer = flyerOfDraft({ breakup: '', f1: 'SV 1', f2: 'SV 2', phone2: '051-1', packages: [row] }, lines)
  expect(buildFlyerWhatsAppText(flyer, 3)).toBe(
    '🕋 *NOOR TRAVELS*\nTravels & Tours\n\n*28 DAYS UMRAH Packages 1447-H*\n\n✈\ufe0f SV 1\n✈\ufe0f SV 2\n\n' +
      '*PKG 1* (Feb)\n🏨 Makkah: Wafa (1 km)\n🏨 Madina: Taiba \n💰 Quint: 313 | Quad:  | Triple:  | Double: \n\n' +
      '👶 Child Without Bed: 199,000/- | Infant: 79,000/-\n\n📍 Multan\n📞 051-1\n💬 0399-1\n✉\ufe0f noor@example.com\n',
  )
})

test('at most eight packages are loaded, and none that cannot be booked', () => {
  const agency = testAgency()
  for (let no = 1; no <= 9; no++) agency.do.savePackage({ name: `Offer ${no}`, price: 250_000, price_quad: 262_000 })
  agency.do.savePackage({ name: 'Full', seats_total: 5, seats_booked: 5 })
  agency.do.savePackage({ name: 'Old', status: 'Expired' })
  const rows = rowsOfPackages(agency.tx((tx) => listAgencyRecords(tx, umrahPackages)))
  expect(rows).toHaveLength(8)
  // `Offer 9` has no hotel and no sharing price, so its name stands in `h1` and its plain price of
  // 250,000 in `r1`.
  expect(rows[0]).toMatchObject({ h1: 'Offer 9', h2: '-', r1: '250,000/-', r2: '262,000/-', r3: '-' })
})
