/*
 * Builds the page chips from the shop's kind and from what its menu offers. Home is unconditional,
 * Sale needs a command from useNewSale, and the other three need their entry in the menu.
 */
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import type { Command } from '../../kit/command.ts'
import { openTab } from '../../kit/shells/openTab.ts'
import { useNewSale } from '../main/useNewSale.ts'
import type { EntryId } from '../menu/EntryId.ts'
import { useMenu } from '../menu/useMenu.ts'

/** The dashboard's page chips; each id is that of its shortcut. */
export function usePageCommands(): Command[] {
  const isWallet = useShop(kindOf) === 'easypaisa'
  const { has } = useMenu()
  const sale = useNewSale()
  // Gives false for an entry that the menu lacks, and the filter at the end drops it.
  const page = (id: string, label: string, entry: EntryId): Command | false =>
    has(entry) && { id, icon: '', label, open: () => openTab(entry) }
  // In the Sale chip, id and label stand after the spread so that they replace those of the sale
  // command.
  const pages: (Command | false | undefined)[] = [
    { id: 'pc.home', icon: '', label: 'Home', open: () => openTab('home') },
    sale && { ...sale, id: 'pc.tsale', label: 'Sale' },
    page('pc.stock', 'Stock', isWallet ? 'walletTransactions' : 'products'),
    page('pc.khata', 'Khata', isWallet ? 'walletUdhaar' : 'customers'),
    page('pc.reports', 'Reports', isWallet ? 'walletReports' : 'reports'),
  ]
  return pages.filter((command) => command !== undefined && command !== false)
}
