/*
 * Draws a track filled to `part` in the colour of its tone, and gives a screen reader the rounded
 * percentage.
 */
import { type Tone, toneStyle } from '../theme/styling.ts'

interface Props {
  /** 0 to 1 */
  part: number
  tone?: Tone
  label: string
}

export function ProgressBar({ part, tone = 'kind', label }: Props) {
  // `|| 0` turns NaN into 0, which `Math.max` would let through; 1.3 ends at 100.
  const percent = Math.min(1, Math.max(0, part || 0)) * 100
  return (
    <div
      role="progressbar"
      aria-label={label}
      aria-valuenow={Math.round(percent)}
      style={{ ...toneStyle(tone), height: 7, borderRadius: 4, overflow: 'hidden', background: 'var(--fill)' }}
    >
      <div style={{ width: `${percent}%`, height: '100%', borderRadius: 4, background: 'var(--tone)' }} />
    </div>
  )
}
