/*
 * Lists the product entries of the menu in a fixed array. Each `screen` function imports its own
 * screen when called, so the list itself brings in no screen code.
 */
import type { MenuEntry } from '../../shell/menu/MenuEntry.ts'

export const productsMenu: readonly MenuEntry[] = [
  {
    id: 'products',
    icon: 'product',
    label: 'Products',
    screen: async () => (await import('./ProductsScreen.tsx')).ProductsScreen,
  },
  {
    id: 'newProduct',
    icon: 'product',
    label: 'Product',
    screen: async () => (await import('./ProductScreen.tsx')).ProductScreen,
  },
  {
    id: 'categories',
    icon: 'categories',
    label: 'Product Categories',
    screen: async () => (await import('./CategoriesScreen.tsx')).CategoriesScreen,
  },
]
