import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import type { Command } from '../../kit/command.ts'
import { openTab } from '../../kit/shells/openTab.ts'
import { uiText } from '../../kit/texts/uiText.ts'
import { useMenu } from '../menu/useMenu.ts'

/** The raised button of the phone's bar and of the rail: the counter with its cart, or a new wallet entry. */
export function useCounterButton(): Command | undefined {
  const isWallet = useShop(kindOf) === 'easypaisa'
  const lines = useShop(({ cart }) => cart.lines.length)
  const language = useShop(({ prefs }) => prefs.language)
  const menu = useMenu()
  const id = isWallet ? 'walletSale' : 'counter'
  if (!menu.has(id)) return undefined
  const open = () => openTab(id)
  if (isWallet) return { id, icon: 'ep_send', label: 'Naya', open }
  return { id, icon: 'sale', label: uiText('counter_short', language), badge: lines, open }
}
