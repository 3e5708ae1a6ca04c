import type { BusinessType } from '../../core/kinds.ts'
import type { IconKey } from '../../kit/icons/IconKey.ts'
import type { EntryId } from '../menu/EntryId.ts'
import { placeTitle } from '../menu/placeTitle.ts'

/** The places that stay open while others are shown. */
export type TabId = 'home' | EntryId

const store: readonly EntryId[] = ['products', 'counter', 'reports', 'settings']
const wallet: readonly EntryId[] = ['walletTransactions', 'walletAccounts', 'settings']

export const tabsOf = (kind: BusinessType): readonly EntryId[] => (kind === 'easypaisa' ? wallet : store)

/** Drawn as lines: the navigation of phones and of the rail. */
export const tabIcons: Partial<Record<TabId, IconKey>> = {
  home: 'home',
  products: 'product',
  reports: 'reports',
  settings: 'settings',
  walletTransactions: 'transactions',
  walletAccounts: 'bank',
}

export function tabTitle(tab: TabId, language: string): string {
  if (tab === 'walletTransactions') return 'Transactions'
  if (tab === 'walletAccounts') return 'Accounts & Banks'
  return placeTitle(tab, language) ?? ''
}
