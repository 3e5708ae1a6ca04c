/*
 * Shows a wallet shop's figures for a chosen period, as two screens over one shared component. The
 * book and the period go into a single computed report, which feeds the cards, the day list and
 * both exports, so they agree with each other. Until the book reaches back to the start of the
 * period, a loading page stands in. Debts owed and account balances come from the book itself and
 * not from the period's report.
 */
import { useMemo } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { PeriodBar, usePeriod } from '#editions/shared/reports/PeriodBar.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { AccountBalances } from '../accounts/accountViews.tsx'
import { openStatement } from '../accounts/WalletAccountStatementScreen.tsx'
import { walletBook } from '../book/shopWallet.ts'
import { isLoadedSince } from '../book/walletBook.ts'
import { udhaarReceivable } from '../customers/walletCustomer.ts'
import { ProfitHeader, WalletKindBreakdown, WalletProfitCard } from './totalsCards.tsx'
import { exportWalletCsv, exportWalletPdf } from './walletExports.ts'
import { type WalletPeriod, walletPeriod } from './walletReport.ts'

/**
 * `sub` chooses the first period: "today" opens on today, and anything else on the month.
 */
export const WalletProfitReportScreen = ({ sub }: EntryProps) => <Report isProfit start={sub} />

export const WalletReportScreen = () => <Report isProfit={false} />

/** A period's profit: day by day, or beside what the accounts hold now. */
function Report({ isProfit, start }: { isProfit: boolean; start?: string }) {
  const shop = useShopController()
  const book = useShop(walletBook)
  const range = usePeriod(start === 'today' ? start : 'month')
  const title = isProfit ? 'Munafa Report' : 'Reports'
  // A book loaded too short gives undefined, not a report with days missing. The sums are made
  // again when the book or the range changes.
  const period = useMemo(
    () => (isLoadedSince(book, range.start) ? walletPeriod(book, range) : undefined),
    [book, range],
  )
  // This return must stay below the hooks, because React needs the same hooks in the same order on
  // every render.
  if (!period) return <LoadingPage title={title} />
  const { totals, expenses } = period
  // Built once and placed in one of two spots: the right column beside the day list in the profit
  // report, or the left column under the header in the general one.
  const profit = (
    <>
      <WalletProfitCard totals={totals} outstanding={udhaarReceivable(book)} />
      <WalletKindBreakdown totals={totals} />
    </>
  )
  // The PDF export is told which of the two reports is open, while the Excel export gets the same
  // input from both.
  return (
    <Page
      title={title}
      band={<PeriodBar period={range} />}
      actions={[
        { label: 'PDF', icon: 'pdf', run: () => exportWalletPdf(shop, period, isProfit) },
        { label: 'Excel', icon: 'excel', run: () => exportWalletCsv(shop, period) },
      ]}
    >
      <Panes stackBelow={860} gap={14}>
        <Stack>
          <ProfitHeader title={`Safi munafa • ${range.name}`} totals={totals} />
          {isProfit ? <DayByDay days={period.days} /> : profit}
        </Stack>
        <Stack>
          {isProfit && profit}
          {expenses.length > 0 && (
            <SectionCard title="Kharche">
              {expenses.map(([category, sum]) => (
                <KeyValueRow key={category} label={category} value={<Money amount={sum} />} />
              ))}
            </SectionCard>
          )}
          {!isProfit && <AccountBalances title="Accounts (abhi)" balanceOf={book.balanceOf} onOpen={openStatement} />}
        </Stack>
      </Panes>
    </Page>
  )
}

function DayByDay({ days }: Pick<WalletPeriod, 'days'>) {
  // The longest bar belongs to the best day of the whole period, even if that day falls outside
  // the 62 shown. Starting at 1 avoids dividing by zero when no day made a profit. Profits of 200,
  // 500 and -100 give best 500 and parts of 0.4, 1 and -0.2.
  const best = days.reduce((most, { profit }) => Math.max(most, profit), 1)
  return (
    <SectionCard title="Din ba din munafa">
      <Stack>
        {days.length === 0 && <Text tone="muted">Is muddat mein koi transaction nahi</Text>}
        {days.slice(0, 62).map(({ day, count, amount, profit }) => (
          <Stack key={day} gap={4}>
            <Stack row>
              <TwoLineText title={formatDate(day, 'd MMM yyyy')} sub={`${count} transactions • ${money(amount)}`} />
              <Text size="heading" tone={signTone(profit)}>
                <Money amount={profit} />
              </Text>
            </Stack>
            <ProgressBar part={profit / best} tone="success" label={formatDate(day, 'd MMM yyyy')} />
          </Stack>
        ))}
      </Stack>
    </SectionCard>
  )
}
