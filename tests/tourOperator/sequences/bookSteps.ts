/*
 * Prepares the steps that random sequences take with an agency's parties, suppliers, ledger
 * entries, expenses, accounts and backups, drawing their arguments from the given choices. A step
 * works in two stages: called with the world and the choices it gives back a function, and calling
 * that function carries it out, so the runner can press the same one twice. The steps share the
 * world: deleting a party leaves its id in `keptOpenings`, and `backUp` leaves in `world.backup`
 * what both restoring steps put back. `satisfies` checks the table against `Step` but keeps its
 * keys as literal names, which the runner draws from.
 */
import { currencyDeals } from '#editions/tourOperator/accounts/currency/currencyDeal.ts'
import { expenses } from '#editions/tourOperator/accounts/expenses/expense.ts'
import { entryVouchers } from '#editions/tourOperator/khata/vouchers/entryVoucher.ts'
import { accountOptions } from '#editions/tourOperator/parties/accountOptions.ts'
import { parties, partyReceipts } from '#editions/tourOperator/parties/party.ts'
import { supplierPayments, supplierPurchases, suppliers } from '#editions/tourOperator/parties/supplier.ts'
import { accountHeads, ownAccounts } from '#editions/tourOperator/posting/accounts.ts'
import { ledgerLines } from '#editions/tourOperator/posting/ledgerLine.ts'
import { agencyCollections } from '#editions/tourOperator/shell/settings/backupOperations.ts'
import { posReceipts } from '#editions/tourOperator/travel/counter/posSale.ts'
import { groups } from '#editions/tourOperator/travel/groups/group.ts'
import { ticketPayments } from '#editions/tourOperator/travel/tickets/ticket.ts'
import { payment, pressing } from './saleSteps.ts'
import { type Choices, live, type Step, type World } from './world.ts'

/** Mostly a party's or a supplier's share, since those lines have records beside them. */
function anyAccount(choose: Choices, { agency }: World): string {
  // Read afresh on each call, so the draw follows what `accountOptions` answers at this point of
  // the sequence.
  const keys = agency.tx(accountOptions).map(({ value }) => value)
  // Unless the draw is 0, the choice is narrowed to 1002 and the keys with a `|` in them. From
  // 1002, 4001 and `2001|s1` that leaves 1002 and `2001|s1`, so 4001 can come up only on a draw of
  // 0. Naming 1002 outright also keeps the narrowed list from being empty while no key has a `|`.
  return choose.oneOf(...(choose.below(3) ? ['1002', ...keys.filter((key) => key.includes('|'))] : keys))
}

const deletingParty =
  (operation: 'deleteClient' | 'deleteClientRecord'): Step =>
  (world, choose) => {
    const id = choose.id(parties)
    // Noted while the step is prepared, before the deletion runs and whether or not it is
    // accepted. The invariants hand this set to the expected balances and pass over lines out of
    // step under these ids; without it, an opening that outlives its party would be reported as a
    // problem.
    world.keptOpenings.add(id)
    return () => world.do[operation](id)
  }

/**
 * The flag is bound when the table below is built. The choices go unused, since a restore takes
 * its documents wholly from the world.
 */
const restoring =
  (isOnNewComputer: boolean): Step =>
  (world) =>
  () => {
    // Steps come in random order, so a restore may be drawn before any backup was made; it then
    // does nothing.
    if (!world.backup) return
    // This has to come first, so that the documents go into the newly started world. The plain
    // restore runs against the agency as the sequence has left it.
    if (isOnNewComputer) world.startEmpty()
    world.do.restoreAgencyDocs(world.backup.docs)
  }

/** Parties, suppliers, the office's own entries, and backups. */
export const bookSteps = {
  saveClient: pressing('saveClient', (choose) => [
    { name: choose.key(), opening: choose.amount(), opening_side: choose.oneOf('Dr', 'Dr', 'Cr') },
    choose.target(parties),
    choose.oneOf(false, true, undefined),
  ]),
  saveClientDetails: pressing('saveClientDetails', (choose) => [{ name: choose.key() }, choose.target(parties)]),
  addWalkIn: pressing('addWalkIn', () => ['Guest']),
  ensureSupplierForClient: pressing('ensureSupplierForClient', (choose) => [choose.id(parties)]),
  addClientForSupplier: pressing('addClientForSupplier', (choose) => [choose.id(suppliers)]),
  deleteClient: deletingParty('deleteClient'),
  deleteClientRecord: deletingParty('deleteClientRecord'),
  receivePartyPayment: pressing('receivePartyPayment', (choose) => [choose.id(parties), payment(choose, 15_000)]),
  receiveClientPayment: pressing('receiveClientPayment', (choose) => [choose.id(parties), payment(choose)]),
  deleteClientReceipt: pressing('deleteClientReceipt', (choose) => [choose.id(partyReceipts)]),
  deleteKhataEntry: pressing('deleteKhataEntry', (choose) => [
    [partyReceipts, ticketPayments, posReceipts, supplierPayments, supplierPurchases].flatMap(
      (family) => (choose.below(2) && choose.id(family)) || [],
    ),
  ]),

  saveSupplier: pressing('saveSupplier', (choose) => [
    { name: choose.key(), opening_payable: choose.amount() },
    choose.target(suppliers),
  ]),
  paySupplier: pressing('paySupplier', (choose) => [choose.id(suppliers), payment(choose)]),
  deleteSupplierPayment: pressing('deleteSupplierPayment', (choose) => [choose.id(supplierPayments)]),
  deleteSupplier: pressing('deleteSupplier', (choose) => [choose.id(suppliers)]),

  saveJournal: pressing('saveJournal', (choose, world) => {
    // Both amounts are used once on each side, so the voucher balances whichever accounts are
    // drawn: 300 and 200 give debits of 300 + 200 and credits of 200 + 300.
    const [first, second] = [choose.amount(), choose.amount()]
    // Each row draws its own account, so one account may turn up in several rows, even on both
    // sides.
    const row = (dr: number, cr: number) => ({ acc: anyAccount(choose, world), dr, cr, desc: '' })
    // The credits run in the opposite order to the debits: 300 Dr, 200 Dr, 200 Cr, 300 Cr. The
    // first debit thus meets its equal only in the last row.
    const rows = [row(first, 0), row(second, 0), row(0, second), row(0, first)]
    return [{ type: choose.oneOf('JV', 'BP'), date: choose.date(), rows }, choose.target(entryVouchers)]
  }),
  deleteEntryVoucher: pressing('deleteEntryVoucher', (choose) => [choose.id(entryVouchers)]),
  postManualEntry: pressing('postManualEntry', (choose, world) => [
    { debit: anyAccount(choose, world), credit: anyAccount(choose, world), amount: choose.amount(), desc: 'Entry' },
  ]),
  deleteLedgerEntry: pressing('deleteLedgerEntry', (choose, world) => [
    choose.oneOf(...live(world, ledgerLines).filter(({ src }) => src))?.uid ?? '',
  ]),
  saveExpense: pressing('saveExpense', (choose) => [
    { amount: choose.amount(), payment_mode: choose.oneOf('Cash', 'Cheque'), expense_date: choose.date() },
    choose.target(expenses),
  ]),
  deleteExpense: pressing('deleteExpense', (choose) => [choose.id(expenses)]),
  saveForexDeal: pressing('saveForexDeal', (choose) => {
    // Settled before the amount, which is drawn with 900 for a purchase but with 90 for a sale.
    const type = choose.oneOf<'Buy' | 'Sale'>('Buy', 'Sale')
    // The rate moves in tenths from 70 upwards, so deals in the one currency differ in price: a
    // draw of 51 gives 70 + 5.1 = 75.1.
    const deal = { type, amount: choose.amount(type === 'Buy' ? 900 : 90), rate: 70 + choose.below(99) / 10 }
    return [{ ...deal, currency: 'SAR', pay_mode: choose.oneOf('Cash', 'Cheque') }, choose.target(currencyDeals)]
  }),
  deleteForexDeal: pressing('deleteForexDeal', (choose) => [choose.id(currencyDeals)]),
  createAccount: pressing('createAccount', (choose) => [
    {
      code: `600${choose.below(2)}`,
      name: 'Own',
      head: 'Assets',
      nature: choose.oneOf('Dr', 'Cr'),
      l2: '',
      opening: choose.oneOf(0, choose.amount()),
    },
  ]),
  renameAccount: pressing('renameAccount', (choose) => [choose.id(ownAccounts), 'Renamed']),
  deleteAccount: pressing('deleteAccount', (choose) => [`600${choose.below(2)}`]),
  addAccountHead: pressing('addAccountHead', () => [{ head: 'Assets', level: 1, name: 'Head', parent: '' }]),
  deleteAccountHead: pressing('deleteAccountHead', (choose) => [choose.id(accountHeads)]),

  quickPilgrim: pressing('quickPilgrim', (choose) => [
    { name: 'Ali', passport_no: 'ab1', phone: '', gender: 'M', pax_type: 'Adult', group_id: choose.idOrNone(groups) },
  ]),
  quickGroup: pressing('quickGroup', (choose) => [
    { name: 'Rajab', leader: 'Ali', departure: '', cost: choose.amount(), sale: 9000, advance: choose.amount() },
  ]),
  quickCurrencyDeal: pressing('quickCurrencyDeal', (choose) => [
    { type: choose.oneOf('Buy', 'Sale'), currency: 'SAR', amount: choose.amount(90), rate: 75.1, customer_name: '' },
  ]),
  quickExpense: pressing('quickExpense', (choose) => [{ category: 'Rent', description: '', amount: choose.amount() }]),
  quickClient: pressing('quickClient', (choose) => [{ name: choose.key(), contact: '' }]),
  quickSupplier: pressing('quickSupplier', (choose) => [{ name: choose.key(), contact: '', service_type: 'Hotel' }]),

  backUp: (world) => () => {
    // Each backup replaces the one before, so a restore goes back to the latest. All collections
    // go into one flat list, the form in which `restoreAgencyDocs` is handed them above.
    world.backup = world.agency.tx((tx) => ({
      docs: agencyCollections.flatMap((name) => tx.listDocs(name)),
      at: tx.now,
    }))
  },
  restore: restoring(false),
  restoreOnNewComputer: restoring(true),
} satisfies Record<string, Step>
