import { digitsOf } from '#core/formats/texts.ts'
import type { ChargesTable } from '#editions/shared/wallet/chargesTable.ts'
import { isMoneyKind, typedKhata, type WalletTx } from '#editions/shared/wallet/walletTx.ts'

/** What a form gives; the profit follows from it and the time is that of saving. */
export type WalletTxValues = Omit<WalletTx, 'uid' | 'updatedAt' | 'createdAt' | 'profit'>

/** The kinds of the transaction form. The others have the entry form, or the dialog for cash. */
export const counterKinds = ['sale', 'buy', 'transfer', 'bill', 'load', 'purchase']

/** Whether the customer's CNIC and the TID can be made compulsory for this kind. */
export const isIdentified = (type: string): boolean => isMoneyKind(type) && type !== 'load'

/** Why a transaction cannot be stored; nothing when it can. Forms and operations ask the same. */
export function walletTxProblem(tx: WalletTxValues, table: ChargesTable): string | undefined {
  const { type, amount } = tx
  // cash that is taken out, and an advance that goes back to its customer, are below 0
  if (!((type === 'cash' || type === 'wasooli' ? Math.abs(amount) : amount) > 0))
    return counterKinds.includes(type) ? 'Raqam (amount) likhein.' : 'Raqam likhein.'
  if (type === 'self' && !tx.toAccountId) return 'Kis account mein gaye? chunein.'
  if (type === 'self' && tx.toAccountId === tx.accountId) return 'Dono taraf ek hi account hai.'
  const hasCustomer = typedKhata(tx) !== ''
  if (type === 'wasooli' && !hasCustomer) return 'Customer ka naam ya mobile likhein.'
  if (tx.udhaar > 0 && !hasCustomer) return 'Udhaar ke liye customer ka naam ya mobile likhein.'
  if (!isIdentified(type)) return undefined
  if (table.cnicRequired && digitsOf(tx.cnic).length < 13) return 'Customer ka CNIC (13 hindsay) likhein.'
  return table.tidRequired && !tx.tid ? 'TID (transaction id) likhein.' : undefined
}
