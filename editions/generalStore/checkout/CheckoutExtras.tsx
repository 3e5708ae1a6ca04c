import { amountText } from '#core/formats/numberText.ts'
import { changeCart } from '#core/sales/cart/cart.ts'
import { salesmanNames } from '#core/sales/saleQueries.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Fold } from '#kit/layout/Fold.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { AmountRow } from './AmountRow.tsx'
import { addCharge } from './addCharge.tsx'
import type { Checkout } from './useCheckout.ts'

/** Charges besides the goods, who sold them, and a note for the bill. */
export function CheckoutExtras({ checkout: { typed, set, figures, cart } }: { checkout: Checkout }) {
  const shop = useShopController()
  const { charges } = cart
  const currency = useShop((shop) => shop.prefs.currencySymbol)
  const salesmen = useShop(salesmanNames)
  const present = [
    figures.charges > 0 && `Charges ${currency} ${amountText(figures.charges)}`,
    typed.salesman.trim(),
    typed.remarks.trim() && 'Note',
  ].filter(Boolean)
  return (
    <Fold summary={present.join('  •  ') || 'Mazeed: charges • remarks • salesman'} open={present.length > 0}>
      {charges.map((charge, place) => (
        <AmountRow
          key={place}
          label={charge.n}
          amount={charge}
          onRemove={() => changeCart(shop, { charges: charges.toSpliced(place, 1) })}
        />
      ))}
      <Stack row gap={8}>
        <Button size="small" icon="add" label="Charge" onPress={() => addCharge(shop)} />
        <Stack grow>
          <TextField
            label="Salesman"
            hideLabel
            hint="Salesman"
            icon="staff"
            size="small"
            value={typed.salesman}
            onChange={(salesman) => set({ salesman })}
            offers={salesmen}
          />
        </Stack>
      </Stack>
      <TextField
        label="Remarks"
        hideLabel
        hint="Remarks (bill par chhapega)"
        size="small"
        value={typed.remarks}
        onChange={(remarks) => set({ remarks })}
      />
    </Fold>
  )
}
