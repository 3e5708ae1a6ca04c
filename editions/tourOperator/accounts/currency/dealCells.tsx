/*
 * Shows a deal's type and its profit as cells, coloured by kind and by sign.
 */
import { showsAsZero } from '#core/formats/tolerances.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { Profit } from '../../access/Profit.tsx'
import type { CurrencyDeal } from './currencyDeal.ts'

export const DealType = ({ deal: { type } }: { deal: CurrencyDeal }) => (
  <Pill capitals tone={type === 'Sale' ? 'success' : 'info'} icon={type === 'Sale' ? 'arrow_up' : 'arrow_down'}>
    {type}
  </Pill>
)

/**
 * Zero is tested before the sign, so a tiny rounding remainder appears as a muted dash and not as
 * a gain or loss.
 */
export const DealProfit = ({ deal: { profit }, shown }: { deal: CurrencyDeal; shown: (amount: number) => string }) => (
  <Profit>
    <Text size="name" tone={showsAsZero(profit) ? 'muted' : profit > 0 ? 'success' : 'danger'}>
      {showsAsZero(profit) ? '—' : shown(profit)}
    </Text>
  </Profit>
)
