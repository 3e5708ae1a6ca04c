import { defineData } from '#core/database/operations.ts'
import { booksOperations, tradeOperations } from '#editions/shopTemplate/operations.ts'
import { bringBackParties } from '#editions/shopTemplate/parties/bringBackParty.ts'
import { claimOperations } from './claims/operations.ts'
import { seedDemoData } from './demo.ts'
import { autoParts } from './kind.ts'

/** What the database worker gets from the auto-parts store. */
export const autoPartsData = defineData({
  name: 'autoparts',
  operations: [booksOperations(autoParts), tradeOperations(autoParts), claimOperations, { writes: { seedDemoData } }],
  families: Object.values(autoParts.families),
  afterPull: [bringBackParties(autoParts)],
})
