/*
 * Draws a sample sticker on the screen from the sticker settings, with a fixed garment and the
 * shop's own name and currency. The settings are first adjusted to leave room for the bars; the
 * lines, the price and the barcode are then built from the result and placed by the design.
 */
import type { CSSProperties } from 'react'
import type { StickerSettings } from '#core/products/stickerSettings.ts'
import { Fit } from '#kit/layout/Fit.tsx'
import { Barcode } from '../codes/Code.tsx'
import { codeSize, smallSize, stickerLines, withRoomForBars } from './stickerLines.ts'
import css from './TagPreview.module.css'

interface Props {
  layout: StickerSettings
  shopName: string
  currency: string
}

/**
 * A sticker 50 mm wide is drawn 200 pixels wide.
 */
const pixelsPerMm = 4
/** a point of the print in pixels of the preview */
const point = 1.25
/** of a price in the preview, in pixels */
const smallest = 4

const sample = {
  name: 'D-101 Kurta',
  variant: { size: 'L', color: 'White' },
  brand: 'Apna Label',
  mrp: 'MRP 2,200',
  barcode: '2026000012345',
  copies: 1,
}

/** A sticker as it will come out of the printer, with a made-up garment on it. */
export function TagPreview({ layout: wanted, shopName, currency }: Props) {
  const tag = { ...sample, price: `${currency} 1,850` }
  // Everything below reads this layout and not `wanted`, or the texts and the bars would be sized
  // by different settings.
  const layout = withRoomForBars(wanted, shopName, tag)
  const mrp = layout.mrp ? tag.mrp : ''
  // 8 points become 10 pixels.
  const size = (points: number): CSSProperties => ({ fontSize: points * point })
  const lines = stickerLines(layout, shopName, tag).map(({ text, size: points, bold }, place) => (
    <span key={place} style={{ ...size(points), fontWeight: bold ? 700 : 500 }}>
      {text}
    </span>
  ))
  const code = (
    <div className={css.code}>
      <div>
        <Barcode text={tag.barcode} width="100%" height="100%" />
      </div>
      {layout.code && <span style={size(codeSize(layout))}>{tag.barcode}</span>}
    </div>
  )
  const isBeside = layout.design === 'side'
  // Stays empty without an MRP, so no blanks trail the price.
  const mrpBehind = mrp && (layout.design === 'classic' ? `\u00a0 (${mrp})` : `\u00a0 \u00a0${mrp}`)
  // The MRP is drawn only inside this block, so switching the price off hides it too. Beside the
  // bars it gets a line of its own; elsewhere it shares the line of the price and shrinks with it.
  const price = layout.price && (
    <div className={css.price}>
      <strong style={size(layout.font + (isBeside ? 4 : 1))}>
        <Fit smallest={smallest}>
          {tag.price}
          {!isBeside && mrpBehind}
        </Fit>
      </strong>
      {isBeside && mrp && (
        <span style={size(smallSize(layout))}>
          <Fit smallest={smallest}>{mrp}</Fit>
        </span>
      )}
    </div>
  )
  return (
    <div className={css.frame}>
      <div
        className={css.tag}
        data-design={layout.design}
        style={{ width: layout.w * pixelsPerMm, height: layout.h * pixelsPerMm }}
        role="img"
        aria-label="Sticker ka namoona"
      >
        {layout.design === 'ticket' && price}
        <div className={css.main}>
          {lines}
          {layout.design === 'classic' && price}
          {code}
        </div>
        {isBeside && price}
      </div>
    </div>
  )
}
