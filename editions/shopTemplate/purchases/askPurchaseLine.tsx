import { quantityText, rateText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { dotted } from '#core/formats/texts.ts'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { priceText } from '#kit/formats/money.ts'
import { numberFieldText, numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { baseQty } from '../bills/bill.ts'
import type { GoodsPages, RateHintProps } from '../items/GoodsPages.ts'
import { allUnits, displayName, largestUnit } from '../items/item.ts'
import { unitsAfter } from '../items/rates.ts'
import { supplierRate } from './lastPurchaseRate.ts'
import type { PurchaseLine } from './purchase.ts'

type Typed = Record<'qty' | 'unit' | 'rate' | 'retail', string>

/** Asks for a new line of an item, or for changes to one. */
export async function askPurchaseLine(
  { RateHint }: GoodsPages['purchase'],
  about: Pick<RateHintProps, 'books' | 'item' | 'purchase'>,
  line?: PurchaseLine,
): Promise<PurchaseLine | undefined> {
  const { books, item } = about
  // A stored line keeps its unit, also when the item has lost it or counts it differently by now.
  const factors = new Map(allUnits(item).map(({ n, f }) => [n, f]))
  if (line) factors.set(line.unit, line.f)
  const lineOf = ({ qty, unit, rate, retail }: Typed): PurchaseLine => ({
    item: item.uid,
    name: books.kind.lineName(item),
    unit,
    f: factors.get(unit) ?? 1,
    qty: numberIn(qty),
    rate: numberIn(rate),
    retail: typedNumber(retail) || undefined,
  })
  const inUnit = (typed: Typed, unit: string) => {
    const { rate, f } = lineOf(typed)
    return { unit, rate: numberFieldText(roundMoney((rate / f) * (factors.get(unit) ?? 1))) }
  }
  const inBase = (typed: PurchaseLine) =>
    typed.f !== 1 && typed.qty > 0 && `= ${quantityText(baseQty(typed), item.base)}`
  const unitRates = (retail: number) =>
    dotted(...unitsAfter(books.kind, item, { retail }).map(({ n, r }) => !!r && `${n} ${priceText(r)}`))
  const largest = largestUnit(item)
  const typed = await openForm<Typed>({
    title: displayName(item),
    width: 420,
    saveLabel: line ? 'OK' : 'Add karein',
    values: {
      qty: numberFieldText(line?.qty),
      unit: line?.unit ?? largest.n,
      rate: numberFieldText(line?.rate ?? supplierRate(books, item, largest.f, about.purchase)),
      retail: numberFieldText(line?.retail),
    },
    fields: (form) => (
      <>
        <Panes shares={[2, 3]} stackBelow={0}>
          <Dropdown
            label="Unit"
            choices={[...factors.keys()].map((value) => ({ value, label: value }))}
            value={form.values.unit}
            onChange={(unit) => form.set(inUnit(form.values, unit))}
          />
          <NumberField label="Miqdar" autoFocus help={inBase(lineOf(form.values))} {...bound(form, 'qty')} />
        </Panes>
        <NumberField label={`Khareed rate / ${form.values.unit}`} {...bound(form, 'rate')} />
        <RateHint {...about} line={lineOf(form.values)} isFull />
        <NumberField
          label={`Naya retail rate / ${item.base} (opt. abhi ${rateText(item.retail)})`}
          help={form.values.retail !== numberFieldText(line?.retail) && unitRates(numberIn(form.values.retail))}
          {...bound(form, 'retail')}
        />
      </>
    ),
    save: (values) => (lineOf(values).qty > 0 ? undefined : 'Miqdar likhein'),
  })
  return typed && lineOf(typed)
}
