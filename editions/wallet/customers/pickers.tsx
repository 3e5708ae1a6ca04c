/*
 * Gives the wallet entry form its ways to choose: the customer's bank or wallet, a customer from a
 * searchable sheet, and a strip of regular customers. The sheet first waits for the whole book,
 * while the strip works on the book at hand and stays hidden until its transactions are loaded.
 * Both hand a whole WalletCustomer to their caller and leave it to him to fill the form; only
 * CustomerAccountField writes to the form itself.
 */
import { useMemo } from 'react'
import { dotted, leftToRightMark } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup } from '#kit/buttons/Chips.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { BankLogo } from '#kit/icons/BankLogo.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { hasKeyboard } from '#kit/keyboard/focus.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { pickRecord } from '#kit/pickers/pickRecord.tsx'
import { SearchList } from '#kit/pickers/SearchList.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { bankCatalogue, bankNameFor } from '../accounts/bankCatalogue.ts'
import { walletBook, wholeWalletBook } from '../book/shopWallet.ts'
import type { TxDraft } from '../transactions/txDraft.ts'
import {
  customerLabel,
  customerTexts,
  frequentWalletCustomers,
  mostVisitsFirst,
  owes,
  remainingUdhaar,
  searchCustomers,
  type WalletCustomer,
  walletCustomers,
} from './walletCustomer.ts'

/** The chosen code; "" when the user clears the choice, nothing when he cancels. */
async function pickBankCode(current: string): Promise<string | undefined> {
  // The choice to clear is offered only when a bank is set, as there is nothing to clear
  // otherwise.
  const picked = await pickRecord({
    title: 'Wallet / Bank',
    hint: 'Bank ya wallet dhoondein...',
    records: bankCatalogue,
    recordKey: ({ code }) => code,
    texts: ({ name, code }) => [name, code],
    clear: current ? 'Koi bank nahi' : undefined,
    row: ({ code, name, kind }) => (
      <>
        <BankLogo code={code} size={30} />
        <TwoLineText title={name} sub={kind === 'wallet' ? 'Wallet' : 'Bank'} />
        {code === current && <Glyph name="check" size={18} />}
      </>
    ),
  })
  // pickRecord answers null for a cleared choice and undefined for a cancelled one. null has to be
  // tested first: picked?.code would turn it into undefined, and clearing would look like
  // cancelling.
  return picked === null ? '' : picked?.code
}

/** The customer's own wallet or bank, account number and title. */
export function CustomerAccountField({ form }: { form: FormState<TxDraft> }) {
  // The type decides the question: for "buy" the customer sent the money from this account,
  // otherwise the money went into it.
  const { type, custBank } = form.values
  async function pick() {
    const code = await pickBankCode(custBank)
    // Compares with undefined because "" is a real answer here. A plain truth test would ignore
    // the user who clears the bank.
    if (code !== undefined) form.set({ custBank: code })
  }
  return (
    <Stack gap={8}>
      <Stack row wrap gap={8}>
        <Text size="label">
          {type === 'buy' ? 'Customer ne kis account se bheja' : 'Customer ka account (paise kis mein gaye)'}
        </Text>
        {custBank && <BankLogo code={custBank} size={24} />}
        <Button
          size="small"
          icon="open_list"
          enter="skip"
          label={bankNameFor(custBank) || 'Wallet / Bank'}
          onPress={pick}
        />
      </Stack>
      <Grid columns={[2, 2]}>
        <TextField label="Account no. / IBAN" isPrivate {...bound(form, 'custAcc')} />
        <TextField label="Account title" {...bound(form, 'custTitle')} />
      </Grid>
    </Stack>
  )
}

/**
 * Waits for the whole book, so that customers known only from old transactions can be found too.
 * The sheet then works on this one list; entries made while it is open do not show up in it. Gives
 * undefined when the sheet is closed without a choice.
 */
export async function pickWalletCustomer(shop: ShopController): Promise<WalletCustomer | undefined> {
  // toSorted makes a new array, so the one that walletCustomers returned keeps its order.
  const customers = walletCustomers(await wholeWalletBook(shop)).toSorted(mostVisitsFirst)
  const find = (text: string) => searchCustomers(customers, text, 60)
  return openSheet<WalletCustomer>({
    title: 'Customer chunein',
    width: 520,
    // close serves as onPick, so pressing a customer closes the sheet and makes him its result.
    content: (close) => (
      <SearchList
        hint="Naam, mobile ya CNIC"
        find={find}
        texts={customerTexts}
        foundKey={({ key }) => key}
        onPick={close}
        none={() => 'Koi customer nahi mila'}
        row={(customer) => (
          <>
            <Avatar name={customerLabel(customer)} tone={owes(customer) ? 'warning' : 'kind'} />
            <TwoLineText
              title={customerLabel(customer)}
              sub={dotted(
                customer.name && customer.phone,
                `${customer.count} baar`,
                owes(customer) && `Udhaar ${money(remainingUdhaar(customer))}`,
              )}
            />
          </>
        )}
      />
    ),
  })
}

interface StripProps {
  onPick: (customer: WalletCustomer) => void
  onAll: () => void
  /** the keys that open the list of all */
  suffix: string
}

/** The regular customers, one press each. */
export function FrequentCustomersStrip({ onPick, onAll, suffix }: StripProps) {
  // Follows the book, so the strip is worked out again after a new entry.
  const book = useShop(walletBook)
  // The current time is read only when the book changes, not on each render.
  const regulars = useMemo(() => (book.transactions.loaded ? frequentWalletCustomers(book, Date.now()) : []), [book])
  // Without regular customers the whole strip goes, and the link to all customers with it.
  if (regulars.length === 0) return null
  // The keys are named only where there is a keyboard to press them on: a suffix of F4 would give
  // "Sab customers (F4)", and the bare words on a touch device.
  const all = `Sab customers${suffix && hasKeyboard() ? ` (${suffix})` : ''}`
  // The mark after the label keeps the count behind the name when the name is in a script written
  // from right to left.
  return (
    <Stack gap={4}>
      <SectionTitle caption trailing={<Button kind="link" size="small" enter="skip" label={all} onPress={onAll} />}>
        Aksar aane wale
      </SectionTitle>
      <ChipGroup label="Aksar aane wale">
        {regulars.map((customer) => (
          <Chip
            key={customer.key}
            icon="user"
            enter="skip"
            label={`${customerLabel(customer)}${leftToRightMark}  ×${customer.count}`}
            onPress={() => onPick(customer)}
          />
        ))}
      </ChipGroup>
    </Stack>
  )
}
