/*
 * Holds the parts from which both counter layouts are built: search, found medicines, bill lines,
 * totals and payment. Each part gets the same view, reads the cart and its computed figures from
 * it, and keeps no state. Changes go back to the shared cart through the helpers of `cart.ts`, or
 * through the view's actions and `save`, and the parts are then drawn from the new figures.
 */
import { shownAhead } from '#core/database/documents/numberMark.ts'
import { dotted } from '#core/formats/texts.ts'
import { billNumberText, lineAmount, nextNumber } from '#editions/shopTemplate/bills/bill.ts'
import { CounterSearchField, NothingFound, RestRow, WithKey } from '#editions/shopTemplate/counter/counterControls.tsx'
import { billMethods } from '#editions/shopTemplate/parties/payment.ts'
import type { Choice } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { BillLines, type BillLineView } from '#kit/counter/BillLines.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import type { PharmacyStore } from '../kind.ts'
import { MedicineRow } from '../medicines/MedicineTile.tsx'
import { needsPrescription, piecesText, saleUnits, unitChoice } from '../medicines/medicine.ts'
import { type SearchMode, sameFormula } from '../medicines/medicineSearch.ts'
import { shortExpiryText } from '../stock/expiry.ts'
import { sellableStock } from '../stock/stock.ts'
import { batchTexts } from './bill.ts'
import { percentOffLabel } from './billLayout.ts'
import { changeCart, changeLine, changeUnit, handedOver, type PricedLine } from './cart.ts'
import { chooseMethod } from './saveCart.tsx'
import { askQuantity, type CounterView } from './useCounter.tsx'

export interface ViewProps {
  view: CounterView
}

/** "Bill # 0012"; without the number while the older bills are still being read. */
export const nextBillName = (books: PharmacyStore): string =>
  books.bills.loaded
    ? `Bill # ${billNumberText(books, { no: shownAhead(books.shop, nextNumber(books.bills)) })}`
    : 'Bill'

/**
 * Every `SearchMode` needs an entry here, because `MedicineSearch` looks up the hint of the
 * current mode and takes it for granted that one is found.
 */
const searchModes: (Choice<SearchMode> & { hint: string })[] = [
  { value: 'all', label: 'Naam', hint: 'Naam, formula ya barcode likhein' },
  { value: 'formula', label: 'Formula', hint: 'Formula / salt likhein (ibuprofen)' },
  { value: 'barcode', label: 'Barcode', hint: 'Barcode ya batch #' },
]

export function MedicineSearch({ view: { search } }: ViewProps) {
  return (
    <Stack gap={8}>
      <CounterSearchField search={search} hint={searchModes.find(({ value }) => value === search.mode)!.hint} />
      <Segmented label="Kis se dhoondein" choices={searchModes} value={search.mode} onChange={search.start} wide />
    </Stack>
  )
}

/**
 * The list also stands there before anything is typed. Only a real search highlights a result, and
 * text made of blanks counts as none.
 */
export function FoundMedicines({ view: { books, search } }: ViewProps) {
  const [first] = search.found
  const isSearching = search.text.trim() !== ''
  if (!first) {
    // Tells a shop that has no medicines yet from a search that matched none.
    const title = books.medicines.rows.length === 0 ? 'Abhi koi dawai nahi' : 'Dawai nahi mili'
    return <NothingFound search={search} title={title} newLabel="Nayi dawai" />
  }
  // One is taken off for the first hit itself: 4 medicines of the same formula give "3 aur
  // brands". The count stays 0 in formula mode, where the hint would point to the tab already
  // open, and a count of 0 or less hides the row.
  const otherBrands = isSearching && search.mode !== 'formula' ? sameFormula(books, first).length - 1 : 0
  return (
    <>
      <VirtualList
        label="Dawaiyan"
        rows={search.found}
        rowKey={({ uid }) => uid}
        rowHeight={58}
        highlighted={isSearching ? search.cursor.result : undefined}
        onOpen={search.add}
      >
        {(medicine) => (
          <ListRow height={58}>
            <MedicineRow books={books} medicine={medicine} />
          </ListRow>
        )}
      </VirtualList>
      {otherBrands > 0 && (
        <ListRow>
          <Text size="small" tone="kind">
            {first.formula.split(' ')[0]} ki {otherBrands} aur brands — Formula tab mein dekhein
          </Text>
        </ListRow>
      )}
    </>
  )
}

/**
 * Lines are addressed by their key and not by their place, since `putMedicine` moves a line to the
 * end when it adds to it. Removing sets the quantity to 0, which `changeLine` filters out, so
 * typing 0 as the quantity removes a line in the same way.
 */
export function CartLines({ view: { counter, books, figures, search }, hint }: ViewProps & { hint: string }) {
  return (
    <BillLines
      label="Bill ki dawaiyan"
      lines={figures.lines.map((line) => lineView(books, line))}
      highlighted={search.cursor.line}
      row={search.cursor.row}
      latest={search.latest}
      onChange={(key, qty) => changeLine(counter, key, { qty })}
      onUnit={(key, unit) => changeUnit(counter, key, unit)}
      onQuantity={(key) => askQuantity(counter, key)}
      onRemove={(key) => changeLine(counter, key, { qty: 0 })}
      empty={<EmptyState icon="sale" title="Bill khali hai" text={hint} />}
    />
  )
}

/**
 * Turns a priced line into what the bill list shows. Batches and shortage come from the allocation
 * that `cartFigures` made for this render, so they are what the line would take now and not
 * something already reserved.
 */
function lineView(books: PharmacyStore, line: PricedLine): BillLineView {
  // `short` only decides whether the stock warning appears. The amount in it is the medicine's
  // whole sellable stock, not what is left over after this line.
  const { key, medicine, unit, alloc, short } = line
  const numbers = batchTexts(alloc)
  // A line already in 'goli' keeps that choice even when the shop's `loose` setting is off.
  // Otherwise its own unit could be absent from the choices, for instance for a medicine with
  // `perPatta` 1, which `usualUnit` puts on the bill in 'goli'.
  const units = saleUnits(medicine, books.settings.loose || unit === 'goli')
  return {
    key,
    name: medicine.name,
    detail: dotted(
      numbers && `Batch ${numbers}`,
      alloc[0]?.e > 0 && `Exp ${shortExpiryText(alloc[0].e)}`,
      medicine.rack && `Rack ${medicine.rack}`,
      unit === 'goli' && medicine.perPatta > 1 && 'khuli goli',
    ),
    warning: dotted(
      short > 0 && `Stock kam: ${piecesText(medicine, sellableStock(books, line.med))} bachi`,
      needsPrescription(medicine) && 'Parchi zaroori',
    ),
    units: units.map((one) => unitChoice(medicine, one)),
    unit,
    quantity: line.qty,
    step: 1,
    rate: line.price,
    amount: lineAmount(line),
  }
}

/**
 * `discountKey` is empty on the phone, where no key is shown beside the label. The label carries
 * the percentage from the cart, while the amount is the computed discount; an amount of 0 shows a
 * dash instead of a red minus.
 */
export function Totals({ view: { cart, figures, actions }, discountKey = '' }: ViewProps & { discountKey?: string }) {
  return (
    <Stack gap={0}>
      <KeyValueRow label={`${figures.lines.length} items (Subtotal)`} value={<Money amount={figures.subtotal} />} />
      <KeyValueRow
        label={<WithKey label={percentOffLabel(cart.discPct)} keys={discountKey} />}
        value={figures.disc > 0 ? <Money amount={figures.disc} sign="−" /> : '—'}
        tone={figures.disc > 0 ? 'danger' : undefined}
        onOpen={actions.disc}
      />
    </Stack>
  )
}

/**
 * For any method but cash the field is disabled and empty, because `handedOver` answers '' without
 * touching the `given` text. The change follows the same rule: 500 typed for a total of 450 gives
 * 50 in cash and 0 by another method, and too little cash gives 0 and not a minus. Submitting the
 * field saves and prints.
 */
export function Payment({
  view: { counter, cart, figures, givenField, save },
  givenKey = '',
}: ViewProps & { givenKey?: string }) {
  return (
    <>
      <Segmented
        label="Tareeqa"
        choices={billMethods}
        value={cart.method}
        onChange={(method) => chooseMethod(counter, method)}
        wide
        uneven
      />
      <NumberField
        ref={givenField}
        label={`Cash diya${givenKey && ` (${givenKey})`}`}
        value={handedOver(cart)}
        disabled={cart.method !== 'cash'}
        onChange={(given) => changeCart(counter, { given })}
        onSubmit={() => save('print')}
      />
      <RestRow cart={cart} owed={figures.total} change={figures.change} />
    </>
  )
}
