/*
 * Shows a party's balance as an amount with its side, and as a status pill.
 */
import { halfRupee, showsAsZero } from '#core/formats/tolerances.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { balanceSide } from '../texts.ts'

/** A balance in a list: the amount, and under it who owes it. */
export function BalanceLabel({ balance }: { balance: number }) {
  // The amount is printed without its sign, so the colour and the side below carry the direction.
  // Zero counts as success and names no side.
  return (
    <Text align="right">
      <Text size="name" tone={balance < -halfRupee ? 'danger' : 'success'}>
        <Money amount={Math.abs(balance)} />
      </Text>
      {!showsAsZero(balance) && <Text size="label">{balanceSide(balance)}</Text>}
    </Text>
  )
}

export function BalanceBadge({ balance, overdue }: { balance: number; overdue: number }) {
  // Comes first, so an overdue amount shows even where the balance is clear.
  if (overdue > halfRupee) return <Pill tone="danger">OVERDUE</Pill>
  return showsAsZero(balance) ? <Pill tone="success">CLEAR</Pill> : <Pill tone="warning">PENDING</Pill>
}
