import css from './Waiting.module.css'

/** A spinner in place of a page that is still loading. */
export function Waiting() {
  return (
    <div className={css.waiting}>
      <div className={css.ring} role="progressbar" aria-label="Khul raha hai" />
    </div>
  )
}
