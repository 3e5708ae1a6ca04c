import { refusalOf } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls, useAgency } from '../../../access/agency.ts'
import { isCostVisible, useCostVisible } from '../../../access/Profit.tsx'
import { ticketPaid } from '../../payments/openDues.ts'
import { accountOf, inCash, type Way, WayFields } from '../../payments/WayFields.tsx'
import { givenBack, proposedRefund, refundLeft } from '../proposedRefund.ts'
import { isRefunded, refundStatuses, type Ticket } from '../ticket.ts'
import { ticketPurchase, ticketRouteText } from '../ticketFacts.ts'

interface TypedRefund extends Record<'customerRefund' | 'payNow' | 'supplierRefund' | 'notes', string>, Way {
  status: (typeof refundStatuses)[number]
}

const typed = (amount: number) => String(roundMoney(amount))

/** What is typed comes on top of earlier refunds, as when a second passenger cancels later. */
export async function showRefundVoidTicket(shop: ShopController, ticket: Ticket): Promise<void> {
  const key = systemSource.newUid()
  const proposed = proposedRefund(shop, ticket)
  const before = givenBack(ticket)
  await openForm<TypedRefund>({
    title: 'Refund / Void Ticket',
    subtitle: dotted(ticket.passenger_name, ticketRouteText(ticket)),
    icon: 'return',
    width: 560,
    saveLabel: 'Confirm & Credit Note',
    saved: 'Credit note ban gaya.',
    values: {
      status: 'Refunded',
      customerRefund: isRefunded(ticket) ? '' : typed(proposed.customerRefund),
      payNow: typed(isRefunded(ticket) ? refundLeft(shop, ticket, before.customer) : proposed.payNow),
      supplierRefund: isRefunded(ticket) ? '' : typed(proposed.supplierRefund),
      ...inCash,
      notes: '',
    },
    fields: (form) => <RefundFields form={form} ticket={ticket} />,
    save: async (values) => {
      const { status, notes, mode, customerRefund, supplierRefund } = values
      const amounts = {
        customerRefund: roundMoney(before.customer + numberIn(customerRefund)),
        supplierRefund: isCostVisible(shop) ? roundMoney(before.supplier + numberIn(supplierRefund)) : undefined,
        payNow: numberIn(values.payNow),
      }
      const refund = { status, notes, mode, account: accountOf(values), ...amounts, key }
      return refusalOf(await agencyCalls(shop).refundTicket(ticket.uid, refund, ticket))
    },
  })
}

function RefundFields({ form, ticket }: { form: FormState<TypedRefund>; ticket: Ticket }) {
  const { shop } = useAgency()
  const showsCost = useCostVisible()
  const { customerRefund, payNow } = form.values
  const before = givenBack(ticket).customer
  const [sale, credit] = [ticket.sale_price, before + numberIn(customerRefund)]
  const leftFor = (typedRefund: string) => refundLeft(shop, ticket, before + numberIn(typedRefund))
  const refundDue = Math.max(0, leftFor(customerRefund) - numberIn(payNow))
  /** "Pay Now" follows until somebody types there. */
  function setRefund(next: string) {
    const follows = payNow === typed(leftFor(customerRefund))
    form.set({ customerRefund: next, ...(follows && { payNow: typed(leftFor(next)) }) })
  }
  return (
    <>
      <InfoBox>
        Credit Note banega. Customer ko jitna wapas dena hai woh "Customer Refund" mein likhein — abhi jitna diya woh
        "Pay Now" mein. Baqi "Refund Due" report mein rahega. Airline / supplier jitna wapas dega woh "Supplier Refund"
        mein.
      </InfoBox>
      <Text size="name">
        {dotted(
          `Sale: ${money(sale)}`,
          before > 0 && `Pehle refund: ${money(before)}`,
          `Received: ${money(ticketPaid(shop, ticket))}`,
          showsCost && `Cost: ${money(ticketPurchase(ticket))}`,
        )}
      </Text>
      <Panes stackBelow={440}>
        <Dropdown
          label="Action"
          choices={refundStatuses.map((value) => ({ value, label: value }))}
          {...bound(form, 'status')}
        />
        <NumberField label="Customer Refund (Credit Note) Rs." value={customerRefund} onChange={setRefund} />
      </Panes>
      <Panes stackBelow={440}>
        <NumberField label="Pay Now (Rs.)" {...bound(form, 'payNow')} />
        <WayFields way={form.values} onChange={form.set} />
      </Panes>
      <Panes stackBelow={440}>
        {showsCost && <NumberField label="Supplier / Airline Refund (Rs.)" {...bound(form, 'supplierRefund')} />}
        <TextField label="Note" hint="reason / penalty" {...bound(form, 'notes')} />
      </Panes>
      <InfoBox tone="warning">
        {dotted(
          `Customer charge (penalty kept): ${money(sale - credit)}`,
          `Refund due after this: ${money(refundDue)}`,
        )}
      </InfoBox>
    </>
  )
}
