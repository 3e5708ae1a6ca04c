import { useShopController } from '#core/shop/useShop.ts'
import { openPaymentSheet, type PaymentSheet } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { accounts, cashBankAccounts, paymentModes } from '../../posting/accounts.ts'

export const payModes = textChoices(paymentModes)

type Save<More, Stored> = PaymentSheet<More, Stored>['save']

type Sheet<More, Stored> = Omit<PaymentSheet<More, Stored>, 'methods' | 'hasManyMethods' | 'save'> & {
  /** offered in place of the pay modes; the payment's `method` is then the code of the chosen one */
  accounts?: readonly { code: string; name: string }[]
  /** `account` is where the money lies: the cash, or the bank that was chosen among several */
  save: Save<More & { account: string }, Stored>
}

/** Asks for money that the agency receives or pays. Answers what `save` stored, nothing when the user went away. */
export const openTourPaymentSheet = <Stored, More extends object = object>({
  accounts: offered,
  texts,
  more,
  moreFields,
  save,
  ...sheet
}: Sheet<More, Stored>): Promise<Stored | undefined> =>
  openPaymentSheet<Stored, More & { bank: string }>({
    width: 560,
    without: ['ref', 'date'],
    methods: offered?.map(({ code, name }) => ({ value: code, label: `${code} — ${name}` })) ?? payModes,
    hasManyMethods: offered !== undefined,
    texts: { amount: 'Amount (Rs.)', method: 'Mode', noteHint: 'optional', noAmount: 'Amount likhein.', ...texts },
    ...(sheet as object as Omit<PaymentSheet<More & { bank: string }, Stored>, 'methods' | 'save'>),
    more: { bank: accounts.bank, ...more } as More & { bank: string },
    moreFields: (form) => (
      <>
        {!offered && form.values.method !== 'Cash' && (
          <BankField value={form.values.bank} onChange={(bank) => form.set({ bank } as never)} />
        )}
        {moreFields?.(form as never)}
      </>
    ),
    save: (payment, byOtherButton) =>
      save({ ...payment, account: payment.method === 'Cash' ? accounts.cash : payment.bank }, byOtherButton),
  })

/** Nothing in an agency with a single bank account. */
function BankField({ value, onChange }: { value: string; onChange: (bank: string) => void }) {
  const banks = cashBankAccounts(useShopController()).filter(({ code }) => code !== accounts.cash)
  const choices = banks.map(({ code, name }) => ({ value: code, label: `${code} — ${name}` }))
  return banks.length > 1 && <Dropdown label="Bank Account" {...{ choices, value, onChange }} />
}
