import { type ChargesTable, chargesTables, chargesTableUid, defaultChargesTable } from '../records/chargesTable.ts'
import { dayKey } from '../records/dayKey.ts'
import { walletAccounts, walletClosings } from '../records/walletAccount.ts'
import { type WalletBook, walletBookOf } from '../records/walletBook.ts'
import { type WalletTx, walletTxs } from '../records/walletTx.ts'
import { madeOnce } from './madeOnce.ts'
import type { ShopController } from './ShopController.ts'

type Accounts = Parameters<typeof walletBookOf>[0]

const bookOfAccounts = madeOnce((accounts: Accounts) =>
  madeOnce((txs: readonly WalletTx[]) => walletBookOf(accounts, txs)),
)

/** The wallet agent's book, the same until a transaction or an account changes. */
export const walletBook = (shop: ShopController): WalletBook =>
  bookOfAccounts(shop.docs.of(walletAccounts))(shop.docs.of(walletTxs))

export const chargesTable = (shop: ShopController): ChargesTable =>
  shop.docs.get(chargesTables, chargesTableUid) ?? defaultChargesTable

/** Whether a moment lies on a day whose closing forbids changes. */
export const isDayLocked = (shop: ShopController, at: number): boolean =>
  chargesTable(shop).lockClosedDays && (shop.docs.get(walletClosings, `ep_close_${dayKey(at)}`)?.closedAt ?? 0) > 0
