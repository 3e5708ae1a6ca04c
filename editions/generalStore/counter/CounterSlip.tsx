/*
 * Shows the bill's sums beside the counter and offers checkout, hold and the held bills. The sums
 * are worked out from the shop on each render, so the useShop calls above them decide when the
 * panel is drawn again: on a change of the cart or of the master data. The same file decides
 * through useHasSlip whether the panel has room, which CounterScreen uses to choose between panel
 * and foot.
 */
import { quantityText } from '#core/formats/numberText.ts'
import { cartFigures } from '#core/sales/cart/cartFigures.ts'
import { type CartLine, cartQuantity } from '#core/sales/cart/cartLine.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { BillTotal } from '#kit/counter/BillTotal.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { KeyCap } from '#kit/shortcuts/KeyCap.tsx'
import { KeyList } from '#kit/shortcuts/KeyList.tsx'
import { useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { Slip } from '#kit/surfaces/Slip.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { isDesktopViewOn } from '#shell/desktop/useDesktopView.ts'
import { useUiText } from '../useUiText.ts'
import { ItemInfo, showsItemInfo } from './lines/ItemInfo.tsx'
import { counterShortcuts } from './menu.ts'
import { holdCurrentBill, openHeldBills, useHeldCount } from './parked/heldBills.tsx'

interface Props {
  /**
   * Undefined while the bill is empty; the item's info is then left out.
   */
  latest: CartLine | undefined
  onCheckout: () => unknown
}

/** The first five keys are shown in the window's foot bar. */
const besideTheBill = counterShortcuts.actions.slice(5)

/** The side panel with the bill's total and the checkout and hold buttons. */
export function CounterSlip({ latest, onCheckout }: Props) {
  const shop = useShopController()
  const text = useUiText()
  const keys = useShortcutLabels(counterShortcuts)
  // Besides giving the lines, this makes the panel follow the cart. cartFigures below reads the
  // shop directly, so without this the total would stay as it was.
  const { lines } = useShop((shop) => shop.cart)
  // tax and charges follow the shop's settings
  useShop((shop) => shop.docs.masterVersion)
  const held = useHeldCount()
  const infoOn = useShop(showsItemInfo)
  const isFull = useShop(traitsOf).hasFullCounter
  const { subtotal, discount, charges, gst, grandTotal } = cartFigures(shop)
  const isEmpty = lines.length === 0
  // Charges and tax share one row: 50 of charges and 18 of tax show as 68. The row is left out at
  // zero, as is the discount's.
  const additions = charges + gst
  return (
    <Slip>
      <Stack gap={12}>
        <Text size="caption" tone="ink">
          Hisaab
        </Text>
        <KeyValueRow
          label={`Items (${lines.length}) • ${quantityText(cartQuantity(lines))} qty`}
          value={<Money amount={subtotal} />}
        />
        {discount > 0 && <KeyValueRow label={text('discount')} value={<Money amount={discount} sign="−" />} />}
        {additions > 0 && <KeyValueRow label="Charges / tax" value={<Money amount={additions} />} />}
        <BillTotal label="Total" amount={grandTotal} />
        {infoOn && latest && <ItemInfo product={latest.product} />}
        <Button
          kind="primary"
          size="checkout"
          wide
          label={text('checkout')}
          disabled={isEmpty}
          end={isFull && <KeyCap light keys={keys('counter.checkout')} />}
          onPress={onCheckout}
        />
        <Stack row gap={8}>
          <Stack grow>
            <Button icon="hold" label="Hold" disabled={isEmpty} onPress={() => holdCurrentBill(shop)} />
          </Stack>
          <Stack grow>
            <Button icon="sheets" label={`Ruke (${held})`} disabled={held === 0} onPress={() => openHeldBills(shop)} />
          </Stack>
        </Stack>
        {isFull && (
          <>
            <SectionTitle caption>Keyboard</SectionTitle>
            <KeyList hints={besideTheBill.map(({ id, label }) => [keys(id), label])} />
          </>
        )}
      </Stack>
    </Slip>
  )
}

/** Whether the side panel is shown: in the desktop view, when the window is wide enough. */
export function useHasSlip(): boolean {
  // The width is read on a line of its own so that both hooks run on every render. To the right of
  // && it would be skipped while the desktop view is off, and React needs the same hooks in the
  // same order each time.
  const isWide = !useNarrowerThan(1100)
  return useShop(isDesktopViewOn) && isWide
}
