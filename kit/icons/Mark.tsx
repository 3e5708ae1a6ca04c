import { __iconNode as tallymarks } from '@tabler/icons-react/icons/IconTallymarks'
import { createElement } from 'react'

interface MarkProps {
  size?: number
  /** of the square's corners, as a part of its side */
  rounding?: number
  className?: string
}

/** Tallivo's own logo: five tally strokes. */
export function Mark({ size = 32, rounding = 0.26, className }: MarkProps) {
  return (
    <svg className={className} width={size} height={size} viewBox="0 0 24 24" aria-hidden="true">
      <rect width={24} height={24} rx={24 * rounding} fill="#0f62fe" />
      <g fill="none" stroke="#fff" strokeWidth={2} strokeLinecap="round" transform="translate(3.6 3.6) scale(.7)">
        {tallymarks.map(([element, attributes]) => createElement(element, { ...attributes, pathLength: 1 }))}
      </g>
    </svg>
  )
}
