/*
 * Enters the sample Umrah packages, two groups with their pilgrims, and a hotel voucher for the
 * first group. Each group is saved before its members, who carry its id, and its price is paid in
 * two parts. The voucher reads the same group table again for its dates and family head, so both
 * must point at the first entry.
 */
import { receiveGroupPayment, saveGroup } from '../travel/groups/operations.ts'
import { hotelVoucherOperations } from '../travel/hotelVouchers/operations.ts'
import { packageOperations } from '../travel/packages/operations.ts'
import { saveMutamer } from '../travel/pilgrims/operations.ts'
import { visaStatuses } from '../travel/pilgrims/pilgrim.ts'
import { type Demo, demoLine } from './demo.ts'

/**
 * Each row ends with the sharing price, the seats and the seats booked. Bookings must not exceed
 * seats; the first package is full at 40 of 40.
 */
const packages = [
  ['28 Days Ramadan Umrah', 28, 'PIA', 'Rawabi Al Khair', 'Manar Al Huda', 365_000, 40, 40],
  ['10 Days VIP Umrah', 10, 'Saudia', 'Abraj Al Aman', 'Qasr Al Rahma', 425_000, 20, 6],
  ['21 Days Economy Umrah', 21, 'Airblue', 'Dar Al Wafa', 'Nakhil Taiba', 255_000, 45, 31],
  ['15 Days Premium Umrah', 15, 'Saudia', 'Burj Al Sakina', 'Wahat Al Noor', 315_000, 30, 18],
] as const

export function addPackages({ tx }: Demo): void {
  for (const [name, days, airline, makkah_hotel, madinah_hotel, price, seats_total, seats_booked] of packages) {
    // Room prices rise from the sharing price by fixed steps. From 365,000 they become 377,000 for
    // quad, 395,000 for triple and 430,000 for double, while the child and infant prices are the
    // same in every package.
    const rooms = { price_sharing: price, price_quad: price + 12_000, price_triple: price + 30_000 }
    const others = { price_double: price + 65_000, price_child_nobed: 199_000, price_infant: 79_000 }
    const details = 'Umrah visa, return ticket, hotel, transport, Makkah aur Madinah ki ziarat'
    const offer = { name, days, airline, makkah_hotel, madinah_hotel, price, seats_total, seats_booked, details }
    packageOperations.writes.savePackage(tx, { ...offer, ...rooms, ...others, status: 'Active' })
  }
}

/** The first member leads the group and pays for it. */
const sampleGroups = [
  {
    name: 'Rehman Family',
    booked: -35,
    leaves: 9,
    paidPart: 1,
    members: [
      ['Abdul Rehman', 'M', 'Adult'],
      ['Zubaida Rehman', 'F', 'Adult'],
      ['Usman Rehman', 'M', 'Adult'],
      ['Hafsa Usman', 'F', 'Child'],
    ],
  },
  {
    name: 'Karwan-e-Madina',
    booked: -6,
    leaves: 30,
    paidPart: 0.6,
    members: [
      ['Saeed Ahmed', 'M', 'Adult'],
      ['Nasreen Saeed', 'F', 'Adult'],
      ['Tariq Mehmood', 'M', 'Adult'],
      ['Farida Tariq', 'F', 'Adult'],
      ['Bilal Hussain', 'M', 'Adult'],
    ],
  },
] as const

export function addGroups(demo: Demo): void {
  const { tx, day, supplier } = demo
  const ids = sampleGroups.map(({ name, booked, leaves, paidPart, members }, number) => {
    const dates = { posting_date: day(booked), departure_date: day(leaves), return_date: day(leaves + 14) }
    // Prices follow the number of members, so adding a member changes the group's cost, price and
    // receipts. Four members cost 1,128,000 and sell for 1,260,000.
    const prices = { buy_price: members.length * 282_000, sale_price: members.length * 315_000 }
    const group = { name, leader: members[0][0], status: 'Active', total_pax: members.length, ...dates, ...prices }
    const id = saveGroup(tx, { ...group, code: `NH-${101 + number}`, supplier_id: supplier.hotels }, '', 300_000)
    // The 300,000 taken when the group is saved counts towards the paid part, so this receipt is
    // the remainder: 960,000 for the first group, and 1,575,000 × 0.6 - 300,000 = 645,000 for the
    // second. A part worth less than the advance would make it negative.
    receiveGroupPayment(tx, id, { amount: prices.sale_price * paidPart - 300_000, mode: 'Bank Transfer' })
    for (const [at, [member, gender, pax_type]] of members.entries()) {
      // A step of 100 per group keeps passport numbers apart as long as a group has no more than
      // 100 members.
      const passport = { passport_no: `ZZ${4_100_200 + number * 100 + at}`, passport_expiry: day(900 + at * 140) }
      // Members of a fully paid group have their voucher. The others go through the first four
      // visa statuses, so the fifth member starts again with the first status.
      const status = paidPart === 1 ? 'Voucher Issued' : visaStatuses[at % 4]
      const person = { name: member.toUpperCase(), gender, pax_type, nationality: 'Pakistani', bed_required: true }
      saveMutamer(tx, { ...person, ...passport, status, group_id: id })
    }
    return id
  })
  addHotelVoucher(demo, ids[0])
}

/** The group's price covers the stay, so the voucher bills only the family's own car. */
function addHotelVoucher({ tx, day, party, supplier }: Demo, group_id: string): void {
  const [{ leaves, members }] = sampleGroups
  // `from` counts nights after departure. With departure on day 9, Makkah runs from day 9 to 17
  // and Medinah from 17 to 23, which matches the 14 nights and the group's return date. Rates stay
  // blank and amounts 0, because the group's price already covers the stay.
  const stay = (city: string, hotel_name: string, from: number, nights: number, conf_no: string) => ({
    ...{
      city,
      hotel_name,
      conf_no,
      nights,
      checkin_date: day(leaves + from),
      checkout_date: day(leaves + from + nights),
    },
    ...{ view_type: '', room_type: 'Quad', meal_plan: 'RO', rooms: 1, sup: '' },
    ...{ buy_rate: '', sell_rate: '', buy_cur: 'SAR', sell_cur: 'SAR', buy_pkr: 0, sell_pkr: 0, buy_fx: 0, sell_fx: 0 },
  })
  const car = { transporter: 'Rahhal', type: 'Private Car', description: 'Jeddah - Makkah - Madinah' }
  // The car's amounts stand twice, as text in `transports` and as numbers in `lines`, and must be
  // changed together.
  hotelVoucherOperations.writes.saveHotelVoucher(tx, {
    group_id,
    customer_id: party.family,
    family_head: members[0][0],
    package_name: '15 Days Premium Umrah',
    voucher_date: day(-2),
    total_nights: 14,
    hotels: [stay('Makkah', 'Burj Al Sakina', 0, 8, '77120'), stay('Medinah', 'Wahat Al Noor', 8, 6, '30458')],
    transports: [{ ...car, travel_date: day(leaves), buy: '52000', sell: '60000', sup: supplier.visas }],
    flights: [
      { direction: 'Departure', flight: 'SV 727', sector: 'ISB-JED', departure: '02:00', arrival: '05:45' },
      { direction: 'Arrival', flight: 'SV 728', sector: 'JED-ISB', departure: '09:25', arrival: '16:05' },
    ],
    lines: [demoLine('transport', car.description, supplier.visas, 1, 52_000, 60_000)],
  })
}
