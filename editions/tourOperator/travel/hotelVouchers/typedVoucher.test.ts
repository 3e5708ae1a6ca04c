/*
 * Tests how a typed voucher becomes a stored one and how it is opened again for an edit. The
 * helpers build forms and stay rows, and `desk` saves them in a test agency and reads the stored
 * record back. The later tests call the stay rows' `follow` directly, without saving.
 */
import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { storedSettings } from '#editions/shared/settings/settingsDocument.ts'
import { requireRecord } from '../../access/record.ts'
import { agencySettings } from '../../access/settings.ts'
import { testAgency } from '../../testAgency.ts'
import type { Row } from '../lineDocuments/rows.ts'
import { type HotelVoucher, hotelVouchers } from './hotelVoucher.ts'
import { newTransport, stayRows, staysRefusal, type TypedVoucher, typedVoucher, voucherValues } from './typedVoucher.ts'

/**
 * It shows number 00001 however many vouchers are already saved, just like a form that was opened
 * before the others were stored.
 */
const fresh = () => ({ ...typedVoucher(undefined, 'KVX-HV-00001'), family_head: 'Abdul Rehman' })
const reopened = (voucher: HotelVoucher) => typedVoucher(voucher, voucher.voucher_no)
/**
 * Built on the first starting row, so city, room type, meal and currencies are already filled in.
 */
const stay = (values: Row): Row => ({ ...fresh().hotels[0], ...values })
const burjNoor = stay({ hotel_name: 'Burj Noor', nights: '4', rooms: '2', buy_rate: '100', sell_rate: '120' })

function desk() {
  const agency = testAgency()
  function save(typed: TypedVoucher, id = ''): HotelVoucher {
    // Read anew for each save, so that an exchange rate changed between two saves takes effect.
    const settings = agency.tx((tx) => storedSettings(tx, agencySettings))
    const saved = accepted(agency.do.saveHotelVoucher(voucherValues(typed, settings), id))
    return agency.tx((tx) => requireRecord(tx, hotelVouchers, saved))
  }
  return { agency, save }
}

// The second stay has a price but no hotel name, so it is dropped. Of the transports, the first is
// kept for its description, the second has neither description, date nor price and goes, and the
// third is kept for its cost.
test('named stays and priced transport are billed, and the other rows only stored or dropped', () => {
  const voucher = desk().save({
    ...fresh(),
    hotels: [
      { ...burjNoor, checkin_date: '2025-03-01', checkout_date: '2025-03-05' },
      stay({ nights: '5', sell_rate: '9' }),
    ],
    transports: [newTransport('Ziarat'), newTransport(), { ...newTransport(), buy: '7000' }],
  })
  // 4 nights in 2 rooms are 8 room nights, and at 100 SAR each they cost 800 SAR, here 60,080
  // rupees. The Ziarat trip has no price and so no line.
  expect(voucher.lines).toMatchObject([
    {
      cat: 'hotel',
      buy: expect.closeTo(60_080),
      qty: 8,
      rate: '120 SAR',
      detail: 'Makkah • Sharing x2 • RO • 01-03-25 → 05-03-25',
    },
    { cat: 'transport', buy: 7000, sell: 0, desc: 'Economy By Bus' },
  ])
  // The 5 nights of the unnamed stay are not counted.
  expect(voucher).toMatchObject({
    total_nights: 4,
    flights: [],
    transports: [{ description: 'Ziarat' }, { buy: '7000' }],
  })
})

// Each change is laid over a complete, priced stay. Without a name it is refused only while a
// selling rate is left; the buying rate alone does not matter.
test.each([
  [{ hotel_name: '' }, true],
  [{ hotel_name: '', sell_rate: '' }, false],
  [{ sell_cur: 'EUR' }, true],
  [{}, false],
])('a stay with %o is refused: %s', (change, isRefused) => {
  const settings = desk().agency.tx((tx) => storedSettings(tx, agencySettings))
  expect(!!staysRefusal({ ...fresh(), hotels: [fresh().hotels[0], { ...burjNoor, ...change }] }, settings)).toBe(
    isRefused,
  )
})

// All forms here show 00001. Saving gives the next free number unless another was typed, and the
// typed 00005 moves the series on to 00006, while OWN-7 leaves it alone.
test('two forms that show the same number give two numbers, and a typed one is kept', () => {
  const { save } = desk()
  const typed = (voucher_no: string) => ({ ...fresh(), voucher_no })
  const numbers = [fresh(), fresh(), typed('OWN-7'), typed('KVX-HV-00005'), fresh()].map((one) => save(one).voucher_no)
  expect(numbers).toEqual(['KVX-HV-00001', 'KVX-HV-00002', 'OWN-7', 'KVX-HV-00005', 'KVX-HV-00006'])
  expect(() => save(typed('OWN-7'))).toThrow('pehle se hai')
})

// Only the selling rate changes in the second edit: 8 room nights at 125 SAR are 1,000 SAR, or
// 80,000 rupees at the new rate of 80. The buying total stays at the old exchange rate.
test('an edit keeps token and exchange rate, until the price itself changes', () => {
  const { agency, save } = desk()
  const first = save({ ...fresh(), hotels: [burjNoor] })
  const owed = agency.balances()
  accepted(agency.do.saveSettings({ sar_rate: '80' }))
  const renamed = save({ ...reopened(first), family_head: 'Abdur Rahman' }, first.uid)
  expect(renamed.verify_token).toBe(first.verify_token)
  expect(agency.balances()).toEqual(owed)

  const typed = reopened(renamed)
  const repriced = save({ ...typed, hotels: [{ ...typed.hotels[0], sell_rate: '125' }] }, first.uid)
  expect(repriced).toMatchObject({ total_buy: first.total_buy, total_sell: 80_000 })

  accepted(agency.do.deleteDocument(first.uid))
  expect(agency.balances()).toEqual({})
})

// Only a check-out after the check-in sets the nights. The same day, an earlier day or an empty
// date changes nothing, so nights typed before are kept.
test.each([
  ['2025-03-05', { nights: '4' }],
  ['2025-03-01', {}],
  ['2025-02-20', {}],
  ['', {}],
])('a check-out on "%s" after 1 March gives %o', (checkout_date, change) => {
  expect(stayRows.follow?.(stay({ checkin_date: '2025-03-01', checkout_date }), 'checkout_date')).toEqual(change)
})

// 1 March plus 10 nights is 11 March, whatever check-out stood there. A changed check-in does the
// same, but only while the check-out is empty.
test('typed nights move the check-out', () => {
  const march = stay({ checkin_date: '2025-03-01', checkout_date: '2025-03-05', nights: '10' })
  expect(stayRows.follow?.(march, 'nights')).toEqual({ checkout_date: '2025-03-11' })
  expect(stayRows.follow?.({ ...march, checkout_date: '' }, 'checkin_date')).toEqual({ checkout_date: '2025-03-11' })
})
