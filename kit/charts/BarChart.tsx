import { type CSSProperties, useRef } from 'react'
import { useOwnWidth } from '../frame/widths.ts'
import { type Tone, toneStyle } from '../theme/styling.ts'
import css from './BarChart.module.css'
import { ChartLegend } from './ChartLegend.tsx'

export interface Bar {
  label: string
  /** one height for each name of the chart */
  values: readonly number[]
  /** stands out, such as today */
  marked?: boolean
}

interface BarChartProps {
  bars: readonly Bar[]
  /** what the bars of one place mean: "Sale", "Profit" */
  names: readonly string[]
  /** px, the labels included */
  height?: number
  valueText: (value: number) => string
  /** a colour for each name, in place of two shades of the kind's */
  tones?: readonly Tone[]
  /** writes the values of the grid lines at the left */
  axis?: boolean
  /** the value at the top of the axis, in place of the next round one above the largest */
  top?: number
  /** joins the values of each name by a line, or by a line with the space under it filled */
  form?: 'bar' | 'line' | 'area'
}

/** Above this many bars only every so many get their label. */
const LABELLED = 16

// px, about
const LETTER = 5.5
const AXIS = 50

/** Every how many bars a label stands, so that none runs into the next. */
function labelStep(bars: readonly Bar[], width: number): number {
  const needed = Math.max(0, ...bars.map(({ label }) => label.length)) * LETTER * bars.length
  return Math.max(bars.length > LABELLED ? Math.ceil(bars.length / 10) : 1, width > 0 ? Math.ceil(needed / width) : 1)
}

const shortNumber = new Intl.NumberFormat('en-US', { notation: 'compact', maximumSignificantDigits: 3 })

/** The top of an axis whose four grid lines have round values. */
function axisTop(highest: number): number {
  if (highest === 0) return 0
  const unit = 10 ** Math.floor(Math.log10(highest / 4)) / 2
  return Math.ceil(highest / 4 / unit) * unit * 4
}

/** Bars side by side, one or two for each label; the largest value fills the height. */
export function BarChart({ bars, names, height = 210, valueText, tones, axis, top, form = 'bar' }: BarChartProps) {
  const highest = Math.max(0, ...bars.flatMap((bar) => bar.values))
  const largest = top ?? (axis ? axisTop(highest) : highest)
  const chart = useRef<HTMLElement>(null)
  const step = labelStep(bars, useOwnWidth(chart) - (axis ? AXIS : 0))
  return (
    <figure ref={chart} className={css.chart} style={{ height }} data-toned={tones && ''} data-form={form}>
      {names.length > 1 && (
        <ChartLegend entries={names.map((label, at) => ({ label, tone: tones?.[at] }))} className={css.legend} />
      )}
      <ol className={css.bars}>
        {axis && largest > 0 && (
          <li className={css.axis} aria-hidden="true">
            {[4, 3, 2, 1].map((quarters) => (
              <span key={quarters}>{shortNumber.format((largest * quarters) / 4)}</span>
            ))}
          </li>
        )}
        {form !== 'bar' && largest > 0 && <Lines {...{ bars, names, tones, largest }} />}
        {bars.map((bar, index) => {
          const text = `${bar.label}: ${names.map((name, at) => `${name} ${valueText(bar.values[at] ?? 0)}`).join(' • ')}`
          return (
            <li key={index} title={text} aria-label={text} data-marked={bar.marked || undefined}>
              <span className={css.space} aria-hidden="true">
                {bar.values.map((value, series) => (
                  <span
                    key={series}
                    data-series={series}
                    data-none={value <= 0 || undefined}
                    style={
                      {
                        ...toneStyle(tones?.[series]),
                        '--share': largest > 0 ? Math.max(0, value) / largest : 0,
                      } as CSSProperties
                    }
                  />
                ))}
              </span>
              <span className={css.label} aria-hidden="true">
                {index % step === 0 ? bar.label : ''}
              </span>
            </li>
          )
        })}
      </ol>
    </figure>
  )
}

/** Lies over the places of the bars, which are drawn as dots then. Each place is one unit wide. */
function Lines({ bars, names, tones, largest }: Pick<BarChartProps, 'bars' | 'names' | 'tones'> & { largest: number }) {
  return (
    <li className={css.lines} aria-hidden="true">
      <svg viewBox={`0 0 ${bars.length} 1`} preserveAspectRatio="none" aria-hidden="true">
        {names.map((name, series) => {
          const points = bars.map(({ values }, at) => `${at + 0.5},${1 - Math.max(0, values[series] ?? 0) / largest}`)
          return (
            <g key={name} style={toneStyle(tones?.[series] ?? 'kind')}>
              <polygon points={['0.5,1', ...points, `${bars.length - 0.5},1`].join(' ')} />
              <polyline points={points.join(' ')} />
            </g>
          )
        })}
      </svg>
    </li>
  )
}
