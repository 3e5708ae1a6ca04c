/*
 * Draws a receipt as a narrow slip whose measures follow from the printer's width in dots.
 * ThermalSlipDesign derives a wide or narrow form, the side inset and a scale from that width and
 * passes them on to the parts that need them. The head comes first, then items or khata entries,
 * units and the big amount, and after them totals, blocks, codes and thanks. It does without the
 * coloured background of the other designs and takes just the icon from the business kind's theme.
 * Nothing here keeps state.
 */
import { dotted } from '#core/formats/texts.ts'
import { type ReceiptBlock, type ReceiptData, type ReceiptItemLine, voidMark } from '#core/receipts/receipt.ts'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { scriptLang } from '#kit/texts/uiText.ts'
import { themeFor } from '#kit/theme/KindTheme.ts'
import { Barcode, QrCode } from '../codes/Code.tsx'
import { BulletLines, closingLines, LabelRows, TotalRows } from './receiptParts.tsx'
import css from './ThermalSlipDesign.module.css'

interface Props {
  receipt: ReceiptData
  /** dots of the printer: 384 on 58 mm paper, 576 on 80 mm */
  width: 384 | 576
  /** for the thermal printer: bolder text, since it prints thin */
  printing?: boolean
}

/** A receipt for a roll of thermal paper, in black alone. */
export function ThermalSlipDesign({ receipt, width, printing = false }: Props) {
  // Of the two widths allowed, 576 is wide and 384 is not.
  const wide = width >= 500
  // Used twice, for the padding at the sides and for the width left to the barcode: 576 - 2 × 22 =
  // 532 dots, or 384 - 2 × 14 = 356. Changing it in one place alone would make the barcode too
  // broad or too narrow for the slip.
  const inset = wide ? 22 : 14
  // Goes to the stylesheet as --s and to Codes as a number, so that text and codes can grow
  // together.
  const scale = wide ? 1.6 : 1.35
  // Items and entries are tested separately: the entries need the kind 'statement' and at least
  // one row, whatever the items are. Units and blocks are both drawn by the same block function.
  // The false data attributes become undefined because React would otherwise write them out as
  // "false".
  return (
    <div
      className={css.slip}
      style={{ width, padding: `14px ${inset}px 16px`, '--s': scale } as React.CSSProperties}
      data-printing={printing || undefined}
      data-wide={wide || undefined}
    >
      <Head receipt={receipt} />
      <hr className={css.dashes} />
      <LabelRows className={css.row} rows={receipt.metaRows} />
      {receipt.items.length > 0 && <Items receipt={receipt} wide={wide} />}
      {receipt.kind === 'statement' && receipt.tableRows.length > 0 && <Entries receipt={receipt} />}
      {receipt.unitBlocks.map(block)}
      {receipt.bigAmountText && <BigAmount receipt={receipt} />}
      <hr className={css.dashes} />
      <TotalRows receipt={receipt} row={css.row} total={css.total} due={css.due} />
      {receipt.blocks.map(block)}
      <Codes receipt={receipt} width={width - 2 * inset} scale={scale} />
      <hr className={css.dashes} />
      <p className={css.urduThanks} lang="ur" dir="rtl">
        {receipt.urduThanks}
      </p>
      <p className={css.thanks}>{receipt.thanks}</p>
      <p className={css.closing}>
        {closingLines.map((line) => (
          <span key={line}>{line}</span>
        ))}
      </p>
    </div>
  )
}

/**
 * Without a logo the icon of the business kind takes its place. Address and phone have a line
 * each, not a joined one as on the full page, and each line goes when its text is empty. A picture
 * or a text is enough for the badge.
 */
function Head({ receipt }: { receipt: ReceiptData }) {
  const { logo, badgeImage, badgeText } = receipt
  return (
    <>
      <div className={css.logo}>
        {logo ? <img src={logo} alt="" /> : <Glyph name={themeFor(receipt.businessType).icon} size={57.5} stroke={2} />}
      </div>
      <p className={css.shop}>{receipt.shopName}</p>
      <p className={css.tagline}>{receipt.tagline}</p>
      {receipt.address && <p className={css.address}>{receipt.address}</p>}
      {receipt.phone && <p className={css.phone}>Ph: {receipt.phone}</p>}
      <div className={css.title}>
        <strong>{receipt.title}</strong>
        {receipt.subtitle && <span>{receipt.subtitle}</span>}
      </div>
      {receipt.copyLabel && <p className={css.copy}>*** {receipt.copyLabel} ***</p>}
      {receipt.returned && <p className={css.returned}>*** {voidMark(receipt)} ***</p>}
      {(badgeImage || badgeText) && (
        <div className={css.badge}>
          {badgeImage && <img src={badgeImage} alt="" />}
          <span>{badgeText}</span>
        </div>
      )}
    </>
  )
}

function Items({ receipt, wide }: { receipt: ReceiptData; wide: boolean }) {
  // Quantity-only is tested first, so such a receipt has the same form on both papers. With
  // prices, 576 dots give separate columns and 384 dots give the stacked form.
  const form = receipt.qtyOnly ? 'quantities' : wide ? 'columns' : 'stacked'
  // The captions and each Item follow the same form. A column added to one must be added to the
  // other, or the figures no longer stand under their captions.
  return (
    <div className={css.items} data-form={form}>
      <hr className={css.dashes} />
      <div className={css.head}>
        <span className={css.caption}>{receipt.itemHeader}</span>
        {form === 'quantities' && <span>MIQDAR / QTY</span>}
        {form === 'columns' && (
          <>
            <span className={css.qty}>QTY</span>
            <span className={css.rate}>RATE</span>
          </>
        )}
        {form !== 'quantities' && <span className={css.amount}>AMOUNT</span>}
      </div>
      <hr className={css.rule} />
      {receipt.items.map((item, place) => (
        <Item key={place} item={item} form={form} />
      ))}
    </div>
  )
}

function Item({ item, form }: { item: ReceiptItemLine; form: 'quantities' | 'columns' | 'stacked' }) {
  // Built ahead of the markup; their number then helps decide whether the line for tags is needed
  // at all.
  const tags = item.tags.map((tag, place) => (
    <span key={place} className={css.tag}>
      {tag}
    </span>
  ))
  // The narrow paper has no columns for quantity and rate, so they stand below the name as "2 ×
  // 150", and the line for tags is there even without a tag.
  const stacked = form === 'stacked'
  return (
    <div className={css.item} data-keep>
      <div className={css.what}>
        <span className={css.name} lang={scriptLang(item.name)}>
          {item.name}
        </span>
        {(stacked || tags.length > 0) && (
          <span className={css.tags}>
            {stacked && (
              <span className={css.each}>
                {item.qtyText} × {item.rateText}
              </span>
            )}
            {tags}
          </span>
        )}
        {item.subText && (
          <span className={css.sub} lang={scriptLang(item.subText)}>
            {item.subText}
          </span>
        )}
      </div>
      {form === 'quantities' && <b className={css.onlyQty}>{item.qtyText}</b>}
      {form === 'columns' && (
        <>
          <span className={css.qty}>{item.qtyText}</span>
          <span className={css.rate}>{item.rateText}</span>
        </>
      )}
      {form !== 'quantities' && <b className={css.amount}>{item.amountText}</b>}
    </div>
  )
}

/** A khata's table: what it is on the left, its last figure on the right, the two before that below. */
function Entries({ receipt: { tableHeader, tableRows } }: { receipt: ReceiptData }) {
  // Place of the first of the last three columns. With six headers it is 3: cells 0 to 2 form the
  // title, 3 and 4 go below it, and 5 stands at the right. The split needs at least four headers
  // to leave something for the title.
  const figures = tableHeader.length - 3
  const last = tableHeader.length - 1
  // The head is split at the same places as the rows. The captions of the two middle figures are
  // missing from it, as each entry prints them beside its figures.
  return (
    <div className={css.items}>
      <hr className={css.dashes} />
      <div className={css.head}>
        <span className={css.caption}>{dotted(...tableHeader.slice(0, figures))}</span>
        <span className={css.amount}>{tableHeader[last]}</span>
      </div>
      <hr className={css.rule} />
      {tableRows.map((cells, place) => {
        // Joined before it is drawn, so that one language is chosen for the whole title.
        const title = dotted(...cells.slice(0, figures))
        // The index `at` starts again at 0 within the slice, so `figures` is added to find the
        // caption: with six headers, the second middle cell takes header 3 + 1 = 4. An empty cell
        // stays empty, which keeps its caption from being printed without a figure.
        return (
          <div key={place} className={css.item} data-keep>
            <div className={css.what}>
              <span className={css.name} lang={scriptLang(title)}>
                {title}
              </span>
              <span className={css.sub}>
                {dotted(
                  ...cells.slice(figures, last).map((cell, at) => cell && `${tableHeader[figures + at]} ${cell}`),
                )}
              </span>
            </div>
            <b className={css.amount}>{cells[last]}</b>
          </div>
        )
      })}
    </div>
  )
}

/**
 * The caller draws this just when there is a big amount. The stamp belongs to it, so a slip
 * without that amount does not show the stamp here.
 */
function BigAmount({ receipt }: { receipt: ReceiptData }) {
  return (
    <div className={css.big} data-keep>
      <hr className={css.dashes} />
      <span className={css.bigLabel}>{receipt.bigAmountLabel}</span>
      <b>{receipt.bigAmountText}</b>
      <span className={css.stamp}>✔ {receipt.stamp}</span>
    </div>
  )
}

/**
 * Called by map for units and blocks alike, so it sets the key itself. The place is enough for
 * that, as the two lists are separate arrays.
 */
function block({ title, lines, pairs }: ReceiptBlock, place: number) {
  return (
    <div key={place} className={css.block}>
      {title && <strong>{title}</strong>}
      <LabelRows className={css.row} rows={pairs} />
      <BulletLines lines={lines} />
    </div>
  )
}

/**
 * The width is what remains between the insets, in printer dots. At scale 1.6 the QR code gets 78
 * × 1.6 = 124.8 and the barcode a height of 64; at 1.35 they get 105.3 and 54. Without a barcode
 * text its whole section goes, while the QR code stays. Both codes are asked for whole dots here,
 * which the designs for page and picture do not do.
 */
function Codes({ receipt, width, scale }: { receipt: ReceiptData; width: number; scale: number }) {
  return (
    <>
      <hr className={css.dashes} />
      <div className={css.qr}>
        <QrCode text={receipt.qrData} size={78 * scale} wholeDots />
        <div>
          <strong>{receipt.qrTitle}</strong>
          <p>{receipt.qrCaption}</p>
        </div>
      </div>
      {receipt.barcodeText && (
        <div className={css.barcode}>
          <Barcode text={receipt.barcodeText} width={width} height={Math.round(40 * scale)} wholeDots />
          <span>{receipt.barcodeText}</span>
        </div>
      )}
    </>
  )
}
