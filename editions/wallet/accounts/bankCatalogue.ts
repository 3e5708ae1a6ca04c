import type { WalletTx } from '#editions/shared/wallet/walletTx.ts'
import { banks, findBank } from '#kit/icons/banks.ts'

/** The wallets and banks that an account can be with, the wallets first. */
export const bankCatalogue = Object.entries(banks).map(([code, bank]) => ({ code, ...bank }))

export type CatalogueEntry = (typeof bankCatalogue)[number]

/** The code itself when the catalogue does not have it. */
export function bankNameFor(code: string): string {
  const known = findBank(code)
  return known ? banks[known].name : code
}

/** The customer's side of a transaction: "HBL 0123456789". */
export const customerAccountText = ({ custBank, custAcc }: WalletTx): string =>
  [bankNameFor(custBank), custAcc].filter(Boolean).join(' ')
