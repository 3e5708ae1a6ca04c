import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { dayKey } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { cashId, type WalletTx, walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { chargesTable, isDayLocked, walletBook } from '#editions/wallet/book/shopWallet.ts'
import { walletDayFigures } from '#editions/wallet/closing/closingPapers.ts'
import { customerByKey, remainingUdhaar, udhaarReceivable } from '#editions/wallet/customers/walletCustomer.ts'
import { walletCalls } from '#editions/wallet/data.ts'
import { walletPeriod } from '#editions/wallet/reports/walletReport.ts'
import { walletSlipPaper } from '#editions/wallet/slips/walletPapers.ts'
import { draftOf, draftValues, emptyDraft, type TxDraft } from '#editions/wallet/transactions/txDraft.ts'
import { type Counter, NotForThisKind, type Way } from '../Counter.ts'
import { databaseBackup } from './backups.ts'
import { dueOn, none, whole } from './read.ts'

/** A piece is 600 sent for a charge of 400. */
export function walletShop(shop: ShopController): Counter {
  const calls = walletCalls(shop)
  const book = () => walletBook(shop)
  async function add(tx: Partial<WalletTx>): Promise<string> {
    // who comes after the closing is served once the day is open again
    if (isDayLocked(shop, Date.now())) accepted(await calls.reopenWalletDay(dayKey(Date.now())))
    return accepted(await calls.addWalletTx(systemSource.newUid(), { customerName: 'Ali', ...tx })).uid
  }
  /** The form as it is typed, for a new transaction or a stored one. */
  async function send(start: TxDraft, pieces: number, price: number, more: Partial<TxDraft>, uid?: string) {
    const charged = { amount: String(pieces * 600), typedCharges: pieces * (price - 600) }
    const edited = uid ? shop.docs.get(walletTxs, uid) : undefined
    const draft = { ...start, customerName: 'Ali', ...charged, ...more }
    const values = draftValues(draft, book(), chargesTable(shop), edited)
    if (!edited) return add(values)
    return accepted(await calls.editWalletTx(edited.uid, changedValues(edited, values))).uid
  }
  const receive = (amount: number, way: Way) =>
    add({ type: 'wasooli', accountId: way === 'bank' ? 'bank' : cashId, amount })
  const remove = async (tx: string) => accepted(await calls.deleteWalletTx(tx))
  return {
    async open() {
      accepted(await calls.addWalletAccount('ep', { name: 'EasyPaisa', openingBalance: 60_000 }))
      accepted(await calls.addWalletAccount('bank', { name: 'Bank' }))
    },
    figures(day) {
      const { evening, totals } = walletDayFigures(shop, day.start)
      const ali = customerByKey(book(), 'ali')
      return {
        stock: book().balanceOf('ep') / 600,
        owes: { list: ali ? remainingUdhaar(ali) : 0, book: book().owed.get('ali') ?? 0 },
        receivable: udhaarReceivable(book()),
        drawer: evening,
        bank: book().balanceOf('bank'),
        profit: { closing: totals.profit, report: walletPeriod(book(), day).totals.profit },
      }
    },
    sell(pieces, way, terms = {}) {
      whole(pieces)
      none(terms, 'discount')
      if (way === 'bank') throw new NotForThisKind('no customer pays by bank')
      return send(emptyDraft('sale', 'ep'), pieces, 1_000, {
        isUdhaar: way === 'udhaar',
        paidNow: String(terms.paid ?? 0),
      })
    },
    async sellToBilal(pieces) {
      await send(emptyDraft('sale', 'ep'), pieces, 1_000, { customerName: 'Bilal', isUdhaar: true })
      return remainingUdhaar(customerByKey(book(), 'bilal')!)
    },
    asks(uid) {
      const tx = shop.docs.get(walletTxs, uid)
      return tx ? dueOn(walletSlipPaper(shop, tx).receipt) : 0
    },
    correct: (tx, pieces, price) => send(draftOf(shop.docs.get(walletTxs, tx)!), pieces, price, {}, tx),
    cancel: remove,
    receive,
    payOut: (amount) => receive(-amount, 'cash'),
    deletePayment: remove,
    spend: (amount) => add({ type: 'expense', accountId: cashId, amount, cat: 'Chai', customerName: '' }),
    ...databaseBackup(shop),
    async closeDay(counted) {
      const { evening: expected } = walletDayFigures(shop, Date.now())
      if (counted !== expected) throw new NotForThisKind('a count changes nothing in its books')
      accepted(await calls.closeWalletDay({ day: dayKey(Date.now()), expected, counted, note: '' }))
    },
  }
}
