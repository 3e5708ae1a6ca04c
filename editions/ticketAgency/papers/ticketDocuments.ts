/*
 * Builds the papers of an air ticket: the invoice as a receipt, the message text, the detail
 * tables, the summary and the slip, gathered in one document for the share menu. Amounts and
 * wording come from ticketFacts, so the forms agree on what was received, what is pending and what
 * has to be refunded. Small helpers make the fare and refund lines that several forms share. A
 * ticket with more than one passenger is treated as a group throughout, which changes the table,
 * the labels and the personal details shown. PDFs and the credit note are made when their action
 * runs, not together with the document.
 */
import { amountOrNothing } from '#core/formats/numberText.ts'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { ReceiptData } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type ReportSection, tableOf } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { companyOf } from '../agency.ts'
import { optionalDate } from '../texts.ts'
import { type AirTicket, inRefundState, netSale, routeCode, routeText, tickets } from '../tickets/ticket.ts'
import { agencyReceiptData, eTicketNote, pairs, slipBlocks, softwareCredit, ticketTerms } from './agencyReceipt.ts'
import { creditNoteDocument } from './creditNote.ts'
import { passengerSlipsPdf, ticketInvoicePdf } from './pdf/ticketPdfs.ts'
import { type AgencyDocument, type ShareAction, savePdf, shareDocument } from './shareMenu.ts'
import { passportText, type TicketFacts, ticketFacts, ticketSegmentLines } from './ticketFacts.ts'

/**
 * The parts of the fare are listed when they are not 0, while the fare itself stands there even at
 * 0. A ticket with just a selling price thus gets a single line. The discount is printed with a
 * minus in front.
 */
const ticketFareLines = (t: AirTicket, { paxSuffix }: TicketFacts) =>
  pairs(
    t.sBase !== 0 && ['Base fare', money(t.sBase)],
    t.sTax !== 0 && ['Taxes', money(t.sTax)],
    t.sFee !== 0 && ['Service fee', money(t.sFee)],
    t.disc !== 0 && ['Discount', `- ${money(t.disc)}`],
    [`Ticket fare${paxSuffix}`, money(t.sell)],
  )

/**
 * Gives a list of one line or none, so callers spread it among their own lines. The message text
 * joins the same line with a colon.
 */
const paidBackLine = ({ paidBack }: TicketFacts) =>
  pairs(isPositive(paidBack) && [say('Refund paid back', 'Refund wapas diya'), money(paidBack)])

/** The fare, then what was refunded and what was received. */
const amountLines = (t: AirTicket, facts: TicketFacts) =>
  pairs(
    ...ticketFareLines(t, facts),
    inRefundState(t) && isPositive(t.rfCust) && [facts.refundLabel, `- ${money(t.rfCust)}`],
    ...paidBackLine(facts),
    ['Received', money(facts.received)],
  )

/**
 * Fills the one table a receipt has room for. Passengers of a group come before flights, so a
 * group with several flights has its flights listed in the notes of the receipt instead.
 */
function voucherTable(t: AirTicket) {
  if (t.paxList.length > 1)
    return {
      tableHeader: ['#', 'Passenger', 'Passport / CNIC'],
      tableRows: t.paxList.map(({ name, passport, cnic }, at) => [
        String(at + 1),
        name,
        present(passport, cnic).join(' / '),
      ]),
    }
  // A single passenger on one flight gets an empty object, so that spreading it into the receipt
  // adds no table at all.
  return t.segs.length > 1 ? { tableHeader: ['Flights'], tableRows: ticketSegmentLines(t).map((line) => [line]) } : {}
}

/**
 * The printed invoice. It works out its own facts from the ticket, so it can be called without a
 * document around it, as sampleVoucher does.
 */
export function ticketInvoiceReceipt(shop: ShopController, t: AirTicket): ReceiptData {
  const facts = ticketFacts(shop, t)
  const { invoiceNo, isGroup, pending, refundDue, status } = facts
  // The large figure is what is still open: first a pending balance, then a refund that is due,
  // and only with neither of them the net sale. With 20,000 pending it reads as a balance of
  // 20,000, even if a refund is due too; the summary rows still list both.
  const [totalLabel, total] = pending
    ? [say('Balance', 'Baqi'), pending]
    : refundDue
      ? [say('Refund due', 'Refund baqi'), refundDue]
      : ['Total', netSale(t)]
  // Used twice below, for the receipt itself and for its slip blocks, so both carry the same
  // table.
  const table = voucherTable(t)
  // The bill number falls back to the PNR when there is no invoice number. The stamp shows the
  // status for a ticket in a refund state, unless it has a parent: a reissue is stamped with the
  // pay word like a normal sale. In the same way the e-ticket note is left off once a ticket has a
  // status, but a reissue keeps it.
  return agencyReceiptData(shop, {
    ...facts.billedTo,
    ...table,
    unitBlocks: slipBlocks(facts.billedTo.customerName, table),
    title: t.parent ? 'Reissue Invoice' : 'Ticket Invoice',
    billNo: invoiceNo || t.pnr,
    subtitle: dotted(t.airline, routeCode(t)),
    metaRows: pairs(
      ['Invoice #', invoiceNo],
      [facts.paxLabel, t.pax],
      ['PNR', t.pnr],
      ['Airline', t.airline],
      ['Route', routeText(t)],
      ['Ticket date', dateText(t.date)],
      ['Travel date', optionalDate(t.travelDate)],
      !isGroup && ['Passport', t.passport],
      !isGroup && ['CNIC', t.cnic],
      ['Contact', t.contact],
      ['Due date', facts.due],
      ['Ref / Memo', t.ref],
      ['Status', status],
    ),
    summaryRows: pairs(
      ...amountLines(t, facts),
      pending > 0 && [say('Balance (pending)', 'Baqi (pending)'), money(pending)],
      refundDue > 0 && [say('Refund still to pay', 'Refund dena baqi'), money(refundDue)],
    ),
    totalLabel,
    total,
    settled: !pending && !refundDue,
    stamp: inRefundState(t) && !t.parent ? status : facts.payWord,
    notes: present(
      ...(isGroup && t.segs.length > 1 ? ticketSegmentLines(t) : []),
      t.remarks,
      (!status || !!t.parent) && eTicketNote(),
    ),
    terms: ticketTerms(),
  })
}

/** The voucher of a made-up ticket, for the printer and logo settings. */
export function sampleVoucher(shop: ShopController): ReceiptData {
  // Goes through the same path as a real ticket, so the settings show the real layout. Fare and
  // received amount are both 86,500, and the date is that of the moment.
  const journey = { pax: 'Muhammad Usman', pnr: 'K7QX2M', airline: 'PIA', from: 'Islamabad (ISB)', to: 'Dubai (DXB)' }
  const price = { sell: 86_500, received: 86_500 }
  return ticketInvoiceReceipt(shop, tickets.make({ ...journey, ...price, no: 1, date: Date.now() }, 'tix_sample'))
}

function ticketWhatsAppText(shop: ShopController, t: AirTicket, facts: TicketFacts): string {
  const { shopName, licence, phone } = companyOf(shop)
  // No segments at all counts as one flight too. The route and travel date are then taken from the
  // ticket itself; with more segments each line brings its own places and date, and a single
  // travel date would repeat or contradict them.
  const isOneFlight = t.segs.length <= 1
  const body = present(
    `*Ticket: ${t.pnr}*`,
    `Passenger: ${t.pax}`,
    `Airline: ${t.airline}`,
    facts.invoiceNo && `Invoice: ${facts.invoiceNo}`,
    facts.isGroup && `Passengers: ${t.paxList.length} (${t.paxList.map(({ name }) => name).join(', ')})`,
    ...(isOneFlight ? [`Route: ${t.from} > ${t.to}`] : ['Flights:', ...ticketSegmentLines(t)]),
    isOneFlight && t.travelDate > 0 && `Travel: ${dateText(t.travelDate)}`,
    `Fare: ${money(t.sell)}`,
    inRefundState(t) && isPositive(t.rfCust) && `${facts.refundWord}: - ${money(t.rfCust)} (${facts.creditNoteNo})`,
    ...paidBackLine(facts).map((row) => row.join(': ')),
    `Received: ${money(facts.received)}`,
    facts.pending > 0 && `*${say('Balance', 'Baqi')}: ${money(facts.pending)}* (due ${facts.due})`,
  )
  // Three blocks: the shop, the ticket and the contact lines. Lines within a block are joined by
  // one line break and the blocks by two, so a missing licence or phone leaves no gap.
  const parts = [present(`*${shopName}*`, licence && `Licence ${licence}`), body, present(phone, softwareCredit)]
  return parts.map((lines) => lines.join('\n')).join('\n\n')
}

function ticketTables(t: AirTicket, facts: TicketFacts): ReportSection[] {
  const { isGroup, status } = facts
  // The number of days is named for a credit sale alone; any other pay type reads as paid in full.
  const payment = t.payType === 'credit' ? `Credit (${t.terms} ${say('days', 'din')})` : 'Full'
  const details = pairs(
    ['Invoice #', facts.invoiceNo],
    [facts.paxLabel, t.pax],
    ['PNR', t.pnr],
    ['Airline', t.airline],
    ['Route', routeText(t)],
    ['Ticket date', dateText(t.date)],
    ['Travel date', dateText(t.travelDate)],
    !isGroup && ['CNIC', t.cnic],
    !isGroup && ['Passport', passportText(t)],
    !isGroup && ['Date of birth', optionalDate(t.dob)],
    ['Contact', t.contact],
    ['Account', facts.partyName],
    ['Payment', `${payment} - ${t.mode}`],
    ['Due date', facts.due],
    ['Ref / Memo', t.ref],
    ['Remarks', t.remarks],
    ['Status', status && `${status} - ${dateText(t.statusAt)}${t.statusNote && ` (${t.statusNote})`}`],
  )
  // Unlike on the receipt, the balance line is there even at 0. The last table turns these texts
  // back into bare figures: the pattern drops everything up to the first digit but keeps a leading
  // minus, so "- Rs 1,500" becomes "-1,500". The minus must stand first to survive.
  const amounts = pairs(...amountLines(t, facts), [say('Balance', 'Baqi'), money(facts.pending)])
  // Passenger and flight tables are left out when they do not apply. A passenger's number is found
  // by looking the object up in the same list, so the rows must be that list's own objects and not
  // copies. A flight without an airline shows the ticket's.
  return present<ReportSection>(
    { title: 'Ticket details', headers: ['Detail', 'Value'], rows: details },
    isGroup &&
      tableOf(
        t.paxList,
        [
          ['#', (one) => t.paxList.indexOf(one) + 1],
          ['Name', ({ name }) => name],
          ['Passport', ({ passport }) => passport],
          ['Expiry', ({ passExp }) => optionalDate(passExp)],
          ['CNIC', ({ cnic }) => cnic],
          ['Date of birth', ({ dob }) => optionalDate(dob)],
          ['Phone', ({ phone }) => phone],
          ['Fare', ({ sell }) => amountOrNothing(sell), 'right'],
        ],
        `Passengers (${t.paxList.length})`,
      ),
    t.segs.length > 0 &&
      tableOf(
        t.segs,
        [
          ['From', ({ from }) => from],
          ['To', ({ to }) => to],
          ['Airline', ({ airline }) => airline || t.airline],
          ['Flight', ({ flight }) => flight],
          ['Date', ({ date }) => dateText(date)],
          ['Time', ({ time }) => time],
          ['Class', ({ cls }) => cls],
          ['Baggage', ({ bag }) => bag],
        ],
        'Flights / itinerary',
      ),
    {
      title: 'Amount',
      headers: ['Detail', 'Amount'],
      right: [1],
      rows: amounts.map(([label, value]) => [label, value.replace(/^(-?) ?\D*/, '$1')]),
    },
  )
}

/**
 * The message text and the tables share one set of facts, read when the document is made.
 */
export function ticketDocument(shop: ShopController, t: AirTicket): AgencyDocument {
  const facts = ticketFacts(shop, t)
  const { invoiceNo, isGroup, pending } = facts
  // Decides the refund line in the summary and the slip by the state alone, even for an amount of
  // 0. The receipt also wants a positive amount.
  const isRefunded = inRefundState(t)
  return {
    title: `Ticket ${t.pnr}`,
    subtitle: present(invoiceNo, t.pax, dateText(t.date)).join(' - '),
    receipt: ticketInvoiceReceipt(shop, t),
    pdf: () => ticketInvoicePdf(shop, t),
    text: ticketWhatsAppText(shop, t, facts),
    sections: ticketTables(t, facts),
    summary: pairs(
      ['Invoice #', invoiceNo],
      ['Fare', money(t.sell)],
      isRefunded && ['Refund', money(t.rfCust)],
      ['Received', money(facts.received)],
      [say('Balance', 'Baqi'), money(pending)],
      ['Status', facts.status || facts.payWord],
    ),
    slip: {
      title: `TICKET ${t.pnr}`,
      footer: say('Have a safe journey!', 'Safar mubarak!'),
      rows: pairs(
        ['Invoice', invoiceNo],
        [facts.paxLabel, t.pax],
        isGroup && ['Passengers', String(t.paxList.length)],
        ['Airline', t.airline],
        ['Route', routeCode(t)],
        ['Travel', optionalDate(t.travelDate)],
        ['Fare', money(t.sell)],
        isRefunded && ['Refund', `- ${money(t.rfCust)}`],
        ...paidBackLine(facts),
        ['Received', money(facts.received)],
        pending > 0 && [facts.payWord, money(pending)],
      ),
    },
    extras: present<ShareAction>(
      isGroup && {
        key: 'paxslips',
        label: say('Slip for each passenger (PDF)', 'Har passenger ki slip (PDF)'),
        icon: 'passport',
        // The slips are put together when the action is pressed, and it is offered to groups
        // alone.
        run: () => savePdf(passengerSlipsPdf(shop, t)),
      },
      // The credit note's own menu notes what goes out.
      isRefunded && {
        key: 'cn',
        label: 'Credit Note',
        icon: 'invoice',
        // The credit note is passed as a function, so it is not built along with this menu.
        // Whatever shareDocument resolves to is replaced by false.
        run: () => shareDocument(shop, () => creditNoteDocument(shop, t)).then(() => false),
      },
    ),
  }
}
