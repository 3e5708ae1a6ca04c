import { present } from '#core/formats/present.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { WorksheetSpec } from '#documents/workbook/writeWorksheetXml.ts'
import { type ReportCell, type TableColumn, tableOf } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { accessOf, companyOf } from '../agency.ts'
import { ledgerOf } from '../ledger/AgencyLedger.ts'
import { invoiceDue } from '../ledger/account.ts'
import { roundedSum } from '../ledger/entries.ts'
import type { AgencyDocument } from '../papers/shareMenu.ts'
import { momentText, optionalDate } from '../texts.ts'
import { type AirTicket, inRefundState, netSale, passengerCount, routeCode, routeText, ticketProfit } from './ticket.ts'
import { ticketStatusBadge } from './ticketStatus.tsx'

/** A sheet of a workbook; its numbers are whole. */
export function sheetOf<Row>(
  name: string,
  records: readonly Row[],
  columns: readonly (TableColumn<NoInfer<Row>> | false)[],
): WorksheetSpec {
  const { headers, rows } = tableOf(records, columns)
  const text = (cell: ReportCell) => (typeof cell === 'number' ? String(roundRupees(cell)) : cell)
  return { name, header: headers, rows: rows.map((row) => row.map(text)) }
}

/** Everything about these tickets, for a workbook. */
export function buildTicketSheets(shop: ShopController, tickets: readonly AirTicket[]): WorksheetSpec[] {
  const ledger = ledgerOf(shop)
  const { seesProfit } = accessOf(shop)
  const ifRefunded = (key: 'rfCust' | 'rfSup') => (t: AirTicket) => (inRefundState(t) ? t[key] : '')
  const main = sheetOf('Tickets', tickets, [
    ['Invoice #', (t) => ledger.invoiceNo(t)],
    ['Date', (t) => dateText(t.date)],
    ['PNR', (t) => t.pnr],
    ['Passenger / Group', (t) => t.pax],
    ['Pax', passengerCount],
    ['Airline', (t) => t.airline],
    ['Route', routeText],
    ['Travel date', (t) => optionalDate(t.travelDate)],
    ['CNIC', (t) => t.cnic],
    ['Passport', (t) => t.passport],
    ['Passport expiry', (t) => optionalDate(t.passExp)],
    ['Contact', (t) => t.contact],
    ['Sold to', (t) => ledger.partyName(t.soldTo)],
    ['Supplier', (t) => ledger.partyName(t.supplier)],
    seesProfit && ['Air bill', (t) => t.cost],
    ['Selling', (t) => t.sell],
    ['Service fee', (t) => t.sFee],
    ['Discount', (t) => t.disc],
    seesProfit && ['Profit', ticketProfit],
    ['Received', (t) => ledger.ticketPaid(t)],
    ['Pending', (t) => ledger.ticketOutstanding(t)],
    ['Payment', (t) => (t.payType === 'credit' ? 'Credit' : 'Full')],
    ['Mode', (t) => t.mode],
    ['Due date', (t) => dateText(invoiceDue(t))],
    ['Ticket status', (t) => t.status],
    ['Payment status', (t) => ticketStatusBadge[ledger.ticketPayState(t)].label],
    ['Credit note', (t) => ledger.creditNoteNo(t)],
    ['Refund to customer', ifRefunded('rfCust')],
    seesProfit && ['Refund from supplier', ifRefunded('rfSup')],
    ['Ref', (t) => t.ref],
    ['Remarks', (t) => t.remarks],
    ['By', (t) => t.by],
  ])
  const passengers = tickets.flatMap((ticket) =>
    ticket.paxList.map((passenger, at) => ({ ...passenger, ticket, no: at + 1 })),
  )
  const flights = tickets.flatMap(({ pnr, segs }) => segs.map((segment, at) => ({ ...segment, pnr, no: at + 1 })))
  return present(
    {
      ...main,
      titleLines: [[`${companyOf(shop).shopName} - Tickets`], [`${tickets.length} tickets`, dateText(Date.now())]],
    },
    passengers.length > 0 &&
      sheetOf('Passengers', passengers, [
        ['PNR', (p) => p.ticket.pnr],
        ['Invoice #', (p) => ledger.invoiceNo(p.ticket)],
        ['Group', (p) => p.ticket.group],
        ['#', (p) => p.no],
        ['Name', (p) => p.name],
        ['CNIC', (p) => p.cnic],
        ['Passport', (p) => p.passport],
        ['Passport expiry', (p) => optionalDate(p.passExp)],
        ['Date of birth', (p) => optionalDate(p.dob)],
        ['Nationality', (p) => p.nation],
        ['Phone', (p) => p.phone],
        ['Cost', (p) => (seesProfit ? p.cost : '')],
        ['Fare', (p) => p.sell],
      ]),
    flights.length > 0 &&
      sheetOf('Flights', flights, [
        ['PNR', (f) => f.pnr],
        ['#', (f) => f.no],
        ['From', (f) => f.from],
        ['To', (f) => f.to],
        ['Airline', (f) => f.airline],
        ['Flight', (f) => f.flight],
        ['Date', (f) => optionalDate(f.date)],
        ['Time', (f) => f.time],
        ['Class', (f) => f.cls],
        ['Baggage', (f) => f.bag],
      ]),
  )
}

export function ticketListDocument(shop: ShopController, tickets: readonly AirTicket[]): AgencyDocument {
  const ledger = ledgerOf(shop)
  const { seesProfit } = accessOf(shop)
  const pending = (ticket: AirTicket) => ledger.ticketOutstanding(ticket)
  return {
    title: 'Tickets List',
    subtitle: `${tickets.length} tickets`,
    landscape: true,
    sections: [
      tableOf(tickets, [
        ['Date', momentText],
        ['PNR', (t) => t.pnr],
        ['Passenger', (t) => t.pax],
        ['Route', routeCode],
        ['Airline', (t) => t.airline],
        ['Party', (t) => ledger.partyName(t.soldTo)],
        ['Sale', netSale, 'amount'],
        seesProfit && ['Profit', ticketProfit, 'amount'],
        ['Pending', pending, 'amount'],
        ['Status', (t) => ticketStatusBadge[ledger.ticketPayState(t)].label],
      ]),
    ],
    summary: present<[string, string]>(
      ['Tickets', String(tickets.length)],
      ['Sale', money(roundedSum(tickets, netSale))],
      seesProfit && ['Profit', money(roundedSum(tickets, ticketProfit))],
      ['Pending', money(roundedSum(tickets, pending))],
    ),
    sheets: () => buildTicketSheets(shop, tickets),
  }
}
