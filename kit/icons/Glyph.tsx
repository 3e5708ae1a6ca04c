import { filledIcons } from './filledIcons.ts'
import type { IconKey } from './IconKey.ts'
import { iconStrokes } from './iconStrokes.ts'

interface GlyphProps {
  name: IconKey
  size?: number
  /** the form of a selected tab, where the icon has one */
  filled?: boolean
  stroke?: number
  className?: string
}

/** An icon alone, in the colour of the text around it: for buttons, badges and marks. */
export function Glyph({ name, size = 20, filled = false, stroke = 1.8, className }: GlyphProps) {
  const solid = filled && filledIcons[name] !== undefined
  return (
    <svg
      className={className}
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill={solid ? 'currentColor' : 'none'}
      stroke={solid ? 'none' : 'currentColor'}
      strokeWidth={stroke}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      {iconStrokes(name, solid)}
    </svg>
  )
}
