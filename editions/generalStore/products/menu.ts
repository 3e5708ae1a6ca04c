import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const productEntries = menuEntries({
  products: {
    icon: 'product',
    label: 'Products',
    title: 'products',
    screen: async () => (await import('./ProductsScreen.tsx')).ProductsScreen,
  },
  newProduct: {
    icon: 'product',
    label: 'Product',
    screen: async () => (await import('./ProductScreen.tsx')).ProductScreen,
  },
  categories: {
    icon: 'categories',
    label: 'Categories',
    switch: 'categories',
    screen: async () => (await import('./CategoriesScreen.tsx')).CategoriesScreen,
  },
  stock: {
    icon: 'stocks',
    label: 'Stocks',
    title: 'stock',
    switch: 'stock',
    screen: async () => (await import('../reports/StockMovesScreen.tsx')).StockMovesScreen,
  },
  stockCount: {
    icon: 'stocks',
    label: 'Stock Ginti',
    switch: 'count',
    isNew: true,
    screen: async () => (await import('../stock/StockCountScreen.tsx')).StockCountScreen,
  },
  reorder: {
    icon: 'suppliers',
    label: 'Mangwana hai',
    switch: 'reorder',
    isNew: true,
    screen: async () => (await import('../stock/ReorderScreen.tsx')).ReorderScreen,
  },
  expiry: {
    icon: 'warranty',
    label: 'Expiry',
    switch: 'expiry',
    isNew: true,
    screen: async () => (await import('../stock/ExpiryScreen.tsx')).ExpiryScreen,
  },
  bulkEdit: {
    icon: 'product',
    label: 'Bulk Edit + Shelf Tag',
    switch: 'bulkedit',
    isNew: true,
    screen: async () => (await import('../catalogue/BulkProductEditor.tsx')).BulkProductEditor,
  },
  bulkRates: {
    icon: 'rates',
    label: 'Rate Badlein (sab)',
    switch: 'bulkrate',
    screen: async () => (await import('../catalogue/RateChangeScreen.tsx')).RateChangeScreen,
  },
  productImport: {
    icon: 'product',
    label: 'Excel Import',
    switch: 'import',
    screen: async () => (await import('../catalogue/ProductImportScreen.tsx')).ProductImportScreen,
  },
  priceTags: {
    icon: 'barcode',
    label: 'Price Tags',
    screen: async () => (await import('#documents/labels/BarcodeTagsScreen.tsx')).BarcodeTagsScreen,
  },
})
