/*
 * Lets the user count goods on the shelves and then sets the stock to what was counted. Typed
 * fields and scans both write texts into `counts`, by product id. On each render `changesOf`
 * compares these texts with the present stock, and its result feeds the summary, the button, the
 * question on leaving and `apply`. Nothing reaches the stock before `apply` is confirmed.
 */
import { useMemo, useRef, useState } from 'react'
import { quantityText } from '../../core/formats/numberText.ts'
import { roundTo3Decimals } from '../../core/formats/rounding.ts'
import { sumOf } from '../../core/formats/sumOf.ts'
import { applyStockCount } from '../../core/products/bulk/bulkInSlices.ts'
import { productCategories } from '../../core/products/categoriesAndBrands.ts'
import type { Product } from '../../core/products/product.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { withBulkProgress } from '../../documents/background/withProgress.tsx'
import { type Column, DataTable } from '../../kit/data/DataTable.tsx'
import { FieldButton } from '../../kit/fields/FieldButton.tsx'
import { NumberField } from '../../kit/fields/NumberField.tsx'
import { SearchField } from '../../kit/fields/SearchField.tsx'
import { cameraScan } from '../../kit/files/cameraScan.tsx'
import { money } from '../../kit/formats/money.ts'
import { numberIn, typedNumber } from '../../kit/formats/typedNumber.ts'
import { Page } from '../../kit/frame/Page.tsx'
import { useLeaveQuestion } from '../../kit/frame/PageStack.tsx'
import { useScans } from '../../kit/keyboard/useScans.ts'
import { Stack } from '../../kit/layout/Stack.tsx'
import { confirm, confirmDiscard } from '../../kit/overlays/confirm.tsx'
import { notice } from '../../kit/overlays/notice.ts'
import { ListToolbar } from '../../kit/shapes/ListToolbar.tsx'
import { useFoundRows } from '../../kit/shapes/useFoundRows.ts'
import { Text } from '../../kit/typography/Text.tsx'
import { categoryFilter } from '../products/productFilters.ts'

/** What was typed, by product id. */
type Counts = Readonly<Record<number, string>>

/** An empty or unreadable field says nothing about the stock. */
const differenceOf = (product: Product, text = ''): number =>
  roundTo3Decimals((typedNumber(text) ?? product.stockQuantity) - product.stockQuantity)

/**
 * Goes through the typed texts, not the rows on screen, so a search or filter does not drop a
 * count. With 10 in stock, "7" typed and a purchase price of 50, the result is `counted: 7, value:
 * -150`.
 */
const changesOf = (shop: ShopController, counts: Counts) =>
  Object.entries(counts).flatMap(([id, text]) => {
    // Object keys are texts, while products are looked up by number. A product that is no longer
    // there is left out.
    const product = shop.products.get(Number(id))
    const difference = product ? differenceOf(product, text) : 0
    if (!product || difference === 0) return []
    // `counted` is the new stock itself, not the difference. The `!` holds because an unreadable
    // text gives a difference of 0 and has already been left out above.
    return { id: product.id, counted: typedNumber(text)!, value: difference * product.purchasePrice }
  })

/** Counting the shelves: type or scan what is there, then bring the stock to it. */
export function StockCountScreen() {
  const shop = useShopController()
  const products = useShop((shop) => shop.products)
  const [counts, setCounts] = useState<Counts>({})
  // Rental products are not listed for counting. The memo keeps the same array until the products
  // change, and that array also serves as the list's `version`.
  const goods = useMemo(() => products.rows.filter((product) => !product.isRental), [products])
  const list = useFoundRows(goods, {
    search: { hint: '', texts: ({ name, barcode }) => [name, barcode] },
    filters: [categoryFilter(useShop(productCategories))],
    version: goods,
  })
  const changes = changesOf(shop, counts)
  // Builds on the latest state, so that setting one product keeps the counts of the others.
  const setCount = (id: number, text: string) => setCounts((old) => ({ ...old, [id]: text }))

  // Adds one to the count typed so far, not to the stock: with "3" in the field, a scan makes it
  // "4". The answer tells `ScanField` whether the code belongs to a product.
  function countScannedCode(code: string): boolean {
    const [product] = shop.products.where('barcode', code.trim())
    if (!product) return false
    const counted = quantityText(numberIn(counts[product.id] ?? '') + 1)
    setCount(product.id, counted)
    notice(`${product.name}: ${counted}`)
    return true
  }

  async function apply() {
    // The number is that of products whose stock would change; a count equal to the stock is not
    // among them.
    const text = `${changes.length} products ka stock gine hue maal ke barabar ho jayega.`
    if (!(await confirm({ title: 'Stock theek karein?', text, yes: 'Haan' }))) return
    const counted = new Map(changes.map(({ id, counted }) => [id, counted]))
    await withBulkProgress('Stock Ginti', async (run) => {
      const changed = await applyStockCount(shop, counted, run)
      // After a stopped run the typed counts stay, so products that still differ can be applied
      // again. Clearing them would lose the rest of the count.
      if (!run.signal?.aborted) setCounts({})
      notice(`${changed} products ka stock theek ho gaya`)
    })
  }

  // Only counts that differ from the stock are worth a question; otherwise leaving is allowed at
  // once.
  useLeaveQuestion(async () => changes.length === 0 || (await confirmDiscard()))
  return (
    <Page
      title="Stock Ginti"
      fills
      band={
        <Stack gap={8}>
          <ScanField text={list.text} setText={list.setText} count={countScannedCode} />
          <ListToolbar list={list} />
        </Stack>
      }
      bottom={changes.length > 0 && <Summary values={changes.map(({ value }) => value)} />}
      floating={{ label: 'Stock theek karein', icon: 'check', disabled: changes.length === 0, run: apply }}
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

/**
 * One field both filters the list and takes codes. Scanner input, a submitted text and the camera
 * all end in `count`.
 */
function ScanField(props: { text: string; setText: (text: string) => void; count: (code: string) => boolean }) {
  const { text, setText, count } = props
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  useScans(count, { searchField: field })
  // The default turns a missing code into an empty text, and an empty one is ignored without a
  // message.
  const submit = (code = '') => {
    if (!code.trim()) return
    // A counted code is cleared from the search, as it would otherwise go on filtering the list.
    // An unknown one stays there, selected.
    if (count(code)) return setText('')
    notice(`Nahi mila: ${code}`, true)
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

/**
 * The columns close over `counts`, so they are built again on each render to show the latest
 * texts.
 */
const countColumns = (counts: Counts, setCount: (id: number, text: string) => void): Column<Product>[] => [
  { label: 'Product', cell: (product) => <CountedProduct product={product} text={counts[product.id]} /> },
  {
    label: 'Gina',
    width: 92,
    // A product without a count shows an empty field, not 0, because 0 would mean that none was
    // found on the shelf.
    cell: ({ id, name }) => (
      <NumberField
        label={`Gina: ${name}`}
        hideLabel
        size="small"
        value={counts[id] ?? ''}
        onChange={(text) => setCount(id, text)}
      />
    ),
  },
]

/**
 * Shows the stock and how far the typed count is from it. For a stock of 10, "12" gives `+2 zyada`
 * and "7" gives `-3 kam`; the minus comes with the number, so only the plus is written out.
 */
function CountedProduct({ product, text }: { product: Product; text?: string }) {
  const difference = differenceOf(product, text)
  return (
    <>
      <Text size="name" oneLine>
        {product.name}
      </Text>
      <Text size="label" tone={difference === 0 ? undefined : difference > 0 ? 'success' : 'danger'}>
        App mein {quantityText(product.stockQuantity, product.unit)}
        {difference !== 0 && (difference > 0 ? `  •  +${difference} zyada` : `  •  ${difference} kam`)}
      </Text>
    </>
  )
}

/**
 * Adds up surplus and shortage separately, so that one does not hide the other: values of 100,
 * -150 and 20 give 120 up and 150 down, not -30.
 */
function Summary({ values }: { values: number[] }) {
  const up = sumOf(values, (value) => Math.max(0, value))
  const down = sumOf(values, (value) => Math.max(0, -value))
  return (
    <Text size="small">
      <b>{values.length} items badlenge</b> • zyada {money(up)} • kam {money(down)} (khareed qeemat)
    </Text>
  )
}
