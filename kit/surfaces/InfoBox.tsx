import type { ReactNode } from 'react'
import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { type Tone, toneStyle } from '../theme/styling.ts'
import css from './InfoBox.module.css'

interface Props {
  tone?: Tone
  icon?: IconKey
  /** one button at the end */
  action?: ReactNode
  children: ReactNode
}

/** A tinted strip that tells the user something about the page: an explanation, a warning, an offer. */
export function InfoBox({ tone = 'info', icon = 'info', action, children }: Props) {
  return (
    <div className={css.box} style={toneStyle(tone)}>
      <Glyph name={icon} size={18} />
      <div className={css.text}>{children}</div>
      {action}
    </div>
  )
}
