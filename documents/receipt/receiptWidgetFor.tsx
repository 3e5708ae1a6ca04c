import type { ReactElement } from 'react'
import type { ReceiptData, ReceiptStyle } from '#core/receipts/receipt.ts'
import { A4PageDesign } from './A4PageDesign.tsx'
import { PictureReceiptDesign } from './PictureReceiptDesign.tsx'
import { receiptWidth } from './receiptStyles.ts'
import { ThermalSlipDesign } from './ThermalSlipDesign.tsx'

/**
 * Any document in any style. The same drawing is preview, shared picture and print; `printing` is for a thermal
 * printer itself.
 */
export function receiptWidgetFor(receipt: ReceiptData, style: ReceiptStyle, printing = false): ReactElement {
  if (style === 'thermal58') return <ThermalSlipDesign receipt={receipt} width={384} printing={printing} />
  if (style === 'thermal80') return <ThermalSlipDesign receipt={receipt} width={576} printing={printing} />
  const OwnDesign = receipt.design
  if (OwnDesign) return <OwnDesign receipt={receipt} width={receiptWidth(receipt, style)} />
  return style === 'a4' ? <A4PageDesign receipt={receipt} /> : <PictureReceiptDesign receipt={receipt} />
}
