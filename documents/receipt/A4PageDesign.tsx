/*
 * Lays a receipt out as a sheet: header, panels, table, units, totals, codes and footer, with a
 * void mark and a badge where the receipt has them. The title, party and stamp come from pageForm;
 * the rest is read from the one receipt object that is handed down to the parts, which keep no
 * state. The table is made in two steps: columnsOf turns either the receipt's own table or its
 * items into captions, shares and rows, and Table draws them, going back to the receipt just to
 * choose the bold columns.
 */
import type { ReactNode } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { dotted } from '#core/formats/texts.ts'
import { type LabelValue, type ReceiptData, type ReceiptItemLine, voidMark } from '#core/receipts/receipt.ts'
import { amountInWords } from '#kit/formats/numberWords.ts'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { scriptLang } from '#kit/texts/uiText.ts'
import { classes } from '#kit/theme/styling.ts'
import { Barcode, QrCode } from '../codes/Code.tsx'
import css from './A4PageDesign.module.css'
import { ColouredReceipt, ColouredTotals } from './ColouredReceipt.tsx'
import { type PageForm, pageForm } from './pageForm.ts'
import { ReceiptHeader } from './ReceiptHeader.tsx'
import { BulletLines, closingLines } from './receiptParts.tsx'

/** A receipt as a full page: invoices, statements, challans, day closings. */
export function A4PageDesign({ receipt }: { receipt: ReceiptData }) {
  const form = pageForm(receipt)
  // Address and phone share one line here. When the joined text is empty, the paragraph is left
  // out of the header.
  const contact = dotted(receipt.address, receipt.phone)
  // ColouredReceipt has to be the outermost element, since it sets the theme variables for what is
  // inside. The `|| undefined` on the data attributes matters: React would write false out as the
  // text "false", and a selector for the bare attribute would still match. An own title counts as
  // long from 11 characters on. The amount in words is left out for quantity-only receipts and for
  // the page type 'report'.
  return (
    <ColouredReceipt receipt={receipt} className={css.page}>
      <ReceiptHeader receipt={receipt} contact={contact && <p className={css.contact}>{contact}</p>} large>
        <div
          className={css.title}
          data-own={form.ownTitle || undefined}
          data-long={(form.ownTitle && form.title.length > 10) || undefined}
        >
          <strong>{form.title}</strong>
          <span>{receipt.subtitle}</span>
          {receipt.copyLabel && <b>{receipt.copyLabel}</b>}
        </div>
      </ReceiptHeader>
      {receipt.returned && <p className={css.returned}>{voidMark(receipt)}</p>}
      <Panels receipt={receipt} party={form.party} />
      {(receipt.badgeImage || receipt.bigAmountText) && <Badge receipt={receipt} />}
      <Table receipt={receipt} />
      {receipt.unitBlocks.map((unit, place) => (
        <p key={place} className={css.unit}>
          <Glyph name="phone" size={18} />
          <span>
            {unit.title}
            {'   '}
            {unit.pairs.map(labelled).join('   •   ')}
          </span>
        </p>
      ))}
      <Totals receipt={receipt} withWords={!receipt.qtyOnly && receipt.page !== 'report'} />
      <Bottom receipt={receipt} stamp={form.stamp} />
      <footer className={css.foot}>
        <p lang="ur" dir="rtl">
          {receipt.urduThanks}
        </p>
        <small>{closingLines.join(' • ')}</small>
      </footer>
    </ColouredReceipt>
  )
}

/**
 * Takes one parameter, so it can go straight into map, which also passes the place. The pair
 * ['Colour', 'Blue'] becomes "Colour: Blue".
 */
const labelled = ([label, value]: LabelValue) => `${label}: ${value}`

function Panels({ receipt, party }: { receipt: ReceiptData; party: PageForm['party'] }) {
  // The phone field can hold several numbers, one to a line. Blank lines are dropped, so "A\n\nB"
  // gives two contacts and an empty field gives none.
  const contacts = receipt.customerPhone.split('\n').filter((line) => line.trim() !== '')
  // The caption is also the React key, so a party caption must differ from 'Detail' and 'Status'.
  // The filter removes an empty stamp or payment method; the next text then moves up and gets the
  // look of the first line.
  const panels = [
    { caption: party.caption, colour: 'var(--receipt-from)', lines: [party.name, ...contacts] },
    { caption: 'Detail', colour: 'var(--receipt-to)', lines: receipt.pageRows.map(labelled) },
    {
      caption: 'Status',
      colour: 'var(--status)',
      lines: [receipt.stamp, receipt.paymentMethod, formatDate(receipt.date, 'dd MMM yyyy')].filter(Boolean),
    },
  ]
  return (
    <div className={css.panels}>
      {panels.map(({ caption, colour, lines }) => (
        <section key={caption} style={{ '--panel': colour } as React.CSSProperties}>
          <h2>{caption}</h2>
          {lines.map((line, place) => (
            <p key={place} className={place === 0 ? css.first : undefined} lang={scriptLang(line)}>
              {line}
            </p>
          ))}
        </section>
      ))}
    </div>
  )
}

/**
 * Drawn when there is a picture or a big amount; a badge text alone does not bring it up. The
 * first two meta rows are skipped: of five rows, the last three are shown.
 */
function Badge({ receipt }: { receipt: ReceiptData }) {
  return (
    <section className={css.badge}>
      {receipt.badgeImage && <img src={receipt.badgeImage} alt="" />}
      <div>
        <strong>{receipt.badgeText}</strong>
        {receipt.metaRows.slice(2).map((row, place) => (
          <p key={place}>{labelled(row)}</p>
        ))}
      </div>
      <div className={css.big}>
        <span>{receipt.bigAmountLabel}</span>
        <b>{receipt.bigAmountText}</b>
      </div>
    </section>
  )
}

/**
 * What Table needs to draw either kind of content. The three lists belong together: one share for
 * each caption, and the cells of a row in the order of the captions.
 */
interface Columns {
  /**
   * Their number decides how many cells of a row are drawn: Table walks the captions, so a further
   * cell in a row would not appear.
   */
  captions: readonly string[]
  /** their shares of the width */
  shares: readonly number[]
  /**
   * Nodes and not just texts, because item rows hold a number and an ItemName element beside their
   * strings.
   */
  rows: readonly (readonly ReactNode[])[]
}

/** The page has room for five columns: more texts before the figures share the second. */
const inFive = (cells: readonly string[]) =>
  cells.length > 5 ? [cells[0], dotted(...cells.slice(1, -3)), ...cells.slice(-3)] : cells

function columnsOf(receipt: ReceiptData): Columns {
  const { tableHeader, tableRows, items } = receipt
  // A table of the receipt's own wins over its items, which are then not listed on the page.
  if (tableHeader.length > 0) {
    // With six headers the second and third are joined, giving 1, 2 • 3, 4, 5, 6. The rows go
    // through the same function, so a row needs as many cells as the header, or its figures would
    // land under the wrong captions.
    const captions = inFive(tableHeader)
    // Fewer than five captions take the first shares: three captions get 3, 3 and 2.
    return { captions, shares: [3, 3, 2, 2, 2].slice(0, captions.length), rows: tableRows.map(inFive) }
  }
  // Without prices the rate and amount columns go, and the name gets the wider share of 9 instead
  // of 7.
  if (receipt.qtyOnly) {
    const rows = items.map((item, place) => [place + 1, <ItemName key="name" item={item} />, item.qtyText])
    return { captions: ['#', 'Item', 'Miqdar / Qty'], shares: [1, 9, 3], rows }
  }
  return {
    captions: ['#', 'Item', 'Qty', 'Rate', 'Raqam'],
    shares: [1, 7, 2, 2, 3],
    rows: items.map((item, place) => [
      place + 1,
      <ItemName key="name" item={item} />,
      item.qtyText,
      item.rateText,
      item.amountText,
    ]),
  }
}

function Table({ receipt }: { receipt: ReceiptData }) {
  const { captions, shares, rows } = columnsOf(receipt)
  // Without rows the caption line is left out too, not just the body.
  if (rows.length === 0) return null
  const last = captions.length - 1
  // In an own table the last column is bold; for items the name in column 1 is bold as well.
  // Counting from the last column keeps this right for both the three-column and the five-column
  // form.
  const boldColumns = receipt.tableHeader.length > 0 ? [last] : [1, last]
  // Shares of 1, 9 and 3 become "1fr 9fr 3fr". The head and each row are separate grids, and
  // giving them the same template is what lines their columns up.
  const template = { gridTemplateColumns: shares.map((share) => `${share}fr`).join(' ') }
  return (
    <div className={css.table}>
      <div className={css.heads}>
        <div className={css.head} style={template}>
          {captions.map((caption, column) => (
            <span key={column} className={classes(column > 1 && css.right)}>
              {caption}
            </span>
          ))}
        </div>
      </div>
      <div data-rows>
        {rows.map((row, place) => (
          <div key={place} className={css.line} style={template}>
            {captions.map((_, column) => (
              <span
                key={column}
                className={classes(column > 1 && css.right, boldColumns.includes(column) && css.strong)}
                lang={scriptLang(row[column])}
              >
                {row[column]}
              </span>
            ))}
          </div>
        ))}
      </div>
    </div>
  )
}

/**
 * Goes into a single table cell. Name and sub text get their language separately, as one may be in
 * Urdu letters and the other not.
 */
function ItemName({ item }: { item: ReceiptItemLine }) {
  return (
    <>
      <span lang={scriptLang(item.name)}>{item.name}</span>
      {item.subText && (
        <small className={css.sub} lang={scriptLang(item.subText)}>
          {item.subText}
        </small>
      )}
      {item.tags.length > 0 && (
        <small className={css.tags}>
          {item.tags.map((tag, place) => (
            <em key={place}>{tag}</em>
          ))}
        </small>
      )}
    </>
  )
}

/**
 * The left side holds the amount in words and the receipt's blocks, the right side the figures.
 * The caller decides about the words; the blocks are shown either way, each with its notes before
 * its pairs.
 */
function Totals({ receipt, withWords }: { receipt: ReceiptData; withWords: boolean }) {
  return (
    <div className={css.totals}>
      <div className={css.notes}>
        {withWords && (
          <>
            <h3>Amount in words</h3>
            <strong>{amountInWords(receipt.total, receipt)}</strong>
          </>
        )}
        {receipt.blocks.map(({ title, lines, pairs }, place) => (
          <section key={place}>
            {title && <h3>{title}</h3>}
            <BulletLines lines={lines} />
            {pairs.map((pair, row) => (
              <p key={row}>{labelled(pair)}</p>
            ))}
          </section>
        ))}
      </div>
      <div>
        <ColouredTotals receipt={receipt} row={css.row} total={css.total} />
      </div>
    </div>
  )
}

/**
 * The stamp is the one from pageForm, not receipt.stamp, which stands in the Status panel. Without
 * it the other parts of the row remain.
 */
function Bottom({ receipt, stamp }: { receipt: ReceiptData; stamp?: string }) {
  return (
    <div className={css.bottom}>
      <QrCode text={receipt.qrData} size={84} />
      <div className={css.barcode}>
        <Barcode text={receipt.barcodeText} width={190} height={38} />
        <code>{receipt.barcodeText}</code>
        <span>{receipt.qrTitle}</span>
      </div>
      {stamp && (
        <span className={css.stamp}>
          <b>{stamp}</b>
        </span>
      )}
      <div className={css.signature}>
        <strong>{receipt.shopName}</strong>
        <span>Authorised signature</span>
      </div>
    </div>
  )
}
