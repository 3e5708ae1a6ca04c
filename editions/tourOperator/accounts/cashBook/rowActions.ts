import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import type { RowAction } from '../../access/listParts.tsx'
import { navigateTo } from '../../access/routes.ts'
import { listOfParty } from '../../khata/khataActions.ts'
import { showReceivePaymentDialog } from '../../khata/payments/paymentDialogs.tsx'
import type { Receivable } from '../../khata/receivable.ts'
import { isManualEntry } from '../../posting/ledgerLine.ts'
import { openDocument } from '../../travel/lineDocuments/openDocument.ts'
import { openDocumentReceiveDialog } from '../../travel/lineDocuments/openDocumentReceiveDialog.tsx'
import { showReceiveGroupPaymentDialog } from '../../travel/payments/receiveDialogs.tsx'
import { showReceiveTicketPayment } from '../../travel/tickets/screens/moneyDialogs.tsx'
import { printLedgerReceipt } from './ledgerPapers.tsx'
import type { LedgerViewRow } from './ledgerView.ts'

/** An opening balance, an entry and a counter sale are paid and opened in their party's khata. */
function ways(
  shop: ShopController,
  { group, ticket, document, party }: Receivable,
): [receive: () => unknown, open: () => void] {
  if (group)
    return [() => showReceiveGroupPaymentDialog(shop, group.uid), () => navigateTo('groups', 'view', group.uid)]
  if (ticket) return [() => showReceiveTicketPayment(shop, ticket), () => navigateTo('tickets', 'view', ticket.uid)]
  if (document) return [() => openDocumentReceiveDialog(shop, document), () => openDocument(shop, document)]
  return [() => showReceivePaymentDialog(shop, party?.uid), () => navigateTo(listOfParty(party), 'view', party?.uid)]
}

export function receivableActions(shop: ShopController, due: Receivable): RowAction[] {
  const [receive, open] = ways(shop, due)
  return [
    hasAgencyRight(shop, 'ledger:c') && { label: 'Mark received', icon: 'money_in', run: receive },
    { label: 'Open', icon: 'outside', run: open },
  ]
}

export function ledgerRowActions(shop: ShopController, row: LedgerViewRow): RowAction[] {
  const { line, due } = row
  if (!line) return due ? receivableActions(shop, due) : []
  const remove = async () => {
    const text = dotted(money(line.amount), line.desc)
    if (await confirmDelete({ title: 'Entry delete? Balance reverse ho jayega.', text }))
      accepted(await agencyCalls(shop).deleteLedgerEntry(line.uid))
  }
  const mayDelete = hasAgencyRight(shop, 'ledger:d') && (isManualEntry(line) || line.rcv)
  return [
    { label: 'Receipt', icon: 'printer', run: () => printLedgerReceipt(shop, line, row) },
    mayDelete && { label: 'Delete', icon: 'delete', run: remove },
  ]
}
