import { useRef } from 'react'
import { paymentMethods } from '#core/sales/billFigures.ts'
import { changeCart, scanToCart } from '#core/sales/cart/cart.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { WorkColumns } from '#kit/counter/WorkColumns.tsx'
import { refuseNoNumber } from '#kit/fields/refuseNoNumber.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { focusField, hasKeyboard, retypeNumber } from '#kit/keyboard/focus.ts'
import { nextInTurn } from '#kit/keyboard/nextInTurn.ts'
import { useScans } from '#kit/keyboard/useScans.ts'
import { notice } from '#kit/overlays/notice.ts'
import { KeyHintsBar } from '#kit/shortcuts/KeyHintsBar.tsx'
import { menuShortcutPairs } from '#kit/shortcuts/shortcuts.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { BillViewScreen } from '../bills/BillViewScreen.tsx'
import { useUnitSale } from '../counter/useUnitSale.ts'
import { useUiText } from '../useUiText.ts'
import { CheckoutBill } from './CheckoutBill.tsx'
import { CheckoutPayment } from './CheckoutPayment.tsx'
import { CheckoutTerms } from './CheckoutTerms.tsx'
import { ConfirmButton } from './ConfirmButton.tsx'
import { confirmSale } from './confirmSale.ts'
import { checkoutShortcuts } from './menu.ts'
import { useCheckout } from './useCheckout.ts'

/** Takes discount, customer and payment, stores the sale, and then gives way to the bill view. */
function CheckoutScreen() {
  const shop = useShopController()
  const text = useUiText()
  const { replace } = usePage()
  const checkout = useCheckout()
  const isFull = useShop(traitsOf).hasFullCounter
  const isPhone = useIsPhone()
  const discount = useRef<Field>(null)
  const customer = useRef<Field>(null)
  const cash = useRef<Field>(null)

  const confirm = async () => {
    if (checkout.isSold.current || refuseNoNumber()) return
    const problem = checkout.problem
    if (problem) return focusField({ discount, cash }[problem].current)
    const sale = await confirmSale(shop, checkout.values)
    if (sale) {
      checkout.isSold.current = true
      return replace(<BillViewScreen id={sale.id} afterCheckout />)
    }
    if (checkout.figures.isUdhaar && !checkout.typed.customer.trim()) focusField(customer.current)
    else retypeNumber()
  }
  const choose = (method: string) => {
    changeCart(shop, { paymentMethod: method })
    if (checkout.typed.customer.trim()) return
    if (method === 'Udhaar') focusField(customer.current)
    else if (hasKeyboard()) focusField(cash.current)
  }
  useShortcuts(
    checkoutShortcuts,
    {
      'co.confirm': confirm,
      'co.customer': () => focusField(customer.current),
      'co.method': () => choose(nextInTurn(methods, checkout.cart.paymentMethod)),
      'co.discount': () => focusField(discount.current),
      'co.cash': () => focusField(cash.current),
      'co.split': checkout.split,
    },
    { enabled: isFull },
  )
  // a late item can still be scanned here, and a late phone or laptop
  useScans((code) => scanToCart(shop, code) !== undefined, { alsoCovered: true })
  useScans(useUnitSale())
  const hints = menuShortcutPairs(checkoutShortcuts).filter(([, label]) => checkout.split || label !== 'Split payment')
  return (
    <Page
      title={text('checkout')}
      fills
      noticesAtTitle
      band={isFull && <KeyHintsBar hints={hints} />}
      bottom={isPhone && <ConfirmButton total={checkout.figures.grandTotal} onPress={confirm} />}
    >
      <WorkColumns>
        <CheckoutTerms checkout={checkout} discount={discount} customer={customer} />
        <CheckoutPayment checkout={checkout} cash={cash} onMethod={choose} onConfirm={confirm} />
        <CheckoutBill checkout={checkout} onConfirm={isPhone ? undefined : confirm} />
      </WorkColumns>
    </Page>
  )
}

export type Field = HTMLInputElement & HTMLTextAreaElement

const methods: readonly string[] = paymentMethods

/** Opens the checkout, unless the cart is empty. */
export async function openCheckout(shop: ShopController): Promise<void> {
  if (shop.cart.lines.length === 0) return notice('Cart khali hai', true)
  await openPage(<CheckoutScreen />)
}
