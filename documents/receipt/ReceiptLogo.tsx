import type { ReceiptData } from '../../core/records/receipt.ts'
import { FeatureIcon } from '../../kit/icons/FeatureIcon.tsx'
import { kindIcon } from '../../kit/icons/kindIcon.ts'

interface Props {
  receipt: ReceiptData
  /** the white tile around it */
  size: number
  className: string
}

/** The logo on a coloured header; without one the picture of the business kind, with more room around it. */
export function ReceiptLogo({ receipt, size, className }: Props) {
  const [narrow, broad] = size > 60 ? [4, 8] : [3, 6]
  return (
    <span className={className} style={{ width: size, height: size, padding: receipt.logo ? narrow : broad }}>
      {receipt.logo ? (
        <img src={receipt.logo} alt="" />
      ) : (
        <FeatureIcon name={kindIcon(receipt.businessType)} size={size - 2 * broad} colour="var(--kind)" />
      )}
    </span>
  )
}
