import { amountText, quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { cartFigures } from '#core/sales/cart/cartFigures.ts'
import { type CartLine, cartQuantity } from '#core/sales/cart/cartLine.ts'
import { productInfoLine } from '#core/sales/cart/productInfoLine.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Fit } from '#kit/layout/Fit.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { KeyCap } from '#kit/shortcuts/KeyCap.tsx'
import { useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useUiText } from '../useUiText.ts'
import { showsItemInfo } from './lines/ItemInfo.tsx'
import { counterShortcuts } from './menu.ts'

interface Props {
  latest: CartLine | undefined
  onCheckout: () => unknown
}

/** The bill's total below the counter, used when there is no side panel. */
export function CounterFoot({ latest, onCheckout }: Props) {
  const shop = useShopController()
  const text = useUiText()
  const keys = useShortcutLabels(counterShortcuts)
  const { lines } = useShop((shop) => shop.cart)
  useShop((shop) => shop.docs.masterVersion)
  const isPhone = useIsPhone()
  const infoOn = useShop(showsItemInfo) && !isPhone
  const isFull = useShop(traitsOf).hasFullCounter
  const { subtotal, discount, grandTotal } = cartFigures(shop)
  return (
    <Stack row gap={16}>
      <Stack gap={0} grow>
        {infoOn && latest && (
          <Text size="label" oneLine>
            {productInfoLine(shop, latest.product)}
          </Text>
        )}
        <Text size="small" tone="muted">
          {dotted(
            `${lines.length} items`,
            `qty ${quantityText(cartQuantity(lines))}`,
            isFull && discount > 0 && `${text('discount')} −${amountText(discount)}`,
          )}
        </Text>
        <Text size="kpi">
          <Fit>
            <Money amount={isFull ? grandTotal : subtotal} decimals={2} />
          </Fit>
        </Text>
      </Stack>
      <Button
        kind="primary"
        size="main"
        label={text('checkout')}
        end={isFull && !isPhone ? <KeyCap light keys={keys('counter.checkout')} /> : <Glyph name="forward" size={19} />}
        onPress={onCheckout}
      />
    </Stack>
  )
}
