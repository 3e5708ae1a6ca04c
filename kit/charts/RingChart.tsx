import { sumOf } from '#core/formats/sumOf.ts'
import { type Tone, toneStyle } from '../theme/styling.ts'
import { ChartLegend } from './ChartLegend.tsx'
import css from './RingChart.module.css'

export interface Share {
  label: string
  /** not below 0; a share of 0 stands in the legend only */
  amount: number
  tone: Tone
}

// px, as is the drawing's own grid
const HOLE = 58
const RING = 44
const GAP = 2
const RADIUS = HOLE + RING / 2
const ROUND = 2 * Math.PI * RADIUS
/** a smaller section has no room for its figure */
const LEAST_LABELLED = 0.04

/** How a sum is shared out: a ring with each section's percentage, over a legend. */
export function RingChart({ shares }: { shares: readonly Share[] }) {
  const total = sumOf(shares, ({ amount }) => amount)
  const drawn = shares.filter(({ amount }) => amount > 0)
  const sections = drawn.map((share, at) => ({
    ...share,
    part: share.amount / total,
    before: sumOf(drawn.slice(0, at), ({ amount }) => amount) / total,
    percent: `${Math.round((share.amount / total) * 100)}%`,
  }))
  const gap = sections.length > 1 ? GAP : 0
  return (
    <figure className={css.chart}>
      <svg
        viewBox="-110 -110 220 220"
        role="img"
        aria-label={sections.map(({ label, percent }) => `${label} ${percent}`).join(', ')}
      >
        {sections.map(({ label, tone, part, before, percent }) => {
          const middle = (before + part / 2) * 2 * Math.PI
          return (
            <g key={label} style={toneStyle(tone)}>
              <circle
                r={RADIUS}
                strokeWidth={RING}
                strokeDasharray={`${Math.max(1, part * ROUND - gap)} ${ROUND}`}
                transform={`rotate(${before * 360 - 90})`}
              />
              {part >= LEAST_LABELLED && (
                <text x={Math.sin(middle) * RADIUS} y={-Math.cos(middle) * RADIUS}>
                  {percent}
                </text>
              )}
            </g>
          )
        })}
      </svg>
      <ChartLegend entries={shares} className={css.legend} />
    </figure>
  )
}
