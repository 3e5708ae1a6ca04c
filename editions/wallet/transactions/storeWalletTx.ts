import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted, refuse } from '#core/database/refusal.ts'
import { fallsShort } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { closedDayText } from '#editions/shared/wallet/walletClosing.ts'
import { cashId, labelWalletTxType, type WalletTx, walletEffectOn } from '#editions/shared/wallet/walletTx.ts'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'
import { chargesTable, isDayLocked, walletBook, wholeWalletBook } from '../book/shopWallet.ts'
import { balanceWithout, findTid, walletAccountLabel } from '../book/walletBook.ts'
import { type WalletTxValues, walletTxProblem } from '../book/walletTxProblem.ts'
import { walletCalls } from '../data.ts'

// The steps of saving that the transaction form and the entry form share.

/** Stops the press with the reason why this cannot be stored, before the user is asked anything. */
export function checkWalletTx(shop: ShopController, values: WalletTxValues, edited?: WalletTx): void {
  const problem = walletTxProblem(values, chargesTable(shop))
  if (problem) refuse(problem)
  if (isDayLocked(shop, edited?.createdAt ?? Date.now())) refuse(closedDayText)
}

export async function usedTid(shop: ShopController, tid: string, edited?: WalletTx): Promise<Doubt | undefined> {
  const other = tid && findTid(await wholeWalletBook(shop), tid, edited?.uid)
  if (!other) return undefined
  const found = `${labelWalletTxType(other.type)} ${money(other.amount)} (${dateTimeText(other.createdAt)})`
  return {
    title: 'Ye TID pehle bhi likha hai!',
    text: `TID ${tid} - ${found}.\nKahin ye transaction dobara to nahi likh rahe?`,
    yes: 'Phir bhi save karein',
  }
}

/** One of these accounts would end below zero. */
export function lowBalance(
  shop: ShopController,
  ids: readonly string[],
  values: WalletTxValues,
  edited?: WalletTx,
): Doubt | undefined {
  if (!chargesTable(shop).warnLowBalance) return undefined
  const book = walletBook(shop)
  const lines = [...new Set(ids.map((id) => id || cashId))].flatMap((id) => {
    // A deleted account has no balance any more.
    if (id !== cashId && !book.accountById(id)) return []
    const after = balanceWithout(book, id, edited?.uid) + walletEffectOn(values, id)
    const whose = id === cashId ? 'Galle ka cash' : `${walletAccountLabel(book, id, values.accountName)} ka balance`
    return fallsShort(after, 0) ? `${whose} minus ho jayega (${money(after)}).` : []
  })
  if (lines.length === 0) return undefined
  const text = [...lines, 'Phir bhi save karein?'].join('\n')
  return { title: 'Balance kam hai!', text, yes: 'Haan, save karein' }
}

/** Stores a new transaction under `uid`, or what the user changed of an edited one. */
export async function storeWalletTx(
  shop: ShopController,
  uid: string,
  values: WalletTxValues,
  edited?: WalletTx,
): Promise<WalletTx> {
  const calls = walletCalls(shop)
  if (!edited) return accepted(await calls.addWalletTx(uid, values))
  return accepted(await calls.editWalletTx(edited.uid, changedValues(edited, values), edited))
}
