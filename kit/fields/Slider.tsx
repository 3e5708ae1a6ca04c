import { hexColour } from '../pictures/Swatch.tsx'

interface Props {
  /** read out, not shown */
  label: string
  /** 0 to 100 */
  value: number
  onChange: (value: number) => void
  /** six hexadecimal digits; anything else gives the kind's colour */
  colour?: string
}

/** A percentage that is set by eye, in steps of five. */
export function Slider({ label, value, onChange, colour = '' }: Props) {
  return (
    <input
      type="range"
      aria-label={label}
      step={5}
      value={value}
      style={{ width: '100%', height: 32, margin: 0, accentColor: hexColour(colour) ?? 'var(--kind)' }}
      onChange={(event) => onChange(event.target.valueAsNumber)}
    />
  )
}
