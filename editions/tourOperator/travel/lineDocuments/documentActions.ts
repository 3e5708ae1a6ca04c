/*
 * Works out which actions a user gets for a document. Rights, features and the amount due are
 * checked while the list is built, and an action that does not apply becomes false in its place;
 * the work itself waits for `run`. Editing goes by the module whose list is open, whereas
 * receiving and deleting go by the document's own kind, read from its id, so these two can be used
 * outside that list as well.
 */
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { isAgencyFeatureOn } from '../../access/features.ts'
import { openRowMenu, type RowAction } from '../../access/listParts.tsx'
import { type Module, menuGroupForModule, navigateTo } from '../../access/routes.ts'
import { openTourWhatsApp } from '../../papers/handOut.ts'
import { documentKindOf } from './documentFamilies.ts'
import { documentPhone, documentWhatsAppText, isDocumentDue } from './documentTexts.ts'
import { documentNumber, isRefundDocument, type LineDocument } from './lineDocument.ts'
import { openDocumentReceiveDialog } from './openDocumentReceiveDialog.tsx'
import { printLineDocument } from './printLineDocument.tsx'

/** What can be done with a document in the list of a module. */
export function buildDocumentRowActions(shop: ShopController, document: LineDocument, module: Module): RowAction[] {
  const rights = menuGroupForModule(module)
  // Print opens a second menu, as the choice between showing and hiding prices comes first.
  const choosePrint = () =>
    openRowMenu(`Print ${documentNumber(document)}`, [
      { label: 'With Prices', icon: 'printer', run: () => printLineDocument(shop, document) },
      { label: 'Hide Prices', icon: 'printer', run: () => printLineDocument(shop, document, true) },
    ])
  return [
    { label: 'Print', icon: 'printer', run: choosePrint },
    isAgencyFeatureOn(shop, 't_wa') && {
      label: 'WhatsApp',
      icon: 'whatsapp',
      // The text and the phone number are put together on the click, not for each row whose menu
      // is built.
      run: () => openTourWhatsApp(documentWhatsAppText(shop, document), documentPhone(shop, document)),
    },
    receiveAction(shop, document),
    hasAgencyRight(shop, `${rights}:e`) && {
      label: 'Edit',
      icon: 'edit',
      run: () => navigateTo(module, 'edit', document.uid),
    },
    deleteAction(shop, document),
  ]
}

export function receiveAction(shop: ShopController, document: LineDocument): RowAction {
  const module = documentKindOf(document.uid)?.module
  // An id of no known kind has no module to ask rights for, and a document with nothing due has
  // nothing to receive.
  if (!module || !isDocumentDue(shop, document)) return false
  return (
    hasAgencyRight(shop, `${module}:c`, `${module}:e`, 'ledger:c') && {
      label: isRefundDocument(document) ? 'Refund pay' : 'Receive payment',
      icon: 'money_in',
      run: () => openDocumentReceiveDialog(shop, document),
    }
  )
}

export function deleteAction(
  shop: ShopController,
  document: LineDocument,
  title = `Delete ${documentNumber(document)}? Iski ledger postings bhi hat jayengi.`,
): RowAction {
  const module = documentKindOf(document.uid)?.module
  async function run() {
    // Nothing is sent until the user has confirmed, and only the id goes out.
    if (await confirmDelete({ title })) accepted(await agencyCalls(shop).deleteDocument(document.uid))
  }
  return !!module && hasAgencyRight(shop, `${module}:d`) && { label: 'Delete', icon: 'delete', run }
}
