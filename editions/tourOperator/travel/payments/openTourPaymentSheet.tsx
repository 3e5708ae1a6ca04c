import { openPaymentSheet, type PaymentSheet } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { paymentModes } from '../../posting/accounts.ts'

export const payModes = textChoices(paymentModes)

type Sheet<More, Stored> = Omit<PaymentSheet<More, Stored>, 'methods' | 'hasManyMethods'> & {
  /** offered in place of the pay modes; the payment's `method` is then the code of the chosen one */
  accounts?: readonly { code: string; name: string }[]
}

/** Asks for money that the agency receives or pays. Answers what `save` stored, nothing when the user went away. */
export const openTourPaymentSheet = <Stored, More extends object = object>({
  accounts,
  texts,
  ...sheet
}: Sheet<More, Stored>): Promise<Stored | undefined> =>
  openPaymentSheet<Stored, More>({
    width: 560,
    without: ['ref', 'date'],
    methods: accounts?.map(({ code, name }) => ({ value: code, label: `${code} — ${name}` })) ?? payModes,
    hasManyMethods: accounts !== undefined,
    texts: { amount: 'Amount (Rs.)', method: 'Mode', noteHint: 'optional', noAmount: 'Amount likhein.', ...texts },
    ...sheet,
  })
