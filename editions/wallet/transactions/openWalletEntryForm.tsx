import { useRef } from 'react'
import { flushSync } from 'react-dom'
import { refuse } from '#core/database/refusal.ts'
import { formatDate } from '#core/formats/dates.ts'
import { dotted } from '#core/formats/texts.ts'
import { exceeds, isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop } from '#core/shop/useShop.ts'
import {
  cashId,
  khataOf,
  labelWalletTxType,
  oldUdhaar,
  type WalletTx,
  walletTxIcon,
  walletTxs,
} from '#editions/shared/wallet/walletTx.ts'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup, Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { showFeedbackAnimation } from '#kit/feedback/showFeedbackAnimation.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { moneyIn, numberFieldText } from '#kit/formats/typedNumber.ts'
import { focusField } from '#kit/keyboard/focus.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { type Doubt, doubted } from '#kit/overlays/doubted.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { AccountChips } from '../accounts/accountViews.tsx'
import { walletBook, wholeWalletBook } from '../book/shopWallet.ts'
import { type WalletBook, walletAccountLabel } from '../book/walletBook.ts'
import type { WalletTxValues } from '../book/walletTxProblem.ts'
import {
  customerByKey,
  customerLabel,
  khataFor,
  owingCustomers,
  remainingUdhaar,
  searchCustomers,
  type WalletCustomer,
} from '../customers/walletCustomer.ts'
import { checkWalletTx, lowBalance, storeWalletTx } from './storeWalletTx.ts'

const helpTexts: Record<string, string> = {
  self: 'Apne hi accounts ke darmiyan paise: JazzCash se bank, bank se cash nikala, cash bank mein jama... Munafa par asar nahi (sirf fee kharcha hai).',
  commission:
    'EasyPaisa / JazzCash ne jo commission di (maslan mahine ki). Ye munafa mein judti hai. Load wali commission har transaction mein khud lag jati hai - usay yahan dobara na likhein.',
  expense: 'Dukaan ka kharcha: kiraya, bijli, chai... Cash in hand aur munafa dono se minus hota hai.',
  wasooli: 'Customer ne udhaar wapas diya. Cash mein ya aap ke kisi account mein.',
  [oldUdhaar]: 'Jo customer ne pehle se dena hai. Galle aur accounts par asar nahi.',
}

const accountLabels: Record<string, string> = {
  self: 'Kahan se (se)',
  commission: 'Commission kahan aayi',
  wasooli: 'Paise kahan aaye',
}

const isOnKhata = (type: string) => type === 'wasooli' || type === oldUdhaar

const categories = ['Chai / Khana', 'Kiraya', 'Bijli', 'Internet / Phone', 'Tankhwah', 'Aana jana', 'Doosra']

type Entry = Record<'khata' | 'amount' | 'fee' | 'customerName' | 'phone' | 'note' | 'from' | 'to' | 'cat', string>

/** The form of an own transfer, a wasooli, old udhaar, a company commission or an expense. */
export async function openWalletEntryForm(
  shop: ShopController,
  type: string,
  { edited, customerKey = '' }: { edited?: WalletTx; customerKey?: string } = {},
): Promise<void> {
  const uid = walletTxs.newId()
  const title = labelWalletTxType(type)
  const customer = customerByKey(walletBook(shop), customerKey)
  const saved = await openForm({
    title: title + (edited ? ' (Edit)' : ''),
    icon: walletTxIcon(type),
    width: 600,
    saveLabel: edited ? 'Update karein' : 'Save',
    values: { ...startOf(walletBook(shop), type, edited), ...(customer && paymentOf(customer)) },
    fields: (form) => <EntryFields type={type} form={form} edited={edited} hasCustomer={!!customer} />,
    save: async (entry) => {
      const book = isOnKhata(type) ? await wholeWalletBook(shop) : walletBook(shop)
      const values = entryValues(book, type, entry, edited)
      checkWalletTx(shop, values, edited)
      const takesMoney = type === 'self' || type === 'expense' || values.amount < 0
      const wrong = await doubted(
        takesMoney && lowBalance(shop, [values.accountId], values, edited),
        type === 'wasooli' && overpayment(book, values, edited),
      )
      if (wrong) return wrong
      await storeWalletTx(shop, uid, values, edited)
    },
  })
  if (!saved) return
  const paid = moneyIn(saved.amount)
  const amount = money(Math.abs(paid))
  notice(`${paid < 0 ? 'Advance wapas' : title} ${edited ? 'update' : 'save'} ho gaya • ${amount}`)
  if (type === 'wasooli' && !edited && paid > 0)
    showFeedbackAnimation({
      kind: 'paymentDone',
      title: 'Udhaar wasool!',
      detail: amount,
      note: saved.customerName,
    })
}

function startOf(book: WalletBook, type: string, edited?: WalletTx): Entry {
  const first = book.accounts.find(({ active }) => active)?.uid ?? ''
  const tx = edited ?? walletTxs.make({ accountId: type === 'self' ? first : '', cat: categories[0] })
  const from = tx.accountId || cashId
  const { amount, cost, customerName, phone, note, cat } = tx
  return {
    ...{ from, customerName, phone, note, cat },
    to: tx.toAccountId || (from === cashId ? first : cashId),
    khata: '',
    amount: numberFieldText(amount),
    fee: numberFieldText(cost),
  }
}

const paymentOf = (customer: WalletCustomer) => ({
  khata: customer.key,
  customerName: customer.name,
  phone: customer.phone,
  amount: numberFieldText(Math.max(remainingUdhaar(customer), 0)),
})

function entryValues(book: WalletBook, type: string, entry: Entry, edited?: WalletTx): WalletTxValues {
  const { createdAt: _, profit: __, ...before } = edited ?? walletTxs.make({ type })
  const values = { ...before, accountId: entry.from, amount: moneyIn(entry.amount), note: entry.note.trim() }
  if (entry.from !== before.accountId) values.accountName = walletAccountLabel(book, entry.from)
  if (type === 'expense') return { ...values, cat: entry.cat }
  if (type === 'self') {
    const toAccountName = entry.to === before.toAccountId ? before.toAccountName : walletAccountLabel(book, entry.to)
    return { ...values, cost: moneyIn(entry.fee), toAccountId: entry.to, toAccountName }
  }
  if (!isOnKhata(type)) return values
  const payer = { customerName: entry.customerName.trim(), phone: entry.phone.trim() }
  const khata = khataFor(book, { ...payer, khata: entry.khata }, edited)
  return {
    ...{ ...values, ...payer, khata },
    ...(type === oldUdhaar && { accountId: '', accountName: '', udhaar: values.amount }),
  }
}

/** What the edited payment has taken off this customer's udhaar. */
const paidBefore = (customer: WalletCustomer, edited?: WalletTx): number =>
  edited?.type === 'wasooli' && khataOf(edited) === customer.key ? edited.amount : 0

/** What the customer owes, as if the edited payment had not been made; below 0 his advance. */
const dueBefore = (customer: WalletCustomer, edited?: WalletTx): number =>
  remainingUdhaar(customer) + paidBefore(customer, edited)

/** What can go back to him. What once did stays correct, whatever he has taken since. */
const advanceBefore = (customer: WalletCustomer, edited?: WalletTx): number =>
  Math.max(-dueBefore(customer, edited), -paidBefore(customer, edited), 0)

function overpayment(book: WalletBook, values: WalletTxValues, edited?: WalletTx): Doubt | undefined {
  const customer = customerByKey(book, khataOf(values))
  const due = customer ? Math.max(dueBefore(customer, edited), 0) : 0
  const advance = customer ? advanceBefore(customer, edited) : 0
  if (exceeds(-values.amount, advance)) refuse(`Sirf ${money(advance)} wapas ho sakte hain`)
  if (!customer || !isDue(values.amount - due)) return undefined
  return {
    title: 'Udhaar se zyada?',
    text: `${customerLabel(customer)} ka baqi udhaar ${money(due)} hai, aap ${money(values.amount)} likh rahe hain. Phir bhi save karein?`,
    yes: 'Save',
  }
}

const dueText = (due: number) =>
  due < 0 ? `Is customer ka advance: ${money(-due)}` : `Is customer ka baqi udhaar: ${money(due)}`

/** Who pays, once all transactions are read. */
const payerIn = (book: WalletBook, entry: Entry, edited?: WalletTx) =>
  book.transactions.loaded
    ? customerByKey(book, khataOf({ ...entry, khata: khataFor(book, entry, edited) }))
    : undefined

interface FieldsProps {
  type: string
  form: FormState<Entry>
  edited?: WalletTx
}

function EntryFields({ type, form, edited, hasCustomer }: FieldsProps & { hasCustomer: boolean }) {
  const { values, set } = form
  const payer = useShop((shop) => type === 'wasooli' && payerIn(walletBook(shop), values, edited))
  const mayGoBack = payer && isDue(advanceBefore(payer, edited))
  const amountField = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  const pickDebtor = (customer: WalletCustomer) => {
    // the amount must stand in its field before it can be selected there
    flushSync(() => set(paymentOf(customer)))
    focusField(amountField.current)
  }
  return (
    <>
      <Text size="label">{helpTexts[type]}</Text>
      {isOnKhata(type) && <DebtorFields type={type} form={form} edited={edited} onPick={pickDebtor} />}
      <NumberField
        label={mayGoBack ? 'Raqam (minus = advance wapas diya)' : 'Raqam'}
        size="cash"
        ref={amountField}
        autoFocus={hasCustomer}
        allowNegative={mayGoBack}
        {...bound(form, 'amount')}
      />
      {type === 'expense' && (
        <Stack gap={4}>
          <Text size="label">Kis cheez ka</Text>
          <Chips
            label="Kis cheez ka"
            choices={textChoices(categories)}
            value={values.cat}
            onChange={(cat) => set({ cat })}
          />
        </Stack>
      )}
      {type !== oldUdhaar && (
        <AccountChips
          withCash
          label={accountLabels[type] ?? 'Kahan se diya'}
          edited={edited}
          value={values.from}
          onChange={(from) => set({ from, to: from === values.to ? '' : values.to })}
        />
      )}
      {type === 'self' && (
        <>
          <AccountChips
            withCash
            label="Kahan gaye (mein)"
            without={values.from}
            edited={edited}
            value={values.to}
            onChange={(to) => set({ to })}
          />
          <NumberField label="Fee / kharcha (agar laga)" hint="0" {...bound(form, 'fee')} />
        </>
      )}
      <TextField
        label="Note (optional)"
        hint={type === 'commission' ? `${formatDate(Date.now(), 'MMMM')} ki commission` : 'Koi baat'}
        {...bound(form, 'note')}
      />
    </>
  )
}

function DebtorFields({ type, form, edited, onPick }: FieldsProps & { onPick: (customer: WalletCustomer) => void }) {
  const book = useShop(walletBook)
  const { values, set } = form
  const found = payerIn(book, values, edited)
  const typed = values.khata ? '' : values.customerName || values.phone
  const isAsked = type === 'wasooli' && !edited && book.transactions.loaded
  const debtors = isAsked ? searchCustomers(owingCustomers(book), typed, 12) : []
  return (
    <>
      {debtors.length > 0 && (
        <ChipGroup label="Kis ka udhaar">
          {debtors.map((customer) => (
            <Chip
              key={customer.key}
              label={dotted(customerLabel(customer), money(remainingUdhaar(customer)))}
              selected={customer === found}
              enter="skip"
              onPress={() => onPick(customer)}
            />
          ))}
        </ChipGroup>
      )}
      <Grid columns={[2, 2]}>
        <TextField
          label="Customer ka naam"
          hint="Ali Raza"
          value={values.customerName}
          onChange={(customerName) => set({ customerName, khata: '' })}
        />
        <TextField
          label="Mobile"
          hint="03xx-xxxxxxx"
          keys="tel"
          isPrivate
          value={values.phone}
          onChange={(phone) => set({ phone, khata: '' })}
        />
      </Grid>
      {found && <InfoBox tone="warning">{dueText(dueBefore(found, edited))}</InfoBox>}
    </>
  )
}
