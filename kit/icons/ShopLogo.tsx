import { useState } from 'react'
import type { BusinessType } from '#core/kinds.ts'
import { themeFor } from '../theme/KindTheme.ts'
import { FeatureIcon } from './FeatureIcon.tsx'
import styles from './ShopLogo.module.css'

interface ShopLogoProps {
  /** the saved picture, as a data URL */
  logo?: string
  kind?: BusinessType
  size?: number
  /** on a gradient header the fallback icon is white and has no background */
  onGradient?: boolean
}

/** The shop's own picture; without one, or when it cannot be read, the icon of its kind. */
export function ShopLogo({ logo, kind = 'general', size = 42, onGradient = false }: ShopLogoProps) {
  const [unreadable, setUnreadable] = useState<string>()
  if (!logo || logo === unreadable)
    return <FeatureIcon name={themeFor(kind).icon} size={size * 0.9} colour="var(--kind)" onGradient={onGradient} />
  return (
    <span className={styles.logo} style={{ width: size, height: size, borderRadius: size * 0.22 }}>
      <img src={logo} alt="" onError={() => setUnreadable(logo)} />
    </span>
  )
}
