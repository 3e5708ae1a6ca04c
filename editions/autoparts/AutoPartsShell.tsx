import type { BooksScreens } from '#editions/shopTemplate/shell/BooksScreens.ts'
import { BooksShell, useBooksStore } from '#editions/shopTemplate/shell/BooksShell.tsx'
import { tradeBadges, tradeSearch } from '#editions/shopTemplate/shell/tradeShell.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { billLayout } from './billLayout.ts'
import { goodsPages } from './goodsPages.tsx'
import { autoPartsAlerts, openClaims } from './home/alerts.ts'
import { type AutoPartsStore, autoParts } from './kind.ts'
import { counterShortcuts, entries } from './menu.ts'
import { editDealerOrder } from './orders/editDealerOrder.tsx'
import { modeLabels } from './settings/settings.ts'
import { useStaffLock } from './staffPin/staffPin.tsx'

const screens: BooksScreens = {
  entries,
  goods: goodsPages,
  billLayout,
  quotationsUnderBills: true,
  editDelivery: editDealerOrder,
  counter: { keys: counterShortcuts, tool: entries.fit },
}

export function AutoPartsShell() {
  const { locked, unlock } = useStaffLock()
  const books = useBooksStore(autoParts, locked)
  const { owner, mode, pin } = books.settings
  const lock = books.hidesCost ? { ...entries.lock, label: 'PIN se kholein' } : { ...entries.lock, icon: 'unlock' }
  return (
    <BooksShell
      books={books}
      screens={screens}
      person={{ name: owner, role: books.hidesCost ? 'Staff (PIN lock)' : `Owner • ${modeLabels[mode]}` }}
      sideMenu={sideMenu(books)}
      places={[
        { ...entries.dash, icon: 'home', label: 'Home' },
        { ...entries.bills, label: 'Bills' },
        { ...entries.items, label: 'Parts' },
      ]}
      moreTiles={[entries.quo, entries.sup, ...(pin ? [lock] : [])]}
      tools={pin && <Button icon={lock.icon} label={lock.label} iconOnly onPress={() => openEntry(lock)} />}
      alerts={autoPartsAlerts}
      unlock={unlock}
      search={tradeSearch(books)}
    />
  )
}

function sideMenu(books: AutoPartsStore) {
  const { mode, godam } = books.settings
  const badges = tradeBadges(books)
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
    { ...entries.ret, badge: openClaims(books) },
    entries.rep,
    entries.set,
  ].filter((row) => !!row)
}
