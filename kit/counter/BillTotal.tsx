import { Fit } from '../layout/Fit.tsx'
import { Money } from '../typography/Money.tsx'
import css from './BillTotal.module.css'

interface Props {
  label: string
  amount: number
  decimals?: number
  /** the amount under its label, where it has many figures */
  stacked?: boolean
}

/** The largest figure of a counter, under the double line of a sum. */
export function BillTotal({ label, amount, decimals, stacked }: Props) {
  return (
    <div className={css.total} data-stacked={stacked || undefined}>
      <span className={css.label}>{label}</span>
      <output className={css.amount} aria-label={label}>
        <Fit>
          <Money amount={amount} decimals={decimals} />
        </Fit>
      </output>
    </div>
  )
}
