import { dayKey, dayStart, daysLaterAt } from '#core/formats/dates.ts'
import { exceeds } from '#core/formats/tolerances.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { money } from '#kit/formats/money.ts'
import type { FormState } from '#kit/overlays/openForm.tsx'

const ways = [
  { value: 'cash', label: 'Cash (galla)' },
  { value: 'bank', label: 'Bank / JazzCash' },
]

interface Props {
  value: string
  onChange: (way: string) => void
}

/** Whether money passes through the drawer. */
export const PaymentWay = (field: Props) => <Chips label="Tareeqa" enter="skip" choices={ways} {...field} />

interface DayProps {
  /** the moment of the payment; none for now */
  value?: number
  onChange: (at: number) => void
}

/** The day of a payment. Of an earlier one it is the noon: what was forgotten was paid before that evening's count. */
export const PaymentDay = ({ value, onChange }: DayProps) => (
  <DateField
    label="Tareekh"
    enter="skip"
    value={dayKey(value || Date.now())}
    onChange={(day) => onChange(day === dayKey(Date.now()) ? 0 : daysLaterAt(dayStart(day), 0, 12))}
  />
)

/** Says where money came from that was paid at once. */
export const paidFrom = (way: string, ...amount: string[]): string =>
  (way === 'bank' ? ['Bank se', ...amount, 'diya'] : ['Galle se', ...amount, 'cash diya']).join(' ')

/** The same in a payment sheet, which asks for nothing else but a note. No more goes back than was paid in advance. */
export const khataWay = (balance: number) => ({
  width: 420,
  methods: [],
  without: ['ref', 'date'] as const,
  more: { method: 'cash', date: 0 },
  refuseAmount: (amount: number) =>
    exceeds(-amount, Math.max(-balance, 0)) ? `Sirf ${money(Math.max(-balance, 0))} wapas ho sakte hain` : undefined,
  moreFields: ({ values, set }: FormState<{ method: string; date: number }>) => (
    <>
      <PaymentWay value={values.method} onChange={(method) => set({ method })} />
      <PaymentDay value={values.date} onChange={(date) => set({ date })} />
    </>
  ),
})
