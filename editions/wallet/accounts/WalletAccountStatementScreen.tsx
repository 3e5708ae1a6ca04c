/*
 * Shows how one account or the cash in hand moved in a chosen period, and sends the same figures
 * out as paper. The chosen id and the period are local state, and both feed one memoised
 * statement. The tiles, the table and the receipt are all drawn from that statement, so they agree
 * with each other. Until the book is loaded back to the start of the period, a loading page stands
 * in for the ledger.
 */
import { useMemo, useState } from 'react'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { sendPaper } from '#editions/shared/papers/paper.tsx'
import { PeriodBar, reportPeriods, usePeriod } from '#editions/shared/reports/PeriodBar.tsx'
import { cashId } from '#editions/shared/wallet/walletTx.ts'
import { LedgerTable } from '#kit/data/LedgerTable.tsx'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { openPage } from '#kit/frame/openPage.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openTabAs } from '#kit/shells/openTab.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { walletBook } from '../book/shopWallet.ts'
import { isLoadedSince, walletAccountLabel } from '../book/walletBook.ts'
import { openWalletTxActions } from '../transactions/openWalletTxActions.tsx'
import { accountStatement, walletLedgerReceipt } from './accountStatement.ts'
import { AccountChips } from './accountViews.tsx'
import { accountEntries } from './menu.ts'
import { WalletAccountForm } from './WalletAccountForm.tsx'

/**
 * Filtered once when the module loads, so each render hands `usePeriod` the same array.
 */
const periods = reportPeriods.filter(({ value }) => value !== 'yesterday')

/** The ledger of one account or of the cash in hand, with the balance after each row. */
export function WalletAccountStatementScreen({ recordId }: EntryProps) {
  const shop = useShopController()
  const book = useShop(walletBook)
  const [chosen, choose] = useState(recordId)
  // Cash is kept as chosen. Any other id must be found in the book; failing that the first account
  // is taken, and cash when there are no accounts. With accounts a and b, a `recordId` the book
  // does not find, or none at all, shows a.
  const id = chosen === cashId ? cashId : ((book.accountById(chosen ?? '') ?? book.accounts[0])?.uid ?? cashId)
  const period = usePeriod('month', periods)
  // Reckoned from a partly loaded book, the statement would miss rows and its opening balance
  // would be wrong.
  const isLoaded = isLoadedSince(book, period.start)
  // Stands before the early return because hooks must run in the same order on each render.
  const statement = useMemo(
    () => (isLoaded ? accountStatement(book, id, period) : undefined),
    [isLoaded, book, id, period],
  )
  if (!statement) return <LoadingPage title="Ledger" />

  const account = book.accountById(id)
  // A function, so the receipt is built when the button is pressed and not on each render.
  const paper = () => ({ receipt: walletLedgerReceipt(shop, statement, walletAccountLabel(book, id), period.name) })
  const actions: PageAction[] = [{ label: 'Share / Print', icon: 'share', run: () => sendPaper(shop, paper()) }]
  // Editing is offered only when the book finds an account under this id.
  if (account)
    actions.push({
      label: 'Account edit',
      icon: 'edit',
      run: () => void openPage(<WalletAccountForm edited={account} />),
    })
  return (
    <Page title="Ledger" subtitle={`${walletAccountLabel(book, id)} • ${period.name}`} actions={actions}>
      <Stack>
        <AccountChips label="Account" value={id} onChange={choose} withCash withInactive />
        <PeriodBar period={period} />
        <Grid gap={8}>
          <StatTile label="Shuru ka balance" value={<Money amount={statement.opening} />} />
          <StatTile label="Aaya (+)" valueTone="success" value={<Money amount={statement.debit} />} />
          <StatTile label="Gaya (-)" valueTone="danger" value={<Money amount={statement.credit} />} />
          <StatTile label="Aakhri balance" valueTone="info" value={<Money amount={statement.closing} />} />
        </Grid>
        <Card space="none">
          <LedgerTable
            rows={statement.rows}
            debit="Aaya (+)"
            credit="Gaya (-)"
            sideTones={{ debit: 'success', credit: 'danger' }}
            balanceTone={(balance) => (balance < 0 ? 'danger' : 'info')}
            empty="Is muddat mein koi entry nahi"
            onOpen={({ key }) => openWalletTxActions(shop, key)}
          />
        </Card>
      </Stack>
    </Page>
  )
}

/** Opens an account's ledger over the page in use. */
export const openStatement = (id: string): void =>
  void openTabAs(accountEntries.walletLedger.id, () => void openPage(<WalletAccountStatementScreen recordId={id} />))
