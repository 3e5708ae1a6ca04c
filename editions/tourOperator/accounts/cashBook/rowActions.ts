import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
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
  const { line, document } = row
  if (!line) return document ? documentActions(shop, document) : []
  const remove = async () => {
    if (await confirmDelete({ title: 'Entry delete? Balance reverse ho jayega.' }))
      accepted(await agencyCalls(shop).deleteLedgerEntry(line.uid))
  }
  const mayDelete = hasAgencyRight(shop, 'ledger:d') && (isManualEntry(line) || line.rcv)
  return [
    { label: 'Receipt', icon: 'printer', run: () => printLedgerReceipt(shop, line, row) },
    mayDelete && { label: 'Delete', icon: 'delete', run: remove },
  ]
}
