import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import type { Command } from '../../kit/command.ts'
import { openTab } from '../../kit/shells/openTab.ts'
import type { EntryId } from '../menu/EntryId.ts'
import { useMenu } from '../menu/useMenu.ts'

/** What a kind of shop does most, the button that is always in reach; none while its screen is not built. */
export function useNewSale(): Command | undefined {
  const kind = useShop(kindOf)
  const menu = useMenu()
  const [id, icon, label]: [EntryId, string, string] =
    kind === 'easypaisa'
      ? ['walletSale', 'ep_send', 'Nayi Entry']
      : kind === 'mobile'
        ? ['mobileSale', 'phone', 'Naya Bill']
        : ['counter', 'sale', 'Naya Bill']
  return menu.has(id) ? { id, icon, label, open: () => openTab(id) } : undefined
}
