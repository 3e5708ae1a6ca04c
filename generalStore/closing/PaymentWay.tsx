import { Chips } from '#kit/buttons/Chips.tsx'
import type { FormState } from '#kit/overlays/openForm.tsx'

const ways = [
  { value: 'cash', label: 'Cash (galla)' },
  { value: 'bank', label: 'Bank / JazzCash' },
]

/** The shop gives up what a customer owes. */
const asLoss = { value: 'loss', label: 'Maaf (nuqsan)' }

interface Props {
  value: string
  onChange: (way: string) => void
  mayBeLost?: boolean
}

/** Whether money passes through the drawer. */
export const PaymentWay = ({ mayBeLost, ...field }: Props) => (
  <Chips label="Tareeqa" enter="skip" choices={mayBeLost ? [...ways, asLoss] : ways} {...field} />
)

/** The same in a payment sheet, which asks for nothing else but a note. */
export const khataWay = (mayBeLost = false) => ({
  width: 420,
  methods: [],
  without: ['ref', 'date'] as const,
  more: { method: 'cash' },
  moreFields: ({ values, set }: FormState<{ method: string }>) => (
    <PaymentWay value={values.method} onChange={(method) => set({ method })} mayBeLost={mayBeLost} />
  ),
})
