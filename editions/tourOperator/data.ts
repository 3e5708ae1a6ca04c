/*
 * Gathers what the tour operator edition declares about its data into one `defineData` call: the
 * operations that change it, the document families that hold it, and a step named under
 * `afterPull`. The subject modules define these pieces, and this module only imports and orders
 * them. Screens use both lists indirectly: the demo button finds groups through `docs.of(groups)`
 * and starts a write by its key, as in `calls.loadTourDemoData()`. A renamed key in a module's
 * `writes` therefore reaches its callers too. The order of the families carries meaning, because
 * the history is read in that order.
 */
import { defineData } from '#core/database/operations.ts'
import { staffUsers } from './access/agencyUser.ts'
import { agencySettings } from './access/settings.ts'
import { chartOperations } from './accounts/chart/operations.ts'
import { currencyDeals } from './accounts/currency/currencyDeal.ts'
import { currencyOperations } from './accounts/currency/operations.ts'
import { expenses } from './accounts/expenses/expense.ts'
import { expenseOperations } from './accounts/expenses/operations.ts'
import { repostAfterPull } from './accounts/repostAfterPull.ts'
import { demoOperations } from './demo/loadTourDemoData.ts'
import { partyOperations } from './khata/operations.ts'
import { receiptOperations } from './khata/receiptOperations.ts'
import { supplierOperations } from './khata/suppliers/operations.ts'
import { entryVouchers } from './khata/vouchers/entryVoucher.ts'
import { voucherOperations } from './khata/vouchers/operations.ts'
import { parties, partyReceipts } from './parties/party.ts'
import { supplierPayments, supplierPurchases, suppliers } from './parties/supplier.ts'
import { accountHeads, ownAccounts } from './posting/accounts.ts'
import { activities } from './posting/activity.ts'
import { ledgerLines } from './posting/ledgerLine.ts'
import { postingOperations } from './posting/operations.ts'
import { pictures } from './posting/pictures.ts'
import { loginOperations } from './security/loginOperations.ts'
import { userOperations } from './security/users/userOperations.ts'
import { quickOperations } from './shell/quick/operations.ts'
import { agencyBackupOperations } from './shell/settings/backupOperations.ts'
import { counterOperations } from './travel/counter/operations.ts'
import { posReceipts, posSales } from './travel/counter/posSale.ts'
import { groupPayments, groups } from './travel/groups/group.ts'
import { groupOperations } from './travel/groups/operations.ts'
import { hotelVoucherOperations } from './travel/hotelVouchers/operations.ts'
import { inventoryItems, stockMovements } from './travel/inventory/item.ts'
import { inventoryOperations } from './travel/inventory/operations.ts'
import { documentFamilies } from './travel/lineDocuments/documentFamilies.ts'
import { documentOperations } from './travel/lineDocuments/operations.ts'
import { packageOperations } from './travel/packages/operations.ts'
import { umrahPackages } from './travel/packages/umrahPackage.ts'
import { pilgrimOperations } from './travel/pilgrims/operations.ts'
import { pilgrims } from './travel/pilgrims/pilgrim.ts'
import { seatBlockOperations } from './travel/seatBlocks/operations.ts'
import { ticketOperations } from './travel/tickets/operations.ts'
import { ticketPaymentOperations } from './travel/tickets/paymentOperations.ts'
import { binEntries, ticketPayments, tickets } from './travel/tickets/ticket.ts'

/**
 * A subject may appear in both lists, since its operations and its families are separate exports:
 * `groupOperations` stands in the first, `groups` and `groupPayments` in the second. Place a new
 * family by when its rows are needed, not by the module it comes from. `binEntries`, for example,
 * shares a module with `tickets` but is read near the end, just before the ledger and the log.
 * `documentFamilies` is spread because it holds several families, which take their place together
 * after the pilgrims. Putting a long family ahead of the ones that balances need would make those
 * balances wait for it.
 */
export const tourOperatorData = defineData({
  name: 'caravo',
  operations: [
    // one subject a line
    postingOperations,
    loginOperations,
    userOperations,
    agencyBackupOperations,
    documentOperations,
    voucherOperations,
    expenseOperations,
    currencyOperations,
    chartOperations,
    partyOperations,
    receiptOperations,
    supplierOperations,
    ticketOperations,
    ticketPaymentOperations,
    groupOperations,
    pilgrimOperations,
    packageOperations,
    hotelVoucherOperations,
    inventoryOperations,
    counterOperations,
    seatBlockOperations,
    quickOperations,
    demoOperations,
  ],
  families: [
    agencySettings,
    staffUsers,
    parties,
    suppliers,
    ownAccounts,
    accountHeads,
    inventoryItems,
    umrahPackages,
    pictures,
    // The history is read in this order. The ledger and the log are the longest, and no balance waits for them.
    tickets,
    groups,
    pilgrims,
    ...documentFamilies,
    posSales,
    ticketPayments,
    groupPayments,
    posReceipts,
    partyReceipts,
    supplierPurchases,
    supplierPayments,
    stockMovements,
    expenses,
    currencyDeals,
    entryVouchers,
    binEntries,
    ledgerLines,
    activities,
  ],
  afterPull: [repostAfterPull],
})
