import { useMemo, useState } from 'react'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { reportPeriods } from '#editions/shared/reports/PeriodBar.tsx'
import { labelWalletTxType, type WalletTx, walletTxKinds } from '#editions/shared/wallet/walletTx.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { walletBook } from '../book/shopWallet.ts'
import { isLoadedSince, transactionsBetween } from '../book/walletBook.ts'
import { summarizeWalletTx } from '../book/walletTotals.ts'
import { transactionEntries } from './menu.ts'
import { openWalletTxActions } from './openWalletTxActions.tsx'
import { WalletTxRow } from './WalletTxRow.tsx'

const kinds: ListFilter<WalletTx> = {
  label: 'Qisam',
  form: 'dropdown',
  choices: [
    { value: 'all', label: 'Sab qisam' },
    { value: 'udhaar', label: 'Udhaar wali', keeps: (tx) => tx.udhaar > 0 },
    ...walletTxKinds.map((value) => ({
      value,
      label: labelWalletTxType(value),
      keeps: (tx: WalletTx) => tx.type === value,
    })),
  ],
}

export function WalletTxListScreen() {
  const shop = useShopController()
  const book = useShop(walletBook)
  const today = useToday()
  // Only the rows from the period's start on are handed to the list, so that a search of today does not walk five years.
  const [from, setFrom] = useState(today.start)
  // biome-ignore lint/correctness/useExhaustiveDependencies: at midnight the list must be searched again
  const rows = useMemo(
    () => transactionsBetween(book, { start: from, end: Number.POSITIVE_INFINITY }),
    [book, from, today],
  )
  return (
    <ListPage
      title="Transactions"
      rows={rows}
      version={rows}
      loadingOlder={!isLoadedSince(book, from)}
      rowKey={({ uid }) => uid}
      row={(tx) => <WalletTxRow tx={tx} dated />}
      onOpen={({ uid }) => openWalletTxActions(shop, uid)}
      search={{
        hint: 'Search: naam, mobile, TID, raqam',
        texts: (tx) => [
          tx.customerName,
          tx.phone,
          tx.tid,
          tx.cnic,
          tx.custAcc,
          [String(tx.amount), tx.accountName, tx.cat, tx.note],
        ],
      }}
      period={{ dateOf: ({ createdAt }) => createdAt, choices: reportPeriods, onChange: ({ start }) => setFrom(start) }}
      filters={[kinds]}
      figures={(found) => {
        const { count, amount, profit } = summarizeWalletTx(found)
        return (
          <Grid columns={[3, 3]} gap={8}>
            <StatTile label="Transactions" value={count} />
            <StatTile label="Kul kaam" value={<Money amount={amount} />} />
            <StatTile label="Munafa" valueTone={signTone(profit)} value={<Money amount={profit} />} />
          </Grid>
        )
      }}
      add={{ label: 'Nayi Entry', icon: 'add', run: () => openEntry(transactionEntries.walletSale) }}
      empty={{ icon: 'transactions', title: 'Is muddat mein koi transaction nahi' }}
    />
  )
}
