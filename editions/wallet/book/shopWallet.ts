import { memoize } from '#core/database/memoize.ts'
import { dayKey } from '#core/formats/dates.ts'
import type { FamilyView } from '#core/shop/lists/FamilyList.ts'
import type { TalliesView } from '#core/shop/lists/TallyList.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import {
  type ChargesTable,
  chargesTables,
  chargesTableUid,
  defaultChargesTable,
} from '#editions/shared/wallet/chargesTable.ts'
import { locks, walletClosings } from '#editions/shared/wallet/walletClosing.ts'
import { walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { type WalletAccount, walletAccounts } from '../accounts/walletAccount.ts'
import { type WalletBook, walletBookOf } from './walletBook.ts'

const bookOf = memoize((accounts: FamilyView<WalletAccount>) =>
  memoize((txs: WalletBook['transactions']) =>
    memoize((tallies: TalliesView) => walletBookOf(accounts.rows, txs, tallies, accounts.deleted)),
  ),
)

/** The wallet agent's book, the same until a transaction or an account changes. */
export const walletBook = (shop: ShopController): WalletBook =>
  bookOf(shop.docs.of(walletAccounts))(shop.docs.of(walletTxs))(shop.tallies)

/** The book once all its transactions have been read. */
export async function wholeWalletBook(shop: ShopController): Promise<WalletBook> {
  await shop.until(() => shop.docs.loaded(walletTxs))
  return walletBook(shop)
}

export const chargesTable = (shop: ShopController): ChargesTable =>
  shop.docs.get(chargesTables, chargesTableUid) ?? defaultChargesTable

/** Whether the day of this moment takes no entry and changes none. */
export const isDayLocked = (shop: ShopController, at: number): boolean =>
  locks(chargesTable(shop), shop.docs.get(walletClosings, walletClosings.keyOf(dayKey(at))))
