import { hexColour } from '../pictures/Swatch.tsx'

interface Props {
  /** 0 to 1 */
  part: number
  /** six hexadecimal digits; anything else gives the kind's colour */
  colour: string
}

/** How full a tank is, as an upright bar. The figure stands beside it, so a screen reader passes over it. */
export function Gauge({ part, colour }: Props) {
  const filled = `${Math.min(1, Math.max(0.02, part)) * 100}%`
  const background = `linear-gradient(to top, ${hexColour(colour) ?? 'var(--kind)'} ${filled}, var(--fill) ${filled})`
  return (
    <span
      style={{
        display: 'block',
        width: 34,
        height: 74,
        borderRadius: 9,
        background,
        boxShadow: 'inset 0 0 0 1px var(--line-strong)',
      }}
    />
  )
}
