import { Glyph } from '../icons/Glyph.tsx'
import { Photo } from './Photo.tsx'
import css from './Thumbnail.module.css'

interface Props {
  /** without one it is the tile that adds a photo */
  source?: string
  /** the tag at its foot, or the caption of the adding tile */
  label: string
  /** turns the tag green */
  approved?: boolean
  /** with space for a date and its year */
  large?: boolean
  onOpen: () => void
}

/** One of a record's photos, small. */
export function Thumbnail({ source, label, approved, large, onOpen }: Props) {
  return (
    <button type="button" className={css.thumbnail} data-large={large} onClick={onOpen}>
      <Photo source={source ?? ''} fallback={<Glyph name={source === undefined ? 'add' : 'photo'} size={24} />} />
      <span className={source === undefined ? css.caption : css.tag} data-approved={approved || undefined}>
        {label}
      </span>
    </button>
  )
}
