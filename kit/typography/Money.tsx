import type { CSSProperties } from 'react'
import { amountText, paisaIn } from '#core/formats/numberText.ts'
import { hiddenAmount } from '../formats/money.ts'
import { useLook } from '../theme/KitProvider.tsx'

interface Props {
  amount: number
  decimals?: number
  /** appears before the currency: "−" before what goes off, "+" before what comes in */
  sign?: '−' | '+'
  /** instead of the shop's currency; empty for none */
  prefix?: string
  /** a returned bill */
  struck?: boolean
  /** dots instead of the figure, while the user hides amounts */
  hidden?: boolean
}

/** An amount with its currency, smaller, before it. Size and colour are those of the text around. */
export function Money({ amount, decimals = 0, sign, prefix, struck, hidden }: Props) {
  const look = useLook()
  const currency = hidden ? '' : (prefix ?? look.currency)
  const Element = struck ? 's' : 'span'
  const figure = hidden ? hiddenAmount : amountText(amount, decimals)
  // about how wide it is, for places that have to write it smaller
  const ems = 0.56 * figure.length + 0.4 * currency.length
  return (
    <Element className="money" style={{ '--ems': ems } as CSSProperties}>
      {sign && `${sign} `}
      {currency && <span>{currency.trimEnd()}</span>}
      {currency && ' '}
      {figure}
    </Element>
  )
}

/** What one costs, with its paisa where it has any. */
export const Price = (price: Pick<Props, 'amount' | 'prefix'>) => <Money {...price} decimals={paisaIn(price.amount)} />
