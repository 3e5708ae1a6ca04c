import type { Ref } from 'react'
import { isPositive } from '#core/formats/tolerances.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { CustomerField } from '../khata/CustomerField.tsx'
import type { Field } from './CheckoutScreen.tsx'
import type { Checkout } from './useCheckout.ts'

/** The customer field, with the customer's earlier balance. */
export function CheckoutCustomer({ checkout, field }: { checkout: Checkout; field: Ref<Field> }) {
  const { typed, set, figures } = checkout
  const isFull = useShop(traitsOf).hasFullCounter
  const label = isFull ? 'Customer naam / mobile (khali = Walk-in)' : 'Customer (empty = Walk-in)'
  return (
    <CustomerField
      ref={field}
      label={figures.isUdhaar ? 'Customer Name * (Udhaar)' : label}
      value={typed.customer}
      onChange={(customer) => set({ customer })}
      help={isFull && <CustomerNote checkout={checkout} />}
    />
  )
}

function CustomerNote({ checkout: { typed, customer } }: { checkout: Checkout }) {
  if (!customer) return null
  const { balanceToGet: balance } = customer
  const owes = isPositive(balance)
  // when a phone number was typed, show whose it is
  const name = customer.name.trim().toLowerCase() === typed.customer.trim().toLowerCase() ? '' : customer.name
  if (!owes && !isPositive(-balance)) return name || null
  return (
    <>
      {name}
      <Text as="span" size="heading" tone={owes ? 'danger' : 'success'}>
        {owes ? 'Pichla baqi' : 'Advance'}: <Money amount={Math.abs(balance)} />
      </Text>
      {customer.phone && `•   ${customer.phone}`}
    </>
  )
}
