import { useCallback, useRef, useState } from 'react'
import { useNumberPlace } from '#core/shop/useNumberPlace.ts'
import { type SaveMode, useAfterSave, useSaveOnce } from '#editions/shopTemplate/counter/afterSave.tsx'
import { useCounterKeys } from '#editions/shopTemplate/counter/counterKeys.ts'
import { holdCart, reopenHeldCart, useHeldBills } from '#editions/shopTemplate/counter/heldBills.tsx'
import { type CounterField, useCounterSearch } from '#editions/shopTemplate/counter/useCounterSearch.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { focusField } from '#kit/keyboard/focus.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { useShared } from '#kit/sharedValue.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { formUnitWord, saleUnits, unitWord } from '../medicines/medicine.ts'
import { openMedicineEditor } from '../medicines/medicineEditor.tsx'
import { medicineByCode, medicineTexts, type SearchMode, searchMedicines } from '../medicines/medicineSearch.ts'
import { counterShortcuts, entries } from '../menu.ts'
import { savePrescriptionPhoto } from '../photos/photoCards.tsx'
import {
  type CartLine,
  type Counter,
  cartFigures,
  changeCart,
  changeLine,
  changeUnit,
  clearCart,
  isWholePieces,
  type PricedLine,
  putMedicine,
} from './cart.ts'
import { heldCarts } from './heldCarts.ts'
import { chooseCustomer, chooseMethod, saveCart } from './saveCart.tsx'

/** All that the counter's two layouts show and do. */
export type CounterView = ReturnType<typeof useCounter>

export function useCounter(counter: Counter) {
  const { books } = counter
  useNumberPlace()
  const cart = useShared(counter.cart)
  const figures = cartFigures(books, cart)
  const search = useMedicineSearch(counter, figures.lines)
  const { handOut } = useAfterSave()
  const { once, isBusy } = useSaveOnce(search)
  const givenField = useRef<CounterField>(null)
  const heldCount = useHeldBills(heldCarts(counter)).length

  async function save(mode: SaveMode, method?: string): Promise<void> {
    const bill = await once(() => saveCart(counter, method))
    if (bill) await handOut(bill, mode)
  }
  const { actions, keyOf } = useCounterKeys(counterShortcuts, !isBusy, (keyOf) => ({
    // the last one where no line is highlighted
    ...cartActions(counter, figures.lines.at(search.cursor.line)),
    search: () => search.start('all'),
    formula: () => search.start('formula'),
    barcode: () => search.start('barcode'),
    given: () => focusField(givenField.current),
    save: () => save('print'),
    wa: () => save('wa'),
    ...(books.settings.hold && {
      hold: () => holdCart(heldCarts(counter), keyOf('held')).then(search.focus),
      held: () => reopenHeldCart(heldCarts(counter)).then(search.focus),
    }),
  }))
  return { counter, books, cart, figures, search, actions, keyOf, save, isBusy, givenField, heldCount }
}

function cartActions(counter: Counter, marked: PricedLine | undefined) {
  const { books } = counter
  const units = marked ? saleUnits(marked.medicine, books.settings.loose) : []
  const question = { title: 'Sab hatayein?', text: 'Is bill ki sab dawaiyan hat jayein gi.', yes: 'Sab hatayein' }
  return {
    party: () => chooseCustomer(counter),
    udhaar: () => chooseMethod(counter, 'udhaar'),
    disc: () => askDiscount(counter),
    qty: () => marked && askQuantity(counter, marked.key),
    unit: () => marked && changeUnit(counter, marked.key, units[(units.indexOf(marked.unit) + 1) % units.length]),
    clear: async () => (!marked || (await confirm(question))) && clearCart(counter),
  }
}

function useMedicineSearch(counter: Counter, lines: readonly CartLine[]) {
  const { books } = counter
  const isPhone = useIsPhone()
  const mayAdd = useMenu().has(entries.meds)
  const [mode, setMode] = useState<SearchMode>('all')
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the medicines matter, not every other document
  const find = useCallback(
    (text: string) => (text.trim() ? searchMedicines(books, text, 30, mode) : books.medicines.rows.slice(0, 12)),
    [books.medicines, mode],
  )
  const search = useCounterSearch({
    find,
    texts: medicineTexts,
    takeByCode(code, take) {
      const medicine = medicineByCode(books, code)
      if (medicine) take(medicine)
      return medicine !== undefined
    },
    unknownCode: (code) => `Barcode "${code}" ki dawai nahi mili`,
    make: mayAdd ? (searched) => openMedicineEditor(books, undefined, { searched }) : undefined,
    put: (medicine) => putMedicine(counter, medicine),
    lines,
    setQty: (key, qty) => changeLine(counter, key, { qty }),
    editLine: (key) => askQuantity(counter, key),
    waitsForChoice: isPhone && mode !== 'barcode',
    startsWithScan: counter.opening.startsWithScan,
  })
  function start(next: SearchMode): void {
    setMode(next)
    search.focus()
  }
  return { ...search, mode, start }
}

/** `take` answers why it refuses the number. */
const askNumber = (title: string, label: string, value: number, take: (typed: number) => string | undefined) =>
  openForm({
    title,
    width: 420,
    saveLabel: 'OK',
    closesAtOnce: true,
    values: { text: numberFieldText(value) },
    fields: (form) => <NumberField label={label} {...bound(form, 'text')} />,
    save: ({ text }) => take(numberIn(text)),
  })

export async function askQuantity(counter: Counter, key: number): Promise<void> {
  const line = cartFigures(counter.books, counter.cart.get()).lines.find((one) => one.key === key)
  if (!line) return
  const { medicine, unit } = line
  await askNumber(medicine.name, `Tadaad (${unitWord(medicine, unit)})`, line.qty, (qty) => {
    if (qty <= 0) return 'Tadaad likhein'
    if (!isWholePieces(medicine, unit, qty)) return `Poori ${formUnitWord(medicine.form)} likhein`
    changeLine(counter, key, { qty })
  })
}

const askDiscount = (counter: Counter) =>
  askNumber('Discount %', 'Kitne %', counter.cart.get().discPct, (discPct) => {
    if (discPct > 100) return 'Discount 100% se zyada nahi ho sakta'
    changeCart(counter, { discPct })
  })

/** A prescription belongs to a customer, who is asked for first. */
export async function takePrescriptionPhoto(counter: Counter): Promise<void> {
  if (!counter.cart.get().cust) await chooseCustomer(counter)
  const { cust } = counter.cart.get()
  if (cust) await savePrescriptionPhoto(counter.books, cust)
}
