/*
 * Lists the dealer orders with filters by step and salesman, and leads from there to the order
 * form, the packing slip and a WhatsApp message to the dealer. The running orders are picked out
 * on every render and shared by the subtitle and the choice of a packing slip. An order stores
 * only the uid of its invoice, so its value is looked up in the bills each time. Both ways to a
 * packing slip, from the page and from a row, end in `exportPackingSlip`.
 */
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { openWhatsAppChat } from '#editions/shared/papers/paper.tsx'
import { untilLoaded } from '#editions/shopTemplate/BooksStore.ts'
import { billNet } from '#editions/shopTemplate/bills/bill.ts'
import { hasArrived, isRunning } from '#editions/shopTemplate/deliveries/delivery.ts'
import { clearOldDeliveries, DeliveryRow } from '#editions/shopTemplate/deliveries/deliveryParts.tsx'
import { customerName } from '#editions/shopTemplate/parties/balances.ts'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { inform } from '#kit/overlays/notice.ts'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import type { AutoPartsStore, autoParts } from '../kind.ts'
import { editDealerOrder } from './editDealerOrder.tsx'
import { type DealerOrder, dealerOrderWhatsAppText, dealerPackingSlip } from './orderPapers.ts'

/**
 * The choices overlap: an order at step 0 is found under 'open' as well as 'pack', and one at step
 * 1 or 2 under 'open' and 'bilty'. 'all' has no `keeps`, as it leaves nothing out.
 */
const byStep: ListFilter<DealerOrder> = {
  label: 'Status',
  counted: true,
  choices: [
    { value: 'open', label: 'Chal rahe', keeps: isRunning },
    { value: 'pack', label: 'Packing', keeps: ({ step }) => step === 0 },
    { value: 'bilty', label: 'Bilty / raste', keeps: ({ step }) => step === 1 || step === 2 },
    { value: 'done', label: 'Pohanch gaye', keeps: hasArrived },
    { value: 'all', label: 'Sab' },
  ],
}

function bySalesman({ deliveries, settings }: AutoPartsStore): ListFilter<DealerOrder>[] {
  // Names come from the orders as well as from the settings, so a salesman who was taken out of
  // the settings can still be chosen while an order names him. The set merges names found in both.
  const names = new Set([...deliveries.rows.map(({ salesman }) => salesman), ...settings.salesmen.map(({ n }) => n)])
  // Orders without a salesman give an empty name. It has to go, because the empty value already
  // stands for all salesmen in the list below.
  const choices = [...names]
    .filter(Boolean)
    .map((name) => ({ value: name, label: name, keeps: ({ salesman }: DealerOrder) => salesman === name }))
  return choices.length > 0 ? [{ label: 'Salesman', choices: [{ value: '', label: 'Sab salesman' }, ...choices] }] : []
}

const clearTexts = {
  none: 'Koi purana order nahi',
  title: 'purane order hatayein?',
  text: '30 din se purane pohanch gaye orders list se hat jayein ge. Bill / khata par koi asar nahi.',
}

export function DealerOrdersScreen() {
  const books = useBooks<typeof autoParts>()
  const running = books.deliveries.rows.filter(isRunning)
  // An order without an invoice adds 0, so a running order invoiced at 40,000 and one without an
  // invoice show 40,000 together.
  const value = money(sumOf(running, (order) => orderValue(books, order)))
  // `editDealerOrder` takes an invoice before the order. It is undefined for a stored order, which
  // carries the uid of its own bill, and both are left out for a new one.
  return (
    <ListPage
      title="Dealer Orders"
      subtitle={() => `${running.length} chal rahe • ${value} ka maal • packing → bilty → delivery`}
      rows={books.deliveries.rows}
      version={books}
      loadingOlder={!books.loaded}
      rowKey={({ uid }) => uid}
      onOpen={(order) => editDealerOrder(books, undefined, order)}
      filters={[byStep, ...bySalesman(books)]}
      actions={() => [
        { label: 'Packing slip', icon: 'printer', run: () => choosePackingSlip(books, running) },
        { label: 'Purane saaf karein', icon: 'clear_all', run: () => clearOldDeliveries(books, clearTexts) },
      ]}
      add={{ label: 'Naya order', icon: 'add', run: () => editDealerOrder(books) }}
      row={(order) => <OrderRow books={books} order={order} />}
      rowHeight={108}
      empty={{ icon: 'delivery', title: 'Koi order nahi', notFound: 'Koi order nahi' }}
    />
  )
}

/**
 * Net amount of the linked invoice, or 0 when the order has none or the bill is not found in the
 * books.
 */
function orderValue(books: AutoPartsStore, order: DealerOrder): number {
  const bill = books.bills.get(order.bill)
  return bill ? billNet(bill) : 0
}

function OrderRow({ books, order }: { books: AutoPartsStore; order: DealerOrder }) {
  const { cust, site, salesman, date, driver, vehicle, cartons } = order
  // The phone on the order comes first, as it can be typed for this order alone. `||` makes an
  // empty one fall back to the customer's, and a customer who is not found gives an empty text.
  const phone = order.phone || (books.customers.get(cust)?.phone ?? '')
  const send = () => openWhatsAppChat(phone, dealerOrderWhatsAppText(books, order))
  return (
    <DeliveryRow
      delivery={order}
      whom={customerName(books, cust)}
      detail={dotted(site, salesman && `salesman ${salesman}`, dateText(date))}
      carrier={dotted(driver, vehicle && `Bilty ${vehicle}`, cartons > 0 && `${cartons} ctn`)}
      amount={orderValue(books, order)}
      actions={[
        { label: 'Packing slip', icon: 'printer', run: () => exportPackingSlip(books, order) },
        { label: 'Dealer ko WhatsApp (bilty no.)', icon: 'whatsapp', run: send },
      ]}
    />
  )
}

async function exportPackingSlip(books: AutoPartsStore, order: DealerOrder): Promise<void> {
  // The slip and the message look up the invoice, the parts and the customer. Without this wait an
  // invoice that is not loaded yet would be missed, and the slip would list the typed goods
  // without part numbers and racks.
  await untilLoaded(books)
  await exportReport(books.shop, dealerPackingSlip(books, order), { text: dealerOrderWhatsAppText(books, order) })
}

/** Among the orders that are being packed; without one, among all that are running. */
async function choosePackingSlip(books: AutoPartsStore, running: readonly DealerOrder[]): Promise<void> {
  const packing = running.filter(({ step }) => step === 0)
  const orders = packing.length > 0 ? packing : running
  if (orders.length === 0) return inform('Koi chalta order nahi')
  const options = orders.map(({ uid, no, cust }) => ({
    key: uid,
    label: dotted(books.kind.delivery.numberText(no), customerName(books, cust)),
  }))
  // A single order is taken without asking. When the choice is closed without a pick, the lookup
  // below finds no order and nothing is exported.
  const chosen =
    orders.length > 1 ? await chooseOption({ title: 'Kis order ki packing slip?', options }) : orders[0].uid
  // Read again by uid after the wait, so a change made while the choice was open is included and
  // an order removed meanwhile is skipped.
  const order = books.deliveries.get(chosen ?? '')
  if (order) await exportPackingSlip(books, order)
}
