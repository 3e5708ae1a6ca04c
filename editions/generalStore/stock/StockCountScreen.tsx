import { useMemo, useRef, useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { applyStockCount } from '#core/products/bulk/bulkInSlices.ts'
import { productCategories } from '#core/products/categoriesAndBrands.ts'
import type { Product } from '#core/products/product.ts'
import { productsByBarcode } from '#core/products/productSearch.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { withBulkProgress } from '#documents/background/withProgress.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { FieldButton } from '#kit/fields/FieldButton.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { cameraScan } from '#kit/files/cameraScan.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn, numberProblem } from '#kit/formats/typedNumber.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useLeaveQuestion } from '#kit/frame/PageStack.tsx'
import { fieldWords, focusables } from '#kit/keyboard/focus.ts'
import { useScans } from '#kit/keyboard/useScans.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm, confirmDiscard } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { ListToolbar } from '#kit/shapes/ListToolbar.tsx'
import { useFoundRows } from '#kit/shapes/useFoundRows.ts'
import { Text } from '#kit/typography/Text.tsx'
import { categoryFilter } from '../products/productFilters.ts'
import { countChanges, missingOrOver, type TypedCount, type TypedCounts, typedCount } from './stockCount.ts'

/** Counting the shelves: type or scan what is there, then bring the stock to it. */
export function StockCountScreen() {
  const shop = useShopController()
  const products = useShop((shop) => shop.products)
  const [counts, setCounts] = useState<TypedCounts>({})
  const goods = useMemo(() => products.rows.filter((product) => !product.isRental), [products])
  const list = useFoundRows(goods, {
    search: { hint: '', texts: ({ name, barcode }) => [name, barcode] },
    filters: [categoryFilter(useShop(productCategories))],
    version: goods,
  })
  const { changes, problems } = countChanges(shop, counts)
  const setCount = (product: Product, text: string) =>
    setCounts((old) => ({ ...old, [product.id]: typedCount(product, text) }))

  function countScannedCode(code: string): boolean {
    const [product] = productsByBarcode(shop, code)
    if (!product) return false
    const counted = quantityText(numberIn(counts[product.id]?.text ?? '') + 1)
    setCount(product, counted)
    notice(`${product.name}: ${counted}`)
    return true
  }

  async function apply() {
    const [, unread] = Object.entries(counts).find(([, { text }]) => numberProblem(text)) ?? []
    if (unread) return notice(`"${unread.text}": ${numberProblem(unread.text)}`, true)
    if (changes.length === 0) return notice(problems.join('\n'), true)
    const text = [`${changes.length} products ka stock gine hue maal ke barabar ho jayega.`, ...problems].join('\n')
    if (!(await confirm({ title: 'Stock theek karein?', text, yes: 'Haan' }))) return
    // other counters may have sold while the question was open
    const { changes: wanted } = countChanges(shop, counts)
    const counted = new Map(wanted.map(({ id, count }) => [id, count]))
    await withBulkProgress('Stock Ginti', async (run) => {
      // what is stored is forgotten at once: after a run that was stopped, it would be applied a second time
      const progress = (done: number, all: number) => {
        const stored = new Set(wanted.slice(0, done).map(({ id }) => String(id)))
        setCounts((old) => Object.fromEntries(Object.entries(old).filter(([id]) => !stored.has(id))))
        run.progress?.(done, all)
      }
      const changed = await applyStockCount(shop, counted, { ...run, progress })
      if (!run.signal?.aborted) setCounts({})
      notice(`${changed} products ka stock theek ho gaya`)
    })
  }

  useLeaveQuestion(() => changes.length === 0 || confirmDiscard())
  return (
    <Page
      title="Stock Ginti"
      fills
      band={
        <Stack gap={8}>
          <ScanField list={list} count={countScannedCode} />
          <ListToolbar list={list} />
        </Stack>
      }
      bottom={changes.length > 0 && <Summary values={changes.map(({ value }) => value)} />}
      floating={{
        label: 'Stock theek karein',
        icon: 'check',
        disabled: changes.length + problems.length === 0,
        run: apply,
      }}
    >
      <DataTable
        label="Stock Ginti"
        columns={countColumns(counts, setCount)}
        rows={list.found?.rows}
        rowKey={(product) => product.id}
        rowHeight={56}
        empty="Koi product nahi mila"
        fill
        surface
      />
    </Page>
  )
}

interface ScanFieldProps {
  list: ReturnType<typeof useFoundRows<Product>>
  count: (code: string) => boolean
}

function ScanField({ list, count }: ScanFieldProps) {
  const { text, setText } = list
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  useScans(count, { searchField: field })
  const submit = (code = '') => {
    if (!code.trim()) return
    if (count(code)) return setText('')
    // a name leads to the count of its product
    const isName = /\D/.test(code)
    const named = isName && list.meant()
    if (named)
      return focusables()
        .find((one) => fieldWords(one) === countLabel(named).toLowerCase())
        ?.focus()
    if (!isName || list.findNow().rows.length === 0) notice(`Nahi mila: ${code}`, true)
    // the next scan replaces it
    field.current?.select()
  }
  return (
    <SearchField
      ref={field}
      label="Search: naam ya barcode"
      hint="Naam ya barcode (scan = +1)"
      autoFocus
      value={text}
      onChange={setText}
      onSubmit={submit}
      suffix={<FieldButton icon="barcode" label="Scan" mouseOnly onPress={async () => submit(await cameraScan())} />}
    />
  )
}

const countLabel = ({ name }: Product) => `Gina: ${name}`

const countColumns = (counts: TypedCounts, setCount: (product: Product, text: string) => void): Column<Product>[] => [
  { label: 'Product', cell: (product) => <CountedProduct product={product} count={counts[product.id]} /> },
  {
    label: 'Gina',
    width: 92,
    cell: (product) => (
      <NumberField
        label={countLabel(product)}
        hideLabel
        size="small"
        value={counts[product.id]?.text ?? ''}
        onChange={(text) => setCount(product, text)}
      />
    ),
  },
]

function CountedProduct({ product, count }: { product: Product; count?: TypedCount }) {
  const difference = count ? missingOrOver(product, count) : 0
  return (
    <>
      <Text size="name">{product.name}</Text>
      <Text size="label" tone={difference === 0 ? undefined : difference > 0 ? 'success' : 'danger'}>
        App mein {quantityText(product.stockQuantity, product.unit)}
        {difference !== 0 && (difference > 0 ? `  •  +${difference} zyada` : `  •  ${difference} kam`)}
      </Text>
    </>
  )
}

function Summary({ values }: { values: number[] }) {
  const up = sumOf(values, (value) => Math.max(0, value))
  const down = sumOf(values, (value) => Math.max(0, -value))
  return (
    <Text size="small">
      <b>{values.length} items badlenge</b> • zyada {money(up)} • kam {money(down)} (khareed qeemat)
    </Text>
  )
}
