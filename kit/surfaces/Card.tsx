import type { ReactNode } from 'react'
import { classes, type Tone, toneStyle } from '../theme/styling.ts'
import css from './Card.module.css'

interface Props {
  /** `none` for rows that run to the card's edges */
  space?: 'normal' | 'small' | 'none'
  /** tinted background */
  tone?: Tone
  /** a thick line in the tone's colour, seen from far away */
  edged?: boolean
  /** flat with a line around it, for a card inside a card */
  flat?: boolean
  selected?: boolean
  /** as high as its neighbours and the space that is left */
  grow?: boolean
  /** makes the whole card a button */
  onOpen?: () => void
  /** the name of that button where the card's text does not say it */
  label?: string
  /** that button takes the focus when it appears */
  autoFocus?: boolean
  children: ReactNode
}

export function Card(props: Props) {
  const { space = 'normal', tone, edged, flat, selected, grow, onOpen, label, autoFocus, children } = props
  const look = {
    className: classes(
      css.card,
      css[space],
      tone && css.toned,
      edged && css.edged,
      flat && css.flat,
      selected && css.on,
      grow && css.grow,
    ),
    style: toneStyle(tone),
  }
  if (!onOpen) return <div {...look}>{children}</div>
  return (
    <button
      type="button"
      {...look}
      data-opens=""
      aria-label={label}
      aria-pressed={selected}
      autoFocus={autoFocus}
      onClick={onOpen}
    >
      {children}
    </button>
  )
}
