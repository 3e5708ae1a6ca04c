import type { Ref } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { paymentMethods, suggestedCashAmounts } from '#core/sales/billFigures.ts'
import { changeCart } from '#core/sales/cart/cart.ts'
import type { NamedAmount } from '#core/sales/namedAmount.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { WorkPart } from '#kit/counter/WorkColumns.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { typedNumber } from '#kit/formats/typedNumber.ts'
import { hasKeyboard } from '#kit/keyboard/focus.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useUiText } from '../useUiText.ts'
import { AmountRow } from './AmountRow.tsx'
import type { Field } from './CheckoutScreen.tsx'
import type { Checkout } from './useCheckout.ts'

interface Props {
  checkout: Checkout
  cash: Ref<Field>
  onMethod: (method: string) => void
  onConfirm: () => void
}

const icons = { Cash: 'wallet_green', Udhaar: 'due_list', Card: 'card', Online: 'bank' }
const methods = paymentMethods.map((method) => ({ value: method as string, label: method, icon: icons[method] }))

/** How the bill is paid. */
export function CheckoutPayment({ checkout, cash, onMethod, onConfirm }: Props) {
  const currency = useShop((shop) => shop.prefs.currencySymbol)
  const text = useUiText()
  const { typed, set, figures, problem, cart } = checkout
  return (
    <WorkPart label="Payment">
      <Stack gap={4}>
        <Text size="label">Payment Method</Text>
        <Chips
          label="Payment Method"
          form="tile"
          oneLine
          choices={methods}
          value={cart.paymentMethod}
          onChange={onMethod}
        />
      </Stack>
      <Stack gap={8}>
        <NumberField
          ref={cash}
          autoFocus={hasKeyboard()}
          label={figures.isUdhaar ? 'Paid now (advance)' : `${text('cash_received')} (empty = exact)`}
          size="cash"
          prefix={currency}
          value={typed.cash}
          onChange={(cash) => set({ cash })}
          onSubmit={onConfirm}
          error={problem === 'cash' ? 'Raqam sirf number mein likhein' : undefined}
        />
        {!figures.isUdhaar && figures.toPay > 0 && (
          <Chips
            label="Raqam"
            form="amount"
            choices={suggestedCashAmounts(figures.toPay).map((value) => ({ value, label: amountText(value) }))}
            value={typedNumber(typed.cash)}
            onChange={(amount) => set({ cash: String(amount) })}
          />
        )}
      </Stack>
      {checkout.split && <SplitPayments pays={cart.pays} onAdd={checkout.split} />}
    </WorkPart>
  )
}

function SplitPayments({ pays, onAdd }: { pays: readonly NamedAmount[]; onAdd: () => void }) {
  const shop = useShopController()
  return (
    <Card flat space="small">
      <Stack gap={8}>
        <Text size="label">Split payment</Text>
        {pays.map((part, place) => (
          <AmountRow
            key={place}
            icon="bank"
            label={`${part.n} se`}
            amount={part}
            onRemove={() => changeCart(shop, { pays: pays.toSpliced(place, 1) })}
          />
        ))}
        <Stack row>
          <Button
            size="small"
            label={pays.length > 0 ? '+ Aur account' : '+ Kuch EasyPaisa / bank se (split)'}
            onPress={onAdd}
          />
        </Stack>
      </Stack>
    </Card>
  )
}
