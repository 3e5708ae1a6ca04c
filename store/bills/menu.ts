/*
 * Declares the menu entries around bills; three of them name a switch.
 */
import { menuEntries } from '../../shell/menu/MenuEntry.ts'

export const billEntries = menuEntries({
  salesList: {
    icon: 'sales_list',
    label: 'Sales List',
    // The import runs when `screen` is called, so listing the menu does not load the screen.
    screen: async () => (await import('./SalesListScreen.tsx')).SalesListScreen,
  },
  exchange: { icon: 'return', label: 'Exchange', switch: 'exchange', isNew: true },
  creditNotes: { icon: 'wallet_green', label: 'Credit Note', switch: 'creditnotes', isNew: true },
  returnPolicy: { icon: 'closing', label: 'Return Policy', switch: 'policy' },
})
