import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted, refuse } from '#core/database/refusal.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { phoneKey, sameName } from '#core/formats/texts.ts'
import { fallsShort, isDue, showsAsZero } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { askCashBesideAdvance } from '#editions/shared/questions/askCashBesideAdvance.ts'
import {
  cashId,
  isSendingKind,
  labelWalletTxType,
  type WalletTx,
  walletCustomerKey,
  walletEffectOn,
  walletPaidNow,
  walletTxTotal,
} from '#editions/shared/wallet/walletTx.ts'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { askYesNo } from '#kit/overlays/confirm.tsx'
import type { Doubt } from '#kit/overlays/doubted.tsx'
import { warn } from '#kit/overlays/notice.ts'
import { chargesTable, isDayLocked, walletBook, wholeWalletBook } from '../book/shopWallet.ts'
import { balanceWithout, findTid, type WalletBook, walletAccountLabel } from '../book/walletBook.ts'
import { type WalletTxValues, walletTxProblem } from '../book/walletTxProblem.ts'
import {
  customerByKey,
  mayBeOneName,
  namesInKhata,
  remainingUdhaar,
  type WalletCustomer,
  walletCustomers,
} from '../customers/walletCustomer.ts'
import { walletCalls } from '../data.ts'

// The steps of saving that the transaction form and the entry form share.

/** Stops the press with the reason why this cannot be stored, before the user is asked anything. */
export function checkWalletTx(shop: ShopController, values: WalletTxValues, edited?: WalletTx): void {
  const problem = walletTxProblem(values, chargesTable(shop), isDayLocked(shop, edited?.createdAt ?? Date.now()))
  if (problem) refuse(problem)
}

/** Whose number stands beside the name of another customer. */
function otherOwner(book: WalletBook, { phone, customerName }: WalletTxValues): WalletCustomer | undefined {
  const owner = customerByKey(book, phoneKey(phone))
  if (!owner?.name || !customerName) return undefined
  const names = [owner.name, ...namesInKhata(owner)]
  if (names.some((name) => sameName(name, customerName))) return undefined
  if (walletCustomers(book).some(({ name }) => sameName(name, customerName))) return owner
  // a new name beside his number may be his, written in another way, or the number has changed hands
  const isHis = names.some((name) => mayBeOneName(name, customerName))
  return isHis || showsAsZero(remainingUdhaar(owner)) ? undefined : owner
}

/**
 * A khata is found by its number. Another customer's name was typed beside it: the one would get what the other owes or pays.
 */
export function anothersNumber(book: WalletBook, values: WalletTxValues): Doubt | undefined {
  const { type, udhaar, phone, customerName } = values
  const owner = type === 'wasooli' || udhaar > 0 ? otherOwner(book, values) : undefined
  return (
    owner && {
      title: `Kya ye wohi "${owner.name}" hai?`,
      text: `${phone} "${owner.name}" ka number hai, yahan naam "${customerName}" likha hai.\n\nKoi aur hai to us ka apna number likhein.`,
      yes: 'Haan, wohi hai',
      field: 'Is customer ka apna mobile likhein',
    }
  )
}

/**
 * Udhaar under a name alone would open a second khata for a customer who has one under his number. Nothing when the user went
 * back.
 */
export async function withKnownNumber(book: WalletBook, values: WalletTxValues): Promise<WalletTxValues | undefined> {
  const { udhaar, phone, customerName } = values
  if (udhaar <= 0 || phone || customerByKey(book, walletCustomerKey(values))) return values
  const [known, another] = walletCustomers(book).filter(({ name, phone }) => phone && sameName(name, customerName))
  if (!known || another) return values
  const isHe = await askYesNo({
    title: `Kya ye wohi "${known.name}" hai?`,
    text: `"${known.name}" ka khata pehle se hai, number ${known.phone} par.`,
    yes: 'Haan, wohi hai',
    no: 'Koi aur hai',
    danger: true,
  })
  return isHe ? { ...values, phone: known.phone } : isHe === false ? values : undefined
}

/** What a customer has left at the shop. */
const advanceOf = (shop: ShopController, tx: Pick<WalletTx, 'phone' | 'customerName'>): number =>
  Math.max(-(walletBook(shop).owed.get(walletCustomerKey(tx)) ?? 0), 0)

/** Corrects or deletes an entry. What its customer has paid for it stays in his khata, and the user must know. */
export async function tellAdvanceAfter<Result>(
  shop: ShopController,
  tx: WalletTx,
  correct: () => Promise<Result>,
  hint = '',
): Promise<Result> {
  const before = advanceOf(shop, tx)
  const result = await correct()
  const advance = advanceOf(shop, tx)
  if (isDue(advance - before))
    warn(`${[tx.customerName, tx.phone].join(' ').trim()} ka advance ab ${money(advance)} hai.${hint}`)
  return result
}

/**
 * What a customer has left at the shop in advance is no new cash: it goes on his khata, which the advance settles. Nothing when
 * the user went back.
 */
export async function payByAdvance(shop: ShopController, values: WalletTxValues): Promise<WalletTxValues | undefined> {
  if (!isSendingKind(values.type)) return values
  const toPay = walletTxTotal(values)
  const cash = await askCashBesideAdvance({
    customer: values.customerName || values.phone,
    // who sends money to another customer's number has not his advance
    advance: otherOwner(walletBook(shop), values) ? 0 : advanceOf(shop, values),
    toPay,
    cash: walletPaidNow(values),
  })
  return cash === undefined ? undefined : { ...values, udhaar: roundMoney(toPay - cash) }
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
  return { title: 'Balance kam hai!', text, yes: 'Haan, save karein', field: 'Abhi save nahi hua.' }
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
  const isRenumbered =
    walletCustomerKey(values) !== walletCustomerKey(edited) && sameName(values.customerName, edited.customerName)
  return tellAdvanceAfter(
    shop,
    edited,
    async () => accepted(await calls.editWalletTx(edited.uid, changedValues(edited, values), edited)),
    // khatas go by number, and each payment has its own
    isRenumbered ? '\nUs ki wasooli mein bhi yehi mobile number likhein.' : '',
  )
}
