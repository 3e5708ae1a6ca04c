import { accepted, refusalOf } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { agencyCalls, useAgency } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { displayMoment, formatListDate } from '../../access/dates.ts'
import { openRowMenu, type RowAction, RowActions } from '../../access/listParts.tsx'
import { receiveAction } from '../lineDocuments/documentActions.ts'
import { flightBookings } from '../lineDocuments/documentFamilies.ts'
import { billedName, documentPaymentStatus } from '../lineDocuments/documentTexts.ts'
import { documentReceivedTotal, documentSellTotal } from '../lineDocuments/lineDocument.ts'
import { printLineDocument } from '../lineDocuments/printLineDocument.tsx'
import { RowFields } from '../lineDocuments/RowFields.tsx'
import { type Row, type RowField, spaced } from '../lineDocuments/rows.ts'
import { type Booking, showAirlinePnrDialog } from './airlinePnr.tsx'

const mostShown = 200

export function BookingTable() {
  const { shop } = useAgency()
  const list = useDocs(flightBookings)
  const menu = (booking: Booking) => openRowMenu(`PNR ${booking.pnr}`, actionsOf(shop, booking))
  return (
    <SectionCard title="Active PNR Status" flush>
      <DataTable<Booking>
        label="Active PNR Status"
        rows={list.loaded ? list.rows.slice(0, mostShown) : undefined}
        rowKey={({ uid }) => uid}
        minWidth={900}
        rowHeight={56}
        empty="Abhi koi PNR nahi."
        onOpen={menu}
        onMore={menu}
        columns={[
          { label: 'PNR', width: 110, cell: ({ pnr }) => pnr },
          {
            label: 'Passenger',
            cell: (booking) => (
              <TwoLineText title={booking.lead_pax} sub={`${booking.pax} pax • ${billedName(shop, booking)}`} />
            ),
          },
          {
            label: 'Flight',
            cell: (booking) => (
              <TwoLineText title={booking.sector} sub={dotted(booking.flight, formatListDate(booking.travel_date))} />
            ),
          },
          { label: 'Gross Fare', width: 130, align: 'right', cell: (booking) => money(documentSellTotal(booking)) },
          { label: 'Status', width: 110, cell: statusPill },
          { label: 'Ledger', width: 210, cell: (booking) => ledgerText(shop, booking) },
          {
            label: 'Action',
            width: 160,
            align: 'right',
            cell: (booking) => <RowActions actions={actionsOf(shop, booking)} />,
          },
        ]}
        card={(booking) => (
          <RecordCard
            title={dotted(booking.pnr, booking.lead_pax)}
            subtitle={dotted(spaced(booking.flight, booking.sector), formatListDate(booking.travel_date))}
            trailing={statusPill(booking)}
            figures={[
              { label: 'Gross Fare', value: money(documentSellTotal(booking)) },
              { label: 'Ledger', value: ledgerText(shop, booking) },
            ]}
            actions={<RowActions actions={actionsOf(shop, booking)} />}
          />
        )}
      />
    </SectionCard>
  )
}

const statusPill = ({ status }: Booking) => (
  <Pill tone={status === 'Held' ? 'warning' : status === 'Ticketed' ? 'success' : 'danger'}>{status}</Pill>
)

function ledgerText(shop: ShopController, booking: Booking): string {
  if (booking.status === 'Held') return `Time limit: ${displayMoment(booking.time_limit)}`
  return booking.status === 'Ticketed' ? `Ledger posted • ${documentPaymentStatus(shop, booking)}` : 'Posting removed'
}

const buyer: RowField = { key: 'customer_id', label: 'Customer Account', form: 'customer' }

const onlyOwnBooks = 'Sirf aap ke khate badlenge — airline ko khud batana hoga.'

/** The price is owed from now on, and sold on the day of its issue, not on that of the hold. */
async function issue(shop: ShopController, { uid, pnr }: Booking) {
  if (!(await confirm({ title: `PNR ${pnr} issue karein? Ledger post hoga.`, text: onlyOwnBooks, yes: 'Issue' })))
    return
  const values = { status: 'Ticketed', posted_off: false, time_limit: '', date: '' }
  accepted(await agencyCalls(shop).saveDocument({ prefix: 'pnr_', values }, uid))
}

/** Cancels a booking for which a stranger has paid: his money needs a khata. */
const cancelPaid = (shop: ShopController, uid: string, title: string, values: Partial<Booking>) =>
  openForm<Row>({
    title,
    subtitle: onlyOwnBooks,
    width: 460,
    saveLabel: 'Cancel PNR',
    values: { customer_id: '' },
    fields: ({ values, set }) => <RowFields autoFocus fields={[buyer]} columns={1} row={values} onChange={set} />,
    save: async ({ customer_id }) =>
      refusalOf(await agencyCalls(shop).saveDocument({ prefix: 'pnr_', values: { customer_id, ...values } }, uid)),
  })

function actionsOf(shop: ShopController, booking: Booking): RowAction[] {
  const { status, pnr, uid, customer_id } = booking
  const mayEdit = hasAgencyRight(shop, 'flights:e')
  const title = `PNR ${pnr} cancel? Ledger posting hat jayegi.`
  const values = { status: 'Cancelled', posted_off: true }
  async function cancel() {
    // what was paid for it then stands in the buyer's khata
    if (!customer_id && isDue(documentReceivedTotal(shop, booking))) return cancelPaid(shop, uid, title, values)
    if (await confirm({ title, text: onlyOwnBooks, yes: 'Cancel PNR', no: 'Rehne dein', danger: true }))
      accepted(await agencyCalls(shop).saveDocument({ prefix: 'pnr_', values }, uid))
  }
  return [
    mayEdit &&
      status === 'Held' && { label: 'Issue', icon: 'ticket', kind: 'primary', run: () => issue(shop, booking) },
    status === 'Ticketed' && { label: 'Invoice', icon: 'printer', run: () => printLineDocument(shop, booking) },
    receiveAction(shop, booking),
    mayEdit &&
      status !== 'Cancelled' && { label: 'Airline PNR', icon: 'edit', run: () => showAirlinePnrDialog(shop, booking) },
    mayEdit && status !== 'Cancelled' && { label: 'Cancel', icon: 'close', run: cancel },
  ]
}
