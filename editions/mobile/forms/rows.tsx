import type { ReactNode } from 'react'
import { Stack } from '#kit/layout/Stack.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'

/** The end of a list's row: an amount over its state. */
export const AmountCell = ({ amount, children }: { amount: number; children?: ReactNode }) => (
  <Stack gap={4} align="flex-end">
    <Text size="lineTotal">
      <Money amount={amount} />
    </Text>
    {children}
  </Stack>
)

/** "+Rs 500" in green; a loss in red. */
export const ProfitText = ({ amount, hidden }: { amount: number; hidden?: boolean }) => (
  <Text as="span" size="label" tone={amount < 0 && !hidden ? 'danger' : 'success'}>
    <Money amount={Math.abs(amount)} sign={amount < 0 && !hidden ? '−' : '+'} hidden={hidden} />
  </Text>
)
