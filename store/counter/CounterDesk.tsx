/*
 * Turns typing, picking and keyboard moves into changes to the cart that the parent passes in. The
 * typed text lives here as `query`; `useSearched` derives from it the text the shelf looks for,
 * and the shelf's cards fill the strip. One list cursor serves both the found items and the lines
 * of the bill. When there are no cards, the new-product button takes the strip's place and gets
 * the searched text.
 */
import { useRef, useState } from 'react'
import { BillLines } from '../../kit/counter/BillLines.tsx'
import { ItemStrip } from '../../kit/counter/ItemStrip.tsx'
import { CounterWork } from '../../kit/counter/WorkColumns.tsx'
import { focusField } from '../../kit/keyboard/focus.ts'
import { useListCursor } from '../../kit/keyboard/useListCursor.ts'
import { useTypeAnywhere } from '../../kit/keyboard/useTypeAnywhere.ts'
import { EmptyState } from '../../kit/surfaces/EmptyState.tsx'
import { useUiText } from '../useUiText.ts'
import { CounterSearch } from './CounterSearch.tsx'
import { CounterTools } from './CounterTools.tsx'
import type { CartLines } from './lines/useCartLines.ts'
import { NewProductButton } from './NewProductButton.tsx'
import { useCounterKeys } from './useCounterKeys.ts'
import { useReadyForNext } from './useReadyForNext.ts'
import { useSearched } from './useSearched.ts'
import { useShelf } from './useShelf.ts'

/** The working part of the counter. Only this is drawn again with each letter that is typed. */
export function CounterDesk({ cart, onCheckout }: { cart: CartLines; onCheckout: () => unknown }) {
  const text = useUiText()
  const search = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  const [query, setQuery] = useState('')
  // Words pass straight through, but figures trail `query` by a short pause: right after a first
  // '8' is typed this is still '', and it becomes '8' once the pause has run out.
  const searched = useSearched(query)
  const shelf = useShelf(searched)
  const { views, latest, open } = cart
  const isSearching = query.trim() !== ''
  // A blank search counts as 0 results even if the shelf has cards, so the cursor is then given
  // only the bill's lines.
  const cursor = useListCursor({
    query,
    results: isSearching ? shelf.cards.length : 0,
    lines: views.length,
    step: cart.step,
    // The cursor works with positions, the cart with keys. `lines` is the length of the same
    // `views`, which keeps the position within the list.
    remove: (line) => cart.remove(views[line].key),
    open: (line) => open?.(views[line].key),
  })
  useCounterKeys({
    search: () => focusField(search.current),
    edit: latest && open && (() => open(latest.product.id)),
    checkout: onCheckout,
    clearSearch: query ? () => setQuery('') : undefined,
  })
  useTypeAnywhere(() => search.current?.focus())
  useReadyForNext(search)
  return (
    <CounterWork keys={cursor.area}>
      <CounterSearch field={search} query={query} onChange={setQuery} marked={cursor.result} />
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
        <NewProductButton typed={searched} />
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

/**
 * Needs nothing from the component, so it is made once, and typing reuses the same element.
 */
const nothingYet = (
  <EmptyState icon="sale" title="Cart khali hai" text="Barcode scan karein, ya item ka naam likhein." />
)
