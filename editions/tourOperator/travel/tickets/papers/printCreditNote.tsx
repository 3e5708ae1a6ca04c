/*
 * Shows a ticket's credit note in a share sheet and, where a refund can still be paid, offers that
 * payment beside it. The exported function makes its checks first and then hands the CreditNote
 * component to the sheet as its page. The pay button is decided once, when the sheet opens, while
 * the page works out its figures again at each render.
 */
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { notice } from '#kit/overlays/notice.ts'
import { useAgency } from '../../../access/agency.ts'
import { hasAgencyRight } from '../../../access/agencyUser.ts'
import { displayDate, todayText } from '../../../access/dates.ts'
import { AmountBox, PrintPage } from '../../../papers/PrintPage.tsx'
import { PrintTable } from '../../../papers/PrintTable.tsx'
import { showTourShareSheet } from '../../../papers/showTourShareSheet.tsx'
import { ticketRefundDue } from '../../payments/openDues.ts'
import { creditNoteAmounts } from '../creditNoteAmounts.ts'
import { showPayRefundVoucher } from '../screens/moneyDialogs.tsx'
import { creditNoteNumber, type Ticket, ticketDisplayNumber, ticketPayments } from '../ticket.ts'
import { ticketRouteText } from '../ticketFacts.ts'

export async function printCreditNote(shop: ShopController, ticket: Ticket): Promise<void> {
  // Ends with a notice before any amount is worked out, since a sum over half loaded payments
  // would look complete on paper.
  if (!shop.docs.loaded(ticketPayments)) return notice('Purana record abhi load ho raha hai…', true)
  // Both are needed: the edit right, and a refund that is more than the tolerance of isDue.
  const mayPay = hasAgencyRight(shop, 'tickets:e') && isDue(ticketRefundDue(shop, ticket))
  await showTourShareSheet(shop, {
    title: `Credit Note ${creditNoteNumber(ticket)}`,
    stem: `CreditNote_${ticket.cn_no}`,
    minHeight: 600,
    page: <CreditNote ticket={ticket} />,
    extras: mayPay
      ? [{ label: 'Pay Refund (PV)', icon: 'money_out', run: () => showPayRefundVoucher(shop, ticket) }]
      : [],
  })
}

/** It follows the books, since the refund can be paid while it is shown. */
function CreditNote({ ticket }: { ticket: Ticket }) {
  const { shop } = useAgency()
  const { charge, paid, paidBack, due } = creditNoteAmounts(shop, ticket)
  // The order of the keys is the order of the printed rows. An empty status note spreads to
  // nothing, so its row is left out.
  const details = {
    Passenger: ticket.passenger_name,
    'Ticket / PNR': `${ticketDisplayNumber(ticket)}  /  ${ticket.pnr_code}`,
    Route: dotted(ticketRouteText(ticket), ticket.airline),
    Action: `${ticket.status} on ${displayDate(ticket.status_at || ticket.posting_date)}`,
    ...(ticket.status_note && { Note: ticket.status_note }),
  }
  // With a sale of 50,000 and a charge of 5,000, the refundable row is 45,000, the same sum as in
  // the amount box below the table.
  const amounts = {
    'Original ticket sale': ticket.sale_price,
    'Credit note (refundable)': ticket.sale_price - charge,
    'Customer charge / penalty': charge,
    'Customer had paid (gross)': paid,
    'Refund already paid back': paidBack,
  }
  return (
    <PrintPage title="Credit Note" subtitle={creditNoteNumber(ticket)} extra={`Date ${displayDate(todayText())}`}>
      <PrintTable headers={['Detail', 'Value']} flex={[1, 3]} rows={Object.entries(details)} />
      <PrintTable
        headers={['Amount', 'Rs.']}
        flex={[3, 1]}
        right={[1]}
        rows={Object.entries(amounts).map(([label, amount]) => [label, amountText(amount)])}
        total={['Refund still due', amountText(due)]}
      />
      <AmountBox amount={ticket.sale_price - charge} />
    </PrintPage>
  )
}
