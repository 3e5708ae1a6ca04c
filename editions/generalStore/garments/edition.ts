/*
 * Spreads the plain store's edition and then replaces its home screen, menus and sample items with
 * those for garments.
 */
import type { Edition } from '#shell/Edition.ts'
import { plainStore } from '../edition.ts'
import { garmentsMenus } from './menus.ts'

export const garments: Edition = {
  ...plainStore,
  home: async () => (await import('./home/GarmentsHome.tsx')).GarmentsHome,
  menus: garmentsMenus,
  sampleItems: [
    ['Kurta Shalwar - Safaid - M', 1, 2850],
    ['Polo Shirt - Neela - L', 2, 1400],
    ['Dupatta', 1, 700],
  ],
}
