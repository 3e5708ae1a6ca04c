/*
 * Fills the home's frame for a wallet shop. WalletHome owns the hidden flag and hands it to the
 * summary and to today's transactions, and the summary passes it on to the account strip, so one
 * eye button governs them together. WalletSummary takes its figures from useWalletDay: the totals
 * give profit, count and amount, and the book gives the balances.
 */
import { useState } from 'react'
import { formatDate } from '../../core/records/formatDate.ts'
import { accountsTotal } from '../../core/records/walletBook.ts'
import { cashId } from '../../core/records/walletTx.ts'
import { Button } from '../../kit/buttons/Button.tsx'
import { openTab } from '../../kit/shells/openTab.ts'
import { Money } from '../../kit/surfaces/Money.tsx'
import { StatTile } from '../../kit/surfaces/StatTile.tsx'
import { homeTiles } from '../menu/homeTiles.ts'
import { AccountStrip } from './AccountStrip.tsx'
import { HomeScaffold } from './HomeScaffold.tsx'
import { HomeTileGrid } from './HomeTileGrid.tsx'
import { MoreToolsSection } from './MoreToolsSection.tsx'
import { SummaryCard } from './SummaryCard.tsx'
import { TodayTransactions } from './TodayTransactions.tsx'
import { useToday } from './useToday.ts'
import { useWalletDay } from './useWalletDay.ts'

/** The home of a wallet agent: what the day earned, what the accounts hold, and the last transactions. */
export function WalletHome() {
  // Not stored, so the amounts are visible again after the home is mounted anew.
  const [hidden, setHidden] = useState(false)
  // The kind is fixed here and not read from the shop, so this home must be shown only for that
  // kind, as HomeTab does.
  const { quickActions, overview, more } = homeTiles('easypaisa')
  return (
    <HomeScaffold
      summary={<WalletSummary hidden={hidden} onToggle={() => setHidden(!hidden)} />}
      day={<TodayTransactions hidden={hidden} />}
      quick={<HomeTileGrid title="Quick Actions" tiles={quickActions} columns={4} iconSize={46} />}
      overview={<HomeTileGrid title="Business Overview" tiles={overview} columns={3} iconSize={50} />}
      more={<MoreToolsSection tiles={more} />}
    />
  )
}

function WalletSummary({ hidden, onToggle }: { hidden: boolean; onToggle: () => void }) {
  const { book, totals } = useWalletDay()
  const { start } = useToday()
  // A profit of 0 counts as success, and only one below it, such as -50, takes the danger tone.
  // The number of transactions is plain text and stays readable while the amounts are hidden.
  return (
    <SummaryCard
      title={`Aaj ka Munafa • ${formatDate(start, 'd MMM')}`}
      amount={<Money amount={totals.profit} hidden={hidden} />}
      tone={totals.profit < 0 ? 'danger' : 'success'}
      subtitle={
        <>
          {totals.count} transactions • <Money amount={totals.amount} hidden={hidden} /> ka kaam
        </>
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
          <Button kind="primary" icon="money_out" label="Sale (Bhejna)" onPress={() => openTab('walletSale')} />
          <Button kind="primary" icon="money_in" label="Buy (Lena)" onPress={() => openTab('walletBuy')} />
        </>
      }
      hidden={hidden}
      onToggle={onToggle}
    />
  )
}
