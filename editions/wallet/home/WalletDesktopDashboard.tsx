import { useState } from 'react'
import { cashId } from '#editions/shared/wallet/walletTx.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { DashboardFrame } from '#shell/desktop/DashboardFrame.tsx'
import { useMenu } from '#shell/menu/useMenu.ts'
import { accountEntries } from '../accounts/menu.ts'
import { customerEntries } from '../customers/menu.ts'
import { owingCount, udhaarReceivable } from '../customers/walletCustomer.ts'
import { reportEntries } from '../reports/menu.ts'
import { transactionEntries } from '../transactions/menu.ts'
import { TodayWalletTxTable } from './TodayWalletTxTable.tsx'
import { useWalletDay } from './useWalletDay.ts'
import { WalletDaySummaryPanel } from './WalletDaySummaryPanel.tsx'

const sections = [
  { title: 'Customer ka kaam', count: 5 },
  { title: 'Apna balance', count: 4 },
  { title: 'Hisaab', count: 3 },
]

/** The day of a wallet agent on one screen. */
export function WalletDesktopDashboard() {
  const [hidden, setHidden] = useState(false)
  return (
    <DashboardFrame
      title="Aaj ka din"
      lead={<Text tone="muted">EasyPaisa Shop</Text>}
      sections={sections}
      hidden={hidden}
      onToggle={() => setHidden(!hidden)}
      figures={<WalletKpis hidden={hidden} />}
    >
      <TodayWalletTxTable hidden={hidden} />
      <WalletDaySummaryPanel hidden={hidden} />
    </DashboardFrame>
  )
}

function WalletKpis({ hidden }: { hidden: boolean }) {
  const { opener } = useMenu()
  const { book, totals, isLoaded } = useWalletDay()
  const amount = (value: number) => <Money amount={value} hidden={hidden} />
  const ofToday = (value: number) => (isLoaded ? amount(value) : '…')
  return (
    <>
      <StatTile
        form="kpi"
        icon="transactions"
        label="Aaj ki transactions"
        value={isLoaded ? totals.count : '…'}
        sub={ofToday(totals.amount)}
        onOpen={opener(transactionEntries.walletTransactions)}
      />
      <StatTile
        form="kpi"
        icon="profit"
        label="Aaj ka munafa"
        value={ofToday(totals.profit)}
        sub={<>charges {ofToday(totals.charges)}</>}
        onOpen={opener(reportEntries.walletProfit, { sub: 'today' })}
      />
      <StatTile
        form="kpi"
        icon="cash_in"
        label="Cash in hand"
        value={amount(book.balanceOf(cashId))}
        sub={`${book.accounts.length} accounts`}
        onOpen={opener(accountEntries.walletAccounts)}
      />
      <StatTile
        form="kpi"
        icon="recovery"
        label="Udhaar lena"
        value={amount(udhaarReceivable(book))}
        sub={`${owingCount(book)} customers`}
        onOpen={opener(customerEntries.walletUdhaar)}
      />
    </>
  )
}
