import css from './Waiting.module.css'

/** In place of a page that is not there yet. */
export function Waiting() {
  return (
    <div className={css.waiting}>
      <div className={css.ring} role="progressbar" aria-label="Khul raha hai" />
    </div>
  )
}
