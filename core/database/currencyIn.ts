import { kinds, readBusinessType } from '../kinds.ts'
import type { Tx } from './Tx.ts'

/** The shop's currency, for a text that an operation writes. On the page it is `prefs.currencySymbol`. */
export function currencyIn(tx: Tx): string {
  const kind = readBusinessType(tx.getDoc('profile', 'main')?.data.businessType) ?? 'general'
  return String(tx.getPreference('currency_symbol') || (kinds[kind].ownShell ? 'Rs' : 'PKR'))
}
