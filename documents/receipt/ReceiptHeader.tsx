import type { ReactNode } from 'react'
import type { ReceiptData } from '#core/receipts/receipt.ts'
import { FeatureIcon } from '#kit/icons/FeatureIcon.tsx'
import { themeFor } from '#kit/theme/KindTheme.ts'
import css from './ReceiptHeader.module.css'

interface Props {
  receipt: ReceiptData
  /** of a whole page, not of a phone's picture */
  large?: boolean
  /** under the shop's name and tagline */
  contact: ReactNode
  /** at the far end */
  children: ReactNode
}

const small = { logo: 52, corner: 16, aroundLogo: 3, aroundIcon: 6, stripes: 14, edge: awningEdge(14, 11) }
const big = { logo: 64, corner: 18, aroundLogo: 4, aroundIcon: 8, stripes: 26, edge: awningEdge(26, 12) }

/** The cloth over the shop's door with its name and logo; without a logo the picture of the business kind. */
export function ReceiptHeader({ receipt, large = false, contact, children }: Props) {
  const { logo, corner, aroundLogo, aroundIcon, stripes, edge } = large ? big : small
  const padding = receipt.logo ? aroundLogo : aroundIcon
  return (
    <header
      className={large ? `${css.header} ${css.large}` : css.header}
      style={{ clipPath: edge, '--stripe': `${100 / stripes}%` } as React.CSSProperties}
    >
      <span className={css.logo} style={{ width: logo, height: logo, padding, borderRadius: corner }}>
        {receipt.logo ? (
          <img src={receipt.logo} alt="" style={{ borderRadius: corner - aroundLogo }} />
        ) : (
          <FeatureIcon name={themeFor(receipt.businessType).icon} size={logo - 2 * aroundIcon} colour="var(--kind)" />
        )}
      </span>
      <div className={css.shop}>
        <strong>{receipt.shopName}</strong>
        <span>{receipt.tagline}</span>
        {contact}
      </div>
      {children}
    </header>
  )
}

/**
 * A clip path whose lower edge hangs in round ends, like the cloth over a shop's door. A path and not a mask: it stays
 * sharp on paper.
 */
function awningEdge(ends: number, depth: number): string {
  const points = ['0 0', '100% 0']
  const pointsPerEnd = 12
  for (let end = ends; end > 0; end--)
    for (let point = 0; point <= pointsPerEnd; point++) {
      const angle = (Math.PI * point) / pointsPerEnd
      const across = ((end - 0.5 + Math.cos(angle) / 2) / ends) * 100
      points.push(`${across.toFixed(3)}% calc(100% - ${(depth * (1 - Math.sin(angle))).toFixed(2)}px)`)
    }
  return `polygon(${points.join()})`
}
