import { type RefObject, useEffect, useMemo, useRef, useState } from 'react'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { useSearched } from '#editions/shared/counter/useSearched.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { BillLines } from '#kit/counter/BillLines.tsx'
import { ItemStrip } from '#kit/counter/ItemStrip.tsx'
import { CounterWork } from '#kit/counter/WorkColumns.tsx'
import { rowMarked } from '#kit/formats/matchesSearch.ts'
import { useIsActive } from '#kit/frame/Stage.tsx'
import { focusField, hasKeyboard } from '#kit/keyboard/focus.ts'
import { useListCursor } from '#kit/keyboard/useListCursor.ts'
import { useTypeAnywhere } from '#kit/keyboard/useTypeAnywhere.ts'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { openProductForm } from '../products/ProductScreen.tsx'
import { useUiText } from '../useUiText.ts'
import { CounterSearch } from './CounterSearch.tsx'
import { CounterTools } from './CounterTools.tsx'
import type { CartLines } from './lines/useCartLines.ts'
import { addToBill, shelfTexts } from './shelf.ts'
import { useCounterKeys } from './useCounterKeys.ts'
import { useShelf } from './useShelf.ts'

/** The working part of the counter. Only this is drawn again with each letter that is typed. */
export function CounterDesk({ cart, onCheckout }: { cart: CartLines; onCheckout: () => unknown }) {
  const shop = useShopController()
  const text = useUiText()
  const search = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  const [query, setQuery] = useState('')
  const searched = useSearched(query)
  const shelf = useShelf(searched)
  const { views, latest, open } = cart
  const isSearching = query.trim() !== ''
  const cursor = useListCursor({
    query,
    results: isSearching ? shelf.cards.length : 0,
    marked: useMemo(() => rowMarked(shelf.products, searched, (one) => shelfTexts(shop, one)), [shelf, searched, shop]),
    lines: views.length,
    latest: views.findIndex(({ key }) => key === latest?.product.id),
    step: cart.step,
    remove: (line) => cart.remove(views[line].key),
    open: (line) => open?.(views[line].key),
  })
  useCounterKeys({
    search: () => focusField(search.current),
    edit: latest && open && (() => open(latest.product.id)),
    checkout: onCheckout,
    clearSearch: query ? () => setQuery('') : undefined,
  })
  useTypeAnywhere(() => focusField(search.current))
  useReadyForNext(search)
  return (
    <CounterWork keys={cursor.area}>
      <CounterSearch field={search} query={query} onChange={setQuery} cursor={cursor} />
      <CounterTools />
      {shelf.cards.length > 0 ? (
        <ItemStrip
          label={text('products')}
          items={shelf.cards}
          highlighted={searched.trim() ? cursor.result : -1}
          onPick={shelf.pick}
          onHold={shelf.hold}
        />
      ) : (
        <NewProductButton
          typed={searched}
          make={async (start) => {
            // where the cursor is when the form has closed
            if (hasKeyboard()) search.current?.focus()
            const made = await openProductForm(start)
            if (made && (await addToBill(shop, made))) setQuery('')
          }}
        />
      )}
      <BillLines
        label={text('cart')}
        lines={views}
        highlighted={cursor.line}
        row={cursor.row}
        latest={latest?.product.id}
        onChange={cart.change}
        onQuantity={cart.askQuantity}
        onOpen={open}
        onRemove={cart.remove}
        empty={nothingYet}
      />
    </CounterWork>
  )
}

const nothingYet = (
  <EmptyState icon="sale" title="Cart khali hai" text="Barcode scan karein, ya item ka naam likhein." />
)

/** Focuses the search of an empty counter. Not on phones, where the keyboard would cover the screen. */
function useReadyForNext(search: RefObject<HTMLInputElement | null>): void {
  const shop = useShopController()
  const active = useIsActive()
  useEffect(() => {
    if (active && hasKeyboard() && shop.cart.lines.length === 0) search.current?.focus()
  }, [active, shop, search])
}

interface NewProductProps {
  typed: string
  make: (start: { barcode: string } | { name: string }) => Promise<void>
}

/** Shown when no product matches. The new product's form starts with the search text, and the product goes on the bill. */
function NewProductButton({ typed, make }: NewProductProps) {
  const products = useShop((shop) => shop.products)
  if (!products.loaded) return null
  const isCode = /^\d{4,}$/.test(typed.trim())
  const label = products.rows.length === 0 ? 'Add your first product' : 'No product found – add new'
  return (
    <Button
      icon="add"
      wide
      label={label}
      onPress={() => make(isCode ? { barcode: typed.trim() } : { name: typed.trim() })}
    />
  )
}
