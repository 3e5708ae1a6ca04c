import type { ComponentProps } from 'react'
import { Money } from '../../kit/surfaces/Money.tsx'
import css from './Amount.module.css'

type Props = Omit<ComponentProps<typeof Money>, 'amount'> & {
  /** none while the records it is made from are being read: 0 would be a lie */
  amount: number | undefined
}

export function Amount({ amount, ...form }: Props) {
  if (amount === undefined) return <span className={css.coming} role="img" aria-label="Aa raha hai" />
  return <Money amount={amount} {...form} />
}
