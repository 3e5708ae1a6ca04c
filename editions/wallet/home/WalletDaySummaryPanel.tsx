import { cashId } from '#editions/shared/wallet/walletTx.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { signTone, type Tone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import css from '#shell/desktop/DaySummaryPanel.module.css'
import { LinkToAll } from '#shell/desktop/LinkToAll.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { AccountLogo } from '../accounts/accountViews.tsx'
import { accountEntries } from '../accounts/menu.ts'
import { useWalletDay } from './useWalletDay.ts'

/** What the agent's accounts hold, and how the day adds up. */
export function WalletDaySummaryPanel({ hidden }: { hidden: boolean }) {
  const { book, totals, isLoaded } = useWalletDay()
  const amount = (value: number) => <Money amount={value} hidden={hidden} />
  const openAll = () => openEntry(accountEntries.walletAccounts)
  const day: [label: string, value: number, tone?: Tone][] = [
    ['Charges liye', totals.charges],
    ['Commission', totals.commission],
    ['Kharcha', totals.expenses, totals.expenses > 0 ? 'danger' : undefined],
    ['Udhaar diya', totals.udhaar],
    ['Wasooli', totals.wasooli, 'success'],
    ['Munafa', totals.profit, signTone(totals.profit)],
  ]
  return (
    <aside className={css.panel} aria-label="Accounts aur aaj ka hisaab">
      <Stack row justify="space-between">
        <Text as="h2" size="heading">
          Accounts
        </Text>
        <LinkToAll label="Sab accounts" onPress={openAll} />
      </Stack>
      <KeyValueRow icon="cash_in" label="Cash in hand" value={amount(book.balanceOf(cashId))} onOpen={openAll} />
      {book.accounts.map((account) => {
        const { uid, name, lowAlert } = account
        const balance = book.balanceOf(uid)
        return (
          <KeyValueRow
            key={uid}
            label={
              <Stack row gap={8}>
                <AccountLogo account={account} size={24} />
                {name}
              </Stack>
            }
            tone={balance < Math.max(lowAlert, 0) ? 'danger' : undefined}
            value={amount(balance)}
            onOpen={() => openEntry(accountEntries.walletLedger, { recordId: uid })}
          />
        )
      })}
      <SectionTitle caption>Aaj</SectionTitle>
      {day.map(([label, value, tone]) => (
        <KeyValueRow key={label} label={label} tone={tone} value={isLoaded ? amount(value) : '…'} />
      ))}
    </aside>
  )
}
