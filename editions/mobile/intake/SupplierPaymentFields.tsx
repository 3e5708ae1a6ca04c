import { PaymentWay } from '#editions/generalStore/closing/PaymentWay.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { paidNowLabel, type SupplierPayment } from './supplierUdhaar.ts'

type Values = SupplierPayment & { method: string }

interface Props {
  values: Values
  set: (change: Partial<Values>) => void
}

const choices = [
  { value: 'all', label: 'Poore diye' },
  { value: 'udhaar', label: 'Udhaar' },
  { value: 'part', label: 'Kuch diye' },
  { value: 'owned', label: 'Pehle se hai' },
]

/** How phones are paid that come from a supplier. */
export function SupplierPaymentFields({ values: { payment, paidNow, method }, set }: Props) {
  return (
    <>
      <Chips label="Payment" choices={choices} value={payment} onChange={(payment) => set({ payment })} />
      {payment === 'part' && (
        <NumberField label={paidNowLabel} value={paidNow} onChange={(paidNow) => set({ paidNow })} />
      )}
      {(payment === 'all' || payment === 'part') && (
        <PaymentWay value={method} onChange={(method) => set({ method })} />
      )}
    </>
  )
}
