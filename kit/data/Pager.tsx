import css from './Pager.module.css'

interface PagerProps {
  /** from 0 */
  page: number
  pages: number
  onPage: (page: number) => void
  /** rows on a page; with `onSize` the user may choose it */
  size?: number
  onSize?: (size: number) => void
}

const SIZES = [10, 25, 50, 100]

/** The page buttons of a list: the first, the last, and those next to the current page. */
export function Pager({ page, pages, onPage, size, onSize }: PagerProps) {
  return (
    <nav className={css.pager} aria-label="Pages">
      {size !== undefined && onSize && (
        <label className={css.size}>
          Show
          <select value={size} onChange={(event) => onSize(Number(event.target.value))}>
            {SIZES.map((choice) => (
              <option key={choice}>{choice}</option>
            ))}
          </select>
          entries
        </label>
      )}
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
