import { accepted } from '#core/database/refusal.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { agencyCalls } from '../../../access/agency.ts'
import { hasAgencyRight } from '../../../access/agencyUser.ts'
import { isAgencyFeatureOn } from '../../../access/features.ts'
import type { RowAction } from '../../../access/listParts.tsx'
import { navigateTo } from '../../../access/routes.ts'
import { openTourWhatsApp } from '../../../papers/handOut.ts'
import { ticketRefundDue } from '../../payments/openDues.ts'
import { printCreditNote } from '../papers/printCreditNote.tsx'
import { printPassengerSlips } from '../papers/printPassengerSlips.tsx'
import { printTicketReceipt, ticketPhone, ticketReceiptText } from '../papers/printTicketReceipt.tsx'
import { givenBack } from '../proposedRefund.ts'
import { isRefunded, type Ticket } from '../ticket.ts'
import { isReissued, isUnpaid } from '../ticketFacts.ts'
import { showPayRefundVoucher, showReceiveTicketPayment } from './moneyDialogs.tsx'
import { showRefundVoidTicket } from './showRefundVoidTicket.tsx'

export const openTicket = ({ uid }: Ticket): void => navigateTo('tickets', 'view', uid)

/** All that can be done with a ticket, by name. Each screen picks its own. */
export function ticketActions(shop: ShopController, ticket: Ticket) {
  const has = (feature: string) => isAgencyFeatureOn(shop, feature)
  const mayEdit = hasAgencyRight(shop, 'tickets:e')
  const mayReceive = hasAgencyRight(shop, 'tickets:c', 'tickets:e', 'ledger:c', 'quick:c')
  const isLive = !isRefunded(ticket)
  const isRefundedInPart = !isLive && ticket.cn_no > 0 && isDue(ticket.sale_price - givenBack(ticket).customer)
  const action = (
    isOffered: boolean,
    label: string,
    icon: string,
    run: (shop: ShopController, ticket: Ticket) => unknown,
  ): RowAction => isOffered && { label, icon, run: () => run(shop, ticket) }
  const goTo = (sub: string) => () => navigateTo('tickets', sub, ticket.uid)
  return {
    receive: action(mayReceive && isUnpaid(shop, ticket), 'Receive Payment', 'money_in', showReceiveTicketPayment),
    view: action(true, 'Ticket Detail', 'eye', goTo('view')),
    receipt: action(true, 'Print Receipt', 'printer', printTicketReceipt),
    edit: action(mayEdit, 'Edit Ticket', 'edit', goTo('edit')),
    whatsApp: action(has('t_wa'), 'WhatsApp', 'whatsapp', sendReceipt),
    slips: action(has('tk_slips'), 'Passenger Slips', 'qr', printPassengerSlips),
    reissue: action(
      mayEdit && isLive && !isReissued(ticket) && has('tk_reissue'),
      'Reissue',
      'refresh',
      goTo('reissue'),
    ),
    creditNote: action(!isLive && ticket.cn_no > 0 && has('tk_reissue'), 'Credit Note', 'invoice', printCreditNote),
    payRefund: action(
      mayEdit && isDue(ticketRefundDue(shop, ticket)),
      'Pay refund (PV)',
      'money_out',
      showPayRefundVoucher,
    ),
    refund: action(
      mayEdit && (isLive || isRefundedInPart),
      isLive ? 'Refund / Void' : 'Refund (more)',
      'return',
      showRefundVoidTicket,
    ),
    remove: action(hasAgencyRight(shop, 'tickets:d'), 'Delete', 'delete', askToDelete),
  }
}

const sendReceipt = (shop: ShopController, ticket: Ticket) =>
  openTourWhatsApp(ticketReceiptText(shop, ticket), ticketPhone(shop, ticket))

async function askToDelete(shop: ShopController, ticket: Ticket): Promise<void> {
  const title = 'Delete ticket + payments? (ledger reverse ho jayega)'
  if (!(await confirmDelete({ title }))) return
  accepted(await agencyCalls(shop).deleteTicket(ticket.uid))
  // the ticket's own page has nothing left to show
  navigateTo('tickets')
  notice('Ticket delete — payments reverse ho gayi.')
}
