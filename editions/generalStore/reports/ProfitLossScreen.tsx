import { showsAsZero } from '#core/formats/tolerances.ts'
import { PeriodBar, usePeriod } from '#editions/shared/reports/PeriodBar.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useEdition } from '#shell/Edition.ts'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { type ProfitAndLoss, profitAndLoss } from './salesFigures.ts'
import { useFigures } from './useFigures.ts'

/** What the shop earned in a period, from its sales down to what is left after the expenses. */
export function ProfitLossScreen({ sub }: EntryProps) {
  const { loadCommission } = useEdition()
  const period = usePeriod(sub === 'today' ? sub : 'month')
  const figures = useFigures((shop) => profitAndLoss(shop, period, loadCommission?.(shop, period)), [period])
  const isLoss = !!figures && figures.netProfit < 0
  const tone = isLoss ? 'danger' : 'success'
  return (
    <Page title="Profit & Loss" band={<PeriodBar period={period} />}>
      <Stack>
        <Card tone={figures ? tone : 'neutral'}>
          <Text size="caption">{isLoss ? 'NET LOSS' : 'NET PROFIT'}</Text>
          <Text size="cash" tone={tone}>
            {figures ? <Money amount={Math.abs(figures.netProfit)} decimals={2} /> : '…'}
          </Text>
          <Text size="small">{period.name}</Text>
        </Card>
        {figures && (
          <Panes stackBelow={860} gap={12}>
            <Lines figures={figures} />
            {figures.byCategory.length > 0 && <Expenses figures={figures} />}
          </Panes>
        )}
      </Stack>
    </Page>
  )
}

const turned = { '−': '+', '+': '−' } as const

/** Where more came back than was sold, a minus is a plus. */
const amount = (value: number, sign?: '−' | '+') =>
  sign && value < 0 ? (
    <Money amount={-value} sign={turned[sign]} decimals={2} />
  ) : (
    <Money amount={value} sign={sign} decimals={2} />
  )

function Lines({ figures }: { figures: ProfitAndLoss }) {
  const { gross, discounts, additions, net, cost, profit, loadCommission, expenses, netProfit, returned } = figures
  const hasAdditions = !showsAsZero(additions)
  return (
    <Card>
      <Stack gap={8}>
        <KeyValueRow label="Gross sales (before discount)" value={amount(gross)} />
        <KeyValueRow label="Discounts given" tone="danger" value={amount(discounts, '−')} />
        {hasAdditions && <KeyValueRow label="Charges / GST on bills" value={amount(additions, '+')} />}
        <KeyValueRow label={<b>Net sales (revenue)</b>} value={amount(net)} />
        <KeyValueRow label="Cost of goods sold" tone="danger" value={amount(cost, '−')} />
        {hasAdditions && (
          <KeyValueRow label="Charges / GST (not profit)" tone="danger" value={amount(additions, '−')} />
        )}
        <KeyValueRow total label="Gross profit" tone={signTone(profit)} value={amount(profit)} />
        {loadCommission !== 0 && (
          <KeyValueRow label="Load / SIM commission" tone="success" value={amount(loadCommission, '+')} />
        )}
        <KeyValueRow label="Expenses" tone="danger" value={amount(expenses, '−')} />
        <KeyValueRow
          total
          label={netProfit < 0 ? 'Net loss' : 'Net profit'}
          tone={signTone(netProfit)}
          value={amount(Math.abs(netProfit))}
        />
        {returned > 0 && (
          <KeyValueRow label="Returned goods (taken off above)" tone="neutral" value={amount(returned)} />
        )}
      </Stack>
    </Card>
  )
}

function Expenses({ figures }: { figures: ProfitAndLoss }) {
  return (
    <SectionCard title="Kharcha kis cheez par" icon="expense">
      <Stack gap={8}>
        {figures.byCategory.map((expense) => (
          <KeyValueRow key={expense.category} label={expense.category || '-'} value={amount(expense.amount)} />
        ))}
      </Stack>
    </SectionCard>
  )
}
