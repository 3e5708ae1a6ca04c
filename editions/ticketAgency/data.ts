/*
 * Gathers the agency's document families and its groups of operations into one data definition.
 * The families come from the modules that describe their fields and the operations from the
 * modules beside them, so this is the place where the two meet. Nothing here collects them by
 * itself: a new family or group of operations must be entered in these lists as well as written.
 */
import { defineData } from '#core/database/operations.ts'
import { activities, logOperations } from './activity/activity.ts'
import { buys, expenses } from './expenses/expense.ts'
import { expenseOperations } from './expenses/operations.ts'
import { bringBackParties, partyOperations } from './parties/operations.ts'
import { parties } from './parties/party.ts'
import { paymentOperations } from './payments/operations.ts'
import { payments } from './payments/payment.ts'
import { binOperations } from './recycleBin/operations.ts'
import { settingsOperations } from './settings/operations.ts'
import { agencyProfile } from './settings/profile.ts'
import { agencyUsers } from './staff/agencyUser.ts'
import { staffOperations } from './staff/operations.ts'
import { ticketOperations } from './tickets/operations.ts'
import { tickets } from './tickets/ticket.ts'

export const ticketAgencyData = defineData({
  name: 'airvane',
  operations: [
    ticketOperations,
    paymentOperations,
    partyOperations,
    expenseOperations,
    binOperations,
    staffOperations,
    settingsOperations,
    logOperations,
  ],
  // The log is the longest history and no figure waits for it, so it is read last.
  families: [agencyProfile, agencyUsers, parties, tickets, payments, buys, expenses, activities],
  afterPull: [bringBackParties],
})
