/*
 * Draws accounts wherever they are chosen, listed or warned about. Each part reads the book itself
 * through `useShop`, so callers pass only what differs, such as the chosen id or where the
 * balances come from. Cash has no account record, so the chips and the balance list add it by its
 * own id, and the warning card checks it apart from the accounts.
 */
import { useShop } from '#core/shop/useShop.ts'
import { cashId, type WalletTx } from '#editions/shared/wallet/walletTx.ts'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup } from '#kit/buttons/Chips.tsx'
import { maskAmount, money } from '#kit/formats/money.ts'
import { BankLogo } from '#kit/icons/BankLogo.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { walletBook } from '../book/shopWallet.ts'
import { balanceWithout, lowBalanceAccounts } from '../book/walletBook.ts'
import { accountEntries } from './menu.ts'
import { accountColour, type WalletAccount } from './walletAccount.ts'

export const AccountLogo = ({ account, size }: { account: WalletAccount; size: number }) => (
  <BankLogo code={account.code} size={size} colour={accountColour(account.color)} />
)

interface ChipsProps {
  label: string
  value: string
  onChange: (id: string) => void
  /** the cash in hand can be chosen too */
  withCash?: boolean
  /** also those that are no longer used */
  withInactive?: boolean
  /**
   * The id that gets no chip, be it an account or the cash.
   */
  without?: string
  /** balances are shown without it */
  edited?: WalletTx
}

/** A long one would cut the balance off on a phone, and 1,234,567 would read as 1,234. */
const chipName = (name: string) => name.replace(/^(.{18}).{3,}$/, '$1…')

/** The shop's accounts with their balances, one of them chosen. */
export function AccountChips({ label, value, onChange, withCash, withInactive, without, edited }: ChipsProps) {
  const book = useShop(walletBook)
  // Gives false for the id in `without`, which React draws as nothing. A name of 21 characters or
  // more is cut to its first 18 and an ellipsis; one of 20 stays whole.
  const chip = (id: string, name: string, account?: WalletAccount) =>
    id !== without && (
      <Chip
        key={id}
        selected={id === value}
        onPress={() => onChange(id)}
        label={
          <Stack row gap={8}>
            {account ? <AccountLogo account={account} size={22} /> : <BankLogo code={cashId} size={22} />}
            {`${chipName(name)} • ${money(balanceWithout(book, id, edited?.uid))}`}
          </Stack>
        }
      />
    )
  // An entry being edited may stand in an account that the book no longer finds. No chip would
  // then show what is chosen, so one is made from the name stored with the entry.
  const isGone = edited && value !== cashId && !book.accountById(value)
  // An entry can carry two accounts, so the value tells which name belongs here: if it equals
  // `accountId` the first is used, otherwise the receiving side's.
  const goneName = isGone && (value === edited.accountId ? edited.accountName : edited.toAccountName)
  // An account no longer in use is still offered while it is the chosen one; otherwise the
  // selection would vanish from the group. Pressing the chip of a missing account gives back the
  // value it already had.
  return (
    <Stack gap={4}>
      <Text size="label">{label}</Text>
      <ChipGroup label={label}>
        {withCash && chip(cashId, 'Cash')}
        {book.accounts
          .filter(({ active, uid }) => active || withInactive || uid === value)
          .map((account) => chip(account.uid, account.name, account))}
        {goneName && <Chip selected label={goneName} onPress={() => onChange(value)} />}
      </ChipGroup>
    </Stack>
  )
}

interface BalancesProps {
  title: string
  /** those of today unless given */
  accounts?: readonly WalletAccount[]
  /**
   * Supplied by the caller, so the list can show other balances than the book's present ones. It
   * is asked for the cash id too.
   */
  balanceOf: (id: string) => number
  /**
   * When left out, the rows get no handler at all.
   */
  onOpen?: (id: string) => void
}

/** Every account and the cash in hand with a balance each. */
export function AccountBalances({ title, accounts, balanceOf, onOpen }: BalancesProps) {
  const book = useShop(walletBook)
  // Without an account the row is the cash, which takes its logo from the cash id.
  const row = (id: string, name: string, account?: WalletAccount) => (
    <KeyValueRow
      key={id}
      label={
        <Stack row gap={8}>
          {account ? <AccountLogo account={account} size={30} /> : <BankLogo code={cashId} size={30} />}
          {name}
        </Stack>
      }
      value={<Money amount={balanceOf(id)} />}
      onOpen={onOpen && (() => onOpen(id))}
    />
  )
  return (
    <SectionCard title={title}>
      <Stack gap={4}>
        {(accounts ?? book.accounts).map((account) => row(account.uid, account.name, account))}
        {row(cashId, 'Cash in hand')}
      </Stack>
    </SectionCard>
  )
}

/** Accounts under their alert, and a drawer below zero; nothing when all is well. */
export function WalletAlertsCard({ hidden }: { hidden: boolean }) {
  const book = useShop(walletBook)
  const cash = book.balanceOf(cashId)
  // Hiding covers the balances only; the alert figure goes through `money` and stays readable.
  // `map` gives a new array, so the cash line can be pushed onto it.
  const lines = lowBalanceAccounts(book).map(
    ({ uid, name, lowAlert }) => `${name}: ${maskAmount(book.balanceOf(uid), !hidden)} (alert ${money(lowAlert)})`,
  )
  // The drawer has no alert of its own and is reported only below zero; exactly 0 gives no line.
  if (cash < 0) lines.push(`Galle ka cash minus: ${maskAmount(cash, !hidden)}`)
  // Callers can place the card without checking first whether there is anything to warn about.
  if (lines.length === 0) return null
  return (
    <Card tone="danger" space="small" onOpen={() => openEntry(accountEntries.walletAccounts)}>
      <Text size="heading">Balance kam hai</Text>
      {lines.map((line) => (
        <Text key={line}>{line}</Text>
      ))}
    </Card>
  )
}
