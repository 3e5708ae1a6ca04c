import type { ReactNode } from 'react'
import type { ListCursor } from '../keyboard/useListCursor.ts'
import css from './SplitCounter.module.css'

interface Props {
  /** the keys of the search and its two lists */
  keys: ListCursor['area']
  /** the search field and its filters */
  search: ReactNode
  found: ReactNode
  /** the row over the lines: the customer's buttons, and a choice at its end */
  party: ReactNode
  /** under that row, such as what the customer owes */
  warning?: ReactNode
  /** the bill's lines */
  children: ReactNode
  totals: ReactNode
  payment: ReactNode
  buttons: ReactNode
}

/** A counter for wide windows: the goods on the left, the bill on the right with its sums and its payment at the foot. */
export function SplitCounter({ keys, search, found, party, warning, children, totals, payment, buttons }: Props) {
  return (
    <div className={css.counter}>
      <div {...keys} className={css.goods}>
        <div className={css.search}>{search}</div>
        <div className={css.found}>{found}</div>
      </div>
      <div className={css.bill}>
        <div className={css.party}>{party}</div>
        {warning}
        <div className={css.lines}>{children}</div>
        <div className={css.foot}>
          <div className={css.box}>{totals}</div>
          <div className={css.box}>{payment}</div>
          <div className={css.buttons}>{buttons}</div>
        </div>
      </div>
    </div>
  )
}
