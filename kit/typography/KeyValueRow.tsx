import type { ReactNode } from 'react'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { classes, type Tone, toneStyle } from '../theme/styling.ts'
import css from './KeyValueRow.module.css'

interface Props {
  label: ReactNode
  value: ReactNode
  icon?: IconKey
  tone?: Tone
  /** larger, under the double line that closes a khata */
  total?: boolean
  onOpen?: () => void
}

/** A label with its value at the right: the rows of a sum. */
export function KeyValueRow({ label, value, icon, tone, total, onOpen }: Props) {
  const className = classes(css.row, total && css.total)
  const content = (
    <>
      {icon && <FeatureIcon name={icon} size={22} />}
      <span className={css.label}>{label}</span>
      <span className={css.value} style={tone && { ...toneStyle(tone), color: 'var(--tone)' }}>
        {value}
      </span>
    </>
  )
  if (!onOpen) return <div className={className}>{content}</div>
  return (
    <button type="button" className={className} onClick={onOpen}>
      {content}
    </button>
  )
}
