import { useMemo } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { Customer } from '#core/khata/party.ts'
import { useShop } from '#core/shop/useShop.ts'
import { TextField, type TextFieldProps } from '#kit/fields/TextField.tsx'
import type { Suggestion } from '#kit/suggestions/Suggestion.ts'

/** The customers as suggestions for a field, each with phone number and balance. */
const customerOffers = (customers: readonly Customer[], currency: string): Suggestion[] =>
  customers.map(({ name, phone, balanceToGet }) => ({
    text: name,
    detail: [phone, isPositive(balanceToGet) && `Baqi ${currency} ${amountText(balanceToGet)}`]
      .filter(Boolean)
      .join('  •  '),
    icon: 'user',
  }))

/** A text field for a customer's name that offers the known ones. */
export function CustomerField(props: Omit<TextFieldProps, 'offers'>) {
  const customers = useShop((shop) => shop.customers)
  const currency = useShop((shop) => shop.prefs.currencySymbol)
  const offers = useMemo(() => customerOffers(customers.rows, currency), [customers, currency])
  return <TextField icon="user" clearable opensKhata {...props} offers={offers} />
}
