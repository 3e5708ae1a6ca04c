import { amountText } from '#core/formats/numberText.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { KeyCap } from '#kit/shortcuts/KeyCap.tsx'
import { useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { checkoutShortcuts } from './menu.ts'

/** The button that stores the sale; its label shows the total. */
export function ConfirmButton({ total, onPress }: { total: number; onPress: () => unknown }) {
  const keys = useShortcutLabels(checkoutShortcuts)
  const saving = useShop((shop) => shop.cart.saving)
  const currency = useShop((shop) => shop.prefs.currencySymbol)
  const isFull = useShop(traitsOf).hasFullCounter
  const hasKeys = !useIsPhone() && isFull
  return (
    <Button
      kind="primary"
      size="main"
      wide
      fits
      busy={saving}
      disabled={saving}
      enter="save"
      label={`Confirm Sale • ${currency} ${amountText(total, 2)}`}
      end={hasKeys && <KeyCap light keys={keys('co.confirm')} />}
      onPress={onPress}
    />
  )
}
