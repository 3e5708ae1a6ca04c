import { createDoc } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { FamilyView } from '#core/shop/lists/FamilyList.ts'
import { deleteWalletTx, refuseIfLocked } from '#editions/shared/wallet/walletClosing.ts'
import { type WalletTx, walletTxs } from '#editions/shared/wallet/walletTx.ts'

// Loads stand in the wallet's book. Where the shop has the wallet as an add-on, its closing locks them, too.

function addLoad(tx: Tx, uid: string, load: Pick<WalletTx, 'accountName' | 'amount' | 'profit' | 'phone'>): WalletTx {
  if (!(load.amount > 0)) refuse('Raqam likhein.')
  refuseIfLocked(tx, tx.now)
  return createDoc(tx, walletTxs, { ...load, type: 'load', commission: load.profit }, uid)
}

/** What the phone shop has written down here. The wallet's own entries name one of its accounts, and move its own cash. */
export const loadEntries = (entries: FamilyView<WalletTx>): WalletTx[] =>
  entries.where('type', 'load').filter(({ accountId }) => accountId === '')

export const loadOperations = { writes: { addLoad, deleteLoad: deleteWalletTx } }
