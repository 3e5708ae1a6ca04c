import { withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { accepted } from '#core/database/refusal.ts'
import { amountText } from '#core/formats/numberText.ts'
import { dotted, trimmed } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { isCostVisible } from '../../access/Profit.tsx'
import { findRecord } from '../../access/record.ts'
import { saveTarget } from '../../posting/batch.ts'
import { invoices, seatBlocks } from '../lineDocuments/documentFamilies.ts'
import { RowFields } from '../lineDocuments/RowFields.tsx'
import { blankRow, labelled, type Row, type RowField, textsOf } from '../lineDocuments/rows.ts'
import { seatSales } from '../lineDocuments/seatSales.ts'
import type { SeatBlock } from './operations.ts'

const blockFields: RowField[] = [
  { key: 'airline', label: 'Airline', form: 'capitals', hint: 'SAUDIA' },
  { key: 'flight', label: 'Flight', form: 'capitals', hint: 'SV-727' },
  { key: 'sector', label: 'Sector', form: 'capitals', hint: 'ISB-JED-ISB' },
  { key: 'travel_date', label: 'Travel Date', form: 'date' },
  { key: 'pnr', label: 'Group PNR', form: 'capitals' },
  { key: 'seats', label: 'Total Seats', form: 'number', whole: true },
  { key: 'cost', label: 'Cost / Seat (Rs.)', form: 'number' },
  { key: 'sale', label: 'Sale / Seat (Rs.)', form: 'number' },
  { key: 'supplier_id', label: 'Supplier / Airline Account', form: 'supplier' },
  { key: 'notes', label: 'Notes' },
]

function blockValues(typed: Row) {
  const { airline, flight, sector, travel_date, pnr, supplier_id, notes } = trimmed(typed)
  const [seats, cost, sale] = [numberIn(typed.seats), numberIn(typed.cost), numberIn(typed.sale)]
  const texts = {
    desc: `Seat block ${flight} ${sector}`,
    detail: dotted(`${seats} seats`, labelled('PNR', pnr)),
    rate: amountText(cost),
  }
  const lines = [{ cat: 'ticket', sup: supplier_id, buy: seats * cost, sell: 0, qty: seats, ...texts }]
  return { airline, flight, sector, travel_date, pnr, supplier_id, notes, seats, cost, sale, lines }
}

export function showBlockDialog(shop: ShopController, stored?: SeatBlock) {
  const as = saveTarget(seatBlocks, stored)
  const start = stored ? textsOf(stored) : blankRow(blockFields)
  const fields = blockFields.filter(({ key }) => key !== 'cost' || !stored || isCostVisible(shop))
  return openForm<Row>({
    title: stored ? `Edit Block ${stored.doc_no}` : 'New Seat Block',
    width: 640,
    values: start,
    fields: ({ values, set }) => (
      <>
        <RowFields autoFocus fields={fields} columns={2} row={values} onChange={set} />
        <InfoBox>
          Block ki poori cost (seats × cost) supplier ke khate mein jati hai; har seat bechne par Ticket Invoice banti
          hai.
        </InfoBox>
      </>
    ),
    saved: '✅ Seat block save ho gaya — ledger update.',
    save: async (typed) => {
      // what another desk has corrected since stays, such as the cost of a seat
      const newer = stored && findRecord(shop, seatBlocks, stored.uid)
      const values = blockValues(newer ? withNewer(typed, start, textsOf(newer)) : typed)
      if (values.seats <= 0 || !values.sector) return 'Sector aur seats zaroori hain'
      const sold = stored ? seatSales(shop, stored.uid).sold : 0
      if (values.seats < sold) return `${sold} seats bik chuki hain — is se kam nahi ho saktin.`
      accepted(await agencyCalls(shop).saveDocument({ prefix: 'blk_', values }, as))
      return undefined
    },
  })
}

const saleFields: RowField[] = [
  { key: 'pax', label: 'Passenger Name *', form: 'capitals' },
  { key: 'passport', label: 'Passport', form: 'capitals' },
  { key: 'price', label: 'Sale Price (Rs.)', form: 'number' },
  { key: 'received', label: 'Received Now (Cash)', form: 'number' },
  { key: 'customer_id', label: 'Customer Account', form: 'customer' },
]

export function showSeatSaleDialog(shop: ShopController, block: SeatBlock) {
  const as = { newId: invoices.newId() }
  return openForm<Row>({
    title: `Sell Seat — ${block.doc_no}`,
    subtitle: dotted(block.flight, block.sector, labelled('PNR', block.pnr)),
    width: 600,
    values: { ...blankRow(saleFields), price: numberFieldText(block.sale) },
    fields: ({ values, set }) => <RowFields autoFocus fields={saleFields} columns={2} row={values} onChange={set} />,
    saved: '✅ Seat bik gayi — Ticket Invoice ban gayi.',
    save: async ({ pax, passport, customer_id, price, received }) => {
      const sale = { pax, passport, customer_id, price: numberIn(price), received: numberIn(received) }
      accepted(await agencyCalls(shop).sellSeat(block.uid, sale, as))
      return undefined
    },
  })
}
