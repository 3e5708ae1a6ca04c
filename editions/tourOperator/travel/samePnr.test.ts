import { expect, test, vi } from 'vitest'
import { pageOf, testAgency } from '../testAgency.ts'
import { pricedLine } from './lineDocuments/testLines.ts'
import { isDocumentKept, isTicketKept } from './samePnr.ts'

const asked = vi.hoisted(() => vi.fn())
vi.mock('#kit/overlays/confirm.tsx', () => ({ confirm: asked }))

test('a journey that is entered twice is asked about, and two passengers on one PNR are not', async () => {
  const agency = testAgency()
  agency.do.saveTicket({ passenger_name: 'ALI', pnr_code: 'TICKET', markup: 900 })
  const lines = [pricedLine('ticket', 900, 0)]
  const rows = [{ pnr: 'paper', pax: 'SARA' }]
  agency.do.saveDocument({ prefix: 'inv_', values: { type: 'ticket', lead_pax: 'SARA', rows, lines } })
  const shop = await pageOf(agency)
  const findsTwin = (question: (pnr: string, passenger: string) => unknown) =>
    ['TICKET', 'PAPER'].map((pnr) => ['Ali ', 'SARA'].map((name) => question(pnr, name) !== true))
  expect(findsTwin((pnr, name) => isTicketKept(shop, pnr, name))).toEqual([
    [true, false],
    [true, true],
  ])
  expect(findsTwin((pnr, lead_pax) => isDocumentKept(shop, { lead_pax, rows: [{ pnr }] } as object))).toEqual([
    [true, true],
    [false, true],
  ])
  expect(asked).toHaveBeenCalledTimes(6)
})
