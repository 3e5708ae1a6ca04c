import { refusalOf } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Text } from '#kit/typography/Text.tsx'
import type { TradeStore } from '../BooksStore.ts'
import { displayName, largestUnit, type StockItem, unitChoices, unitNamed } from '../items/item.ts'
import { qtyAt, totalQty } from './stock.ts'
import { otherPlace, type Place, placeChoices, placeLabel, shiftText } from './stockMove.ts'

interface Typed {
  loc: Place
  qty: string
  unit: string
  note: string
}

const inBaseUnits = (item: StockItem, { qty, unit }: Typed) => roundTo3Decimals(numberIn(qty) * unitNamed(item, unit).f)

function QuantityFields({ label, item, form }: { label: string; item: StockItem; form: FormState<Typed> }) {
  return (
    <Panes shares={[3, 2]} stackBelow={0}>
      <NumberField label={label} autoFocus {...bound(form, 'qty')} />
      <Dropdown label="Unit" choices={unitChoices(item)} {...bound(form, 'unit')} />
    </Panes>
  )
}

const directions = placeChoices.toReversed().map(({ value }) => ({ value, label: shiftText(value) }))

/** Moves goods between godam and dukaan. */
export async function openShiftDialog(books: TradeStore, item: StockItem): Promise<void> {
  const uid = books.kind.families.stockMoves.newId()
  const shifted = await openForm<Typed>({
    title: `Shift • ${displayName(item)}`,
    width: 420,
    saveLabel: 'Shift karein',
    values: { loc: 'godam', qty: '', unit: largestUnit(item).n, note: '' },
    fields: (form) => {
      const { loc } = form.values
      return (
        <>
          <Segmented
            label="Kahan se kahan"
            choices={directions}
            value={loc}
            onChange={(loc) => form.set({ loc })}
            wide
          />
          <Text>{`${placeLabel(loc)} mein: ${quantityText(qtyAt(books, item.uid, loc), item.base)}`}</Text>
          <QuantityFields label="Miqdar" item={item} form={form} />
          <TextField label="Note (optional)" {...bound(form, 'note')} />
        </>
      )
    },
    save: async (typed) => {
      const note = typed.note.trim() || `${quantityText(numberIn(typed.qty), typed.unit)} shift`
      const shift = { item: item.uid, loc: typed.loc, qty: inBaseUnits(item, typed), note }
      return refusalOf(await books.db.shiftStock(uid, shift))
    },
  })
  if (shifted)
    notice(`${quantityText(inBaseUnits(item, shifted), item.base)} ${placeLabel(otherPlace(shifted.loc))} mein shift`)
}

/** Makes the stock of a place what was counted there. With the godam switched off everything is counted as one stock. */
export async function openCountDialog(books: TradeStore, item: StockItem): Promise<void> {
  const uid = books.kind.families.stockMoves.newId()
  const { godam } = books.settings
  await openForm<Typed>({
    title: `Stock theek • ${displayName(item)}`,
    width: 420,
    values: { loc: 'vodevu', qty: '', unit: item.base, note: '' },
    fields: (form) => {
      const { loc } = form.values
      const stock = godam ? qtyAt(books, item.uid, loc) : totalQty(books, item.uid)
      return (
        <>
          {godam && (
            <Segmented label="Jagah" choices={placeChoices} value={loc} onChange={(loc) => form.set({ loc })} wide />
          )}
          <Text>{`Abhi: ${quantityText(stock, item.base)} • asal mein kitna hai likhein`}</Text>
          <QuantityFields label="Asal stock" item={item} form={form} />
          <TextField label="Wajah (toot gaya, ginti ...)" {...bound(form, 'note')} />
        </>
      )
    },
    save: async (typed) => {
      // An empty field must not empty the shelf.
      if (typedNumber(typed.qty) === undefined) return 'Asal stock likhein'
      const count = { item: item.uid, qty: inBaseUnits(item, typed), note: typed.note.trim() }
      return refusalOf(await books.db.countStock(uid, { ...count, loc: godam ? typed.loc : undefined }))
    },
  })
}
