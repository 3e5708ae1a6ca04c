import { defineData } from '../../core/database/operations.ts'

/** What the database worker gets from the wallet shop. */
export const walletData = defineData({
  name: 'wallet',
  operations: [],
})
