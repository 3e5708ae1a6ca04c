/*
 * Builds the printed page of one sales or refund document and hands it to the share sheet, along
 * with a title, a WhatsApp text and a phone number. The wording is chosen from the document itself
 * while the page renders, so both kinds share one layout. The `hidesPrices` flag travels into the
 * title, the message, the table and the footer; a change to what a copy without prices may show
 * has to be made in each of these places. Money is not added up here: totals, payments and balance
 * are asked of the document and the dues.
 */
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { amountInWords } from '#kit/formats/numberWords.ts'
import { displayDate } from '../../access/dates.ts'
import { findRecord } from '../../access/record.ts'
import { PrintNote, PrintPage } from '../../papers/PrintPage.tsx'
import { PrintTable } from '../../papers/PrintTable.tsx'
import { showTourShareSheet } from '../../papers/showTourShareSheet.tsx'
import { documentLeft, documentPaid } from '../payments/openDues.ts'
import { documentKindLabel, documentKindOf, packageVouchers } from './documentFamilies.ts'
import { billedName, documentPhone, documentWhatsAppText, shownLines } from './documentTexts.ts'
import {
  documentDate,
  documentLeadPax,
  documentNumber,
  documentSellTotal,
  isRefundDocument,
  type LineDocument,
} from './lineDocument.ts'
import css from './printLineDocument.module.css'
import { labelled, type Row, textsOf } from './rows.ts'

export function printLineDocument(shop: ShopController, document: LineDocument, hidesPrices = false): Promise<void> {
  // Read once because it serves twice: as part of the title and as the stem, where a document
  // without a number falls back to "invoice".
  const number = documentNumber(document)
  return showTourShareSheet(shop, {
    title: `${documentKindLabel(document)} ${number}${hidesPrices ? ' (Hide Prices)' : ''}`,
    stem: number || 'invoice',
    minHeight: 700,
    text: documentWhatsAppText(shop, document, hidesPrices),
    phone: documentPhone(shop, document),
    page: <Invoice {...{ shop, document, hidesPrices }} />,
  })
}

interface Props {
  shop: ShopController
  document: LineDocument
  hidesPrices?: boolean
}

/**
 * The table's `right` list holds column indexes counted from 0: 3, 4 and 5 are QTY, Rate and
 * Amount. A column added before them shifts these numbers and the `flex` list too.
 */
export function Invoice({ shop, document, hidesPrices }: Props) {
  const leadPax = documentLeadPax(document)
  // Looked up under the document's own uid. When no package voucher has that uid, `journey` is
  // empty: both travel dates become empty texts and no flight table is drawn.
  const journey = findRecord(shop, packageVouchers, document.uid)
  // `labelled` gives an empty text for an empty value, so a missing departure date does not leave
  // a bare "Departure:" on the line.
  const contact = dotted(
    labelled('Phone:', documentPhone(shop, document)),
    labelled('Consultant:', document.consultant),
    labelled('Departure:', displayDate(journey?.departure_date ?? '')),
    labelled('Arrival:', displayDate(journey?.arrival_date ?? '')),
  )
  // A voucher's notes are the office's own.
  const isHotelVoucher = documentKindOf(document.uid)?.module === 'vouchers'
  // Cancelling adds to this title instead of replacing it, so a cancelled refund is headed "REFUND
  // NOTE (CANCELLED)".
  const title = isRefundDocument(document) ? 'REFUND NOTE' : 'INVOICE'
  return (
    <PrintPage
      title={document.status === 'Cancelled' ? `${title} (CANCELLED)` : title}
      subtitle={`${documentKindLabel(document)} • No: ${documentNumber(document)}`}
      extra={dotted(`Date: ${displayDate(documentDate(document))}`, labelled('Manual #:', document.manual_no))}
      logo={58}
      signatures={['Prepared By', 'Authorized Signature', 'Customer Signature']}
    >
      <div className={css.panels}>
        <p>
          Customer <b>{billedName(shop, document)}</b>
        </p>
        {leadPax && (
          <p>
            Lead Passenger <b>{leadPax}</b>
          </p>
        )}
      </div>
      {contact && <p className={css.contact}>{contact}</p>}
      <PrintTable
        headers={['#', 'Description', 'Details', ...(hidesPrices ? [] : ['QTY', 'Rate', 'Amount (PKR)'])]}
        flex={[1, 6, 9, 1.5, 3, 3.5]}
        right={[3, 4, 5]}
        rows={shownLines(shop, document, hidesPrices).map(({ desc, detail, qty, rate, sell }, at) => [
          at + 1,
          <b key="desc">{desc}</b>,
          detail,
          qty,
          rate,
          <b key="sell">{amountText(sell)}</b>,
        ])}
      />
      {journey && journey.flights.length > 0 && <Flights flights={journey.flights.map(textsOf)} />}
      {hidesPrices ? <PrintNote>Prices are not shown on this copy.</PrintNote> : <Totals {...{ shop, document }} />}
      {document.notes && !isHotelVoucher && <PrintNote>Notes: {document.notes}</PrintNote>}
    </PrintPage>
  )
}

/**
 * The rows come through `textsOf`, which keeps just texts and numbers, so a key may be absent.
 * `date` gets a default because it is passed to `displayDate`; the other cells are shown as they
 * are.
 */
const Flights = ({ flights }: { flights: readonly Row[] }) => (
  <PrintTable
    headers={['Flight', 'From', 'To', 'Date', 'Departure', 'Arrival', 'PNR']}
    rows={flights.map(({ flight_no, from, to, date = '', departure, arrival, pnr }) => [
      <b key="flight">{flight_no}</b>,
      from,
      to,
      displayDate(date),
      departure,
      arrival,
      pnr,
    ])}
  />
)

/**
 * Rendered just when prices are shown. The label before the paid amount depends on the direction
 * of the money: "Paid" for a refund, "Received" for a sale.
 */
function Totals({ shop, document }: Props) {
  // The words are spelled from the rounded total, the figure from the unrounded one: 1250.4 is
  // spelled as 1250, while `money` still receives 1250.4.
  const total = documentSellTotal(document)
  return (
    <div className={css.totals} data-keep="">
      <span>Amount in Words: {amountInWords(Math.round(total))}</span>
      <p>
        <strong>Total: {money(total)}</strong>
        <span>
          {isRefundDocument(document) ? 'Paid' : 'Received'}: {amountText(documentPaid(shop, document))}
        </span>
        <b>Balance: {amountText(documentLeft(shop, document))}</b>
      </p>
    </div>
  )
}
