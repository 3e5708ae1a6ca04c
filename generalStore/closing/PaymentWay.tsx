import { Chips } from '#kit/buttons/Chips.tsx'

const ways = [
  { value: 'cash', label: 'Cash (galla)' },
  { value: 'bank', label: 'Bank / JazzCash' },
]

/** Whether money passes through the drawer. */
export const PaymentWay = (props: { value: string; onChange: (way: string) => void }) => (
  <Chips label="Tareeqa" enter="skip" choices={ways} {...props} />
)
