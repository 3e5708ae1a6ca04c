import type { ReactNode } from 'react'
import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { Swatch } from '../pictures/Swatch.tsx'
import { scriptLang } from '../texts/uiText.ts'
import { classes } from '../theme/styling.ts'
import css from './Chip.module.css'

interface Props {
  label: ReactNode
  icon?: IconKey
  /** a sample of this colour (RRGGBB) before the label: a paint shade */
  swatch?: string
  /** in place of an icon: a logo */
  picture?: ReactNode
  count?: number
  selected?: boolean
  /** how it looks while selected: the primary tint, or the kind's solid colour for the sections of a page */
  form?: 'tint' | 'solid' | 'tile' | 'amount'
  /** shown while the pointer rests on it: its key */
  hint?: string
  disabled?: boolean
  autoFocus?: boolean
  /** Enter goes past it on its way from field to field */
  enter?: 'skip'
  onPress: () => void
}

/** A small button that is on or off. */
export function Chip({
  label,
  icon,
  swatch,
  picture,
  count,
  selected = false,
  form = 'tint',
  hint,
  disabled,
  autoFocus,
  enter,
  onPress,
}: Props) {
  return (
    <button
      type="button"
      className={classes(css.chip, css[form])}
      aria-pressed={selected}
      title={hint || undefined}
      disabled={disabled}
      autoFocus={autoFocus}
      data-enter={enter}
      onClick={onPress}
    >
      {icon && <Glyph name={icon} size={form === 'tile' ? 20 : 16} />}
      {picture}
      {swatch && <Swatch colour={swatch} size={16} />}
      <span className={css.label} lang={scriptLang(label)}>
        {label}
      </span>
      {count !== undefined && <b>{count}</b>}
    </button>
  )
}
