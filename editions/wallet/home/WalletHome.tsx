import { useState } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { cashId } from '#editions/shared/wallet/walletTx.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { HomeScaffold } from '#shell/home/HomeScaffold.tsx'
import { HomeTileGrid } from '#shell/home/HomeTileGrid.tsx'
import { MoreToolsSection } from '#shell/home/MoreToolsSection.tsx'
import { SummaryCard } from '#shell/home/SummaryCard.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { useShopMenus } from '#shell/menu/useMenu.ts'
import { WalletAlertsCard } from '../accounts/accountViews.tsx'
import { accountsTotal } from '../book/walletBook.ts'
import { transactionEntries } from '../transactions/menu.ts'
import { AccountStrip } from './AccountStrip.tsx'
import { TodayTransactions } from './TodayTransactions.tsx'
import { useWalletDay } from './useWalletDay.ts'
import { WalletDesktopDashboard } from './WalletDesktopDashboard.tsx'

/** The home of a wallet agent: what the day earned, what the accounts hold, and the last transactions. */
export function WalletHome({ desktop }: { desktop: boolean }) {
  return desktop ? <WalletDesktopDashboard /> : <WalletPhoneHome />
}

function WalletPhoneHome() {
  const [hidden, setHidden] = useState(false)
  const isPhone = useIsPhone()
  const { quickActions, overview, more } = useShopMenus().tiles
  const alerts = <WalletAlertsCard hidden={hidden} />
  const latest = <TodayTransactions hidden={hidden} />
  const business = <HomeTileGrid title="Business Overview" tiles={overview} columns={3} iconSize={50} />
  return (
    <HomeScaffold
      summary={<WalletSummary hidden={hidden} onToggle={() => setHidden(!hidden)} />}
      day={
        isPhone ? (
          alerts
        ) : (
          <Stack>
            {alerts}
            {latest}
          </Stack>
        )
      }
      quick={<HomeTileGrid title="Quick Actions" tiles={quickActions} columns={4} iconSize={46} />}
      // on a phone the next entry is in reach before those of today
      overview={
        isPhone ? (
          <Stack gap={16}>
            {latest}
            <div>{business}</div>
          </Stack>
        ) : (
          business
        )
      }
      more={<MoreToolsSection tiles={more} />}
    />
  )
}

function WalletSummary({ hidden, onToggle }: { hidden: boolean; onToggle: () => void }) {
  const { book, totals, isLoaded } = useWalletDay()
  const { start } = useToday()
  return (
    <SummaryCard
      title={`Aaj ka Munafa • ${formatDate(start, 'd MMM')}`}
      amount={isLoaded ? <Money amount={totals.profit} hidden={hidden} /> : '…'}
      tone={signTone(totals.profit)}
      subtitle={
        isLoaded && (
          <>
            {totals.count} transactions • <Money amount={totals.amount} hidden={hidden} /> ka kaam
          </>
        )
      }
      tiles={
        <>
          <StatTile label="💵 Cash in hand" value={<Money amount={book.balanceOf(cashId)} hidden={hidden} />} />
          <StatTile
            label="🏦 Kul account balance"
            value={<Money amount={accountsTotal(book)} hidden={hidden} />}
            valueTone="info"
          />
        </>
      }
      extra={<AccountStrip hidden={hidden} />}
      actions={
        <>
          <Button
            kind="primary"
            icon="money_out"
            label="Sale (Bhejna)"
            onPress={() => openEntry(transactionEntries.walletSale)}
          />
          <Button
            kind="primary"
            icon="money_in"
            label="Buy (Lena)"
            onPress={() => openEntry(transactionEntries.walletBuy)}
          />
        </>
      }
      hidden={hidden}
      onToggle={onToggle}
    />
  )
}
