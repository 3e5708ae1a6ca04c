import { type ReactNode, useRef } from 'react'
import { Switch } from '#kit/buttons/Switch.tsx'
import { FeatureIcon } from '#kit/icons/FeatureIcon.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { classes } from '#kit/theme/styling.ts'
import css from './Settings.module.css'

interface Props {
  /** a picture of its own in place of the icon */
  picture?: ReactNode
  icon?: IconKey
  title: string
  detail?: string
  /** the setting in a word, at the end of the row */
  value?: string
  danger?: boolean
  disabled?: boolean
  /** further presses are ignored until its promise settles */
  onOpen?: () => unknown
}

/** One setting, state or action. */
export function SettingsRow({ picture, icon, title, detail, value, danger, disabled, onOpen }: Props) {
  const running = useRef(false)
  const run = async () => {
    if (disabled || running.current) return
    running.current = true
    try {
      await onOpen?.()
    } finally {
      running.current = false
    }
  }
  const className = classes(css.row, danger && css.danger)
  const content = (
    <>
      <span className={css.picture}>
        {picture || (icon && <FeatureIcon name={icon} size={28} colour={danger ? 'red' : undefined} />)}
      </span>
      <span className={css.texts}>
        <span className={css.title}>{title}</span>
        {detail && <span className={css.detail}>{detail}</span>}
      </span>
      {value && <span className={css.value}>{value}</span>}
    </>
  )
  if (!onOpen) return <div className={className}>{content}</div>
  // A truly disabled button would lose the keyboard focus whenever a sync starts.
  return (
    <button type="button" className={className} aria-disabled={disabled || undefined} onClick={run}>
      {content}
      <Glyph name="chevron" size={16} />
    </button>
  )
}

interface SwitchProps extends Pick<Props, 'title' | 'detail'> {
  icon: IconKey
  on: boolean
  onChange: (on: boolean) => void
}

/** A setting that is on or off. */
export function SwitchRow({ icon, title, detail, on, onChange }: SwitchProps) {
  return (
    <div className={css.row}>
      <span className={css.picture}>
        <FeatureIcon name={icon} size={28} />
      </span>
      <div className={css.texts}>
        <Switch label={<span className={css.title}>{title}</span>} detail={detail} on={on} onChange={onChange} />
      </div>
    </div>
  )
}
