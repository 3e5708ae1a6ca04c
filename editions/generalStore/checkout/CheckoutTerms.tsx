import type { Ref } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { onePaisa } from '#core/formats/tolerances.ts'
import { roundOff } from '#core/sales/billFigures.ts'
import { cartOfferDiscount } from '#core/sales/cart/cartFigures.ts'
import { settingsOf, traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { WorkPart } from '#kit/counter/WorkColumns.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { numberFieldText } from '#kit/formats/typedNumber.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useUiText } from '../useUiText.ts'
import { CheckoutCustomer } from './CheckoutCustomer.tsx'
import { CheckoutExtras } from './CheckoutExtras.tsx'
import type { Field } from './CheckoutScreen.tsx'
import { CreditNoteRow } from './CreditNoteRow.tsx'
import type { Checkout } from './useCheckout.ts'

interface Props {
  checkout: Checkout
  discount: Ref<Field>
  customer: Ref<Field>
}

/** Subtotal, discount, customer and extra charges. */
export function CheckoutTerms({ checkout, discount, customer }: Props) {
  const text = useUiText()
  const isFull = useShop(traitsOf).hasFullCounter
  const hasExtras = useShop(settingsOf).extras
  const { hasReturnPolicy } = useShop(traitsOf)
  return (
    <WorkPart label={text('subtotal')}>
      <Stack row justify="space-between">
        <Text tone="muted">{text('subtotal')}</Text>
        <Text size="title">
          <Money amount={checkout.figures.subtotal} decimals={2} />
        </Text>
      </Stack>
      <Stack gap={8}>
        <DiscountField checkout={checkout} field={discount} />
        {isFull && <DiscountOffers checkout={checkout} />}
        {hasReturnPolicy && <CreditNoteRow checkout={checkout} />}
      </Stack>
      <CheckoutCustomer checkout={checkout} field={customer} />
      {hasExtras && <CheckoutExtras checkout={checkout} />}
    </WorkPart>
  )
}

function DiscountField({ checkout, field }: { checkout: Checkout; field: Ref<Field> }) {
  const { typed, set, figures, problem } = checkout
  const label = useUiText()('discount')
  const currency = useShop((shop) => shop.prefs.currencySymbol)
  const units = [
    { value: false, label: currency },
    { value: true, label: '%' },
  ]
  const shown = typed.rounds ? undefined : typed.discount
  const given = typed.percent && figures.discount > 0 ? ` = ${amountText(figures.discount, 2)}` : ''
  return (
    <Stack row align="flex-end" gap={8}>
      <Stack grow>
        <NumberField
          ref={field}
          label={typed.percent ? `${label} (%)${given}` : label}
          icon="discount"
          value={shown ?? numberFieldText(figures.discount)}
          onChange={(discount) => set({ discount, rounds: false })}
          error={problem === 'discount' ? 'Discount bill se zyada nahi ho sakta' : undefined}
        />
      </Stack>
      <Segmented
        tall
        label={label}
        choices={units}
        value={typed.percent}
        onChange={(percent) => set({ percent, discount: typed.discount ?? '', rounds: false })}
      />
    </Stack>
  )
}

/** Buttons that apply a running offer or round the total down. */
function DiscountOffers({ checkout: { typed, set, figures } }: { checkout: Checkout }) {
  const offer = cartOfferDiscount(useShopController())
  const isTaken = figures.discount > offer.discount - onePaisa
  const odd = typed.percent ? 0 : roundOff(figures.afterDiscount)
  return (
    <>
      {offer.discount > 0 && (
        <InfoBox
          tone="success"
          icon="discount"
          action={
            !isTaken && (
              <Button
                size="small"
                kind="send"
                label="Lagayein"
                onPress={() => set({ discount: undefined, percent: false, rounds: false })}
              />
            )
          }
        >
          {offer.titles.join(', ') || 'Sale/Offer'}: <Money amount={offer.discount} decimals={2} /> discount
        </InfoBox>
      )}
      {odd >= onePaisa && (
        <Stack row>
          <Button
            size="small"
            icon="minus"
            label={`Gol karein (- ${amountText(odd, 2)})`}
            onPress={() => set({ rounds: true })}
          />
        </Stack>
      )}
    </>
  )
}
