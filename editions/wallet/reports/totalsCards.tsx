import { labelWalletTxType } from '#editions/shared/wallet/walletTx.ts'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone, type Tone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { kindTotals, type WalletTotals } from '../book/walletTotals.ts'
import { WalletTxIcon } from '../transactions/WalletTxRow.tsx'

export const ProfitHeader = ({ title, totals }: { title: string; totals: WalletTotals }) => (
  <StatTile
    form="highlighted"
    icon="profit"
    label={title}
    value={<Money amount={totals.profit} />}
    sub={`${totals.count} transactions • ${money(totals.amount)} ka kaam`}
  />
)

/** What the profit is made of. `outstanding` is all udhaar that is still owed. */
export function WalletProfitCard({ totals, outstanding }: { totals: WalletTotals; outstanding?: number }) {
  const row = (label: string, amount: number, tone?: Tone, sign?: '+' | '−') => (
    <KeyValueRow label={label} tone={tone} value={<Money amount={amount} sign={sign} />} />
  )
  return (
    <SectionCard title="Munafa ka hisaab">
      <Stack gap={4}>
        {row('Charges (customers se)', totals.charges)}
        {row('Laagat / fee', totals.cost, 'danger', '−')}
        {row('Company commission', totals.commission, 'success', '+')}
        {row('Kharcha', totals.expenses, 'danger', '−')}
        <KeyValueRow
          total
          label="Safi munafa"
          tone={signTone(totals.profit)}
          value={<Money amount={totals.profit} />}
        />
        {row('Udhaar diya', totals.udhaar, 'warning')}
        {row('Udhaar wasool', totals.wasooli, 'success')}
        {outstanding !== undefined && row('Ab tak kul baqi udhaar', outstanding, 'warning')}
      </Stack>
    </SectionCard>
  )
}

export function WalletKindBreakdown({ totals }: { totals: WalletTotals }) {
  const kinds = kindTotals(totals)
  return (
    <SectionCard title="Qisam ke hisaab se">
      <Stack gap={8}>
        {kinds.length === 0 && <Text tone="muted">Koi transaction nahi</Text>}
        {kinds.map(({ type, count, amount, profit }) => (
          <Stack row key={type}>
            <WalletTxIcon type={type} size={36} />
            <TwoLineText title={labelWalletTxType(type)} sub={`${count} • ${money(amount)}`} />
            {type !== 'cash' && type !== 'wasooli' && (
              <Text size="heading" tone={signTone(profit)}>
                <Money amount={profit} />
              </Text>
            )}
          </Stack>
        ))}
      </Stack>
    </SectionCard>
  )
}
