/*
 * Draws a ReceiptData as the travel voucher, in one layout for both the phone picture and the A4
 * page. The top component works out the width class and the language once and passes them with the
 * receipt to the pieces below, which keep no state. A piece whose data is empty mostly returns
 * nothing, so one design serves tickets, payments, expenses and lists. Flags such as data-wide
 * become undefined rather than false, because React writes false on a data attribute as the text
 * "false", and a selector for the attribute's presence would still match.
 */
import { formatDate } from '#core/formats/dates.ts'
import { type Say, sayIn } from '#core/formats/say.ts'
import { type ReceiptData, totalText } from '#core/receipts/receipt.ts'
import { Barcode, QrCode } from '#documents/codes/Code.tsx'
import { ColouredReceipt } from '#documents/receipt/ColouredReceipt.tsx'
import { LabelRows } from '#documents/receipt/receiptParts.tsx'
import { FeatureIcon } from '#kit/icons/FeatureIcon.tsx'
import { scriptLang } from '#kit/texts/uiText.ts'
import css from './AirTicketVoucherDesign.module.css'

/**
 * Made once and spread into the pieces, so that they agree on width and language.
 */
interface Part {
  receipt: ReceiptData
  /** the A4 page; else the picture for a phone */
  wide: boolean
  say: Say
}

/** The travel voucher: every document of the agency as a picture or as a page. */
export function AirTicketVoucherDesign({ receipt, width }: { receipt: ReceiptData; width: number }) {
  // A width of 700 counts as the page and 699 as the picture. The words follow the receipt's own
  // inUrdu, not the language of the screen at the time of drawing.
  const part = { receipt, wide: width >= 700, say: sayIn(!receipt.inUrdu) }
  return (
    <ColouredReceipt receipt={receipt} className={css.paper}>
      <div className={css.voucher} style={{ width }} data-wide={part.wide || undefined}>
        {receipt.copyLabel && <h3>{receipt.copyLabel}</h3>}
        <Head {...part} />
        <Parties {...part} />
        <Fields {...part} />
        <Table {...part} />
        <div className={css.sums}>
          <Totals {...part} />
          <Notes {...part} />
        </div>
        <Terms {...part} />
        <Foot {...part} />
      </div>
    </ColouredReceipt>
  )
}

/**
 * An empty text comes back as it is and React draws nothing for it, so callers can pass empty
 * fields without a test of their own.
 */
const Line = ({ text, strong }: { text: string; strong?: boolean }) =>
  text && (
    <p className={strong ? css.name : css.soft} lang={scriptLang(text)}>
      {text}
    </p>
  )

/**
 * Compared letter for letter with the receipt's stamp, so a new good stamp must be added here in
 * capitals. PARTIAL, UNPAID, REFUND and VOID stay unmarked.
 */
const goodStamps = ['PAID', 'RECEIVED', 'PROFIT', 'CLEAR']

function Head({ receipt, wide }: Part) {
  const { logo, shopName, tagline, phone, title, stamp } = receipt
  return (
    <header className={css.head}>
      <div className={css.logo} data-own={logo && ''}>
        {logo ? <img src={logo} alt="" /> : <FeatureIcon name="ticket" size={wide ? 30 : 25} onGradient />}
      </div>
      <div>
        <h2 lang={scriptLang(shopName)}>{shopName}</h2>
        <Line text={tagline} />
        {!wide && <Line text={phone} />}
      </div>
      <div className={css.title}>
        <p>{title}</p>
        {stamp && <span data-good={goodStamps.includes(stamp) || undefined}>{stamp}</span>}
      </div>
    </header>
  )
}

function Parties({ receipt, wide, say }: Part) {
  // A phone without a name is enough to count as billed. With neither, as on an expense voucher,
  // the first column shows the document's title in place of a customer.
  const isBilled = receipt.customerName !== '' || receipt.customerPhone !== ''
  return (
    <div className={css.parties}>
      <div>
        <h3>{isBilled ? say('Billed to', 'Bill kis ko') : 'Document'}</h3>
        <Line strong text={isBilled ? receipt.customerName : receipt.title} />
        <Line text={receipt.customerPhone} />
        <Line text={receipt.subtitle} />
      </div>
      {wide && (
        <div>
          <h3>{say('From', 'Kis ki taraf se')}</h3>
          <Line strong text={receipt.shopName} />
          <Line text={receipt.address} />
          <Line text={receipt.phone} />
        </div>
      )}
      <div>
        <h3>No.</h3>
        <Line strong text={receipt.billNo} />
        <h3>{say('Date', 'Tareekh')}</h3>
        <Line text={formatDate(receipt.date, 'dd MMM yyyy • hh:mm a')} />
      </div>
    </div>
  )
}

/**
 * The label is the React key, so labels must differ within metaRows. An empty value is drawn as
 * '-' to keep its place in the grid.
 */
const Fields = ({ receipt: { metaRows } }: Part) =>
  metaRows.length > 0 && (
    <div className={css.fields}>
      {metaRows.map(([label, value]) => (
        <div key={label}>
          <h3>{label}</h3>
          <p className={label === 'PNR' ? css.pnr : undefined} lang={scriptLang(value)}>
            {value || '-'}
          </p>
        </div>
      ))}
    </div>
  )

/**
 * Accepts a short currency word in front and a percent sign or one capitalised word behind: 'Rs
 * 12,500', '- Rs 1,200.50', '15%' and '12,500 Due' pass. Thousands need their commas, so '1250'
 * fails, and so does an empty text.
 */
const isAmount = (text: string) => /^(-? ?[A-Za-z.]{1,4} )?[-+]?\d{1,3}(,\d{3})*(\.\d+)?(%| [A-Z][a-z]+)?$/.test(text)

function Table({ receipt: { tableHeader, tableRows } }: Part) {
  if (tableHeader.length === 0) return null
  // A column is set as amounts only if all its cells pass isAmount; one blank or missing cell
  // makes it text. The first column is left out. The test for rows is needed because every() is
  // true on an empty list, which would mark the headings of an empty table.
  const amounts = tableHeader.map(
    (_, at) => (at > 0 && tableRows.length > 0 && tableRows.every((row) => isAmount(row[at] ?? ''))) || undefined,
  )
  return (
    <table className={css.table}>
      <thead>
        <tr>
          {tableHeader.map((heading, at) => (
            <th key={at} data-amount={amounts[at]}>
              {heading}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {tableRows.map((row, line) => (
          <tr key={line}>
            {tableHeader.map((_, at) => (
              <td key={at} data-amount={amounts[at]} lang={scriptLang(row[at])}>
                {row[at]}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  )
}

/**
 * The figure is taken through totalText and not from receipt.total, since a list comes with a
 * total of 0 and its text in totalTextOverride.
 */
const Totals = ({ receipt }: Part) => (
  <div>
    <LabelRows rows={receipt.summaryRows} className={css.row} />
    <div className={css.total} data-due={!receipt.settled || undefined}>
      <span>{receipt.totalLabel}</span>
      <b>{totalText(receipt)}</b>
    </div>
  </div>
)

/**
 * The lines of all blocks come first, then the pairs of all blocks as 'label: value', so a block
 * with both is split up. The unitBlocks are not read here, as their party and table are already
 * drawn above.
 */
function Notes({ receipt: { blocks, qrData, phone }, wide, say }: Part) {
  const notes = [
    ...blocks.flatMap(({ lines }) => lines),
    ...blocks.flatMap(({ pairs }) => pairs.map((pair) => pair.join(': '))),
  ]
  // Only the first of several numbers fits beside the code: 'A, B • C' gives 'A'. split returns at
  // least one piece, so an empty phone gives '' and doesn't fail.
  const firstPhone = phone.split(/[,•·]/)[0].trim()
  return (
    <div className={css.notes}>
      {notes.length > 0 && (
        <div>
          <h3>Notes</h3>
          {notes.map((note, at) => (
            <Line key={at} text={note} />
          ))}
        </div>
      )}
      {qrData && (
        <div className={css.verify}>
          <QrCode text={qrData} size={wide ? 66 : 58} />
          <div>
            <b>{say('Verify this document', 'Yeh document check karein')}</b>
            <Line text={`${say('Scan the code or call', 'Code scan karein ya call karein')} ${firstPhone}`} />
          </div>
        </div>
      )}
    </div>
  )
}

/**
 * The signature lines depend on the terms: a receipt with no terms text gets neither.
 */
const Terms = ({ receipt: { terms }, say }: Part) =>
  terms && (
    <div>
      <div className={css.terms}>
        <b>{say('Terms', 'Sharait')}</b>
        <p>{terms}</p>
      </div>
      <div className={css.signatures}>
        <p>{say('Customer signature', 'Customer dastakhat')}</p>
        <p>{say('Authorised signature', 'Authorised dastakhat')}</p>
      </div>
    </div>
  )

/**
 * The date stands here without the time, which Parties already shows. An empty barcodeText leaves
 * the barcode out.
 */
const Foot = ({ receipt: { billNo, date, barcodeText }, wide, say }: Part) => (
  <div>
    <div className={css.foot}>
      <div>
        <b>{say('Thank you for travelling with us!', 'Hamare sath safar ka shukriya!')}</b>
        <Line text={`${billNo} • ${formatDate(date, 'dd MMM yyyy')}`} />
      </div>
      {barcodeText && <Barcode text={barcodeText} width={wide ? 150 : 120} height={wide ? 32 : 26} />}
    </div>
    <p className={css.credit}>Software: Tallivo Airvane</p>
  </div>
)
