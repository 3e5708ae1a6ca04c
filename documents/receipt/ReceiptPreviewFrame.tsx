import { useDeferredValue, useRef } from 'react'
import type { ReceiptData, ReceiptStyle } from '#core/receipts/receipt.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { useShop } from '#core/shop/useShop.ts'
import { useOwnWidth } from '#kit/frame/widths.ts'
import css from './ReceiptPreviewFrame.module.css'
import { receiptWidth } from './receiptStyles.ts'
import { receiptWidgetFor } from './receiptWidgetFor.tsx'

interface Props {
  receipt: ReceiptData
  style: ReceiptStyle
}

/** A receipt on the screen as it will be printed and shared, made to fit the space there is. */
export function ReceiptPreviewFrame({ receipt, style }: Props) {
  const frame = useRef<HTMLDivElement>(null)
  // its QR code and barcode are slow to render and must not delay the rest of the page
  const width = useDeferredValue(useOwnWidth(frame))
  const logo = useShop(shopLogo)
  const complete = receipt.logo ? receipt : { ...receipt, logo }
  return (
    <div ref={frame} className={css.frame} data-style={style}>
      {width > 0 && (
        <div style={{ zoom: width / receiptWidth(receipt, style) }}>{receiptWidgetFor(complete, style)}</div>
      )}
    </div>
  )
}
