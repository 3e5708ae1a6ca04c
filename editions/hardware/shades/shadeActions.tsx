import { barcodeTextOf, linesBlock, receiptData } from '#core/receipts/receipt.ts'
import { receiptQrPayload } from '#core/receipts/receiptQrPayload.ts'
import { sendPaper } from '#editions/shared/papers/paper.tsx'
import { letterhead } from '#editions/shopTemplate/BooksStore.ts'
import { openNewSale } from '#editions/shopTemplate/counter/openNewSale.tsx'
import { allUnits } from '#editions/shopTemplate/items/item.ts'
import { customerName } from '#editions/shopTemplate/parties/balances.ts'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { nameWithSize, sellingUnit } from '../items/item.ts'
import type { HardwareStore } from '../kind.ts'
import { type Formula, shadeDisplayName } from './shade.ts'

type Tints = Formula['tints']

/** Changes or deletes the tint at a position, or adds one after the last. */
export function editShadeTint(tints: Tints, position: number, onChange: (tints: Tints) => void): Promise<unknown> {
  const tint = tints.at(position)
  const put = (...others: Tints) => void onChange(tints.toSpliced(position, 1, ...others))
  return openForm({
    title: tint ? 'Tint badlein' : 'Tint add karein',
    width: 420,
    values: { n: tint?.n ?? '', q: tint?.q ?? '' },
    fields: (form) => (
      <>
        <TextField label="Tint (Yellow Oxide)" {...bound(form, 'n')} />
        <TextField label="Miqdar (12 shot / 1 gallon)" {...bound(form, 'q')} />
      </>
    ),
    save: ({ n, q }) => (n.trim() ? put({ n: n.trim(), q: q.trim(), c: tint?.c }) : 'Tint ka naam likhein'),
    otherSave: tint && { label: 'Delete', save: () => put() },
  })
}

/** Shares the label for the can as a picture. */
export function printShadeLabel(books: HardwareStore, formula: Formula, cust: string): Promise<boolean> {
  const { brand, code, name, product, size, tints } = formula
  const shade = shadeDisplayName(formula)
  const customer = cust && customerName(books, cust)
  const date = Date.now()
  const receipt = receiptData({
    ...letterhead(books),
    kind: 'slip',
    title: 'PAINT SHADE',
    tagline: 'PAINT SHADE LABEL',
    subtitle: shade,
    billNo: code || 'SHADE',
    barcodeText: barcodeTextOf(code) || 'SHADE',
    date,
    customerName: customer,
    customerPhone: '',
    paymentMethod: '',
    metaRows: [
      ['Shade', shade],
      ['Customer', customer],
      ['Paint', `${product} - 1 ${size}`],
      ['Tareekh', dateText(date)],
    ],
    summaryRows: [],
    totalLabel: 'SHADE',
    total: 0,
    totalTextOverride: code || name || '-',
    currency: '',
    blocks: [
      { ...linesBlock(`Tint formula (1 ${size})`), pairs: tints.map(({ n, q }) => [n, q] as const) },
      linesBlock('Zaroori', 'Dobara yehi rang chahiye to ye label sath layein.'),
    ],
    qrData: receiptQrPayload('HWSHADE', brand, code),
    qrTitle: 'Shade',
    qrCaption: shade,
    stamp: 'PAID',
    settled: true,
  })
  const text = [shade, ...tints.map(({ n, q }) => `${n}: ${q}`)].join('\n')
  return sendPaper(books.shop, { receipt, text }, 'thermal58')
}

/** Asks which of the shop's paints is tinted and how much of it, and opens the counter with it. */
export async function addShadeToBill(books: HardwareStore, formula: Formula, cust: string): Promise<void> {
  const word = formula.product.split(' ')[0].toLowerCase()
  const paints = books.items.rows.filter(({ cat }) => cat === 'paint')
  if (paints.length === 0) return notice('Pehle Stock mein paint item banayein', true)
  const { fitting = [], others = [] } = Object.groupBy(paints, ({ name }) =>
    name.toLowerCase().includes(word) ? 'fitting' : 'others',
  )
  const choices = [...fitting, ...others].map((item) => ({ value: item, label: nameWithSize(item) }))
  const unitOf = (item: (typeof paints)[number]) =>
    allUnits(item).some(({ n }) => n === formula.size) ? formula.size : sellingUnit(item)
  const chosen = await openForm({
    title: 'Bill mein daalein',
    subtitle: shadeDisplayName(formula),
    width: 420,
    values: { item: choices[0].value, qty: '2' },
    fields: (form) => (
      <>
        <NumberField label={`Kitne ${unitOf(form.values.item)}`} {...bound(form, 'qty')} />
        <Dropdown
          label="Paint item"
          choices={choices}
          value={form.values.item}
          onChange={(item) => form.set({ item })}
        />
      </>
    ),
    saveLabel: 'Daalein',
    save: ({ qty }) => (typedNumber(qty) ? undefined : 'Miqdar likhein'),
  })
  if (!chosen) return
  const line = { item: chosen.item.uid, unit: unitOf(chosen.item), qty: numberIn(chosen.qty) }
  openNewSale({ cust, lines: [{ ...line, shade: shadeDisplayName(formula) }] })
}
