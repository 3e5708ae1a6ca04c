import { isWithin } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { openWhatsAppChat } from '#editions/shared/papers/paper.tsx'
import { datedIn } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { type DeliveryOrder, hasArrived, isRunning } from '#editions/shopTemplate/deliveries/delivery.ts'
import { clearOldDeliveries, DeliveryRow } from '#editions/shopTemplate/deliveries/deliveryParts.tsx'
import { customerName } from '#editions/shopTemplate/parties/balances.ts'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { useToday } from '#shell/home/useToday.ts'
import type { HardwareStore, hardware } from '../kind.ts'
import { tripsReport } from '../reports/hardwareReports.ts'
import { challanAction } from './ChallanScreen.tsx'
import { deliveryWhatsAppText } from './deliveryPapers.ts'
import { editDelivery } from './editDelivery.tsx'

const clearTexts = {
  none: 'Koi purani delivery nahi',
  title: 'purani delivery hatayein?',
  text: '30 din se purani mukammal delivery list se hat jayein gi.',
}

export function DeliveriesScreen() {
  const books = useBooks<typeof hardware>()
  const today = useToday()
  const yesterday = periodRange('yesterday', today.start)
  const { rows, loaded } = books.deliveries
  return (
    <ListPage
      title="Delivery"
      subtitle={() => `Aaj ${datedIn(rows, today).length} • loader / rickshaw / truck`}
      rows={rows}
      loadingOlder={!loaded}
      rowKey={({ uid }) => uid}
      onOpen={(delivery) => editDelivery(books, undefined, delivery)}
      filters={[
        {
          label: 'Delivery',
          counted: true,
          choices: [
            { value: 'today', label: 'Aaj', keeps: ({ date }) => isWithin(today, date) },
            { value: 'yest', label: 'Kal', keeps: ({ date }) => isWithin(yesterday, date) },
            { value: 'open', label: 'Chal rahi', keeps: isRunning },
            { value: 'done', label: 'Pohanch gayi', keeps: hasArrived },
            { value: 'all', label: 'Sab' },
          ],
          // What is on its way stays in sight, whatever its date.
          start: rows.some((delivery) => isRunning(delivery) && delivery.date < today.start) ? 'open' : 'today',
        },
      ]}
      actions={(found, { filters }) => [
        {
          label: 'PDF / Excel',
          icon: 'pdf',
          disabled: found.length === 0,
          run: () => exportReport(books.shop, tripsReport(books, found, filters[0])),
        },
        { label: 'Purani saaf karein', icon: 'clear_all', run: () => clearOldDeliveries(books, clearTexts) },
      ]}
      foot={(found) => `${found.length} chakkar • kiraya ${money(sumOf(found, ({ charge }) => charge))}`}
      add={{ label: 'Nayi delivery', icon: 'add', run: () => editDelivery(books) }}
      row={(delivery) => <TripRow books={books} delivery={delivery} />}
      rowHeight={108}
      empty={{ icon: 'delivery', title: 'Koi delivery nahi', notFound: 'Koi delivery nahi' }}
    />
  )
}

function TripRow({ books, delivery }: { books: HardwareStore; delivery: DeliveryOrder }) {
  const { uid, bill, cust, site, date, driver, vehicle, phone, charge } = delivery
  const send = () => openWhatsAppChat(phone, deliveryWhatsAppText(books, delivery))
  return (
    <DeliveryRow
      delivery={delivery}
      whom={site || customerName(books, cust)}
      detail={dotted(site && customerName(books, cust), dateText(date))}
      carrier={dotted(driver, vehicle)}
      amount={charge}
      actions={[
        books.settings.challan && challanAction({ billId: bill, deliveryId: uid }),
        { label: 'Driver ko WhatsApp', icon: 'whatsapp', run: send },
      ]}
    />
  )
}
