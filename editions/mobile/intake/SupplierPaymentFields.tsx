import { PaymentWay } from '#generalStore/closing/PaymentWay.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { paidNowLabel, type SupplierPayment } from './supplierUdhaar.ts'

type Values = SupplierPayment & { method: string }

interface Props {
  values: Values
  set: (change: Partial<Values>) => void
}

const owned = 'owned'

const choices = [
  { value: owned, label: 'Pehle se hai' },
  { value: 'all', label: 'Poore diye' },
  { value: 'udhaar', label: 'Udhaar' },
  { value: 'part', label: 'Kuch diye' },
]

/** How phones are paid that come from a supplier. None is chosen at first: what nobody has paid would leave the drawer. */
export function SupplierPaymentFields({ values: { isPurchase, payment, paidNow, method }, set }: Props) {
  const choose = (value: string) => set(value === owned ? { isPurchase: false } : { isPurchase: true, payment: value })
  return (
    <>
      <Chips
        label="Payment"
        choices={choices}
        value={isPurchase ? payment : isPurchase === false ? owned : ''}
        onChange={choose}
      />
      {isPurchase && payment === 'part' && (
        <NumberField label={paidNowLabel} value={paidNow} onChange={(paidNow) => set({ paidNow })} />
      )}
      {isPurchase && payment !== 'udhaar' && <PaymentWay value={method} onChange={(method) => set({ method })} />}
    </>
  )
}
