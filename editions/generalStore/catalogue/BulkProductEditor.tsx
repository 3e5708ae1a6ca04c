import { useMemo, useState, useSyncExternalStore } from 'react'
import { bulkUpdateProducts } from '#core/products/bulk/bulkInSlices.ts'
import { productBrands, productCategories } from '#core/products/categoriesAndBrands.ts'
import { extrasOf } from '#core/products/packsAndExtras.ts'
import type { Product } from '#core/products/product.ts'
import { findProducts } from '#core/products/productSearch.ts'
import { productFieldsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { withBulkProgress } from '#documents/background/withProgress.tsx'
import { printShelfTags } from '#documents/labels/printShelfTags.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { refuseNoNumber } from '#kit/fields/refuseNoNumber.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useLeaveQuestion } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDiscard } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { ListToolbar } from '#kit/shapes/ListToolbar.tsx'
import { useFoundRows } from '#kit/shapes/useFoundRows.ts'
import { type SharedValue, sharedValue } from '#kit/sharedValue.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { productEntries } from '../products/menu.ts'
import { asDropdown, categoryFilter, isRunningLow, isSoldOut, nameFilter } from '../products/productFilters.ts'
import { usePreparedSearch } from '../products/usePreparedSearch.ts'
import { gridColumns } from './gridColumns.tsx'
import { changedCells, type GridTexts, gridEdits, gridProblem } from './gridEdits.ts'
import { exportProductsExcel } from './ProductImportScreen.tsx'

const NONE: never[] = []
const stockFilter = {
  label: 'Stock',
  choices: [
    { value: '', label: 'Sab' },
    { value: 'kam', label: 'Kam', keeps: isRunningLow },
    { value: 'khatam', label: 'Khatam', keeps: isSoldOut },
  ],
}

function useFoundProducts() {
  const shop = useShopController()
  const products = useShop((shop) => shop.products)
  const brands = useShop(productBrands)
  const brandFilter = nameFilter('Brand', brands, (product) => extrasOf(shop, product)?.brand ?? '', 'Sab')
  const search = {
    hint: 'Naam, barcode ya brand se dhoondein',
    find: (text: string) => findProducts(shop, text, Number.POSITIVE_INFINITY),
  }
  const filters = [categoryFilter(useShop(productCategories)), ...(brands.length > 0 ? [brandFilter] : []), stockFilter]
  usePreparedSearch()
  return { search, list: useFoundRows(products.rows, { search, filters: filters.map(asDropdown), version: products }) }
}

/** The catalogue as a table whose rates, brands and racks are typed over and saved at once. */
export function BulkProductEditor() {
  const shop = useShopController()
  const { search, list } = useFoundProducts()
  const rows = list.found?.rows ?? NONE
  const [texts] = useState(() => sharedValue<GridTexts>(new Map()))
  const [selected, setSelected] = useState<ReadonlySet<number>>(new Set())
  const fields = useShop((shop) => productFieldsOf(shop).join())
  const isPhone = useIsPhone()
  const columns = useMemo(
    () => [tickColumn(rows, selected, setSelected), ...gridColumns(texts, fields.split(','), isPhone)],
    [rows, selected, texts, fields, isPhone],
  )
  const printTags = () =>
    printShelfTags(
      shop,
      shop.products.rows.filter(({ id }) => selected.has(id)),
    )
  useLeaveQuestion(() => texts.get().size === 0 || confirmDiscard())
  return (
    <Page
      title="Bulk Edit + Shelf Tag"
      subtitle={`${rows.length} products`}
      fills
      actions={[
        { label: `Shelf tag (${selected.size})`, icon: 'barcode', disabled: selected.size === 0, run: printTags },
        { label: 'Excel download', icon: 'download', run: () => exportProductsExcel(shop) },
        { label: 'Sab ka rate %', icon: 'rates', run: () => openEntry(productEntries.bulkRates) },
      ]}
      band={<ListToolbar list={list} search={search} />}
      bottom={<SaveBar texts={texts} />}
    >
      <DataTable
        label="Products"
        columns={columns}
        rows={list.found?.rows}
        rowKey={(product) => product.id}
        rowHeight={47}
        minWidth={columns.reduce((sum, { width = 170 }) => sum + width + 12, 20)}
        empty="Koi product nahi mila"
        fill
        surface
      />
    </Page>
  )
}

function tickColumn(
  rows: readonly Product[],
  selected: ReadonlySet<number>,
  select: (ids: ReadonlySet<number>) => void,
): Column<Product> {
  function tick(products: readonly Product[], on: boolean) {
    const ids = new Set(selected)
    for (const { id } of products) on ? ids.add(id) : ids.delete(id)
    select(ids)
  }
  const box = (label: string, products: readonly Product[]) => (
    <Checkbox
      label={label}
      hideLabel
      checked={products.length > 0 && products.every(({ id }) => selected.has(id))}
      onChange={(on) => tick(products, on)}
    />
  )
  return { label: '', heading: box('Sab chunein', rows), width: 28, cell: (product) => box(product.name, [product]) }
}

function SaveBar({ texts }: { texts: SharedValue<GridTexts> }) {
  const shop = useShopController()
  const changes = useSyncExternalStore(texts.subscribe, () => changedCells(texts.get()))
  const [isSaving, setSaving] = useState(false)

  async function saveBulkChanges() {
    const sent = texts.get()
    if (isSaving || sent.size === 0) return
    const problem = refuseNoNumber() ?? gridProblem(sent)
    if (problem) return notice(problem, true)
    setSaving(true)
    const saved = await withBulkProgress('Save sab', (run) => bulkUpdateProducts(shop, gridEdits(sent), run), {
      canStop: false,
    }).finally(() => setSaving(false))
    // what was typed meanwhile stays
    texts.set(new Map([...texts.get()].filter(([id, cells]) => sent.get(id) !== cells)))
    notice(`${saved} products save ho gaye`)
  }

  const discard = async () => (await confirmDiscard()) && texts.set(new Map())
  useShortcuts(formShortcuts, { 'form.save': saveBulkChanges })
  return (
    <Stack row gap={8} grow>
      {changes > 0 && <Pill tone="warning">{changes} tabdeeliyan</Pill>}
      <Stack grow>
        <Text size="label" oneLine>
          {changes > 0 ? 'Abhi save nahi hui' : 'Khane mein likh kar rate badlein'}
        </Text>
      </Stack>
      {changes > 0 && (
        <Button kind="quiet" icon="close" iconOnly label="Tabdeeliyan hatayein" enter="skip" onPress={discard} />
      )}
      <Button
        kind="primary"
        icon="check"
        label={isSaving ? 'Save ho raha hai…' : 'Save sab'}
        disabled={isSaving || changes === 0}
        onPress={saveBulkChanges}
      />
    </Stack>
  )
}
