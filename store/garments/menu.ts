/*
 * The menu entries of a garments shop, keyed by name. Four of them name a `switch`; the size and
 * colour stock has none.
 */
import { menuEntries } from '../../shell/menu/MenuEntry.ts'

export const garmentsEntries = menuEntries({
  articles: { icon: 'shirt', label: 'Articles', switch: 'articles' },
  newArticle: { icon: 'size', label: 'Naya Article', switch: 'article_new' },
  sizeColorStock: { icon: 'size', label: 'Size / Color Stock' },
  articleImport: { icon: 'product', label: 'Excel se Articles', switch: 'import', isNew: true },
  garmentsReports: { icon: 'reports', label: 'Garments Reports', switch: 'reports', isNew: true },
})
