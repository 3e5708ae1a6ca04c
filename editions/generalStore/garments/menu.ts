import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const garmentsEntries = menuEntries({
  articles: {
    icon: 'shirt',
    label: 'Articles',
    switch: 'articles',
    screen: async () => (await import('./articles/ArticlesScreen.tsx')).ArticlesScreen,
  },
  newArticle: {
    icon: 'size',
    label: 'Naya Article',
    switch: 'article_new',
    screen: async () => (await import('./editor/ArticleEditorScreen.tsx')).ArticleEditorScreen,
  },
  sizeColorStock: {
    icon: 'size',
    label: 'Size / Color Stock',
    screen: async () => (await import('./articles/ArticlesScreen.tsx')).ArticlesScreen,
  },
  articleImport: {
    icon: 'product',
    label: 'Excel se Articles',
    switch: 'import',
    isNew: true,
    screen: async () => (await import('./import/ArticleImportScreen.tsx')).ArticleImportScreen,
  },
  garmentsReports: {
    icon: 'reports',
    label: 'Garments Reports',
    switch: 'reports',
    isNew: true,
    screen: async () => (await import('./report/GarmentReportScreen.tsx')).GarmentReportScreen,
  },
})
