import { useCallback, useRef, useState } from 'react'
import { nameOrBarcode } from '#core/products/nameOrBarcode.ts'
import { useNumberPlace } from '#core/shop/useNumberPlace.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { focusField } from '#kit/keyboard/focus.ts'
import { nextInTurn } from '#kit/keyboard/nextInTurn.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { useShared } from '#kit/sharedValue.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { openItemForm } from '../items/ItemForm.tsx'
import { allUnits, type StockItem } from '../items/item.ts'
import { itemTexts, searchItems } from '../items/itemSearch.ts'
import { takeScannedItem } from '../items/takeScannedItem.ts'
import { QuotationView } from '../quotations/QuotationView.tsx'
import { type SaveMode, useAfterSave, useSaveOnce } from './afterSave.tsx'
import { type Counter, changeCart, changeLine, emptyCart, optionsOf } from './Counter.ts'
import { type CartFigures, cartFigures, nextCart, offeredRates, withItem } from './cart.ts'
import {
  chooseMethod,
  chooseParty,
  chooseSalesman,
  chooseSite,
  editDiscount,
  editFreight,
  editLine,
} from './counterDialogs.tsx'
import { type CounterKeys, useCounterKeys } from './counterKeys.ts'
import { holdCart, reopenHeldCart, useHeldBills } from './heldBills.tsx'
import { heldCarts } from './heldCarts.ts'
import { openNewSale } from './openNewSale.tsx'
import { saveCartAsBill, saveCartAsQuotation } from './saveCart.ts'
import { type CounterField, type SearchFocus, useCounterSearch } from './useCounterSearch.ts'

/** All that the counter's two layouts show and do. */
export type CounterView = ReturnType<typeof useCounter>

export function useCounter(counter: Counter, keys: CounterKeys) {
  const { books } = counter
  useNumberPlace()
  const cart = useShared(counter.cart)
  const figures = cartFigures(books, cart)
  const search = useItemSearch(counter, figures)
  const { save, isBusy } = useSave(counter, search)
  const amountField = useRef<CounterField>(null)
  const isBill = cart.makes === 'bill'

  const { actions, keyOf } = useCounterKeys(keys, !isBusy, (keyOf) => ({
    ...cartActions(counter, figures, search.cursor.line, keyOf('held')),
    search: search.focus,
    save: () => save('print'),
    ...(isBill && { wa: () => save('wa'), given: () => focusField(amountField.current) }),
  }))

  const heldCount = useHeldBills(heldCarts(counter)).length
  const options = optionsOf(counter)
  return {
    counter,
    books,
    cart,
    figures,
    options,
    isBill,
    search,
    actions,
    keyOf,
    save,
    isBusy,
    amountField,
    heldCount,
  }
}

/** An action that this counter does not have at the moment is left out. */
function cartActions(counter: Counter, { priced }: CartFigures, highlighted: number, reopenKey: string) {
  const { books, cart } = counter
  const { uid, makes, lines, rate, cust, site, disc, discPct, delivery, note } = cart.get()
  const { salesmen, heldBillsKey, quotesCart } = optionsOf(counter)
  // the last one where no line is highlighted
  const marked = priced.at(highlighted)
  const rates: string[] = offeredRates(books).map(({ key }) => key)
  const nextUnit =
    marked &&
    nextInTurn(
      allUnits(marked.item).map(({ n }) => n),
      marked.billed.unit,
    )
  const quote = () => {
    const terms = { disc, discPct, delivery, note }
    // Until the quotation is saved the sale stays as it is.
    const onQuoted = () => cart.get().uid === uid && cart.set(nextCart(books, cart.get()))
    openNewSale({ cust, site, rate, lines, terms, asQuotation: true, onQuoted })
  }
  return {
    party: () => chooseParty(counter),
    site: () => chooseSite(counter),
    rate: () => changeCart(counter, { rate: nextInTurn(rates, rate) }),
    disc: () => editDiscount(counter),
    delivery: () => editFreight(counter),
    qty: () => marked && editLine(counter, marked.line.key),
    unit: () => marked && changeLine(counter, marked.line.key, { unit: nextUnit }),
    clear: () => clearCart(counter),
    ...(makes === 'bill' && {
      udhaar: () => chooseMethod(counter, 'udhaar'),
      ...(salesmen && { salesman: () => chooseSalesman(counter) }),
      ...(heldBillsKey && {
        hold: () => holdCart(heldCarts(counter), reopenKey),
        held: () => reopenHeldCart(heldCarts(counter)),
      }),
      ...(quotesCart && { quote }),
    }),
  }
}

async function clearCart(counter: Counter): Promise<void> {
  const question = { title: 'Sab hatayein?', text: 'Is bill ki sab lines hat jayein gi.', yes: 'Sab hatayein' }
  if (counter.cart.get().lines.length === 0 || (await confirm(question))) emptyCart(counter)
}

function useSave(counter: Counter, search: SearchFocus) {
  const { show, handOut } = useAfterSave()
  const { once, isBusy } = useSaveOnce(search)

  async function save(mode: SaveMode): Promise<void> {
    const { makes, withDelivery } = counter.cart.get()
    if (makes !== 'bill') {
      const quotation = await once(() => saveCartAsQuotation(counter))
      return quotation && show(<QuotationView id={quotation.uid} />)
    }
    const bill = await once(() => saveCartAsBill(counter))
    if (bill) await handOut(bill, mode, () => withDelivery && counter.screens.editDelivery?.(counter.books, bill))
  }
  return { save, isBusy }
}

function useItemSearch(counter: Counter, { priced }: CartFigures) {
  const { books, cart } = counter
  const isPhone = useIsPhone()
  const mayAdd = useMenu().has(counter.screens.entries.items)
  const [category, setCategory] = useState('')
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the items matter, not every other document
  const find = useCallback(
    (text: string) => searchItems(books, text, category, isPhone && text.trim() ? 30 : 60),
    [books.items, category, isPhone],
  )
  const search = useCounterSearch({
    find,
    texts: useCallback((item: StockItem) => itemTexts(books.kind, item), [books.kind]),
    takeByCode: (code, take) => takeScannedItem(books, code, take),
    unknownCode: (code) => `Barcode "${code}" ka ${books.kind.words.item.toLowerCase()} nahi mila`,
    make: mayAdd ? (typed) => openItemForm(nameOrBarcode(typed)) : undefined,
    put(item) {
      const [next, key] = withItem(books, cart.get(), item)
      cart.set(next)
      return key
    },
    lines: priced.map(({ line }) => line),
    setQty: (key, qty) => changeLine(counter, key, { qty }),
    editLine: (key) => editLine(counter, key),
    startsWithScan: counter.opening.startsWithScan,
  })
  return { ...search, category, setCategory }
}
