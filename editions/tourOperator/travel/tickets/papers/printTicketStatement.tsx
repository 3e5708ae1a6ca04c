/*
 * Builds a party's ticket statement with a running balance, as a printed page and as a spreadsheet
 * export of the same rows. Each ticket becomes a few signed entries, debits above 0 and credits
 * below; these are merged by date, and one closing entry covers what was settled outside the
 * tickets' own payments. The balance is then summed row by row, so the entries must be complete
 * and in their final order before the rows are made.
 */
import { amountOrNothing, amountText, seriesText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { notice } from '#kit/overlays/notice.ts'
import { formatListDate, todayText } from '../../../access/dates.ts'
import { recordsWhere } from '../../../access/record.ts'
import { exportTourCsv, stemOf } from '../../../papers/handOut.ts'
import { PrintHeading, PrintPage } from '../../../papers/PrintPage.tsx'
import { PrintTable } from '../../../papers/PrintTable.tsx'
import { showTourShareSheet } from '../../../papers/showTourShareSheet.tsx'
import type { Party } from '../../../parties/party.ts'
import { posSales } from '../../counter/posSale.ts'
import { documentFamilies } from '../../lineDocuments/documentFamilies.ts'
import { ticketPending, ticketRefundDue } from '../../payments/openDues.ts'
import {
  creditNoteNumber,
  type Ticket,
  ticketBalance,
  ticketCredits,
  ticketDisplayNumber,
  ticketPayments,
  tickets,
} from '../ticket.ts'
import { passengersText, ticketRouteText } from '../ticketFacts.ts'

interface Entry {
  date: string
  ref: string
  detail: string
  /** a debit is above 0 */
  amount: number
}

/**
 * Gives one ticket's entries in the order sale, receipts, credit notes, refunds paid. That order
 * matters on a shared date, because the later sort by date is stable and keeps it, so a refund
 * follows the credit note it pays.
 */
function entriesOf(shop: ShopController, ticket: Ticket): Entry[] {
  const ref = ticketDisplayNumber(ticket)
  const detail = dotted(passengersText(ticket), `${ticketRouteText(ticket)} ${ticket.airline}`.trim())
  const notes = ticketCredits(shop, ticket).map(({ date, credit }) => ({
    date,
    ref: ticket.cn_no > 0 ? creditNoteNumber(ticket) : 'CN',
    detail: `${ticket.status} credit note • ${ticket.passenger_name}`,
    amount: -credit,
  }))
  // The sign is turned round: 10,000 received becomes -10,000, a credit, and a payout stored as
  // -4,000 becomes 4,000, a debit. Payments without a voucher number get a plain word as their
  // reference.
  const payments = recordsWhere(shop, ticketPayments, 'ticket_id', ticket.uid)
    .toReversed()
    .map(({ payment_date: date, amount_received, mode, rv, pv }) => ({
      date,
      amount: -amount_received,
      ...(amount_received > 0
        ? { ref: rv ? seriesText('RV-', rv) : 'RECEIPT', detail: `Received (${mode}) ${ref}` }
        : { ref: pv ? seriesText('PV-', pv) : 'REFUND', detail: `Refund paid (${mode}) ${ref}` }),
    }))
  return [
    { date: ticket.posting_date, ref, detail, amount: ticket.sale_price },
    ...payments.filter(({ amount }) => amount < 0),
    ...notes,
    ...payments.filter(({ amount }) => amount >= 0),
  ]
}

const headers = ['Date', 'Ref', 'Detail', 'Debit', 'Credit', 'Balance']

/** A party's tickets and what has paid them, also other money in its khata. The khata itself has everything else too. */
export async function printTicketStatement(shop: ShopController, party: Party): Promise<void> {
  // Stops before any sum is made unless all of these collections are loaded.
  if (!shop.docs.loaded(tickets, ticketPayments, posSales, ...documentFamilies))
    return notice('Purana record abhi load ho raha hai…', true)
  const sold = recordsWhere(shop, tickets, 'client_id', party.uid)
  // Dates are compared as text, which needs a form whose alphabetical order is the order of time.
  const entries = sold
    .toReversed()
    .flatMap((ticket) => entriesOf(shop, ticket))
    .sort((a, b) => a.date.localeCompare(b.date))
  const open = sumOf(sold, (ticket) => ticketPending(shop, ticket) - ticketRefundDue(shop, ticket))
  // What the tickets' own balances show beyond what is still open. Balances of 10,000 with 4,000
  // open give 6,000, which is pushed as a credit of -6,000; a result below 0 becomes a debit.
  const settled = sumOf(sold, (ticket) => ticketBalance(shop, ticket)) - open
  if (isDue(Math.abs(settled))) {
    const detail = settled > 0 ? 'Jama raqam se ada' : 'Wapas diya, ya doosre bills mein laga'
    // Pushed after the sort, so this line stays last whatever the other dates are.
    entries.push({ date: todayText(), ref: 'KHATA', detail, amount: -settled })
  }
  let balance = 0
  // The map adds to the balance as it goes, so it must run once, in order, and before the totals
  // read the balance.
  const rows = entries.map(({ date, ref, detail, amount }) => {
    balance += amount
    return [formatListDate(date), ref, detail, amountOrNothing(amount), amountOrNothing(-amount), amountText(balance)]
  })
  // The credit total follows from the other two: debits of 50,000 and a balance of 20,000 mean
  // credits of 30,000.
  const debits = sumOf(entries, ({ amount }) => Math.max(0, amount))
  const stem = `Statement_${stemOf(party.name)}`
  await showTourShareSheet(shop, {
    title: `Statement — ${party.name}`,
    stem,
    minHeight: 600,
    extras: [{ label: 'Excel', icon: 'excel', run: () => exportTourCsv(stem, headers, rows) }],
    page: (
      <PrintPage
        title={`${party.party_type} Statement`}
        subtitle={party.code ? `${party.name} (${party.code})` : party.name}
        extra={party.contact}
      >
        <PrintTable
          headers={headers}
          rows={rows}
          flex={[2, 3, 5, 2, 2, 2]}
          right={[3, 4, 5]}
          total={['', '', 'TOTAL', ...[debits, debits - balance, balance].map((sum) => amountText(sum))]}
        />
        <PrintHeading right>
          {isDue(-balance) ? `Advance / refund due: ${money(-balance)}` : `Balance receivable: ${money(balance)}`}
        </PrintHeading>
      </PrintPage>
    ),
  })
}
