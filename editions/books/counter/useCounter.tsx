/*
 * Joins the cart, the item search, the saving and the keyboard shortcuts of a counter into one
 * view that both layouts draw. The shared cart is the single source: changes set a new cart, which
 * renders the counter again with new figures, and from those the available actions are rebuilt.
 * Saving is guarded so that one cart is not stored twice at once, and a successful save leads back
 * to the search field.
 */
import { useEffect, useMemo, useRef, useState } from 'react'
import { cameraScan } from '../../../kit/files/cameraScan.tsx'
import { useNarrowerThan } from '../../../kit/frame/widths.ts'
import { focusField, type TextControl } from '../../../kit/keyboard/focus.ts'
import { useShortcutLabels } from '../../../kit/keyboard/shortcuts.ts'
import { useListCursor } from '../../../kit/keyboard/useListCursor.ts'
import { useScans } from '../../../kit/keyboard/useScans.ts'
import { useShortcuts } from '../../../kit/keyboard/useShortcuts.ts'
import { confirm } from '../../../kit/overlays/confirm.tsx'
import { notice } from '../../../kit/overlays/notice.ts'
import { useShared } from '../../../kit/sharedValue.ts'
import { allUnits, type StockItem } from '../items/item.ts'
import { itemByCode, searchItems } from '../items/itemSearch.ts'
import { QuotationView } from '../quotations/QuotationView.tsx'
import { reportFailedSave, type SaveMode, useAfterSave } from './afterSave.tsx'
import { type Counter, changeCart, optionsOf } from './Counter.ts'
import { type CartFigures, cartFigures, nextCart, withItem, withLine } from './cart.ts'
import { chooseParty, chooseSalesman, chooseSite, editDiscount, editFreight, editLine } from './counterDialogs.tsx'
import type { CounterAction, CounterKeys } from './counterKeys.ts'
import { useHeldBills } from './heldBills.tsx'
import { heldStore, holdCart, reopenHeldCart } from './holdCart.ts'
import { openNewSale } from './openNewSale.tsx'
import { saveCartAsBill, saveCartAsQuotation } from './saveCart.ts'

/** All that the counter's two layouts show and do. */
export type CounterView = ReturnType<typeof useCounter>

/**
 * An intersection, so that one ref type suits an input as well as a textarea.
 */
type Field = HTMLInputElement & HTMLTextAreaElement & TextControl

export function useCounter(counter: Counter, keys: CounterKeys) {
  const { books } = counter
  const cart = useShared(counter.cart)
  const figures = cartFigures(books, cart)
  const search = useItemSearch(counter, figures)
  const { save, isBusy } = useSave(counter, search.focus)
  const amountField = useRef<Field>(null)
  const labelOf = useShortcutLabels(keys.menu)
  const keyOf = (action: CounterAction) => labelOf(keys.ids[action] ?? '')
  const isBill = cart.makes === 'bill'

  // Rebuilt on every render, because what is possible depends on the cart. Sending and the field
  // for the amount given exist only while the cart makes a bill.
  const actions: Partial<Record<CounterAction, () => unknown>> = {
    ...cartActions(counter, figures, keyOf('held')),
    search: search.focus,
    save: () => save('print'),
    ...(isBill && { wa: () => save('wa'), given: () => focusField(amountField.current) }),
  }
  // Shortcuts are stored by id, not by action name, so the actions are filed under their ids. One
  // that is not available at the moment gets undefined.
  const byId = Object.entries(keys.ids).map(([action, id]) => [id, actions[action as CounterAction]])
  // Switched off during a save, so that no key alters the cart while it is being stored.
  useShortcuts(keys.menu, Object.fromEntries(byId), { enabled: !isBusy })

  const heldCount = useHeldBills(heldStore(counter)).length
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
function cartActions(counter: Counter, { priced, lines }: CartFigures, reopenKey: string) {
  const { books, cart, opening } = counter
  const { makes, method, rate, cust, site } = cart.get()
  const { salesmen, heldBillsKey, quotesCart } = optionsOf(counter)
  // The quantity and unit keys work on the last line of the cart, and do nothing when there is
  // none.
  const last = priced.at(-1)
  // Steps through a list and wraps round: after index 2 of three comes (2 + 1) % 3 = 0. A value
  // that is not in the list has index -1 and so leads to the first entry.
  const after = <T,>(all: readonly T[], one: T) => all[(all.indexOf(one) + 1) % all.length]
  const rates: string[] = books.kind.offeredPartyKinds(books.settings).map(({ key }) => key)
  // With units of 1 and 12 pieces, a line billed in 12s goes to 1 next, and then back to 12.
  const nextUnit =
    last &&
    after(
      allUnits(last.item).map(({ n }) => n),
      last.billed.unit,
    )
  // Hands the customer, site, rate and lines to a new quotation, then moves this counter on to its
  // next cart, so the same goods do not stay open in both.
  const quote = () => {
    openNewSale({ cust, site, rate, lines, asQuotation: true })
    cart.set(nextCart(books, cart.get(), opening))
  }
  return {
    party: () => chooseParty(counter),
    site: () => chooseSite(counter),
    rate: () => changeCart(counter, { rate: after(rates, rate) }),
    disc: () => editDiscount(counter),
    delivery: () => editFreight(counter),
    qty: () => last && editLine(counter, last.line.key),
    unit: () => last && cart.set(withLine(cart.get(), last.line.key, { unit: nextUnit })),
    clear: () => clearCart(counter),
    ...(makes === 'bill' && {
      udhaar: () => changeCart(counter, { method: method === 'udhaar' ? 'cash' : 'udhaar' }),
      ...(salesmen && { salesman: () => chooseSalesman(counter) }),
      ...(heldBillsKey && { hold: () => holdCart(counter, reopenKey), held: () => reopenHeldCart(counter) }),
      ...(quotesCart && { quote }),
    }),
  }
}

async function clearCart(counter: Counter): Promise<void> {
  const { books, cart, opening } = counter
  const question = { title: 'Sab hatayein?', text: 'Is bill ki sab lines hat jayein gi.', yes: 'Sab hatayein' }
  // An empty cart is cleared without a question. Otherwise nothing is touched until the user has
  // agreed.
  if (cart.get().lines.length > 0 && !(await confirm(question))) return
  // A quotation that is being changed stays that quotation.
  if (cart.get().makes === 'edit') changeCart(counter, { lines: [] })
  else cart.set(nextCart(books, cart.get(), opening))
}

function useSave(counter: Counter, onSaved: () => void) {
  const { show, handOut } = useAfterSave()
  const [isBusy, setBusy] = useState(false)
  // The state comes too late for a second press in the same moment.
  const running = useRef(false)

  // Lets one save run at a time; a second call meanwhile gives undefined, just like a save that
  // stored nothing.
  async function once<T>(store: (counter: Counter) => Promise<T | undefined>): Promise<T | undefined> {
    if (running.current) return undefined
    running.current = true
    setBusy(true)
    // The catch turns a failed save into a normal result, so the two resets below are still
    // reached. Without it the counter would stay busy for good.
    const saved = await store(counter).catch(reportFailedSave)
    running.current = false
    setBusy(false)
    if (saved) onSaved()
    return saved
  }

  // The mode matters only for a bill. A cart that makes a quotation, new or edited, is stored and
  // then shown, whichever way saving was asked for.
  async function save(mode: SaveMode): Promise<void> {
    // Read before storing, so the delivery step follows the cart that was saved and not whatever
    // the counter holds afterwards.
    const { makes, withDelivery } = counter.cart.get()
    if (makes !== 'bill') {
      const quotation = await once(saveCartAsQuotation)
      return quotation && show(<QuotationView id={quotation.uid} />)
    }
    const bill = await once(saveCartAsBill)
    if (bill) await handOut(bill, mode, () => withDelivery && counter.screens.editDelivery?.(counter.books, bill))
  }
  return { save, isBusy }
}

function useItemSearch(counter: Counter, { priced }: CartFigures) {
  const { books, cart } = counter
  const isNarrow = useNarrowerThan(900)
  const field = useRef<Field>(null)
  const [text, setText] = useState('')
  const [category, setCategory] = useState('')
  const [latest, setLatest] = useState<number>()
  // A narrow screen shows up to 30 hits once something is typed; browsing without text, or a wide
  // screen, gets up to 60.
  const limit = isNarrow && text.trim() ? 30 : 60
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the items matter, not every other document
  const found = useMemo(() => searchItems(books, text, category, limit), [books.items, text, category, limit])
  // Does nothing on a narrow screen, which also holds for the search action and for the return to
  // the field after a save.
  const focus = () => void (isNarrow || focusField(field.current))

  function add(item: StockItem): void {
    // Starts from the cart as it is now, not as it was last rendered, so two scans in quick
    // succession both count.
    const [next, key] = withItem(books, cart.get(), item)
    cart.set(next)
    setLatest(key)
    setText('')
    focus()
  }
  // Tells whether the code belonged to an item. The caller decides what to do about an unknown
  // one.
  function takeCode(code: string): boolean {
    const item = itemByCode(books, code)
    if (item) add(item)
    return item !== undefined
  }
  const notFound = (code: string) =>
    notice(`Barcode "${code}" ka ${books.kind.words.item.toLowerCase()} nahi mila`, true)
  async function scan(): Promise<void> {
    const code = await cameraScan()
    // A camera scan that ends without a code passes silently; only a code that was read and is
    // unknown brings the notice.
    if (code && !takeCode(code)) notFound(code)
  }
  function submit(): void {
    const typed = text.trim()
    // Without a marked result the index is below 0, and the first hit is taken.
    const item = found[Math.max(cursor.result, 0)]
    if (!typed) return
    if (item) add(item)
    else if (/^\d{6,}$/.test(typed)) {
      // Left in the field, an unknown code would spoil the next scan.
      notFound(typed)
      setText('')
    }
  }

  // The index is a position in the priced lines, from which the line's key is taken. Removing is
  // setting the quantity to 0, so stepping down by 1 from a quantity of 1 ends in the same call.
  const setQty = (at: number, qty: number) => cart.set(withLine(cart.get(), priced[at].line.key, { qty }))
  // One cursor serves both the search results and the cart lines, which is why it needs both
  // counts.
  const cursor = useListCursor({
    query: text,
    results: found.length,
    lines: priced.length,
    step: (at, by) => setQty(at, priced[at].line.qty + by),
    remove: (at) => setQty(at, 0),
    open: (at) => editLine(counter, priced[at].line.key),
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the counter opens
  useEffect(() => void (counter.opening.startsWithScan && scan()), [])
  useScans(takeCode, { searchField: field })
  return { field, text, setText, category, setCategory, found, latest, cursor, add, scan, submit, focus }
}
