import css from './Pager.module.css'

interface PagerProps {
  /** from 0 */
  page: number
  onPage: (page: number) => void
  /** rows on a page, which the user may choose */
  size: number
  onSize: (size: number) => void
  /** how many rows the pages have, and how many there are with those that a search leaves out */
  count: number
  all: number
}

const SIZES = [10, 25, 50, 100]

export const pagesOf = (count: number, size: number): number => Math.max(1, Math.ceil(count / size))

/** Which rows a list shows, and its page buttons: the first, the last, and those next to the current page. */
export function Pager({ page, onPage, size, onSize, count, all }: PagerProps) {
  const pages = pagesOf(count, size)
  const first = Math.min(count, page * size + 1)
  return (
    <nav className={css.pager} aria-label="Pages">
      <label className={css.size}>
        Show
        <select value={size} onChange={(event) => onSize(Number(event.target.value))}>
          {SIZES.map((choice) => (
            <option key={choice}>{choice}</option>
          ))}
        </select>
        entries
      </label>
      <span className={css.shown}>
        {`Showing ${first} to ${Math.min(count, (page + 1) * size)} of ${count} entries`}
        {count < all && ` (filtered from ${all} total)`}
      </span>
      <button type="button" disabled={page <= 0} onClick={() => onPage(page - 1)}>
        Previous
      </button>
      {pageNumbers(page, pages).map((number, index) =>
        number === null ? (
          <span key={`gap${index}`}>…</span>
        ) : (
          <button
            key={number}
            type="button"
            aria-current={number === page ? 'page' : undefined}
            onClick={() => onPage(number)}
          >
            {number + 1}
          </button>
        ),
      )}
      <button type="button" disabled={page >= pages - 1} onClick={() => onPage(page + 1)}>
        Next
      </button>
    </nav>
  )
}

/** First, last and the neighbours of the current page; null where numbers are left out. */
function pageNumbers(page: number, pages: number): (number | null)[] {
  const shown = Array.from({ length: pages }, (_, number) => number).filter(
    (number) => number === 0 || number === pages - 1 || Math.abs(number - page) <= 1,
  )
  return shown.flatMap((number, index) => (index > 0 && number - shown[index - 1] > 1 ? [null, number] : [number]))
}
