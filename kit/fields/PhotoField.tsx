import { useRef } from 'react'
import { Glyph } from '../icons/Glyph.tsx'
import { Photo } from '../pictures/Photo.tsx'
import { FieldButton } from './FieldButton.tsx'
import css from './PhotoField.module.css'

interface Props {
  label: string
  /** a stored picture or its address; empty for none */
  value: string
  /** an empty text takes the photo away; without it the photo can only be looked at */
  onChange?: (photo: string) => void
  /** lets the user take or choose one; nothing when none came of it */
  pick: () => Promise<string | undefined>
  /** what a press on a photo does, in place of choosing another one */
  onOpen?: () => void
}

/** A square with a photo; a press chooses another one. */
export function PhotoField({ label, value, onChange, pick, onOpen }: Props) {
  // Other photos may come in while this one is being read, and only the newest handler knows them.
  const latest = useRef(onChange)
  latest.current = onChange
  const choose = async () => {
    const photo = await pick()
    if (photo) latest.current?.(photo)
  }
  return (
    <div className={css.field}>
      <button
        type="button"
        className={css.photo}
        aria-label={label}
        data-enter="skip"
        onClick={value && onOpen ? onOpen : choose}
      >
        <Photo source={value} fallback={<Glyph name="photo" size={34} />} />
      </button>
      {value && onChange && (
        <span className={css.remove}>
          <FieldButton icon="close" label="Photo hatayein" mouseOnly onPress={() => onChange('')} />
        </span>
      )}
    </div>
  )
}
