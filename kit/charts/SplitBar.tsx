/*
 * Draws the same parts twice: as strips that grow in proportion to their amounts, so no total is
 * needed, and as a list that a screen reader reads. A part of 0 or less gets no strip but keeps
 * its line.
 */
import { type Tone, toneStyle } from '../theme/styling.ts'
import { Money } from '../typography/Money.tsx'
import css from './SplitBar.module.css'

interface Props {
  /**
   * Labels serve as React keys, so each must be unique.
   */
  parts: { label: string; amount: number; tone: Tone }[]
  hidden?: boolean
}

/** One sum in its parts: a bar, and under it each part with its amount. */
export function SplitBar({ parts, hidden }: Props) {
  return (
    <div>
      <div className={css.bar} aria-hidden="true">
        {parts
          .filter(({ amount }) => amount > 0)
          .map(({ label, amount, tone }) => (
            <i key={label} style={{ ...toneStyle(tone), flexGrow: amount }} />
          ))}
      </div>
      <dl className={css.parts}>
        {parts.map(({ label, amount, tone }) => (
          <div key={label} style={toneStyle(tone)}>
            <dt>{label}</dt>
            <dd>
              <Money amount={amount} hidden={hidden} />
            </dd>
          </div>
        ))}
      </dl>
    </div>
  )
}
