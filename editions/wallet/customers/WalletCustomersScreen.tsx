/*
 * Lists the wallet customers with what each one owes or has in advance, and opens a customer's
 * page on a press. One component serves both menu entries: start sets the first filter, and the
 * user can change it afterwards. The rows are worked out from the book again whenever the book or
 * the filter changes.
 */
import { useMemo, useState } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { oldUdhaar } from '#editions/shared/wallet/walletTx.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { walletBook } from '../book/shopWallet.ts'
import { transactionEntries } from '../transactions/menu.ts'
import { openWalletEntryForm } from '../transactions/openWalletEntryForm.tsx'
import { openWalletCustomer } from './WalletCustomerScreen.tsx'
import {
  customerLabel,
  customerTexts,
  hasAdvance,
  owes,
  owingCustomers,
  remainingUdhaar,
  udhaarReceivable,
  type WalletCustomer,
  walletCustomers,
} from './walletCustomer.ts'

/**
 * Differs from the list of all customers only in the filter it starts with.
 */
export const WalletUdhaarScreen = () => <WalletCustomersScreen start="udhaar" />

/**
 * The value "udhaar" is what the screen compares with; another value shows all customers.
 */
const views = [
  { value: 'all', label: 'Sab customers' },
  { value: 'udhaar', label: 'Sirf udhaar wale' },
]

/** The customers met in the transactions, or only those who owe. */
export function WalletCustomersScreen({ start = 'all' }: { start?: string }) {
  const shop = useShopController()
  const book = useShop(walletBook)
  // start counts only on the first render, as useState ignores it later.
  const [view, setView] = useState(start)
  const isUdhaar = view === 'udhaar'
  // Gives undefined, not an empty list, until the transactions are read, which keeps "not known
  // yet" apart from "no customers".
  const customers = useMemo(() => {
    if (book.transactions.loaded) return isUdhaar ? owingCustomers(book) : walletCustomers(book)
  }, [book, isUdhaar])
  // The subtitle gives the udhaar of the whole book, so it stays the same when the filter changes.
  return (
    <ListPage
      title={isUdhaar ? 'Udhaar (khata)' : 'Customers'}
      subtitle={() => `Kul udhaar: ${money(udhaarReceivable(book))}`}
      rows={customers}
      version={customers}
      rowKey={({ key }) => key}
      row={(customer) => <CustomerRow customer={customer} />}
      onOpen={({ key }) => openWalletCustomer(key)}
      search={{ hint: 'Search: naam, mobile ya CNIC', texts: customerTexts }}
      filters={[{ label: 'Customers', choices: views, value: view, onChange: setView }]}
      actions={() => [{ label: oldUdhaar, icon: 'add', run: () => openWalletEntryForm(shop, oldUdhaar) }]}
      add={{ label: 'Wasooli', icon: 'recovery', run: () => openEntry(transactionEntries.walletRecovery) }}
      empty={{
        icon: 'customers',
        title: isUdhaar ? 'Kisi ka udhaar nahi' : 'Abhi koi customer nahi',
        text: 'Transaction mein customer ka mobile / naam likhein - yahan khud aa jayega.',
      }}
    />
  )
}

/**
 * The right side has three cases: a debt in the warning tone, an advance in the success tone with
 * a word saying so, and only an arrow when nothing is open. Both amounts are shown without sign,
 * so the word and the tone tell them apart.
 */
function CustomerRow({ customer }: { customer: WalletCustomer }) {
  const { name, phone, count, at } = customer
  return (
    <>
      <Avatar name={customerLabel(customer)} tone={owes(customer) ? 'warning' : 'kind'} />
      <TwoLineText
        wrapsSub
        title={customerLabel(customer)}
        sub={dotted(name && phone, `${count} transactions`, `Aakhri ${dateText(at)}`)}
      />
      {owes(customer) || hasAdvance(customer) ? (
        <Text size="lineTotal" tone={owes(customer) ? 'warning' : 'success'}>
          <Money amount={Math.abs(remainingUdhaar(customer))} />
          {hasAdvance(customer) && <Text size="label">advance</Text>}
        </Text>
      ) : (
        <Glyph name="chevron" size={16} />
      )}
    </>
  )
}
