/*
 * Builds the actions offered on a cash book row: a row with a ledger line can be printed and
 * perhaps deleted, and one that waits for money gets the actions of its document. Rights are read
 * when the list is built, and a refused action leaves a falsy entry in it. Dialogs, printing and
 * the delete call start when an action runs.
 */
import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import type { RowAction } from '../../access/listParts.tsx'
import { isManualEntry } from '../../posting/ledgerLine.ts'
import type { LineDocument } from '../../travel/lineDocuments/lineDocument.ts'
import { openDocument } from '../../travel/lineDocuments/openDocument.ts'
import { openDocumentReceiveDialog } from '../../travel/lineDocuments/openDocumentReceiveDialog.tsx'
import { printLedgerReceipt } from './ledgerPapers.tsx'
import type { LedgerViewRow } from './ledgerView.ts'

export const documentActions = (shop: ShopController, document: LineDocument): RowAction[] => [
  hasAgencyRight(shop, 'ledger:c') && {
    label: 'Mark received',
    icon: 'money_in',
    run: () => openDocumentReceiveDialog(shop, document),
  },
  { label: 'Open', icon: 'outside', run: () => openDocument(shop, document) },
]

export function ledgerRowActions(shop: ShopController, row: LedgerViewRow): RowAction[] {
  const { line, due } = row
  if (!line) return due ? documentActions(shop, due.document) : []
  const remove = async () => {
    const text = dotted(money(line.amount), line.desc)
    if (await confirmDelete({ title: 'Entry delete? Balance reverse ho jayega.', text }))
      accepted(await agencyCalls(shop).deleteLedgerEntry(line.uid))
  }
  // Besides the right, the line has to be a manual entry or carry `rcv`; other lines can be
  // printed but not deleted from here.
  const mayDelete = hasAgencyRight(shop, 'ledger:d') && (isManualEntry(line) || line.rcv)
  return [
    { label: 'Receipt', icon: 'printer', run: () => printLedgerReceipt(shop, line, row) },
    mayDelete && { label: 'Delete', icon: 'delete', run: remove },
  ]
}
