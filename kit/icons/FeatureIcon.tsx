import './tileColours.css'
import { featureIcons } from './featureIcons.ts'
import type { IconKey } from './IconKey.ts'
import { iconStrokes } from './iconStrokes.ts'
import { type TileColour, tileColours } from './tileColours.ts'

interface FeatureIconProps {
  name: IconKey
  size?: number
  /** instead of the icon's own: a tile colour by name, or any CSS colour such as `var(--kind)` */
  colour?: TileColour | (string & {})
  /** white, for icons on a gradient or a solid colour */
  onGradient?: boolean
  className?: string
}

/**
 * A feature's icon: a line drawing over a coloured circle. It is hidden from screen readers, since its label is beside
 * it. Icons without their own colour (`home`, `add`) use the text colour and have no circle.
 */
export function FeatureIcon({ name, size = 24, colour, onGradient = false, className }: FeatureIconProps) {
  const paint = onGradient ? { line: '#fff', spot: '#fff', opacity: 0.26 } : paintOf(colour ?? ownColour(name))
  return (
    <svg
      className={className}
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      style={{ stroke: paint.line, flex: 'none' }}
      strokeWidth={1.6}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      {paint.spot && (
        <circle cx={14} cy={14} r={9} stroke="none" style={{ fill: paint.spot }} opacity={paint.opacity} />
      )}
      <g transform="translate(-.5 -.5)">{iconStrokes(name)}</g>
    </svg>
  )
}

function ownColour(name: IconKey): TileColour | undefined {
  return Object.hasOwn(featureIcons, name) ? featureIcons[name as keyof typeof featureIcons].colour : undefined
}

function paintOf(colour: string | undefined): { line: string; spot?: string; opacity?: number } {
  if (colour === undefined) return { line: 'currentColor' }
  if (tileColours.some((name) => name === colour)) return { line: `var(--${colour})`, spot: `var(--${colour}-spot)` }
  return { line: colour, spot: colour, opacity: 0.2 }
}
