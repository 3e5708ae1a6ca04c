import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { type Tone, toneStyle } from '../theme/styling.ts'

interface Props {
  icon: IconKey
  tone?: Tone
  size?: number
  round?: boolean
}

/** An icon in its colour on a tinted field. */
export function IconBadge({ icon, tone = 'kind', size = 42, round }: Props) {
  return (
    <span
      style={{
        ...toneStyle(tone),
        display: 'inline-grid',
        placeItems: 'center',
        flex: 'none',
        width: size,
        height: size,
        borderRadius: round ? '50%' : size * 0.3,
        background: 'var(--tone-tint)',
        color: 'var(--tone)',
      }}
    >
      <Glyph name={icon} size={Math.round(size * 0.5)} />
    </span>
  )
}
