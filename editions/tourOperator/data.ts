import { defineData } from '../../core/database/operations.ts'
import { seedOperations } from './books/chart/operations.ts'
import { currencyDeals } from './books/currency/currencyDeal.ts'
import { currencyOperations } from './books/currency/operations.ts'
import { documentFamilies } from './books/documents/documentFamilies.ts'
import { documentOperations } from './books/documents/operations.ts'
import { expenses } from './books/expenses/expense.ts'
import { expenseOperations } from './books/expenses/operations.ts'
import { accountHeads, ownAccounts } from './books/ledger/accounts.ts'
import { chartOperations } from './books/ledger/operations.ts'
import { partyOperations } from './books/parties/operations.ts'
import { parties, partyReceipts } from './books/parties/party.ts'
import { receiptOperations } from './books/parties/receiptOperations.ts'
import { activities } from './books/posting/activity.ts'
import { ledgerLines } from './books/posting/ledgerLine.ts'
import { postingOperations } from './books/posting/operations.ts'
import { pictures } from './books/posting/pictures.ts'
import { agencySettings } from './books/posting/settings.ts'
import { repostAfterPull } from './books/repostAfterPull.ts'
import { supplierOperations } from './books/suppliers/operations.ts'
import { supplierPayments, supplierPurchases, suppliers } from './books/suppliers/supplier.ts'
import { entryVouchers } from './books/vouchers/entryVoucher.ts'
import { voucherOperations } from './books/vouchers/operations.ts'
import { demoOperations } from './demo/loadTourDemoData.ts'
import { staffUsers } from './security/agencyUser.ts'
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
import { packageOperations } from './travel/packages/operations.ts'
import { umrahPackages } from './travel/packages/umrahPackage.ts'
import { pilgrimOperations } from './travel/pilgrims/operations.ts'
import { pilgrims } from './travel/pilgrims/pilgrim.ts'
import { seatBlockOperations } from './travel/seatBlocks/operations.ts'
import { ticketOperations } from './travel/tickets/operations.ts'
import { ticketPaymentOperations } from './travel/tickets/paymentOperations.ts'
import { binEntries, ticketPayments, tickets } from './travel/tickets/ticket.ts'

export const tourOperatorData = defineData({
  name: 'caravo',
  operations: [
    // one subject a line
    postingOperations,
    loginOperations,
    userOperations,
    seedOperations,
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
