import { useRef, useState } from 'react'
import { roundMoney } from '../../core/formats/rounding.ts'
import { customerNamed } from '../../core/khata/customerNamed.ts'
import type { Customer } from '../../core/khata/party.ts'
import { type BillFigures, isBankMethod } from '../../core/sales/billFigures.ts'
import type { Cart } from '../../core/sales/cart/cart.ts'
import { cartFigures } from '../../core/sales/cart/cartFigures.ts'
import { cartSubtotal } from '../../core/sales/cart/cartLine.ts'
import { isWalkInName, walkInCustomer } from '../../core/sales/sale.ts'
import { settingsOf, traitsOf } from '../../core/shop/shopOptions.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { typedNumber } from '../../kit/formats/typedNumber.ts'
import { addSplitPayment } from './addSplitPayment.tsx'

/** What the checkout holds typed. It goes into the cart when the sale is confirmed. */
export interface Typed {
  discount: string
  /** the discount is a percent of the goods */
  percent: boolean
  customer: string
  cash: string
  remarks: string
  salesman: string
}

export interface Checkout {
  typed: Typed
  set: (change: Partial<Typed>) => void
  figures: BillFigures
  /** the field whose text is no amount that could be taken */
  problem: 'discount' | 'cash' | undefined
  /** the known customer that is meant */
  customer: Customer | undefined
  /** the typed values as the cart takes them */
  values: Partial<Cart>
  /** the cart with them */
  cart: Cart
  /** takes a part of the bill into a bank or wallet account; none where that cannot be */
  split: (() => void) | undefined
}

const textOf = (amount: number) => (amount > 0 ? String(amount) : '')
const isUnreadable = (text: string) => text !== '' && typedNumber(text) === undefined

/** The checkout's fields and every figure that follows from them. */
export function useCheckout(): Checkout {
  const shop = useShopController()
  const stored = useShop((shop) => shop.cart)
  // a sold cart is empty before its checkout has gone: the screen keeps what it showed
  const last = useRef(stored)
  if (stored.lines.length > 0) last.current = stored
  const cart = last.current
  // offers, credit notes and settings are documents
  useShop((shop) => shop.docs.masterVersion)
  useShop((shop) => shop.customers)
  const [typed, setTyped] = useState<Typed>(() => ({
    discount: textOf(cart.discount),
    percent: false,
    customer: isWalkInName(cart.customer) ? '' : cart.customer,
    cash: textOf(cart.cashReceived),
    remarks: cart.remarks,
    salesman: cart.salesman,
  }))
  const customer = customerNamed(shop, typed.customer)
  const subtotal = cartSubtotal(cart.lines)
  const amount = typedNumber(typed.discount) ?? 0
  const discount = typed.percent ? roundMoney((subtotal * amount) / 100) : amount
  const values = {
    discount,
    customer: customer?.name ?? (typed.customer.trim() || walkInCustomer),
    cashReceived: typedNumber(typed.cash) ?? 0,
    remarks: typed.remarks.trim(),
    salesman: typed.salesman.trim(),
  }
  const shown = { ...cart, ...values }
  const figures = cartFigures(shop, shown)
  const takesSplit = traitsOf(shop).hasFullCounter && settingsOf(shop).split && !isBankMethod(cart.paymentMethod)
  return {
    typed,
    set: (change) => setTyped((now) => ({ ...now, ...change })),
    figures,
    problem:
      isUnreadable(typed.discount) || discount > subtotal ? 'discount' : isUnreadable(typed.cash) ? 'cash' : undefined,
    customer,
    values,
    cart: shown,
    split: takesSplit ? () => void addSplitPayment(shop, figures.toPay) : undefined,
  }
}
