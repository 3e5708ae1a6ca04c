import type { DocOf } from '#core/database/documents/docFamily.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useAgency } from '../../access/agency.ts'
import { formatListDate, todayText } from '../../access/dates.ts'
import { dayPeriod } from '../../access/listParts.tsx'
import { navigateTo, type Route } from '../../access/routes.ts'
import { cities } from '../lineDocuments/choices.ts'
import { DocumentEditor } from '../lineDocuments/DocumentEditor.tsx'
import { amountColumns, type CsvColumn, choiceFilter, DocumentList } from '../lineDocuments/DocumentList.tsx'
import { hotelBookings } from '../lineDocuments/documentFamilies.ts'
import { billedName, documentSupplierName } from '../lineDocuments/documentTexts.ts'
import { useRoutedDocument } from '../lineDocuments/useRoutedDocument.ts'
import { bookingStatuses, hotelBookingForm } from './hotelBookingForm.ts'

type Booking = DocOf<typeof hotelBookings>

export function HotelBookingsScreen(route: Route) {
  const { shop } = useAgency()
  const { list, stored, opensForm } = useRoutedDocument(hotelBookings, route)
  if (opensForm)
    return <DocumentEditor form={hotelBookingForm} stored={stored} onDone={() => navigateTo('hbookings')} />
  const month = todayText().slice(0, 7)
  return (
    <DocumentList<Booking>
      module="hbookings"
      title="Hotel Bookings"
      rows={list.rows}
      loadingOlder={!list.loaded}
      add={{ label: 'New Booking', sub: 'new' }}
      search={{
        hint: 'Search guest, hotel, or booking #...',
        texts: (booking) => [
          booking.doc_no,
          booking.lead_pax,
          booking.conf_no,
          billedName(shop, booking),
          [booking.hotel],
        ],
      }}
      filters={[
        { ...choiceFilter<Booking>('City', 'All cities', 'city', cities), form: 'dropdown' },
        { ...choiceFilter<Booking>('Status', 'All statuses', 'status', bookingStatuses), form: 'dropdown' },
      ]}
      period={dayPeriod(({ date }) => date)}
      cap={300}
      count={() => [
        'Total Bookings',
        list.rows.length,
        `is mahine ${list.rows.filter(({ date }) => date.startsWith(month)).length}`,
      ]}
      sums={{
        sell: ['Total Sales Revenue', 'client se'],
        buy: ['Total Purchase Cost', 'hotel / shirka'],
        profit: ['Net Profit', 'auto calculated'],
      }}
      columns={[
        {
          label: 'Hotel / Stay',
          flex: 3,
          cell: (booking) => (
            <TwoLineText wrapsSub title={dotted(booking.hotel, booking.city)} sub={stayText(shop, booking)} />
          ),
        },
      ]}
      csv={{ name: 'hotel_bookings', columns: csvColumns(shop) }}
      empty={{ icon: 'hotel', title: 'Koi booking nahi — New Booking dabayein.', text: '' }}
    />
  )
}

function stayText(shop: ShopController, booking: Booking): string {
  const { checkin, checkout, nights, rooms, room_type, meal } = booking
  const days = checkin && `${formatListDate(checkin)} → ${formatListDate(checkout)}`
  return dotted(days, `${nights} nights`, `${rooms} room ${room_type}`, meal, documentSupplierName(shop, booking))
}

const csvColumns = (shop: ShopController): CsvColumn<Booking>[] => [
  ['Booking', ({ doc_no }) => doc_no],
  ['Date', ({ date }) => date],
  ['Guest', ({ lead_pax }) => lead_pax],
  ['City', ({ city }) => city],
  ['Hotel', ({ hotel }) => hotel],
  ['Check-in', ({ checkin }) => checkin],
  ['Check-out', ({ checkout }) => checkout],
  ['Nights', ({ nights }) => nights],
  ['Room', ({ room_type }) => room_type],
  ['Meal', ({ meal }) => meal],
  ['Supplier', (booking) => documentSupplierName(shop, booking)],
  ...amountColumns('Buy', 'Sale', 'Profit'),
  ['Status', ({ status }) => status],
]
