import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop } from '#core/shop/useShop.ts'
import type { KindAlerts } from '#editions/shared/shell/alerts.ts'
import { KindShell } from '#editions/shared/shell/KindShell.tsx'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { searchShortcuts } from '#kit/shells/EditionTopBar.tsx'
import { searchGroup } from '#kit/shells/SearchPage.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { homeNotices } from './home/homeNotices.ts'
import { customers } from './khata/customer.ts'
import { CustomerRow } from './khata/customerParts.tsx'
import { PrintKhata, useKhata } from './khata/PrintKhata.ts'
import { entries, orderShortcuts } from './menu.ts'
import { OrderRow, orderTexts } from './orders/OrderTile.tsx'
import { isLate, orders } from './orders/order.ts'
import { openCustomer, openOrder } from './pages.tsx'

const shortcuts = [orderShortcuts, searchShortcuts, formShortcuts]
const alerts: KindAlerts = (shop) => homeNotices(new PrintKhata(shop))
const search = { hint: 'Customer, bill # ya kaam dhoondein', groups: searchGroups }

/** The print shop's frame. */
export function PrintShopHome() {
  const khata = useKhata()
  const email = useShop(({ account }) => account.email)
  const inHand = khata.loaded ? khata.jobsInHand() : []
  const { dash, bills, cust, pay, rates, exp, calc, rep, staff, set } = entries
  const jobs = { ...entries.jobs, badge: inHand.length, urgent: inHand.some((order) => isLate(order)) }
  const stock = { ...entries.stock, badge: khata.lowMaterials().length, urgent: true }
  return (
    <KindShell
      {...{ entries, shortcuts, alerts, search }}
      home={dash}
      main={entries.new}
      sideMenu={[dash, jobs, bills, cust, pay, rates, stock, exp, calc, rep, staff, set]}
      places={[
        { ...dash, label: 'Home' },
        { ...jobs, label: 'Jobs' },
        { ...cust, label: 'Khata' },
      ]}
      moreTiles={[entries.receive]}
      letterhead={khata.letterhead}
      person={{ name: email || 'Owner', detail: 'Malik', onOpen: () => openEntry(set) }}
    />
  )
}

function searchGroups(shop: ShopController) {
  const khata = new PrintKhata(shop)
  return [
    searchGroup({
      title: 'CUSTOMERS',
      records: khata.all(customers),
      texts: ({ name, phone }) => [name, phone],
      cap: 30,
      row: (customer) => <CustomerRow khata={khata} customer={customer} />,
      open: (customer) => openCustomer(customer),
    }),
    searchGroup({
      title: 'ORDERS',
      records: khata.all(orders),
      texts: (order) => orderTexts(khata, order),
      cap: 60,
      row: (order) => <OrderRow khata={khata} order={order} />,
      open: (order) => openOrder(order),
    }),
  ]
}
