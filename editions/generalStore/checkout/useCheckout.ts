import { type RefObject, useEffect, useRef, useState } from 'react'
import { customerNamed } from '#core/khata/customerNamed.ts'
import type { Customer } from '#core/khata/party.ts'
import { type BillFigures, discountOn, isBankMethod } from '#core/sales/billFigures.ts'
import { type Cart, changeCart } from '#core/sales/cart/cart.ts'
import { cartFigures } from '#core/sales/cart/cartFigures.ts'
import { cartSubtotal } from '#core/sales/cart/cartLine.ts'
import { isWalkInName, walkInCustomer } from '#core/sales/sale.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { addSplitPayment } from './addSplitPayment.tsx'

/** The texts of the checkout's fields. They go into the cart when the sale is confirmed. */
interface Typed {
  /** missing until somebody types there: the running offers give theirs */
  discount?: string
  /** the discount is a percent of the goods */
  percent: boolean
  /** "Gol karein" was pressed */
  rounds: boolean
  customer: string
  cash: string
  remarks: string
  salesman: string
}

export interface Checkout {
  typed: Typed
  set: (change: Partial<Typed>) => void
  figures: BillFigures
  /** the field that holds an invalid amount */
  problem: 'discount' | 'cash' | undefined
  /** the stored customer whose name or phone was typed */
  customer: Customer | undefined
  /** the typed texts, converted to cart values */
  values: Partial<Cart>
  /** the cart with those values applied */
  cart: Cart
  /** set once the bill is stored: the cart is then the next customer's */
  isSold: RefObject<boolean>
  /** asks for a split payment; absent when the shop or the payment method allows none */
  split: (() => void) | undefined
}

const textOf = (amount: number) => (amount > 0 ? String(amount) : '')
const isUnreadable = (text: string) => text !== '' && typedNumber(text) === undefined

/** The checkout's fields and every figure that follows from them. */
export function useCheckout(): Checkout {
  const shop = useShopController()
  const stored = useShop((shop) => shop.cart)
  // the cart is emptied just before this screen closes, and what is scanned by then is the next customer's
  const last = useRef(stored)
  if (stored.lines.length > 0 && !stored.saving) last.current = stored
  const cart = last.current
  // redraw when offers, credit notes or settings change
  useShop((shop) => shop.docs.masterVersion)
  useShop((shop) => shop.customers)
  const [typed, setTyped] = useState<Typed>(() => ({
    discount: cart.discount === undefined ? undefined : textOf(cart.discount),
    percent: !!cart.inPercent,
    rounds: !!cart.roundsOff,
    customer: isWalkInName(cart.customer) ? '' : cart.customer,
    cash: textOf(cart.cashReceived),
    remarks: cart.remarks,
    salesman: cart.salesman,
  }))
  const customer = customerNamed(shop, typed.customer)
  const subtotal = cartSubtotal(cart.lines)
  const terms = {
    discount: typed.discount === undefined ? undefined : numberIn(typed.discount),
    inPercent: typed.percent,
    roundsOff: typed.rounds,
    customer: customer?.name ?? (typed.customer.trim() || walkInCustomer),
    remarks: typed.remarks.trim(),
    salesman: typed.salesman.trim(),
  }
  const values = { ...terms, cashReceived: numberIn(typed.cash), paymentMethod: cart.paymentMethod }
  const shown = { ...cart, ...values }
  const figures = cartFigures(shop, shown)
  const isSold = useKeptTerms(terms)
  const takesSplit = settingsOf(shop).split && !isBankMethod(values.paymentMethod)
  return {
    typed,
    set: (change) => setTyped((now) => ({ ...now, ...change })),
    figures,
    problem:
      isUnreadable(typed.discount ?? '') || discountOn(subtotal, terms) > subtotal
        ? 'discount'
        : isUnreadable(typed.cash)
          ? 'cash'
          : undefined,
    customer,
    values,
    cart: shown,
    isSold,
    split: takesSplit ? () => void addSplitPayment(shop, figures.toPay) : undefined,
  }
}

/** Whoever goes back for one more item finds what he has typed here again. */
function useKeptTerms(terms: Partial<Cart>): RefObject<boolean> {
  const shop = useShopController()
  const isSold = useRef(false)
  const typed = useRef(terms)
  typed.current = terms
  useEffect(
    () => () => {
      if (!isSold.current && shop.cart.lines.length > 0) changeCart(shop, typed.current)
    },
    [shop],
  )
  return isSold
}
