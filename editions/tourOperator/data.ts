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
import { counterOperations } from './operations/counter/operations.ts'
import { posReceipts, posSales } from './operations/counter/posSale.ts'
import { groupPayments, groups } from './operations/groups/group.ts'
import { groupOperations } from './operations/groups/operations.ts'
import { hotelVoucherOperations } from './operations/hotelVouchers/operations.ts'
import { inventoryItems, stockMovements } from './operations/inventory/item.ts'
import { inventoryOperations } from './operations/inventory/operations.ts'
import { packageOperations } from './operations/packages/operations.ts'
import { umrahPackages } from './operations/packages/umrahPackage.ts'
import { pilgrimOperations } from './operations/pilgrims/operations.ts'
import { pilgrims } from './operations/pilgrims/pilgrim.ts'
import { seatBlockOperations } from './operations/seatBlocks/operations.ts'
import { ticketOperations } from './operations/tickets/operations.ts'
import { ticketPaymentOperations } from './operations/tickets/paymentOperations.ts'
import { binEntries, ticketPayments, tickets } from './operations/tickets/ticket.ts'
import { staffUsers } from './security/agencyUser.ts'
import { loginOperations } from './security/loginOperations.ts'
import { userOperations } from './security/users/userOperations.ts'
import { quickOperations } from './shell/quick/operations.ts'
import { agencyBackupOperations } from './shell/settings/backupOperations.ts'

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
