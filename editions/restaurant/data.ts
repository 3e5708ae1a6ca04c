import { defineData } from '#core/database/operations.ts'
import { billOperations } from './bills/operations.ts'
import { menuItems } from './dishes/menuItem.ts'
import { menuOperations } from './dishes/operations.ts'
import { expenseOperations } from './expenses/operations.ts'
import { kitchenOperations, kitchenTickets } from './kitchen/ticket.ts'
import { orderOperations } from './orders/operations.ts'
import { restaurantOrders } from './orders/order.ts'
import { customerMessages, qrOperations, qrTableOrders } from './qr/qrOrder.ts'
import { riderOperations, riderPositions, riderStatuses } from './riders/rider.ts'
import { settingsOperations } from './settings/operations.ts'
import { restaurantSettings } from './settings/settings.ts'
import { staffOperations } from './staff/operations.ts'
import { staffUsers } from './staff/staffUser.ts'
import { purchaseOperations } from './stock/purchaseWrites.ts'
import { inventoryItems, restaurantPurchases, stockOperations } from './stock/stock.ts'
import { diningTables, tableOperations } from './tables/table.ts'

/** What the database worker gets from the restaurant. */
export const restaurantData = defineData({
  name: 'dinaro',
  operations: [
    orderOperations,
    billOperations,
    kitchenOperations,
    qrOperations,
    menuOperations,
    tableOperations,
    stockOperations,
    purchaseOperations,
    riderOperations,
    expenseOperations,
    staffOperations,
    settingsOperations,
  ],
  families: [
    restaurantSettings,
    staffUsers,
    menuItems,
    diningTables,
    inventoryItems,
    kitchenTickets,
    qrTableOrders,
    customerMessages,
    riderPositions,
    restaurantOrders,
    riderStatuses,
    restaurantPurchases,
  ],
})
