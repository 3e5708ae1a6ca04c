import { Glyph } from '../icons/Glyph.tsx'
import { classes } from '../theme/styling.ts'
import css from './KeyCap.module.css'

interface Props {
  /** a combination such as "Ctrl+S"; nothing is drawn without one */
  keys?: string
  /** what the keys do */
  text?: string
  /** on a gradient */
  light?: boolean
  /** marked: the user's own combination */
  own?: boolean
}

const arrows: Record<string, string> = { Up: 'arrow_up', Down: 'arrow_down', Left: 'back', Right: 'forward' }

/** A key of the keyboard as it looks, with what it does beside it. */
export function KeyCap({ keys, text, light, own }: Props) {
  if (!keys) return null
  const cap = (
    <kbd className={classes(css.cap, light && css.light, own && css.own)}>
      {arrows[keys] ? <Glyph name={arrows[keys]} size={11} /> : keys}
    </kbd>
  )
  if (!text) return cap
  return (
    <span className={css.hint}>
      {cap}
      {text}
    </span>
  )
}
