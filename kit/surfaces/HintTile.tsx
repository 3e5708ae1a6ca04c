import type { ReactNode } from 'react'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { classes, type Tone, toneStyle } from '../theme/styling.ts'
import css from './HintTile.module.css'

interface Props {
  icon: IconKey
  tone: Tone
  title: ReactNode
  /** at most two lines */
  text?: ReactNode
  /** the text has one line: its beginning says enough */
  brief?: boolean
  /** with a label a button stands at the end; without one the whole tile opens it */
  button?: string
  onOpen?: () => void
  /** a line around it, for hints that stand alone on the page */
  framed?: boolean
}

/** Something that wants the user's attention, and the way to it. */
export function HintTile({ icon, tone, title, text, brief, button, onOpen, framed }: Props) {
  const look = { className: classes(css.tile, framed && css.framed), style: toneStyle(tone) }
  const content = (
    <>
      <FeatureIcon name={icon} size={24} colour={framed ? 'var(--tone)' : undefined} />
      <span className={css.texts}>
        <span className={css.title}>{title}</span>
        {text && <span className={classes(css.text, brief && css.brief)}>{text}</span>}
      </span>
    </>
  )
  if (onOpen && !button) {
    return (
      <button type="button" {...look} onClick={onOpen}>
        {content}
        {framed && <Glyph name="chevron" size={16} />}
      </button>
    )
  }
  return (
    <div {...look}>
      {content}
      {button && (
        <button type="button" className={css.button} onClick={onOpen}>
          {button}
        </button>
      )}
    </div>
  )
}
