import type { BooksScreens } from '../books/shell/BooksScreens.ts'
import { BooksShell, useBooksStore } from '../books/shell/BooksShell.tsx'
import { tradeBadges, tradeSearch } from '../books/shell/tradeShell.tsx'
import { type AutoPartsStore, autoParts } from './kind.ts'
import { entries } from './menu.ts'
import { modeLabels } from './settings.ts'

const screens: BooksScreens = { entries }

export function AutoPartsShell() {
  const books = useBooksStore(autoParts)
  const { owner, mode } = books.settings
  return (
    <BooksShell
      books={books}
      screens={screens}
      person={{ name: owner, role: `Owner • ${modeLabels[mode]}` }}
      sideMenu={sideMenu(books)}
      places={[
        { ...entries.dash, icon: 'home', label: 'Home' },
        { ...entries.bills, label: 'Bills' },
        { ...entries.items, label: 'Parts' },
      ]}
      moreTiles={[entries.quo, entries.sup]}
      search={tradeSearch(books)}
    />
  )
}

function sideMenu(books: AutoPartsStore) {
  const { mode, godam } = books.settings
  const badges = tradeBadges(books)
  const claims = books.returns.where('kind', 'sup').filter(({ status }) => status !== 1 && status !== 2)
  return [
    entries.dash,
    entries.sale,
    { ...entries.bills, ...badges.quotations },
    { ...entries.items, ...badges.short },
    entries.fit,
    entries.pur,
    entries.cust,
    mode !== 'retail' && { ...entries.del, ...badges.deliveries },
    godam && entries.godam,
    { ...entries.ret, badge: claims.length },
    entries.rep,
    entries.set,
  ].filter((row) => !!row)
}
