import { expect, test } from 'vitest'
import { parseBookingText } from './parseBookingText.ts'

const parse = (text: string) => parseBookingText(text, new Date(2026, 2, 10, 12).getTime())

test.each([
  ['abc123', 'pnr_code', 'ABC123'],
  ['TICKET\nX REC LOC: K7QX2M', 'pnr_code', 'K7QX2M'],
  ['PNR  :  ABC123', 'pnr_code', 'ABC123'],
  ['Booking Reference: K7QX2M', 'pnr_code', 'K7QX2M'],
  ['PNR Number: K7QX2M', 'pnr_code', 'K7QX2M'],
  ['PNR Status: Active\nPNR No. K7QX2M', 'pnr_code', 'K7QX2M'],
  ['PNR Status: Active', 'pnr_code', undefined],
  ['BOOKINGREF XYZ789', 'pnr_code', 'XYZ789'],
  ['1.1KHAN/ALI MR 2.1KHAN/SARA MRS', 'passenger_name', 'ALI KHAN'],
  ['1.1KHAN/ALI RAZA MSTR', 'passenger_name', 'ALI RAZA KHAN'],
  ['1.KHAN/ALI MR 2 SV 727 Y 05MAR ISBJED HK1', 'passenger_name', undefined],
  ['SV727 Y 10JAN ISBJED', 'travel_date', '2026-01-10'],
  ['SV727 Y 09JAN ISBJED', 'travel_date', '2027-01-09'],
  ['SV727 Y 31APR ISBJED', 'travel_date', undefined],
  ['EK 615 Y 1APR MO ISBDXB', 'destination', 'DXB'],
  ['PK 741 Y 12JUN 3 LHEJED', 'source', 'LHE'],
  ['EK 613 Y 12JUN ISBDXB\nEK 805 Y 13JUN DXBJED', 'destination', 'JED'],
  ['EK 613 Y 12JUN ISBDXB\nEK 805 Y 12JUN DXBJED\nEK 810 Y 28JUN MEDDXB\nEK 612 Y 28JUN DXBISB', 'destination', 'JED'],
  ['PK 301 Y 12JUN ISBKHI\nPK 308 Y 12JUN KHIISB', 'destination', 'KHI'],
  [' 1 SV 727Y 05APR J ISBJED HK1  0330  0715', 'travel_date', '2026-04-05'],
  [' 1. SV  727 Y  05APR ISBJED HK1  0330   0715  O*', 'airline', 'SV'],
  ['  2  SV 727 Y 05APR 4 ISBJED HK1\nRP/ISB1A0980/ K7QX2M', 'pnr_code', 'K7QX2M'],
  ['SV 727 Y 05APR ISBJED', 'pnr_code', undefined],
  ['1.KHAN/ALIMR', 'passenger_name', 'ALI KHAN'],
  ['1.KHAN/SHAMS', 'passenger_name', 'SHAMS KHAN'],
  ['TICKET 176 1234567890', 'ticket_no', '1761234567890'],
  ['065-1234567890', 'ticket_no', '0651234567890'],
] as const)('%j gives %s %s', (text, key, value) => {
  expect(parse(text).fields[key]).toBe(value)
})

test('two flights there and back are a return with its segments; one flight makes none', () => {
  const { fields, segments, summary } = parse('PNR: AB12CD\nPK 741 Y 12JUN LHEJED\nPK 742 Y 28JUN JEDLHE')
  expect(fields.trip_type).toBe('Return')
  expect(segments?.[1]).toEqual({ flight: 'PK 742', from: 'JED', to: 'LHE', date: '28JUN', time: '' })
  expect(summary).toBe('AB12CD | LHE-JED | PK | 2 segments')
  expect(parse('PK 741 Y 12JUN LHEJED')).toMatchObject({ fields: { trip_type: 'Single' }, segments: undefined })
  expect(parse('')).toEqual({ fields: {}, segments: undefined, summary: '' })
})
