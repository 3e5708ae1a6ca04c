/*
 * Joins search, shelf, cart, tools and checkout into one page, with the typed text as the only
 * state it holds itself. The text goes to the shelf, whose cards are offered for picking, and the
 * cart's views come back as the lines of the bill. Shortcuts, list cursor and buttons end in the
 * same cart and checkout functions. The checkout is reached from a slip at the side or, without
 * one, from the foot of the page.
 */
import { useRef, useState } from 'react'
import { hasFullCounter } from '../../core/records/storeCounter.ts'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { BillLines } from '../../kit/counter/BillLines.tsx'
import { CounterWork } from '../../kit/counter/CounterWork.tsx'
import { ItemStrip } from '../../kit/counter/ItemStrip.tsx'
import { Toolbar } from '../../kit/counter/Toolbar.tsx'
import { WorkColumns } from '../../kit/counter/WorkColumns.tsx'
import { Page } from '../../kit/frame/Page.tsx'
import { focusField } from '../../kit/keyboard/focusField.ts'
import { KeyHintsBar } from '../../kit/keyboard/KeyHintsBar.tsx'
import type { KeyHint } from '../../kit/keyboard/keyHints.ts'
import { useListCursor } from '../../kit/keyboard/useListCursor.ts'
import { useTypeAnywhere } from '../../kit/keyboard/useTypeAnywhere.ts'
import { EmptyState } from '../../kit/surfaces/EmptyState.tsx'
import { CounterFoot } from './CounterFoot.tsx'
import { CounterSearch } from './CounterSearch.tsx'
import { CounterSlip } from './CounterSlip.tsx'
import type { ChooseUnits } from './confirmSale.ts'
import { NewProductButton } from './NewProductButton.tsx'
import { openCheckout } from './openCheckout.tsx'
import { useCartLines } from './useCartLines.ts'
import { useCounterKeys } from './useCounterKeys.ts'
import { useCounterTools } from './useCounterTools.ts'
import { useHasSlip } from './useHasSlip.ts'
import { useReadyForNext } from './useReadyForNext.ts'
import { useShelf } from './useShelf.ts'
import { useUiText } from './useUiText.ts'

interface Props {
  /** in shops that sell phones or laptops by their numbers */
  chooseUnits?: ChooseUnits
}

/**
 * Shown only where the shop's kind has the full counter.
 */
const typingHints: KeyHint[] = [
  ['Enter', 'cart mein daalein'],
  ['↑ ↓', 'item chunein'],
  ['Esc', 'search saaf'],
]

/** Where the shop sells: what is typed, scanned or pressed goes on the bill, and the bill to the checkout. */
export function CounterScreen({ chooseUnits }: Props) {
  const shop = useShopController()
  const text = useUiText()
  // Depends on the kind of shop alone. It governs the key hints here, and `useCounterTools` asks
  // the same question for its tools.
  const isFull = useShop((shop) => hasFullCounter(kindOf(shop)))
  // Slip and foot are never shown together. The foot also needs at least one line on the bill,
  // while the slip is there with an empty cart too.
  const hasSlip = useHasSlip()
  const search = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  const [query, setQuery] = useState('')
  const shelf = useShelf(query)
  const cart = useCartLines()
  const tools = useCounterTools()
  // Shared by the shortcut, the foot and the slip. It needs no check for an empty cart, since
  // `openCheckout` turns one away with a notice.
  const checkout = () => openCheckout(shop, chooseUnits)
  const { latest, open } = cart
  // An action that cannot run is passed as undefined: there is no edit without a latest line and a
  // way to open it, and no clearing while the search is empty.
  useCounterKeys({
    search: () => focusField(search.current),
    edit: latest && open && (() => open(latest.product.id)),
    checkout,
    clearSearch: query ? () => setQuery('') : undefined,
  })
  // The ref is read when the callback runs, not while drawing, because it is null until the field
  // is mounted.
  useTypeAnywhere(() => search.current?.focus())
  useReadyForNext(search)
  // With 4 cards found and 3 lines on the bill, the cursor is given 4 and 3. Once the search is
  // blank it is given 0 and 3, even if the shelf still has cards.
  const cursor = useListCursor({
    query,
    results: query.trim() ? shelf.cards.length : 0,
    lines: cart.views.length,
    step: cart.step,
    // The cursor reports a position in `cart.views`, which has to become the line's key before the
    // cart can use it.
    remove: (line) => cart.remove(cart.views[line].key),
    // A cart may come without `open`; the call then does nothing.
    open: (line) => cart.open?.(cart.views[line].key),
  })
  return (
    <Page
      title={text('counter')}
      fills
      bottom={!hasSlip && cart.views.length > 0 && <CounterFoot latest={latest} onCheckout={checkout} />}
    >
      <WorkColumns>
        <CounterWork keys={cursor.area}>
          <CounterSearch field={search} query={query} onChange={setQuery} marked={shelf.products[cursor.result]} />
          {isFull && <KeyHintsBar hints={typingHints} />}
          <Toolbar label={text('counter')} tools={tools} />
          {shelf.cards.length > 0 ? (
            <ItemStrip
              label={text('products')}
              items={shelf.cards}
              highlighted={query.trim() ? cursor.result : -1}
              row={cursor.row}
              onPick={shelf.pick}
              onHold={shelf.hold}
            />
          ) : (
            <NewProductButton />
          )}
          <BillLines
            label={text('cart')}
            lines={cart.views}
            highlighted={cursor.line}
            row={cursor.row}
            latest={latest?.product.id}
            onChange={cart.change}
            onQuantity={cart.askQuantity}
            onOpen={cart.open}
            onRemove={cart.remove}
            empty={
              <EmptyState icon="sale" title="Cart khali hai" text="Barcode scan karein, ya item ka naam likhein." />
            }
          />
        </CounterWork>
        {hasSlip && <CounterSlip latest={latest} onCheckout={checkout} />}
      </WorkColumns>
    </Page>
  )
}
