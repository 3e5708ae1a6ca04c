import { type Tone, toneStyle } from '../theme/styling.ts'
import css from './Avatar.module.css'

interface Props {
  name: string
  size?: number
  tone?: Tone
  /** a rounded square instead of a circle */
  square?: boolean
  /** white letters on the kind's colour: the signed-in user */
  solid?: boolean
  /** a dot at the foot: the owner */
  marked?: boolean
}

/** The letters of a name in a tinted circle. It appears beside the name, so a screen reader passes over it. */
export function Avatar({ name, size = 36, tone = 'kind', square, solid, marked }: Props) {
  const letters = initials(name)
  return (
    <span
      className={css.avatar}
      style={{
        ...toneStyle(tone),
        width: size,
        height: size,
        fontSize: size * (letters.length > 1 ? 0.34 : 0.4),
        borderRadius: square ? size * 0.32 : '50%',
        ...(solid && { background: 'var(--kind-solid)', color: '#fff' }),
      }}
      aria-hidden="true"
    >
      {letters}
      {marked && <i className={css.mark} />}
    </span>
  )
}

/** The letters that stand for a name in its avatar: of "Steel Pipe House" SP, of "tiles" TI, of nothing "?". */
export function initials(name: string): string {
  const [first, second] = name.split(/[^\p{L}\p{M}\p{N}]+/u).filter(Boolean)
  if (!first) return '?'
  const letters = second ? letter(first) + letter(second) : Array.from(first).slice(0, 2).join('')
  return letters.toUpperCase()
}

const letter = (word: string) => Array.from(word)[0]!
