import { type ReactNode, useId, useState } from 'react'
import { Glyph } from '../icons/Glyph.tsx'
import css from './Fold.module.css'

interface Props {
  /** says what is inside, also while it is folded */
  summary: ReactNode
  /** unfolded from the start */
  open?: boolean
  children: ReactNode
}

/** A part of a form that most users can do without: one line until it is opened. */
export function Fold({ summary, open = false, children }: Props) {
  const [isOpen, setOpen] = useState(open)
  const content = useId()
  return (
    <div className={css.fold}>
      <button
        type="button"
        className={css.head}
        aria-expanded={isOpen}
        aria-controls={content}
        onClick={() => setOpen(!isOpen)}
      >
        <span>{summary}</span>
        <Glyph name="open_list" size={18} />
      </button>
      {isOpen && (
        <div id={content} className={css.content}>
          {children}
        </div>
      )}
    </div>
  )
}
