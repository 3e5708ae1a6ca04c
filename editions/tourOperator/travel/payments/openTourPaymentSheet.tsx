import { openPaymentSheet, type PaymentSheet } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { accounts } from '../../posting/accounts.ts'
import { accountOf, BankField, payModes } from './WayFields.tsx'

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
    save: (payment) => save({ ...payment, account: accountOf({ mode: payment.method, bank: payment.bank }) }),
  })
