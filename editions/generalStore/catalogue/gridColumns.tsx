import { useSyncExternalStore } from 'react'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import type { Product } from '#core/products/product.ts'
import { isLowOnStock } from '#core/products/stock/stockFigures.ts'
import { useShop } from '#core/shop/useShop.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { typedNumber } from '#kit/formats/typedNumber.ts'
import type { SharedValue } from '#kit/sharedValue.ts'
import { Text } from '#kit/typography/Text.tsx'
import { bulkCellText, type CellKey, type GridTexts, isTextCell, withCell } from './gridEdits.ts'

interface CellProps {
  product: Product
  texts: SharedValue<GridTexts>
}

const barcodeColumn: Column<Product> = {
  label: 'Barcode',
  width: 116,
  cell: ({ barcode }) => (
    <Text size="label" oneLine>
      {barcode}
    </Text>
  ),
}

/** The columns of the product grid; `fields` are the optional ones that the shop has switched on. */
export function gridColumns(
  texts: SharedValue<GridTexts>,
  fields: readonly string[],
  narrow: boolean,
): Column<Product>[] {
  const editable = (key: CellKey, label: string, width = 92): Column<Product> => ({
    label,
    width,
    cell: (product) => <EditCell product={product} texts={texts} cellKey={key} label={label} />,
  })
  const optional = (key: CellKey, label: string, width?: number) =>
    fields.includes(key) ? [editable(key, label, width)] : []
  return [
    // a phone has no room for it before the rates
    ...(narrow ? [] : [barcodeColumn]),
    { label: 'Naam', cell: ({ name }) => <Text twoLines>{name}</Text> },
    ...optional('brand', 'Brand', 110),
    editable('purchase', 'Khareed'),
    editable('sale', 'Sale'),
    editable('wholesale', 'Wholesale'),
    { label: 'Munafa', width: 64, align: 'right', cell: (product) => <Margin product={product} texts={texts} /> },
    ...optional('dealer', 'Dealer'),
    ...optional('mrp', 'MRP'),
    { label: 'Stock', width: 60, align: 'right', cell: (product) => <Stock product={product} /> },
    ...optional('rack', 'Rack', 80),
  ]
}

/** Each cell follows its own text, so that a typed letter draws one field and not the table. */
function useCell({ product, texts }: CellProps, key: CellKey) {
  const stored = useShop((shop) => bulkCellText(shop, product, key))
  const typed = useSyncExternalStore(texts.subscribe, () => texts.get().get(product.id)?.[key])
  return { stored, typed, text: typed ?? stored }
}

function EditCell({ cellKey, label, ...cell }: CellProps & { cellKey: CellKey; label: string }) {
  const { product, texts } = cell
  const { stored, typed, text } = useCell(cell, cellKey)
  const Field = isTextCell(cellKey) ? TextField : NumberField
  return (
    <Field
      label={`${label}: ${product.name}`}
      hideLabel
      size="small"
      isPrivate
      isChanged={typed !== undefined}
      value={text}
      onChange={(next) => texts.set(withCell(texts.get(), product.id, cellKey, next, stored))}
    />
  )
}

function Margin(cell: CellProps) {
  const purchase = typedNumber(useCell(cell, 'purchase').text) ?? 0
  const sale = typedNumber(useCell(cell, 'sale').text) ?? 0
  if (purchase <= 0 || sale <= 0) return '-'
  return (
    <Text size="small" tone={sale < purchase ? 'danger' : 'success'}>
      {amountText(((sale - purchase) / purchase) * 100, 1)}%
    </Text>
  )
}

function Stock({ product }: { product: Product }) {
  const stock = quantityText(product.stockQuantity)
  return isLowOnStock(product) ? (
    <Text size="small" tone="danger">
      <b>{stock}</b>
    </Text>
  ) : (
    stock
  )
}
