/*
 * Draws the counter piece by piece: the search with its results, the category chips, the lines of
 * the bill, and the choice of rate, payment method and amount. The pieces take the same `view` and
 * hold no state of their own, so what two of them show comes from one cart, one search and one set
 * of figures. A press or a typed text goes back through changeCart, changeLine, the search or a
 * dialog, and shows once a new view is passed in. The text functions word the title, document
 * number, line count and discount from that view too.
 */
import { shownAhead } from '#core/database/documents/numberMark.ts'
import { memoize } from '#core/database/memoize.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { BillLines, type BillLineView } from '#kit/counter/BillLines.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { priceText } from '#kit/formats/money.ts'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import type { TradeStore } from '../BooksStore.ts'
import { baseQty, billNumberText, lineAmount, nextNumber } from '../bills/bill.ts'
import { ItemRow } from '../items/ItemRow.tsx'
import { allUnits, categoryOf } from '../items/item.ts'
import { baseRateFor } from '../items/rates.ts'
import { billMethods } from '../parties/payment.ts'
import { quotationNumberText } from '../quotations/quotation.ts'
import { shopFloorQty } from '../stock/stock.ts'
import { placeLabel } from '../stock/stockMove.ts'
import { changeCart, changeLine } from './Counter.ts'
import { offeredRates, type PricedLine } from './cart.ts'
import { CounterSearchField, NothingFound } from './counterControls.tsx'
import { chooseMethod, editLine, editShade } from './counterDialogs.tsx'
import type { CounterView } from './useCounter.tsx'

// The pieces that the counter has on a wide window and on a phone.

export interface ViewProps {
  view: CounterView
}

/**
 * Looked up by what the cart makes, so a further value of `makes` needs its title here.
 */
export const counterTitle = ({ cart }: CounterView): string =>
  ({ bill: 'Nayi Sale', quotation: 'Nayi Quotation', edit: 'Quotation badlein' })[cart.makes]

/** "Bill # 0012"; without the number while the older documents are still being read. */
export function documentName({ books, cart, isBill }: CounterView): string {
  // Bills and quotations are numbered apart, so the next number is taken from the list that this
  // counter adds to.
  const list = isBill ? books.bills : books.quotations
  if (!list.loaded) return isBill ? 'Bill' : 'Quotation'
  // Only an object with `no`, the shape that both number functions accept; no document is stored
  // by showing it.
  const next = { no: shownAhead(books.shop, nextNumber(list)) }
  if (isBill) return `Bill # ${billNumberText(books, next)}`
  // A quotation opened for a change is found under the cart's uid and keeps its own number. A new
  // one is not in the list yet, so it shows the next number.
  return `Quotation # ${quotationNumberText(books.quotations.get(cart.uid) ?? next)}`
}

/** "3 parts" */
export const linesText = ({ books, figures }: CounterView): string =>
  `${figures.lines.length} ${books.kind.words.items.toLowerCase()}`

/**
 * With `discPct` 5 the label carries the percentage; at 0 it is the plain word, also when the
 * discount is a sum.
 */
export const discountLabel = ({ cart }: CounterView): string =>
  cart.discPct > 0 ? `Discount ${quantityText(cart.discPct)}%` : 'Discount'

export function ItemSearchField({ view: { books, search } }: ViewProps) {
  return <CounterSearchField search={search} hint={books.kind.words.search.counter} />
}

/**
 * Depends on the items alone, so that the memo needs no other argument; CategoryChips matches the
 * keys to the kind's categories afterwards.
 */
const storedCategories = memoize((items: TradeStore['items']) => items.values('cat'))

export function CategoryChips({ view: { books, search } }: ViewProps) {
  // Holds the category objects themselves, not their keys: the filter below compares by identity,
  // so categoryOf has to answer with an entry of `kind.categories`.
  const used = new Set(storedCategories(books.items).map((key) => categoryOf(books.kind, key)))
  // Filtering the kind's list, rather than listing what is used, keeps the chips in the kind's
  // order and without duplicates.
  const choices = books.kind.categories.filter((one) => used.has(one)).map(({ key, label }) => ({ value: key, label }))
  // Without a used category "Sab" would stand alone, with nothing to choose between.
  if (choices.length === 0) return null
  return (
    <Chips
      label="Category"
      choices={[{ value: '', label: 'Sab' }, ...choices]}
      value={search.category}
      onChange={search.setCategory}
      oneLine
    />
  )
}

export function FoundItems({ view: { books, cart, search } }: ViewProps) {
  const { item, items } = books.kind.words
  if (search.found.length === 0) {
    // False as soon as the shop has one item, so that the title below falls back to "Kuch nahi
    // mila". A shop without items is told that instead of a failed search.
    const none = books.items.rows.length === 0 && `Abhi koi ${item.toLowerCase()} nahi`
    return <NothingFound search={search} title={none || 'Kuch nahi mila'} newLabel={`Naya ${item.toLowerCase()}`} />
  }
  // `rowHeight` and the height of the ListRow have to stay equal, for the list places its rows by
  // that number. A row is highlighted only while something other than blanks is typed.
  return (
    <VirtualList
      label={items}
      rows={search.found}
      rowKey={({ uid }) => uid}
      rowHeight={58}
      highlighted={search.text.trim() ? search.cursor.result : undefined}
      onOpen={search.add}
    >
      {(item) => (
        <ListRow height={58}>
          <ItemRow books={books} item={item} partyKind={cart.rate} />
        </ListRow>
      )}
    </VirtualList>
  )
}

/**
 * The lines are shown as priced in `figures`, but changes are written to the cart under the line's
 * key. Removing a line is the same call as changing its quantity, with 0.
 */
export function CartLines({ view }: ViewProps) {
  const { counter, books, figures, search, keyOf } = view
  const { item, items } = books.kind.words
  // The trim is for a search action without a key: F2 gives "(F2 search)", no key gives "(search)"
  // without a leading blank.
  const hint = `Baayein taraf se ${item.toLowerCase()} chunein (${`${keyOf('search')} search`.trim()}) ya barcode scan karein`
  return (
    <BillLines
      label={`Bill ke ${items.toLowerCase()}`}
      lines={figures.priced.map((priced) => lineView(view, priced))}
      highlighted={search.cursor.line}
      row={search.cursor.row}
      latest={search.latest}
      onChange={(key, qty) => changeLine(counter, key, { qty })}
      onUnit={(key, unit) => changeLine(counter, key, { unit })}
      onQuantity={(key) => editLine(counter, key)}
      onOpen={(key) => editLine(counter, key)}
      onRemove={(key) => changeLine(counter, key, { qty: 0 })}
      empty={<EmptyState icon="sale" title="Bill khali hai" text={hint} />}
    />
  )
}

/**
 * Joins the two sides of a line: `line` is what the cart stores, `billed` is how it would stand on
 * the bill. Key, quantity and shade come from the first; name, unit, price and amount from the
 * second.
 */
function lineView({ counter, books, cart }: CounterView, { line, item, rate, billed }: PricedLine): BillLineView {
  // What the dukaan has run out of is fetched from the godam.
  const isFromGodam = cart.loc === 'godam' || shopFloorQty(books, item.uid) <= 0
  const baseRate = baseRateFor(books.kind, item, rate)
  const shade = {
    label: line.shade ? `Shade ${line.shade}` : '+ Tint formula / shade',
    // The shade belongs to the line, not to the item, so the dialog gets the line's key.
    onPress: () => editShade(counter, line.key),
  }
  // A rate of 0 still counts as the line's own, since only undefined means that none was set. The
  // quantity in the base unit is added only when the unit's factor is not 1, where it would repeat
  // the quantity. Unit labels get a capital, while their values stay as the item has them, for
  // changeLine receives the value.
  return {
    key: line.key,
    name: billed.name,
    detail: dotted(
      billed.pno && `# ${billed.pno}`,
      item.brand,
      `${priceText(baseRate)} / ${item.base}`,
      books.kind.unitDetail?.(item),
      item.rack && `Rack ${item.rack}`,
      books.settings.godam && `${placeLabel(isFromGodam ? 'godam' : 'vodevu')} se`,
    ),
    units: allUnits(item).map(({ n }) => ({ value: n, label: n.charAt(0).toUpperCase() + n.slice(1) })),
    unit: billed.unit,
    tag: counter.screens.counter?.shades?.isTinted(item) ? shade : undefined,
    quantity: line.qty,
    step: 1,
    quantityNote: billed.f === 1 ? undefined : `= ${quantityText(baseQty(billed), item.base)}`,
    rate: billed.price,
    isOwnRate: line.price !== undefined,
    amount: lineAmount(billed),
  }
}

/**
 * The rate is set on the cart as a whole, and FoundItems prices its rows by the same `cart.rate`.
 */
export function RateChoice({ view: { counter, books, cart }, wide }: ViewProps & { wide?: boolean }) {
  const choices = offeredRates(books).map(({ key, label }) => ({ value: key as string, label }))
  // One rate leaves nothing to choose.
  if (choices.length < 2) return null
  return (
    <Segmented
      label="Rate"
      choices={choices}
      value={cart.rate}
      onChange={(rate) => changeCart(counter, { rate })}
      wide={wide}
    />
  )
}

export function MethodChoice({ view: { counter, cart } }: ViewProps) {
  const choose = (method: string) => chooseMethod(counter, method)
  // Goes through chooseMethod, unlike the rate, which is written straight to the cart.
  return <Segmented label="Tareeqa" choices={billMethods} value={cart.method} onChange={choose} wide uneven />
}

/** The cash handed over, or the part of an udhaar bill that is paid now. Other methods pay the whole bill. */
export function AmountField({ view, label, onSubmit }: ViewProps & { label: string; onSubmit?: () => void }) {
  const { counter, cart, amountField } = view
  // The two sums have separate places in the cart, so typing one does not overwrite the other.
  const key = cart.method === 'udhaar' ? 'paidNow' : 'given'
  // For other methods the field is locked and shows the total, so `given` is not written although
  // `key` names it.
  const isAsked = cart.method === 'udhaar' || cart.method === 'cash'
  return (
    <NumberField
      ref={amountField}
      label={label}
      value={isAsked ? cart[key] : quantityText(view.figures.total)}
      disabled={!isAsked}
      onChange={(text) => changeCart(counter, { [key]: text })}
      onSubmit={onSubmit}
    />
  )
}
