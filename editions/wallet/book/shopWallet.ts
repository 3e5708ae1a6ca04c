import { dayKey } from '../../../core/formats/dates.ts'
import type { FamilyView } from '../../../core/shop/lists/FamilyList.ts'
import { memoize } from '../../../core/shop/memoize.ts'
import type { ShopController } from '../../../core/shop/ShopController.ts'
import { type WalletTx, walletTxs } from '../../shared/wallet/walletTx.ts'
import { walletAccounts, walletClosings } from '../accounts/walletAccount.ts'
import { type ChargesTable, chargesTables, chargesTableUid, defaultChargesTable } from '../charges/chargesTable.ts'
import { type WalletBook, walletBookOf } from './walletBook.ts'

type Accounts = FamilyView<Parameters<typeof walletBookOf>[0][number]>

const bookOfAccounts = memoize((accounts: Accounts) =>
  memoize((txs: FamilyView<WalletTx>) => walletBookOf(accounts.rows.slice(), txs.rows.slice())),
)

/** The wallet agent's book, the same until a transaction or an account changes. */
export const walletBook = (shop: ShopController): WalletBook =>
  bookOfAccounts(shop.docs.of(walletAccounts))(shop.docs.of(walletTxs))

export const chargesTable = (shop: ShopController): ChargesTable =>
  shop.docs.get(chargesTables, chargesTableUid) ?? defaultChargesTable

/** Whether a moment lies on a day whose closing forbids changes. */
export const isDayLocked = (shop: ShopController, at: number): boolean =>
  chargesTable(shop).lockClosedDays && (shop.docs.get(walletClosings, `ep_close_${dayKey(at)}`)?.closedAt ?? 0) > 0
