import { type Tone, toneStyle } from '../theme/styling.ts'
import css from './ChartLegend.module.css'

interface Props {
  /** one without a tone takes the `--tone` that its chart gives it */
  entries: readonly { label: string; tone?: Tone }[]
  className: string
}

/** What the colours of a chart stand for. */
export const ChartLegend = ({ entries, className }: Props) => (
  <figcaption className={`${css.legend} ${className}`}>
    {entries.map(({ label, tone }) => (
      <span key={label} style={toneStyle(tone)}>
        {label}
      </span>
    ))}
  </figcaption>
)
