/*
 * Opens quick payment sheets for taking money from a group, ticket or client and for paying a
 * supplier. Each exported function turns its records into options and names the agency call that
 * stores the payment; showQuickReceiveDialog does the rest. The chosen id drives everything in the
 * sheet: the proposed amount, the quick amounts, the pending box and the record that is finally
 * saved.
 */
import { roundRupees } from '#core/formats/rounding.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { inFull, openPaymentSheet } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { recordChoices } from '#kit/fields/namedChoices.ts'
import { money } from '#kit/formats/money.ts'
import { numberFieldText } from '#kit/formats/typedNumber.ts'
import { notice } from '#kit/overlays/notice.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { parties } from '../../parties/party.ts'
import { supplierPaidTotal, supplierPayableTotal, suppliers } from '../../parties/supplier.ts'
import type { Payment } from '../../posting/payment.ts'
import { groupBalance, groups } from '../groups/group.ts'
import { pendingTickets } from '../tickets/openTickets.ts'
import { ticketPending } from './openDues.ts'

interface ReceiveOption {
  value: string
  label: string
  /** none where the dialog does not show it */
  pending?: number
}

interface Question {
  title: string
  options: readonly ReceiveOption[]
  /** says where the rest is found, when the list is cut */
  help?: string
  /** money goes out */
  pays?: boolean
  /**
   * Gets the id of the chosen option and a payment that holds nothing but the amount.
   */
  save: (id: string, payment: Payment) => Promise<unknown>
}

/**
 * Limits the ticket and client lists; groups and suppliers are listed in full.
 */
const mostOptions = 100

/**
 * The amount put into the field: rounded, and zero where pending is missing or negative. A pending
 * of -500 proposes 0.
 */
const proposed = (option?: ReceiveOption) => Math.max(0, roundRupees(option?.pending ?? 0))

/** Cash for one record, chosen from a list. The amount is what is pending on it. */
async function showQuickReceiveDialog({ title, options, help, pays, save }: Question): Promise<void> {
  // Has to come first, because the sheet starts from options[0].
  if (options.length === 0) return notice('Koi record mojood nahi.', true)
  const optionOf = (id: string) => options.find(({ value }) => value === id)
  await openPaymentSheet({
    title,
    width: 520,
    due: proposed(options[0]),
    more: { id: options[0].value },
    // Worked out from the id chosen now, so the quick amount follows the dropdown instead of
    // staying with the first option.
    quickAmounts: ({ id }) => inFull(proposed(optionOf(id))),
    methods: [],
    without: ['ref', 'date', 'note'],
    texts: {
      amount: pays ? 'Amount to Pay *' : 'Amount Received *',
      save: pays ? '💸 Pay' : '✅ Receive',
      noAmount: 'Amount likhein.',
    },
    saved: pays ? '✅ Supplier ko payment ho gayi!' : '✅ Payment receive ho gayi!',
    // Choosing another record sets id and amount together, which replaces an amount already typed.
    // Otherwise the sum for one record could be saved on another. The box shows the pending figure
    // as it is, so it can be negative while the field proposes 0.
    firstFields: ({ values, set }) => {
      const pending = optionOf(values.id)?.pending
      return (
        <>
          <Dropdown
            label="Select"
            autoFocus
            choices={[...options]}
            help={help}
            value={values.id}
            onChange={(id) => set({ id, amount: numberFieldText(proposed(optionOf(id))) })}
          />
          {pending !== undefined && <InfoBox tone={pays ? 'warning' : 'success'}>Pending: {money(pending)}</InfoBox>}
        </>
      )
    },
    save: ({ id, amount }) => save(id, { amount }),
  })
}

/** For one group, or to choose among those that still owe something. */
export const showReceiveGroupPaymentDialog = (shop: ShopController, groupId = '') =>
  showQuickReceiveDialog({
    title: '🧳 Receive Group Payment',
    options: shop.docs
      .of(groups)
      .rows.filter((group) => (groupId ? group.uid === groupId : isDue(groupBalance(shop, group))))
      .map((group) => {
        // A group asked for by its id is listed even when nothing is due on it, and then proposes
        // its balance or 0. Without an id the filter keeps just the groups with a balance due.
        const pending = groupBalance(shop, group)
        return { value: group.uid, label: `${group.name} — ${money(pending)} pending`, pending }
      }),
    save: (id, payment) => agencyCalls(shop).receiveGroupPayment(id, payment, true),
  })

export function showReceiveTicketPaymentDialog(shop: ShopController): Promise<void> {
  const open = pendingTickets(shop)
  return showQuickReceiveDialog({
    title: '🎫 Receive Ticket Payment',
    options: open.slice(0, mostOptions).map((ticket) => {
      // The list is cut before this runs, so the pending sum is worked out for at most 100
      // tickets. The help text appears from the 101st on.
      const pending = ticketPending(shop, ticket)
      return { value: ticket.uid, label: `${ticket.pnr_code} — ${ticket.passenger_name} — ${money(pending)}`, pending }
    }),
    help: open.length > mostOptions ? 'Purane tickets ki wasooli Flight Tickets se karein.' : undefined,
    save: (id, payment) => agencyCalls(shop).receiveTicketPayment(id, payment, true),
  })
}

/**
 * These options carry no pending sum, so no box is shown and the amount starts from 0. Like the
 * tickets, the clients are cut at 100, with a help text when there are more.
 */
export function showReceiveClientPaymentDialog(shop: ShopController): Promise<void> {
  const { rows } = shop.docs.of(parties)
  return showQuickReceiveDialog({
    title: '🧑 Receive Client Payment',
    options: recordChoices(rows.slice(0, mostOptions)),
    help: rows.length > mostOptions ? 'Purane clients ki wasooli Payments se karein.' : undefined,
    save: agencyCalls(shop).receivePartyPayment,
  })
}

export const showQuickPaySupplierDialog = (shop: ShopController) =>
  showQuickReceiveDialog({
    title: '🚚 Pay Supplier',
    pays: true,
    options: recordChoices(shop.docs.of(suppliers).rows).map(({ value, label }) => {
      // Settled and overpaid suppliers stay in the list. With 5000 payable and 6000 paid, the
      // label shows -1000 and the sheet proposes 0.
      const pending = supplierPayableTotal(shop, value) - supplierPaidTotal(shop, value)
      return { value, label: `${label} — ${money(pending)} payable`, pending }
    }),
    save: agencyCalls(shop).paySupplier,
  })
