/*
 * Fills an empty agency with a small, connected set of sample records: parties first, then
 * tickets, an item buy, two payments and three expenses. Dates are counted back from the
 * transaction's time, so the sample looks recent whenever it is added. Records refer to each other
 * through fixed ids made from short letters. Everything is written in the caller's transaction,
 * with one log entry at the end.
 */
import { createDoc, liveDocs } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { type Actor, act } from '../activity/activity.ts'
import { buys, expenses } from '../expenses/expense.ts'
import { nextDocNumber } from '../ledger/documentNumbers.ts'
import { blankParty, parties } from '../parties/party.ts'
import { payments } from '../payments/payment.ts'
import { tickets } from '../tickets/ticket.ts'

/**
 * Each row is letters, type, name, code, phone, city and credit days, matching the destructuring
 * in fillAgency. The letters are the key by which tickets, buys and payments find the party, so
 * changing them here means changing them there too.
 */
const demoParties = [
  ['an', 'agent', 'Al-Noor Travels', 'AG-001', '0300-0001101', 'Peshawar', 15],
  ['kt', 'agent', 'Khyber Tours', 'AG-002', '0300-0001102', 'Mardan', 10],
  ['mt', 'agent', 'Madina Travel Point', 'AG-003', '0300-0001103', 'Swat', 15],
  ['sc', 'supplier', 'Skyways Consolidator', 'SP-001', '051-0002201', 'Islamabad', 15],
  ['gl', 'supplier', 'Gulf Link Ticketing', 'SP-002', '042-0002202', 'Lahore', 7],
  ['ha', 'customer', 'Haji Akram', 'CU-001', '0300-0003301', 'Peshawar', 0],
] as const

// days ago, PNR, passenger, airline, destination, buyer, supplier, air bill, selling, received, mode
const demoTickets = [
  [24, 'K7QX2M', 'Muhammad Usman', 'Emirates', 'Dubai (DXB)', 'an', 'sc', 82_300, 86_500, 86_500, 'Cash'],
  [20, 'R4TN8B', 'Abdul Rehman', 'Saudia', 'Jeddah (JED)', 'kt', 'sc', 92_300, 97_800, 40_000, 'Cash'],
  [19, 'W2HD5L', 'Sajid Khan', 'Air Arabia', 'Sharjah (SHJ)', 'mt', 'gl', 59_800, 63_200, 0, 'Cash'],
  [12, 'P9CF3Z', 'Haji Akram', 'PIA', 'Muscat (MCT)', 'ha', 'gl', 48_500, 52_000, 52_000, 'JazzCash'],
  [6, 'B6VJ7S', 'Imran Ullah', 'Qatar Airways', 'Doha (DOH)', 'an', 'sc', 70_500, 74_000, 0, 'Cash'],
  [1, 'M3YG4A', 'Fazal Wahab', 'Airblue', 'Abu Dhabi (AUH)', 'kt', 'gl', 54_200, 57_900, 20_000, 'Cash'],
  [0, 'T8LE6D', 'Nasreen Bibi', 'Saudia', 'Riyadh (RUH)', 'ha', 'sc', 88_600, 93_500, 93_500, 'EasyPaisa'],
] as const

const partyId = (letters: string) => `party_demo_${letters}`

/** Sample records for an agency that has none. They are ordinary ones, and can be edited and deleted. */
export function addAgencyDemoData(tx: Tx): void {
  // Comes first, so that anyone but the MD is stopped before a record is written. The actor also
  // brings the say used for the stored texts, since operations run outside the page.
  const actor = act(tx, 'md')
  fillAgency(tx, actor)
  actor.log('add', 'settings', actor.say('Demo data added', 'Demo data dala gaya'))
}

function fillAgency(tx: Tx, { user, say }: Actor): void {
  // Tested inside the transaction, because records may have arrived since the button was shown.
  if (liveDocs(tx, parties).length > 0 || liveDocs(tx, tickets).length > 0)
    refuse(say('Demo data is only for an empty agency', 'Demo data sirf khaali agency mein dalta hai'))
  // Sets the entry's date and its creation time to the same past moment. A negative number lies
  // ahead: a ticket sold 1 day ago travels at ago(-5), five days from now, so travel is always six
  // days after the sale.
  const ago = (days: number) => ({
    date: tx.now - days * dayLength,
    createdAt: tx.now - days * dayLength,
    by: user.name,
  })

  // Created 30 days back, before the oldest ticket at 24 days, so no party is younger than its
  // entries.
  for (const [letters, type, name, code, phone, city, terms] of demoParties)
    createDoc(
      tx,
      parties,
      { ...blankParty, type, name, code, phone, city, terms, createdAt: ago(30).date },
      partyId(letters),
    )

  // The payment type follows from the amounts: 86,500 received of 86,500 is full, 40,000 of 97,800
  // is credit for 15 days. The list runs from oldest to newest, so invoice numbers rise with the
  // dates.
  demoTickets.forEach(([days, pnr, pax, airline, to, buyer, supplier, cost, sell, received, mode], at) => {
    const flight = { pnr, pax, airline, from: 'Peshawar (PEW)', to, travelDate: ago(days - 6).date }
    const payment = received >= sell ? { payType: 'full' as const } : { payType: 'credit' as const, terms: 15 }
    const sale = { soldTo: partyId(buyer), supplier: partyId(supplier), cost, sell, received, mode, ...payment }
    createDoc(
      tx,
      tickets,
      { ...ago(days), ...flight, ...sale, status: 'issued', no: nextDocNumber(tx, 'INV') },
      `tix_demo_${at + 1}`,
    )
  })

  // Paid only in part, so 6,000 of the 12,000 stays owed to the supplier.
  const car = {
    item: 'Car rent',
    detail: 'Peshawar to Islamabad airport',
    mode: 'Bank',
    buy: 12_000,
    sale: 14_500,
    paid: 6_000,
  }
  createDoc(tx, buys, { ...ago(5), ...car, received: 0, supplier: partyId('sc'), soldTo: '' }, 'buy_demo_1')

  // Party an still owes 74,000 for its second ticket, so this receipt leaves 39,000 open.
  const received = { party: partyId('an'), amount: 35_000, mode: 'Cash', note: say('Paid cash', 'Cash diya') }
  createDoc(tx, payments, { ...ago(3), ...received, dir: 'in', no: nextDocNumber(tx, 'RV') }, 'pay_demo_1')
  const paid = { party: partyId('sc'), amount: 50_000, mode: 'Bank', ref: 'TRX-5521' }
  createDoc(tx, payments, { ...ago(2), ...paid, dir: 'out', no: nextDocNumber(tx, 'PV') }, 'pay_demo_2')

  // The last one is unpaid, to show an expense that lowers profit without moving money.
  const demoExpenses = [
    [10, 'Office Rent', 15_000, 'Bank', true, say('Monthly rent', 'Mahine ka kiraya')],
    [4, 'Utilities', 2_850, 'Cash', true, say('Electricity bill', 'Bijli bill')],
    [1, 'Miscellaneous', 1_200, 'Cash', false, say('Tea & refreshments', 'Chai-paani')],
  ] as const
  demoExpenses.forEach(([days, category, amount, paidFrom, paid, desc], at) => {
    createDoc(tx, expenses, { ...ago(days), category, amount, paidFrom, paid, desc }, `exp_demo_${at + 1}`)
  })
}
