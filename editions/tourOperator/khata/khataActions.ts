/*
 * Decides which buttons a party's khata and each of its rows offer, and carries out the ones that
 * take several steps. The lists are put together from the user's rights, from the sides the party
 * has (client, supplier or both) and from the fields of the row. An action that does not apply
 * stays in the list as false, so whoever draws a list has to drop these; moneyActions does so
 * itself. Changes to the books go through agencyCalls, and deletions ask first.
 */
import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { confirm, confirmDelete } from '#kit/overlays/confirm.tsx'
import { agencyCalls } from '../access/agency.ts'
import { hasAgencyRight } from '../access/agencyUser.ts'
import type { RowAction } from '../access/listParts.tsx'
import { findRecord } from '../access/record.ts'
import { type Module, mayOpenRoute, navigateTo } from '../access/routes.ts'
import { sendTourPicture, showTourShareSheet } from '../papers/showTourShareSheet.tsx'
import type { Party } from '../parties/party.ts'
import { showPartyForm } from '../parties/showPartyForm.tsx'
import { showSupplierForm } from '../parties/showSupplierForm.tsx'
import { manualPrefix } from '../posting/ledgerLine.ts'
import { isStanding, posSales } from '../travel/counter/posSale.ts'
import { printPosReceipt } from '../travel/counter/printPosReceipt.tsx'
import { returnSale } from '../travel/counter/RecentSales.tsx'
import { showBuyStockDialog } from '../travel/inventory/showBuyStockDialog.tsx'
import { findDocument } from '../travel/lineDocuments/documentFamilies.ts'
import { openDocument } from '../travel/lineDocuments/openDocument.ts'
import type { PaymentRecord } from '../travel/payments/cashVouchers.ts'
import { printVoucherOf } from '../travel/payments/printCashVoucher.tsx'
import { printTicketReceipt } from '../travel/tickets/papers/printTicketReceipt.tsx'
import { printTicketStatement } from '../travel/tickets/papers/printTicketStatement.tsx'
import type { PartyRef, PartyStatement, PartyStatementRow } from './partyStatement.ts'
import { offersReceipts, showPaySupplierDialog, showReceivePaymentDialog } from './payments/paymentDialogs.tsx'
import { statementPaper } from './statementPaper.tsx'

export const listOfParty = (party?: Party): 'agents' | 'customers' =>
  party?.party_type === 'Agent' ? 'agents' : 'customers'

/**
 * The client side decides whenever there is one. For a party that is both, 'tickets:e' or
 * 'tickets:d' is asked and the supplier right is not looked at.
 */
const may = (shop: ShopController, { client }: PartyRef, letter: 'e' | 'd') =>
  hasAgencyRight(shop, `${client ? 'tickets' : 'suppliers'}:${letter}`)

/**
 * A party that is both opens the client form here. Its supplier form is reached from the
 * supplier's opening row, through editOpening in entryActions.
 */
const editParty = (shop: ShopController, { client, supplier }: PartyRef) =>
  client ? showPartyForm(shop, client.party_type, client) : showSupplierForm(shop, supplier)

/** The buttons of a khata. Those that need the statement wait for it; `list` is where a deletion leads. */
export function khataActions(
  shop: ShopController,
  party: PartyRef,
  list: Module,
  statement?: PartyStatement,
): RowAction[] {
  const { client } = party
  const mayEdit = may(shop, party, 'e')
  // Spread into a button that needs the statement: it is disabled while there is none, and `run`
  // checks again, so a press that comes too early does nothing.
  const withStatement = (use: (statement: PartyStatement) => unknown) => ({
    disabled: !statement,
    run: () => statement && use(statement),
  })
  // Called from within the buttons' `run`, so the paper is built on the press and not each time
  // the list of buttons is made.
  const paper = (statement: PartyStatement) => statementPaper(shop, party, statement)
  return [
    mayEdit && { label: 'Edit', icon: 'edit', run: () => editParty(shop, party) },
    may(shop, party, 'd') && {
      label: 'Delete',
      icon: 'delete',
      kind: 'danger',
      run: () => deleteParty(shop, party, list),
    },
    mayOpenRoute(shop, 'tickets', 'new') && {
      label: 'New Ticket',
      icon: 'add',
      run: () => navigateTo('tickets', 'new', party.main.uid),
    },
    mayEdit &&
      hasAgencyRight(shop, 'inventory:c') && {
        label: 'Buy (saman)',
        icon: 'add',
        // Offered to a client who is no supplier yet as well; buyFromParty then asks whether to
        // make him one.
        run: () => buyFromParty(shop, party),
      },
    !!client &&
      mayOpenRoute(shop, 'pos') && { label: 'POS Sale', icon: 'add', run: () => navigateTo('pos', '', client.uid) },
    { label: 'Statement Print', icon: 'printer', ...withStatement((all) => showTourShareSheet(shop, paper(all))) },
    !!client &&
      !!statement?.ticketCount && {
        label: 'Ticket Statement',
        icon: 'ticket',
        // This button is absent, not disabled, until there is a statement with at least one ticket
        // in it, unlike those that use withStatement.
        run: () => printTicketStatement(shop, client),
      },
    {
      label: 'WhatsApp (PNG)',
      icon: 'whatsapp',
      kind: 'send',
      ...withStatement((all) => sendTourPicture(shop, paper(all))),
    },
  ]
}

/**
 * A party that is both can get two buttons, of which receiving is the primary one and paying is
 * plain. For a party that is only a supplier, paying becomes the primary one.
 */
export function moneyActions(shop: ShopController, party: PartyRef): PageAction[] {
  const { client, supplier } = party
  const actions: RowAction[] = [
    !!client &&
      offersReceipts(shop) && {
        label: 'Receive Payment',
        icon: 'money_in',
        kind: 'primary',
        run: () => showReceivePaymentDialog(shop, client.uid),
      },
    !!supplier &&
      may(shop, party, 'e') && {
        label: 'Pay Supplier',
        icon: 'money_out',
        kind: client ? 'plain' : 'primary',
        run: () => showPaySupplierDialog(shop, supplier),
      },
  ]
  return actions.filter((action) => action !== false)
}

/**
 * For a party that is both, only the client is deleted by this call; deleteSupplier is for a party
 * without a client side. The page is left after the call has come back, not before.
 */
async function deleteParty(shop: ShopController, { client, main }: PartyRef, list: Module) {
  const text = 'Is ke purane bills aur payments hisaab mein rahenge.'
  if (!(await confirmDelete({ title: `${main.name} delete karein?`, text }))) return
  const calls = agencyCalls(shop)
  accepted(await (client ? calls.deleteClient(client.uid) : calls.deleteSupplier(main.uid)))
  navigateTo(list)
}

async function buyFromParty(shop: ShopController, { supplier, main }: PartyRef): Promise<void> {
  const question = {
    title: `${main.name} abhi supplier nahi hai.`,
    text: 'Supplier bhi bana dein? (supplier list aur BUY dono jagah aayega)',
    yes: 'Haan, supplier bhi',
  }
  // Stock is bought from a supplier record, so a client without one must become a supplier first.
  // If the user declines, the function ends before anything is written.
  if (!supplier && !(await confirm(question))) return
  // An existing supplier is used as it is. Otherwise the call's accepted result is the supplier id
  // that the dialog needs, so it has to be awaited before the dialog opens.
  const supplierId = supplier?.uid ?? accepted(await agencyCalls(shop).ensureSupplierForClient(main.uid))
  await showBuyStockDialog(shop, { supplierId })
}

/** What can be done with one row of a khata. */
export function entryActions(shop: ShopController, party: PartyRef, row: PartyStatementRow): RowAction[] {
  const { kind, ticket, voucherId, line } = row
  // The first source decides what the menu offers, even where the row gathers several;
  // deleteEntry, in contrast, takes all of them. It may be undefined, as for a row that rests on a
  // ledger line.
  const source = row.sources.at(0)
  const sale = findRecord(shop, posSales, source?.uid ?? '')
  // Without a source record the ledger line's own `src` is tried, so a row that only has a line
  // can still lead to its document.
  const document = findDocument(shop, source?.uid ?? line?.src ?? '')
  // The cast holds because the two buttons that use this first check that the source has an `rv`
  // or `pv` above zero.
  const printVoucher = () => printVoucherOf(shop, source as PaymentRecord)
  // a party that is both has an opening on each side, and each has its own form
  const editOpening = () => (source ? showSupplierForm(shop, party.supplier) : editParty(shop, party))
  return [
    !!ticket && { label: 'Ticket kholein', icon: 'ticket', run: () => navigateTo('tickets', 'view', ticket.uid) },
    !!ticket &&
      kind === 'sale' && { label: 'Ticket receipt', icon: 'printer', run: () => printTicketReceipt(shop, ticket) },
    !!document && { label: 'Document kholein', icon: 'invoice', run: () => openDocument(shop, document) },
    !!voucherId && { label: 'Voucher kholein', icon: 'voucher', run: () => navigateTo('entryv', 'edit', voucherId) },
    kind === 'recv' &&
      !!source &&
      'rv' in source &&
      source.rv > 0 && { label: 'Receipt (RV) print', icon: 'printer', run: printVoucher },
    !!source && 'pv' in source && source.pv > 0 && { label: 'Payment (PV) print', icon: 'printer', run: printVoucher },
    !!sale && { label: 'POS receipt print', icon: 'printer', run: () => printPosReceipt(shop, sale) },
    !!sale &&
      kind === 'pos' &&
      isStanding(sale) &&
      hasAgencyRight(shop, 'inventory:d') && {
        label: 'Return / delete sale',
        icon: 'return',
        // Only the row of the sale itself offers this, while the sale stands and with
        // 'inventory:d'. Printing the receipt asks for none of these and is offered on any row
        // whose source is a POS sale.
        run: () => returnSale(shop, sale),
      },
    kind === 'open' && may(shop, party, 'e') && { label: 'Opening badlein (Edit)', icon: 'edit', run: editOpening },
    (line ? hasAgencyRight(shop, 'ledger:d') : may(shop, party, 'd') && isReversible(row)) && {
      label: 'Delete (reverse)',
      icon: 'delete',
      // There are two ways to this button: a row with a ledger line needs 'ledger:d' alone, any
      // other row needs the party's delete right and must pass isReversible. deleteEntry splits on
      // `line` in the same way, so the two must be changed together.
      run: () => deleteEntry(shop, party, row),
    },
  ]
}

/** Money, stock buys and manual entries. What a ticket, a document or a voucher has posted is changed there. */
function isReversible({ kind, voucherId, sources: [source] }: PartyStatementRow): boolean {
  if (voucherId || !source) return false
  // A source with a `source_type` is a purchase. It can be reversed here if it is a stock buy
  // ('inv') or a manual entry, known by the prefix of its `src`; any other purchase belongs to
  // what posted it.
  if ('source_type' in source) return source.source_type === 'inv' || source.src.startsWith(manualPrefix)
  // What is left is judged by the kind of the row: money received, refunded or paid to a supplier
  // passes, while a 'sale' row, for example, does not.
  return kind === 'recv' || kind === 'refund' || kind === 'spay'
}

async function deleteEntry(shop: ShopController, { main }: PartyRef, row: PartyStatementRow): Promise<void> {
  const { sources, line, kind, lena, dena } = row
  // what goods have cost is not for everybody
  const sum = kind === 'buy' ? 'Khareed' : money(Math.max(lena, dena))
  const text = dotted(main.name, sum, row.reference, row.detail)
  if (!(await confirmDelete({ title: 'Yeh entry delete karein? Ledger reverse ho jayega.', text }))) return
  // A ledger line is deleted by its own uid. Otherwise the uids of all sources go in one call,
  // since a row may stand for several records and deleting only the first would leave the rest in
  // the books.
  const calls = agencyCalls(shop)
  accepted(await (line ? calls.deleteLedgerEntry(line.uid) : calls.deleteKhataEntry(sources.map(({ uid }) => uid))))
}
