import { changeCart } from '#core/sales/cart/cart.ts'
import { creditNotes } from '#core/sales/returns/creditNote.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { pickCreditNote } from './pickCreditNote.tsx'
import type { Checkout } from './useCheckout.ts'

/** Spends a credit note on the bill, or takes it off again. */
export function CreditNoteRow({ checkout: { figures, typed } }: { checkout: Checkout }) {
  const shop = useShopController()
  const note = useShop((shop) => shop.docs.get(creditNotes, shop.cart.creditNote))
  if (note) {
    const remove = () => changeCart(shop, { creditNote: '' })
    return (
      <InfoBox
        icon="gift"
        action={
          <Button size="small" kind="quiet" icon="close" iconOnly label="Credit note hatayein" onPress={remove} />
        }
      >
        Credit Note {note.code}: - <Money amount={figures.note} decimals={2} />
      </InfoBox>
    )
  }
  const pick = async () => {
    const chosen = await pickCreditNote(shop, typed.customer)
    if (chosen) changeCart(shop, { creditNote: chosen.uid })
  }
  return (
    <Stack row>
      <Button size="small" icon="gift" label="Credit Note lagayein" onPress={pick} />
    </Stack>
  )
}
