/*
 * Builds the receipt as a column of cards inside the coloured background, from the status at the
 * top to the QR code and the thanks at the end. The parts are plain functions of the receipt and
 * keep no state. Items, units and blocks each come from a list, so an empty list leaves no card
 * behind, while the status, meta rows, totals and QR code have their cards on each receipt.
 */
import { formatDate } from '#core/formats/dates.ts'
import { type ReceiptBlock, type ReceiptData, type ReceiptItemLine, totalText } from '#core/receipts/receipt.ts'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { scriptLang } from '#kit/texts/uiText.ts'
import { QrCode } from '../codes/Code.tsx'
import { ColouredReceipt, ColouredTotals } from './ColouredReceipt.tsx'
import css from './PictureReceiptDesign.module.css'
import { ReceiptHeader } from './ReceiptHeader.tsx'
import { BulletLines, closingLines, LabelRows } from './receiptParts.tsx'

/** A receipt in the shop's colours and the width of a phone: the picture that customers get. */
export function PictureReceiptDesign({ receipt }: { receipt: ReceiptData }) {
  // The chip in the header has room for the first word of the title: "Sale Receipt" gives "Sale",
  // and the full title follows in the status card. A badge text is enough for the badge card here,
  // unlike on the full page, where it takes a picture or a big amount. The closing lines use their
  // own text as key and so must differ from one another.
  return (
    <ColouredReceipt receipt={receipt} className={css.receipt}>
      <ReceiptHeader receipt={receipt} contact={receipt.phone && <b className={css.contact}>{receipt.phone}</b>}>
        <span className={css.chip}>{receipt.title.split(' ')[0]}</span>
      </ReceiptHeader>
      <Status receipt={receipt} />
      {(receipt.badgeImage || receipt.badgeText) && (
        <section className={`${css.card} ${css.badge}`}>
          {receipt.badgeImage && <img src={receipt.badgeImage} alt="" />}
          <b>{receipt.badgeText}</b>
          <span>{receipt.subtitle}</span>
        </section>
      )}
      <section className={css.card}>
        <LabelRows className={css.row} rows={receipt.metaRows} />
      </section>
      {receipt.items.length > 0 && (
        <section className={css.card}>
          <h2>Items ({receipt.items.length})</h2>
          {receipt.items.map((item, place) => (
            <Item key={place} item={item} receipt={receipt} number={place + 1} />
          ))}
        </section>
      )}
      {receipt.unitBlocks.map((unit, place) => (
        <section key={place} className={css.card}>
          <h2>{unit.title}</h2>
          <LabelRows className={css.row} rows={unit.pairs} />
        </section>
      ))}
      <section className={css.card}>
        <ColouredTotals receipt={receipt} row={css.row} total={css.total} />
      </section>
      {receipt.blocks.map(block)}
      <section className={`${css.card} ${css.qr}`}>
        <QrCode text={receipt.qrData} size={74} />
        <div>
          <strong>{receipt.qrTitle}</strong>
          <p>{receipt.qrCaption}</p>
          <code>{receipt.barcodeText}</code>
        </div>
      </section>
      <footer className={css.foot}>
        <p className={css.urduThanks} lang="ur" dir="rtl">
          {receipt.urduThanks}
        </p>
        <p>{receipt.thanks}</p>
        <small>
          {closingLines.map((line) => (
            <span key={line}>{line}</span>
          ))}
        </small>
      </footer>
    </ColouredReceipt>
  )
}

/**
 * The order of the icon's tests matters: a returned receipt shows the return sign even when it is
 * also settled. The clock is left for one that is neither.
 */
function Status({ receipt }: { receipt: ReceiptData }) {
  return (
    <section className={`${css.card} ${css.status}`}>
      <span className={css.mark}>
        <Glyph name={receipt.returned ? 'return' : receipt.settled ? 'check' : 'clock'} size={30} stroke={2.4} />
      </span>
      <span className={css.title}>{receipt.title}</span>
      {receipt.copyLabel && <span className={css.copy}>{receipt.copyLabel}</span>}
      <strong>{totalText(receipt)}</strong>
      <span className={css.stamp}>{receipt.stamp}</span>
      <span className={css.when}>
        {receipt.billNo} • {formatDate(receipt.date, 'dd/MM/yyyy, hh:mm a')}
      </span>
    </section>
  )
}

/**
 * The number is the place in the list plus one. A quantity of 2 at a rate of 150 reads "2 × Rs
 * 150" if the currency is Rs; on a quantity-only receipt the text stops after the quantity, so
 * that no rate shows.
 */
function Item({ item, receipt, number }: { item: ReceiptItemLine; receipt: ReceiptData; number: number }) {
  return (
    <div className={css.item}>
      <span className={css.number}>{number}</span>
      <div className={css.what}>
        <b lang={scriptLang(item.name)}>{item.name}</b>
        {item.subText && <span lang={scriptLang(item.subText)}>{item.subText}</span>}
        <div className={css.each}>
          <span>{receipt.qtyOnly ? item.qtyText : `${item.qtyText} × ${receipt.currency} ${item.rateText}`}</span>
          {item.tags.map((tag, place) => (
            <em key={place}>{tag}</em>
          ))}
        </div>
      </div>
      <b className={css.amount}>{item.amountText}</b>
    </div>
  )
}

/**
 * Passed to map as a plain function and not used as a component, so it has to set the key itself,
 * and a hook in it would count as one of PictureReceiptDesign's own. The notes come before the
 * pairs; the thermal slip has them the other way round.
 */
function block({ title, lines, pairs }: ReceiptBlock, place: number) {
  return (
    <section key={place} className={`${css.card} ${css.block}`}>
      {title && <h2>{title}</h2>}
      <BulletLines lines={lines} />
      <LabelRows className={css.row} rows={pairs} />
    </section>
  )
}
