import { defineData } from '../../core/database/operations.ts'
import { walletTxs } from '../shared/wallet/walletTx.ts'
import { walletAccounts, walletClosings } from './accounts/walletAccount.ts'
import { chargesTables } from './charges/chargesTable.ts'

/** What the database worker gets from the wallet shop. */
export const walletData = defineData({
  name: 'wallet',
  operations: [],
  families: [chargesTables, walletAccounts, walletClosings, walletTxs],
})
