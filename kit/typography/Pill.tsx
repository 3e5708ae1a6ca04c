import type { ReactNode } from 'react'
import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { classes, type Tone, toneStyle } from '../theme/styling.ts'
import css from './Pill.module.css'

interface Props {
  tone?: Tone
  icon?: IconKey
  capitals?: boolean
  /** a figure of its own, such as the stock in a list */
  large?: boolean
  children: ReactNode
}

/** The state of a record in a word. */
export function Pill({ tone = 'neutral', icon, capitals, large, children }: Props) {
  return (
    <span className={classes(css.pill, capitals && css.capitals, large && css.large)} style={toneStyle(tone)}>
      {icon && <Glyph name={icon} size={12} stroke={2} />}
      {children}
    </span>
  )
}
