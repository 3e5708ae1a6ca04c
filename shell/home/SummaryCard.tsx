/*
 * Lays out the summary card that both phone homes share. It keeps no state: the caller passes
 * finished nodes and owns the hidden flag. Here the flag only chooses the eye's glyph, so the
 * caller must mask the amounts in the nodes it passes.
 */
import type { ReactNode } from 'react'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Fit } from '#kit/layout/Fit.tsx'
import { type Tone, toneStyle } from '#kit/theme/styling.ts'
import css from './SummaryCard.module.css'

interface Props {
  title: string
  amount: ReactNode
  /**
   * Without a tone the amount gets no inline style and keeps the stylesheet's colour.
   */
  tone?: Tone
  subtitle: ReactNode
  tiles: ReactNode
  /** between the tiles and the buttons */
  extra?: ReactNode
  actions: ReactNode
  hidden: boolean
  onToggle: () => void
}

/**
 * Serves as both tooltip and accessible name, and names both directions, so it fits either state.
 */
const toggle = 'Raqam dikhayein / chupayein'

/** The day's main figure, with a few smaller ones and the most used buttons. */
export function SummaryCard({ title, amount, tone, subtitle, tiles, extra, actions, hidden, onToggle }: Props) {
  return (
    <section className={css.card} aria-label={title}>
      <div className={css.top}>
        <div className={css.texts}>
          <p className={css.title}>{title}</p>
          <div className={css.amount} style={tone && { ...toneStyle(tone), color: 'var(--tone)' }}>
            <Fit>{amount}</Fit>
          </div>
          <div className={css.subtitle}>{subtitle}</div>
        </div>
        <button type="button" className={css.eye} title={toggle} aria-label={toggle} onClick={onToggle}>
          <Glyph name={hidden ? 'eye_off' : 'eye'} size={18} />
        </button>
      </div>
      <div className={css.tiles}>{tiles}</div>
      {extra}
      <div className={css.actions}>{actions}</div>
    </section>
  )
}
