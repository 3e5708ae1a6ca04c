import { accepted } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { inFull } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls, useAgency } from '../../../access/agency.ts'
import { displayDate } from '../../../access/dates.ts'
import { RowActions } from '../../../access/listParts.tsx'
import { recordsWhere, requireRecord } from '../../../access/record.ts'
import { ticketPaid, ticketPending, ticketRefundDue } from '../../payments/openDues.ts'
import { openTourPaymentSheet } from '../../payments/openTourPaymentSheet.tsx'
import { printVoucherOf } from '../../payments/printCashVoucher.tsx'
import { creditNoteNumber, type Ticket, type TicketPayment, ticketPayments, tickets } from '../ticket.ts'
import { ticketRouteText } from '../ticketFacts.ts'

const subtitleOf = (ticket: Ticket) => dotted(ticket.passenger_name, ticketRouteText(ticket))

export async function showReceiveTicketPayment(shop: ShopController, ticket: Ticket): Promise<void> {
  const key = systemSource.newUid()
  await openTourPaymentSheet({
    title: 'Receive Ticket Payment',
    subtitle: subtitleOf(ticket),
    due: 0,
    quickAmounts: () => inFull(ticketPending(shop, shop.docs.get(tickets, ticket.uid) ?? ticket)),
    firstFields: () => <MoneyTiles ticket={ticket} />,
    preview: () => <PaymentHistory ticket={ticket} />,
    texts: { save: 'Receive & Post Ledger' },
    save: ({ amount, method, note, account }) =>
      agencyCalls(shop).receiveTicketPayment(ticket.uid, { amount, mode: method, notes: note, account, key }),
  })
}

export function MoneyTiles({ ticket: opened }: { ticket: Ticket }) {
  const { shop, docs } = useAgency()
  const ticket = docs.get(tickets, opened.uid) ?? opened
  const pending = ticketPending(shop, ticket)
  return (
    <Grid columns={[3, 3]} gap={8}>
      <StatTile label="Sale" value={money(ticket.sale_price)} />
      <StatTile label="Received" value={money(ticketPaid(shop, ticket))} />
      <StatTile label="Pending" value={money(pending)} valueTone={isDue(pending) ? 'danger' : 'success'} />
    </Grid>
  )
}

/** Nothing while the ticket has no payment. */
export function PaymentHistory({ ticket }: { ticket: Ticket }) {
  const { shop, calls, can } = useAgency()
  const payments = recordsWhere(shop, ticketPayments, 'ticket_id', ticket.uid)
  async function askToDelete(payment: TicketPayment) {
    const text = dotted(ticket.passenger_name, money(payment.amount_received))
    if (await confirmDelete({ title: 'Payment delete + reverse?', text }))
      accepted(await calls.deleteTicketPayment(payment.uid))
  }
  if (payments.length === 0) return null
  return (
    <Stack gap={4}>
      <Text size="caption">Payment History</Text>
      {payments.map((payment) => (
        <Stack key={payment.uid} row align="center" gap={8}>
          <Stack grow>
            <Text size="small">{dotted(displayDate(payment.payment_date), payment.mode, payment.notes)}</Text>
          </Stack>
          <Text size="name" tone={signTone(payment.amount_received)}>
            {money(payment.amount_received)}
          </Text>
          <RowActions
            actions={[can('tickets:d') && { label: 'Delete payment', icon: 'delete', run: () => askToDelete(payment) }]}
          />
        </Stack>
      ))}
    </Stack>
  )
}

export async function showPayRefundVoucher(shop: ShopController, ticket: Ticket): Promise<void> {
  const [key, due] = [systemSource.newUid(), ticketRefundDue(shop, ticket)]
  const paymentId = await openTourPaymentSheet<string>({
    title: 'Pay Refund — Payment Voucher',
    subtitle: dotted(ticket.passenger_name, creditNoteNumber(ticket), `Due ${money(due)}`),
    width: 460,
    due,
    without: ['ref', 'date', 'note'],
    texts: { save: 'Pay & Print PV', noAmount: `Amount 1 se ${money(due)} tak.` },
    save: ({ amount, method, account }) =>
      agencyCalls(shop).payCreditNote(ticket.uid, { amount, mode: method, account, key }),
  })
  if (paymentId) await printVoucherOf(shop, requireRecord(shop, ticketPayments, paymentId))
}
