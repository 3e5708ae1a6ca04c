import { expect, test } from 'vitest'
import { pageOf, testAgency } from '../testAgency.ts'
import { flightBookings } from './lineDocuments/documentFamilies.ts'
import { pricedLine } from './lineDocuments/testLines.ts'
import { documentTwice, refundTwice, ticketTwice } from './samePnr.ts'
import { tickets } from './tickets/ticket.ts'

test('a journey that is entered twice is asked about, and two passengers on one PNR are not', async () => {
  const agency = testAgency()
  agency.do.saveTicket({ passenger_name: 'ALI', pnr_code: 'TICKET', markup: 900 })
  const lines = [pricedLine('ticket', 900, 0)]
  const rows = [{ pnr: 'paper', pax: 'SARA' }]
  agency.do.saveDocument({ prefix: 'inv_', values: { type: 'ticket', lead_pax: 'SARA', rows, lines } })
  const shop = await pageOf(agency)
  const findsTwin = (question: (pnr: string, passenger: string) => unknown) =>
    ['TICKET', 'PAPER'].map((pnr) => ['Ali ', 'SARA'].map((name) => question(pnr, name) !== false))
  expect(findsTwin((pnr, name) => ticketTwice(shop, pnr, name))).toEqual([
    [true, false],
    [true, true],
  ])
  expect(findsTwin((pnr, lead_pax) => documentTwice(shop, { lead_pax, rows: [{ pnr }] } as object))).toEqual([
    [true, true],
    [false, true],
  ])
})

test('a refund that is entered on a note and on the ticket is asked about', async () => {
  const agency = testAgency()
  const ids = ['ONCE', 'TICKET', 'PAPER'].map((pnr_code) =>
    agency.do.saveTicket({ passenger_name: 'ALI', pnr_code, markup: 900 }, '', 900),
  )
  agency.do.refundTicket(ids[1], { status: 'Refunded', customerRefund: 900, payNow: 900 })
  const note = (pnr: string) => ({
    type: 'refund',
    lead_pax: 'ALI',
    rows: [{ pnr }],
    lines: [pricedLine('ticket', 900, 0)],
  })
  agency.do.saveDocument({ prefix: 'inv_', values: note('PAPER') })
  const shop = await pageOf(agency)
  const isKept = (pnr: string) => !documentTwice(shop, note(pnr) as object)
  expect(['ONCE', 'TICKET', 'PAPER'].map(isKept)).toEqual([true, false, false])
  expect(ids.map((id) => !refundTwice(shop, shop.docs.get(tickets, id)!))).toEqual([true, true, false])
})

test('a booking on hold is asked about before its issue only where its ticket stands elsewhere, too', async () => {
  const agency = testAgency()
  const hold = (pnr: string) => {
    const values = { pnr, lead_pax: 'ALI', posted_off: true, lines: [pricedLine('ticket', 900, 0)] }
    return agency.do.saveDocument({ prefix: 'pnr_', values })
  }
  const ids = ['ONCE', 'TICKET'].map(hold)
  agency.do.saveTicket({ passenger_name: 'ALI', pnr_code: 'TICKET', markup: 900 })
  const shop = await pageOf(agency)
  const isKept = (id: string) => !documentTwice(shop, shop.docs.get(flightBookings, id)!)
  expect(ids.map(isKept)).toEqual([true, false])
})
