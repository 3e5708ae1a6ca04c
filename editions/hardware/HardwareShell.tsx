import type { BooksScreens } from '#editions/shopTemplate/shell/BooksScreens.ts'
import { BooksShell, useBooksStore } from '#editions/shopTemplate/shell/BooksShell.tsx'
import { tradeBadges, tradeSearch } from '#editions/shopTemplate/shell/tradeShell.tsx'
import { billLayout } from './billLayout.ts'
import { challanAction } from './deliveries/ChallanScreen.tsx'
import { editDelivery } from './deliveries/editDelivery.tsx'
import { goodsPages } from './goodsPages.tsx'
import { hardwareAlerts } from './home/alerts.ts'
import { type HardwareStore, hardware } from './kind.ts'
import { counterShortcuts, entries } from './menu.ts'
import { pickShade } from './shades/pickShade.tsx'

const screens: BooksScreens = {
  entries,
  goods: goodsPages,
  billLayout,
  editDelivery,
  billActions: ({ settings }: HardwareStore, bill) =>
    settings.challan && !bill.cancelled ? [challanAction({ billId: bill.uid })] : [],
  counter: {
    keys: counterShortcuts,
    tool: entries.calc,
    shades: { isTinted: (item) => item.cat === 'paint', pick: pickShade },
  },
}

export function HardwareShell() {
  const books = useBooksStore(hardware)
  return (
    <BooksShell
      books={books}
      screens={screens}
      person={{ name: books.settings.owner, role: 'Owner' }}
      sideMenu={sideMenu(books)}
      places={[
        { ...entries.dash, icon: 'home', label: 'Home' },
        { ...entries.bills, label: 'Bills' },
        { ...entries.items, label: 'Stock' },
      ]}
      moreTiles={[entries.calc, entries.ret, entries.sup]}
      alerts={hardwareAlerts}
      search={tradeSearch(books)}
    />
  )
}

function sideMenu(books: HardwareStore) {
  const { rateBoard, shadeCards, godam, exp, closing } = books.settings
  const badges = tradeBadges(books)
  return [
    entries.dash,
    entries.sale,
    { ...entries.quo, ...badges.quotations },
    entries.bills,
    { ...entries.items, ...badges.short },
    rateBoard && entries.rate,
    shadeCards && entries.shade,
    entries.pur,
    entries.cust,
    { ...entries.del, ...badges.deliveries },
    godam && entries.godam,
    exp && entries.exp,
    closing && entries.close,
    entries.rep,
    entries.set,
  ].filter((row) => !!row)
}
