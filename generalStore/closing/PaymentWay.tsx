import type { PaymentSheet } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'

const ways = [
  { value: 'cash', label: 'Cash (galla)' },
  { value: 'bank', label: 'Bank / JazzCash' },
]

/** Whether money passes through the drawer. */
export const PaymentWay = (props: { value: string; onChange: (way: string) => void }) => (
  <Chips label="Tareeqa" enter="skip" choices={ways} {...props} />
)

type Way = { method: string }

/** The same in a payment sheet, which asks for nothing else but a note. */
export const khataWay: Pick<PaymentSheet<Way, never>, 'width' | 'methods' | 'without' | 'more' | 'moreFields'> = {
  width: 420,
  methods: [],
  without: ['ref', 'date'],
  more: { method: 'cash' },
  moreFields: ({ values, set }) => <PaymentWay value={values.method} onChange={(method) => set({ method })} />,
}
