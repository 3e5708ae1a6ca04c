import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import css from './FieldButton.module.css'

interface Props {
  icon: IconKey
  label: string
  onPress: () => void
  /** Tab goes past it: the field does the same from the keyboard */
  mouseOnly?: boolean
}

/** A small button at the end of a field: clear, scan, show the password. */
export function FieldButton({ icon, label, onPress, mouseOnly }: Props) {
  return (
    <button
      type="button"
      className={css.button}
      title={label}
      aria-label={label}
      tabIndex={mouseOnly ? -1 : undefined}
      onClick={onPress}
    >
      <Glyph name={icon} size={17} />
    </button>
  )
}
