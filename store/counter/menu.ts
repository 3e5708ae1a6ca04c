import type { MenuEntry } from '../../shell/menu/MenuEntry.ts'

export const counterMenu: readonly MenuEntry[] = [
  {
    id: 'counter',
    icon: 'sale',
    label: 'Counter (POS)',
    screen: async () => (await import('./CounterScreen.tsx')).CounterScreen,
  },
  {
    id: 'estimates',
    icon: 'quotation',
    label: 'Estimates',
    run: async (shop) => (await import('./openEstimates.tsx')).openEstimates(shop),
  },
]
