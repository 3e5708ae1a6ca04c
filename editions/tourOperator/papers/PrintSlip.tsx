/*
 * Draws a receipt for the narrow roll: logo, name and contact, then the title, the caller's body
 * and the closing lines, parted by rules. Name and contact come from the shop through the
 * letterhead functions that the larger papers use too.
 */
import type { ReactNode } from 'react'
import { useShop } from '#core/shop/useShop.ts'
import { agencyAddressLine, agencyDisplayName, agencyPhoneLine } from './letterhead.ts'
import { AgencyLogo } from './PrintPage.tsx'
import css from './PrintSlip.module.css'

/** 80 mm in pixels. */
export const rollWidth = 302

interface Props {
  /** in place of the agency's name */
  header?: string
  title: string
  subtitle?: string
  /** the lines at the foot */
  closing?: readonly string[]
  children: ReactNode
}

/** The frame of a receipt on the 80 mm roll. */
export function PrintSlip({ header, title, subtitle, closing = ['Shukriya!', 'Tallivo Caravo'], children }: Props) {
  const name = useShop(agencyDisplayName)
  // An empty address or phone is filtered out and leaves no blank line. The line break shows only
  // if the stylesheet preserves white space.
  const contact = [useShop(agencyAddressLine), useShop(agencyPhoneLine)].filter(Boolean).join('\n')
  return (
    <div className={css.slip}>
      <div className={css.centred}>
        <AgencyLogo side={64} />
        <strong className={css.name}>{header || name}</strong>
        {contact}
      </div>
      <SlipRule />
      <div className={css.centred}>
        <strong>{title}</strong>
        {subtitle}
      </div>
      <SlipRule />
      {children}
      <SlipRule />
      <div className={css.centred}>{closing.join('\n')}</div>
    </div>
  )
}

export const SlipRule = () => <div className={css.rule} />

/**
 * React would write `false` as data-strong="false", which a selector for the bare attribute still
 * matches; `undefined` leaves the attribute out.
 */
export const SlipRow = ({ label, value, strong }: { label: ReactNode; value: ReactNode; strong?: boolean }) => (
  <div className={css.row} data-strong={strong || undefined}>
    <span>{label}</span>
    <span>{value}</span>
  </div>
)
