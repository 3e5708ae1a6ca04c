/*
 * Takes a payment from the choice of customer to the sent receipt. The sheet's save stores the
 * payment through the database and notes whether a receipt is wanted; once the sheet has closed,
 * takePayment reports the result and sends the paper. While an amount is typed, AllocationPreview
 * shows which open bills it would settle and what then remains.
 */
import { amountText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { inFull, openPaymentSheet } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { sendPaper } from '#editions/shared/papers/paper.tsx'
import type { Choice } from '#kit/buttons/Chips.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { shortDate } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { CustomerField, pickCustomer } from '../khata/customerParts.tsx'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { methodField, payments } from './payment.ts'
import { customerPaymentReceipt, paymentThanksText } from './paymentPapers.ts'
import { methodChoices } from './paymentParts.tsx'

/** Takes a payment on a customer's account. Without a customer it first asks for one. */
export async function takePayment(khata: PrintKhata, customer?: string) {
  // The id is made once, before the sheet opens, so that each save from this sheet names the same
  // document and not a second payment.
  const uid = payments.newId()
  const cust = customer ?? (await pickCustomer(khata))
  if (!cust) return
  // The advance, the quick amounts and the preview below are all worked out from the khata, so the
  // sheet waits until it has loaded.
  await khata.shop.until(() => khata.loaded)
  // The sheet hands back only the payment, so save leaves here which button was used, to be read
  // after closing.
  let sendsReceipt = false
  const payment = await openPaymentSheet({
    title: 'Payment Lein',
    due: -khata.advanceOf(cust),
    back: ['Advance wapas diya', 'Payment li'],
    methods: methodChoices,
    without: ['note'],
    more: { cust, bank: '' },
    texts: { amount: 'Raqam', ref: 'Reference / TID', cashRef: 'Note / ref (optional)', save: 'Save + Raseed bhejein' },
    otherSave: 'Sirf save',
    // The customer can still be changed inside the sheet. For this reason the quick amounts, the
    // preview and save read cust from the form's values and not from the variable above.
    firstFields: ({ values, set }) => (
      <CustomerField khata={khata} owes="Baqi" value={values.cust} onChange={(cust) => set({ cust })} />
    ),
    // Rounding comes first because quickAmounts compares the balance with its fixed amounts by
    // strict equality.
    quickAmounts: ({ cust }) => quickAmounts(roundMoney(khata.balance(cust))),
    moreFields: (form) => form.values.method === 'bank' && <TextField label="Bank ka naam" {...bound(form, 'bank')} />,
    preview: (amount, { cust }) => <AllocationPreview {...{ khata, cust, amount }} />,
    save({ date, cust, amount, method, bank, ref }, isPlainSave) {
      sendsReceipt = !isPlainSave
      // A bank name typed before switching to another method stays in the form, so it is emptied
      // here unless the method is still bank.
      return khata.db.addPayment(
        {
          date,
          cust,
          amount,
          ref,
          method: methodField.read(method),
          bank: method === 'bank' ? bank.trim() : '',
        },
        uid,
      )
    },
  })
  // Without a payment nothing was saved, so there is neither a notice nor a receipt.
  if (!payment) return
  notice('Payment save ho gayi')
  if (sendsReceipt)
    await sendPaper(khata.shop, {
      receipt: customerPaymentReceipt(khata, payment),
      text: paymentThanksText(khata, payment),
    })
}

/**
 * A fixed amount equal to the balance is left to inFull, so it isn't offered twice: 1,000 owed
 * gives 500 and 5,000 beside the full amount. A customer in advance gives inFull 0, not a negative
 * amount.
 */
const quickAmounts = (balance: number): Choice<number>[] => [
  ...[500, 1000, 5000].filter((value) => value !== balance).map((value) => ({ value, label: amountText(value) })),
  ...inFull(Math.max(balance, 0)),
]

interface PreviewProps {
  khata: PrintKhata
  cust: string
  amount: number
}

function AllocationPreview({ khata, cust, amount }: PreviewProps) {
  const balance = khata.balance(cust)
  const steps = khata.allocationPreview(cust, amount)
  // With 3,000 owed, paying 3,500 gives -500, which the box below shows as an advance of 500;
  // paying 1,000 gives 2,000 still owed.
  const rest = balance - amount
  // No steps can mean two things: something is owed but no amount covers it yet, or nothing is
  // owed and the money becomes an advance.
  const none = isDue(balance) ? 'Raqam likhein' : 'Koi baqi bill nahi — ye advance jama ho ga'
  return (
    <Stack gap={8}>
      <SectionTitle caption>Bills mein lagao (purana pehle)</SectionTitle>
      {steps.length === 0 && <Text tone="muted">{none}</Text>}
      {steps.map(({ id, order: bill, amount: open, paid, left }) => (
        <Stack key={id} row gap={8}>
          <IconBadge icon="check" tone="success" size={26} round />
          <TwoLineText
            title={bill ? khata.label(bill) : 'Purana hisaab'}
            sub={dotted(bill && shortDate(bill.date), `baqi ${money(open)}`)}
          />
          <Stack gap={0} align="end">
            <Text size="heading" tone="success">
              <Money amount={paid} />
            </Text>
            <Text size="label">{isDue(left) ? `Baqi ${amountText(left)}` : 'Paid ✓'}</Text>
          </Stack>
        </Stack>
      ))}
      {amount > 0 && (
        <InfoBox>
          {rest >= 0 ? `Is ke baad baqi: ${money(rest)}` : `Advance jama: ${money(-rest)} (agle bill mein lag jaye ga)`}
        </InfoBox>
      )}
    </Stack>
  )
}
