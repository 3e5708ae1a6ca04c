import { Spinner } from '#kit/icons/Spinner.tsx'
import css from './Waiting.module.css'

/** A spinner in place of a page that is still loading. */
export function Waiting() {
  return (
    <div className={css.waiting}>
      <Spinner form="page" label="Khul raha hai" />
    </div>
  )
}
