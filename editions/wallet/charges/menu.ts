/*
 * Offers the charges table as a menu entry and imports its screen only when opened.
 */
import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const chargesEntries = menuEntries({
  walletCharges: {
    icon: 'rates',
    label: 'Charges Table',
    switch: 'rates',
    screen: async () => (await import('./ChargesTableScreen.tsx')).ChargesTableScreen,
  },
})
