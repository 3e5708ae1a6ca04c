import { BankLogo } from '../../../kit/icons/BankLogo.tsx'
import { KeyValueRow } from '../../../kit/surfaces/KeyValueRow.tsx'
import { Money } from '../../../kit/surfaces/Money.tsx'
import { SectionTitle } from '../../../kit/surfaces/SectionTitle.tsx'
import { Stack } from '../../../kit/surfaces/Stack.tsx'
import { Text } from '../../../kit/surfaces/Text.tsx'
import type { Tone } from '../../../kit/theme/styling.ts'
import css from '../../../shell/desktop/DaySummaryPanel.module.css'
import { LinkToAll } from '../../../shell/desktop/LinkToAll.tsx'
import { openEntry } from '../../../shell/menu/MenuEntry.ts'
import { useRecordOpeners } from '../../../shell/menu/recordScreens.tsx'
import { cashId } from '../../shared/wallet/walletTx.ts'
import { accountEntries } from '../accounts/menu.ts'
import { accountColour } from './accountColour.ts'
import { useWalletDay } from './useWalletDay.ts'

/** What the agent's accounts hold, and how the day adds up. */
export function WalletDaySummaryPanel({ hidden }: { hidden: boolean }) {
  const { book, totals } = useWalletDay()
  const open = useRecordOpeners().walletAccount
  const amount = (value: number) => <Money amount={value} hidden={hidden} />
  const openAll = () => openEntry(accountEntries.walletAccounts)
  const day: [label: string, value: number, tone?: Tone][] = [
    ['Charges liye', totals.charges],
    ['Commission', totals.commission],
    ['Kharcha', totals.expenses, totals.expenses > 0 ? 'danger' : undefined],
    ['Udhaar diya', totals.udhaar],
    ['Wasooli', totals.wasooli, 'success'],
    ['Munafa', totals.profit, 'success'],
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
      {book.accounts.map(({ uid, name, code, color, lowAlert }) => {
        const balance = book.balanceOf(uid)
        return (
          <KeyValueRow
            key={uid}
            label={
              <Stack row gap={8}>
                <BankLogo code={code} size={24} colour={accountColour(color)} />
                {name}
              </Stack>
            }
            tone={balance < Math.max(lowAlert, 0) ? 'danger' : undefined}
            value={amount(balance)}
            onOpen={open ? () => open({ uid }) : openAll}
          />
        )
      })}
      <SectionTitle caption>Aaj</SectionTitle>
      {day.map(([label, value, tone]) => (
        <KeyValueRow key={label} label={label} tone={tone} value={amount(value)} />
      ))}
    </aside>
  )
}
