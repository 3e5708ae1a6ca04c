import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { Spinner } from '../icons/Spinner.tsx'
import { classes } from '../theme/styling.ts'
import { Badge } from './Badge.tsx'
import css from './BadgeIcon.module.css'

interface BadgeIconProps {
  icon: IconKey
  /** its name, also shown while the pointer rests on it */
  label: string
  dot?: 'ok' | 'warn' | 'bad'
  count?: number
  /** a turning ring instead of the icon */
  busy?: boolean
  /** white, for headers in the kind's colour */
  dark?: boolean
  onOpen: () => void
}

/** A round icon button whose dot or count tells the state of what lies behind it. */
export function BadgeIcon({ icon, label, dot, count, busy, dark, onOpen }: BadgeIconProps) {
  return (
    <button
      type="button"
      className={classes(css.button, dark && css.dark)}
      title={label}
      aria-label={count ? `${label} ${count}` : label}
      aria-busy={busy || undefined}
      onClick={onOpen}
    >
      {busy ? <Spinner form="badge" /> : <Glyph name={icon} size={18} />}
      {dot && <span className={css.dot} data-state={dot} />}
      <Badge>{count}</Badge>
    </button>
  )
}
