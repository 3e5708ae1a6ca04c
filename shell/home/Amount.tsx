import type { ComponentProps } from 'react'
import { Money } from '#kit/typography/Money.tsx'
import css from './Amount.module.css'

type Props = Omit<ComponentProps<typeof Money>, 'amount'> & {
  /** undefined while its records are loading, which shows a placeholder instead of a wrong 0 */
  amount: number | undefined
}

export function Amount({ amount, ...form }: Props) {
  if (amount === undefined) return <span className={css.coming} role="img" aria-label="Aa raha hai" />
  return <Money amount={amount} {...form} />
}
