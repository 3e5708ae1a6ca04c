import { useMemo } from 'react'
import { useShop } from '../../core/shop/useShop.ts'
import { TextField, type TextFieldProps } from '../../kit/fields/TextField.tsx'
import { customerOffers } from './customerOffers.ts'

/** A text field for a customer's name that offers the known ones. */
export function CustomerField(props: Omit<TextFieldProps, 'offers'>) {
  const customers = useShop((shop) => shop.customers)
  const currency = useShop((shop) => shop.prefs.currencySymbol)
  const offers = useMemo(() => customerOffers(customers.rows, currency), [customers, currency])
  return <TextField icon="user" clearable {...props} offers={offers} />
}
