import { accepted, refusalOf } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { inFull } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { doubted } from '#kit/overlays/doubted.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls, useAgency } from '../../../access/agency.ts'
import { displayDate } from '../../../access/dates.ts'
import { RowActions } from '../../../access/listParts.tsx'
import { isCostVisible, useCostVisible } from '../../../access/Profit.tsx'
import { recordsWhere, requireRecord } from '../../../access/record.ts'
import { partOfReceipt } from '../../payments/cashVouchers.ts'
import { mostPaidBack, ticketPaid, ticketPending, ticketRefundDue } from '../../payments/openDues.ts'
import { openTourPaymentSheet, payModes } from '../../payments/openTourPaymentSheet.tsx'
import { printVoucherOf } from '../../payments/printCashVoucher.tsx'
import { refundTwice } from '../../samePnr.ts'
import { proposedRefund } from '../proposedRefund.ts'
import {
  creditNoteNumber,
  isRefunded,
  refundStatuses,
  type Ticket,
  type TicketPayment,
  ticketPayments,
  tickets,
} from '../ticket.ts'
import { ticketPurchase, ticketRouteText } from '../ticketFacts.ts'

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
    if (await confirmDelete({ title: 'Payment delete + reverse?', text: partOfReceipt(shop, payment) }))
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

interface TypedRefund extends Record<'customerRefund' | 'payNow' | 'supplierRefund' | 'mode' | 'notes', string> {
  status: (typeof refundStatuses)[number]
}

const typed = (amount: number) => String(roundMoney(amount))

export async function showRefundVoidTicket(shop: ShopController, ticket: Ticket): Promise<void> {
  const key = systemSource.newUid()
  const proposed = proposedRefund(shop, ticket)
  await openForm<TypedRefund>({
    title: 'Refund / Void Ticket',
    subtitle: subtitleOf(ticket),
    icon: 'return',
    width: 560,
    saveLabel: 'Confirm & Credit Note',
    saved: 'Credit note ban gaya.',
    values: {
      status: 'Refunded',
      customerRefund: typed(proposed.customerRefund),
      payNow: typed(proposed.payNow),
      supplierRefund: typed(proposed.supplierRefund),
      mode: proposed.mode,
      notes: '',
    },
    fields: (form) => <RefundFields form={form} ticket={ticket} />,
    save: async (values) => {
      const wrong = await doubted(refundTwice(shop, ticket))
      if (wrong) return wrong
      const amounts = {
        customerRefund: numberIn(values.customerRefund),
        payNow: numberIn(values.payNow),
        supplierRefund: isCostVisible(shop) ? numberIn(values.supplierRefund) : undefined,
      }
      return refusalOf(await agencyCalls(shop).refundTicket(ticket.uid, { ...values, ...amounts, key }))
    },
  })
}

function RefundFields({ form, ticket }: { form: FormState<TypedRefund>; ticket: Ticket }) {
  const { shop } = useAgency()
  const showsCost = useCostVisible()
  const { customerRefund, payNow } = form.values
  const [sale, credit] = [ticket.sale_price, numberIn(customerRefund)]
  const mostFor = (typedRefund: string) => mostPaidBack(shop, ticket, numberIn(typedRefund))
  const refundDue = Math.max(0, mostFor(customerRefund) - numberIn(payNow))
  const stillOwed = sale - credit - ticketPaid(shop, ticket)
  const isPartPaid = !isRefunded(ticket) && isDue(sale - ticketPaid(shop, ticket))
  const whatToType = isPartPaid
    ? `Customer ne poore paise nahi diye, is liye "Customer Refund" mein ${money(sale)} minus apna charge likhein`
    : 'Customer ko jitna wapas dena hai woh "Customer Refund" mein likhein'
  /** "Pay Now" follows until somebody types there. */
  function setRefund(next: string) {
    const follows = payNow === typed(mostFor(customerRefund))
    form.set({ customerRefund: next, ...(follows && { payNow: typed(mostFor(next)) }) })
  }
  return (
    <>
      <InfoBox>
        Credit Note banega. {whatToType} — abhi jitna diya woh "Pay Now" mein. Baqi "Refund Due" report mein rahega.
        Airline / supplier jitna wapas dega woh "Supplier Refund" mein.
      </InfoBox>
      <Text size="name">
        {dotted(
          `Sale: ${money(sale)}`,
          `Received: ${money(ticketPaid(shop, ticket))}`,
          showsCost && `Cost: ${money(ticketPurchase(ticket))}`,
        )}
      </Text>
      <Panes stackBelow={440}>
        <Dropdown
          label="Action"
          choices={refundStatuses.map((value) => ({ value, label: value }))}
          value={form.values.status}
          onChange={(status) => form.set({ status })}
        />
        <NumberField label="Customer Refund (Credit Note) Rs." value={customerRefund} onChange={setRefund} />
      </Panes>
      <Panes stackBelow={440}>
        <NumberField label="Pay Now (Rs.)" {...bound(form, 'payNow')} />
        <Dropdown label="Mode" choices={payModes} {...bound(form, 'mode')} />
      </Panes>
      <Panes stackBelow={440}>
        {showsCost && <NumberField label="Supplier / Airline Refund (Rs.)" {...bound(form, 'supplierRefund')} />}
        <TextField label="Note" hint="reason / penalty" {...bound(form, 'notes')} />
      </Panes>
      <InfoBox tone="warning">
        {dotted(
          `Customer charge (penalty kept): ${money(sale - credit)}`,
          `Refund due after this: ${money(refundDue)}`,
          isDue(stillOwed) && `Customer still owes: ${money(stillOwed)}`,
        )}
      </InfoBox>
    </>
  )
}

export async function showPayRefundVoucher(shop: ShopController, ticket: Ticket): Promise<void> {
  const [key, due] = [systemSource.newUid(), ticketRefundDue(shop, ticket)]
  const paymentId = await openTourPaymentSheet<string>({
    title: 'Pay Refund — Payment Voucher',
    subtitle: dotted(ticket.passenger_name, creditNoteNumber(ticket), `Due ${money(due)}`),
    width: 460,
    due,
    owed: () => 0,
    without: ['ref', 'date', 'note'],
    texts: { save: 'Pay & Print PV', noAmount: `Amount 1 se ${money(due)} tak.` },
    save: ({ amount, method, account }) =>
      agencyCalls(shop).payCreditNote(ticket.uid, { amount, mode: method, account, key }),
  })
  if (paymentId) await printVoucherOf(shop, requireRecord(shop, ticketPayments, paymentId))
}
