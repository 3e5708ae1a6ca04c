/*
 * The counter's menu entries: those with `screen` give a component to show, those with `run` act
 * on the shop they are handed. Both import their code only when called, so listing the entries
 * loads none of it.
 */
import type { MenuEntry } from '../../shell/menu/MenuEntry.ts'

export const counterMenu: readonly MenuEntry[] = [
  {
    id: 'counter',
    icon: 'sale',
    label: 'Counter (POS)',
    screen: async () => (await import('./CounterScreen.tsx')).CounterScreen,
  },
  {
    id: 'salesList',
    icon: 'sales_list',
    label: 'Sales List',
    screen: async () => (await import('../bills/SalesListScreen.tsx')).SalesListScreen,
  },
  {
    id: 'estimates',
    icon: 'quotation',
    label: 'Estimates',
    run: async (shop) => (await import('./parked/openEstimates.tsx')).openEstimates(shop),
  },
  {
    id: 'counterSettings',
    icon: 'adjust',
    label: 'Counter aur bill',
    run: async (shop) => (await import('./openCounterSettings.tsx')).openCounterSettings(shop),
  },
]
