/*
 * Sells stock over the counter: items are found by search, scan or tap, go into the cart that
 * useCounter keeps, and are charged from SaleCard. The screen ties these parts together through
 * two field refs, so the keyboard can travel from search to payment and back after a sale. Items
 * and the cart's figures come from the same books, and a narrow window gets a stacked layout with
 * a cart bar at the bottom.
 */
import { type RefObject, useRef, useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { sameName, withBarcode } from '#core/formats/texts.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { type TileView, TileWall } from '#kit/counter/TileWall.tsx'
import { WorkColumns, WorkPart } from '#kit/counter/WorkColumns.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { rowMarked } from '#kit/formats/matchesSearch.ts'
import { money } from '#kit/formats/money.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { useLeaveQuestion } from '#kit/frame/PageStack.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { focusField, hasKeyboard } from '#kit/keyboard/focus.ts'
import { useScans } from '#kit/keyboard/useScans.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDiscard } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency, useFromBooks } from '../../access/agency.ts'
import { mayOpenRoute, navigateTo, type Route } from '../../access/routes.ts'
import { photoSource } from '../../papers/photos.ts'
import { isService } from '../inventory/item.ts'
import {
  isLow,
  isOut,
  itemIcon,
  itemTexts,
  type StockedItem,
  stockedItems,
  useItemFilter,
} from '../inventory/itemParts.tsx'
import { showBuyStockDialog } from '../inventory/showBuyStockDialog.tsx'
import { noWalkInCredit } from './posSale.ts'
import { RecentSales } from './RecentSales.tsx'
import { SaleCard } from './SaleCard.tsx'
import { type Counter, useCounter } from './useCounter.ts'

/**
 * An intersection, so that one ref fits a field whether it is rendered as an input or as a
 * textarea.
 */
type Field = HTMLInputElement & HTMLTextAreaElement

/** Under this width the items and the sale stand one under the other. */
const phoneWidth = 638

export function PosCounterScreen({ id }: Route) {
  const { shop, can } = useAgency()
  const items = useFromBooks(stockedItems)
  const counter = useCounter(items, id)
  const isNarrow = useNarrowerThan(phoneWidth)
  // Decides both the focus at opening and the return to the search after a sale. Without a
  // keyboard, or on a narrow window, the focus is left alone.
  const goesToSearch = !isNarrow && hasKeyboard()
  const [searchField, receivedField] = [useRef<Field>(null), useRef<Field>(null)]
  // A ref and not state: a second key press before the next render must already see it, and the
  // leave question reads its current value.
  const isCharging = useRef(false)
  const { count, total } = counter.figures
  // Leaving needs no question with an empty cart or while a charge is running; otherwise the user
  // has to confirm that the cart is discarded.
  useLeaveQuestion(() => count === 0 || isCharging.current || confirmDiscard())

  async function charge() {
    if (isCharging.current) return
    // Said before the next key: what a quick cashier types on is the right amount.
    if (counter.isShort) {
      notice(noWalkInCredit, true)
      return focusField(receivedField.current)
    }
    // Set before the first await, so a double press can't start a second charge. The finally
    // clears it after a failure too, or the button would stay dead; a rejected charge still ends
    // the function there, before the focus moves.
    isCharging.current = true
    await counter.charge().finally(() => {
      isCharging.current = false
    })
    if (goesToSearch) searchField.current?.focus()
  }

  // False without the right to create in inventory. The same value serves the page's actions,
  // which filter it out, and the empty state in Items, which then shows no button.
  const buy =
    can('inventory:c') && ({ label: '+ Buy (saman)', icon: 'purchase', run: () => showBuyStockDialog(shop) } as const)
  const actions: (PageAction | false)[] = [
    mayOpenRoute(shop, 'inventory') && { label: 'Inventory', icon: 'stocks', run: () => navigateTo('inventory') },
    buy,
  ]
  // Only scrolls the payment field into view, while toPayment also puts the cursor there and does
  // nothing on an empty cart.
  const toCheckout = () => receivedField.current?.scrollIntoView({ block: 'center', behavior: 'smooth' })
  const toPayment = () => count > 0 && receivedField.current?.focus()
  return (
    <Page
      title="POS — Sale"
      subtitle="Inventory se seedha becho — walk-in cash ya agent / customer ke khate mein udhaar."
      actions={actions.filter((action) => action !== false)}
      noticesAtTitle
      fills
      bottom={
        isNarrow &&
        count > 0 && (
          <InfoBox icon="sale" tone="kind" action={<Button label="Checkout ↓" size="small" onPress={toCheckout} />}>
            Cart: {quantityText(count)} item(s) • {money(total)}
          </InfoBox>
        )
      }
    >
      <WorkColumns>
        <WorkPart label="Items">
          <Items {...{ items, counter, searchField, buy }} autoFocus={goesToSearch} onDone={toPayment} />
          {!isNarrow && <RecentSales />}
        </WorkPart>
        <SaleCard {...{ counter, receivedField }} keepsInSight={!isNarrow} onCharge={charge} />
        {isNarrow && <RecentSales asCards />}
      </WorkColumns>
    </Page>
  )
}

/**
 * The order of the checks counts: a service shows no stock at all, and an item that is out says so
 * before the low test is reached. A low item with 3 in stock is worded with 'left', a well-stocked
 * one with its own unit.
 */
function stockBadge(item: StockedItem): string {
  if (isService(item)) return 'SERVICE'
  return isOut(item) ? 'OUT' : quantityText(item.stock, isLow(item) ? 'left' : item.unit)
}

const tileOf = (item: StockedItem): TileView => ({
  name: item.name,
  photo: photoSource(item.photo),
  icon: itemIcon(item),
  detail: item.sku,
  price: money(item.sale_rate),
  badge: stockBadge(item),
  isOff: isOut(item),
})

interface ItemsProps {
  items: readonly StockedItem[]
  counter: Counter
  searchField: RefObject<Field | null>
  autoFocus: boolean
  buy: PageAction | false
  /** Enter in the empty search field */
  onDone: () => unknown
}

/** Enter takes the item with the typed code, else the marked item. */
function Items({ items, counter, searchField, autoFocus, buy, onDone }: ItemsProps) {
  const [text, setText] = useState('')
  const { found, chips } = useItemFilter(items, text)
  // An index into `found`, used for the highlighted tile and for Enter, so what is marked is what
  // gets taken.
  const marked = rowMarked(found, text, itemTexts)
  // Searches all items and not just `found`, so a scanned code works even when a filter chip hides
  // its item. Barcode and SKU count alike, and the first match in the list wins.
  const withCode = (code: string) =>
    withBarcode(code, (one) => items.filter(({ barcode, sku }) => sameName(barcode, one) || sameName(sku, one)))[0]
  // Tells whether there was an item to add. Only then is the search text cleared, leaving the
  // field ready for the next one.
  function take(item: StockedItem | undefined): boolean {
    if (!item) return false
    counter.add(item)
    setText('')
    return true
  }
  // Tries the meanings of Enter in turn: an empty field moves on to payment, an exact code takes
  // its item, and other text takes the marked tile. If nothing is marked, found[marked] is
  // undefined, take answers false and the text is selected so that the next typing replaces it.
  function submit(typed: string): void {
    if (!typed.trim()) onDone()
    else if (take(withCode(typed))) return
    else if (!take(found[marked])) searchField.current?.select()
  }
  // Scans use the same lookup as typed codes but never fall back to the marked tile, so an unknown
  // barcode adds nothing.
  useScans((code) => take(withCode(code)), { searchField })
  return (
    <Stack>
      <Text size="heading" as="h2">
        Items
      </Text>
      <SearchField
        ref={searchField}
        label="Item search"
        icon="barcode"
        autoFocus={autoFocus}
        hint="Item search ya barcode scan karein…"
        value={text}
        onChange={setText}
        onSubmit={submit}
      />
      {items.length > 0 && chips}
      <TileWall items={found} viewOf={tileOf} onPick={counter.add} countOf={counter.quantityOf} highlighted={marked} />
      {items.length > 0 && found.length === 0 && <EmptyState icon="search" title="Koi item nahi mila." />}
      {items.length === 0 && (
        <EmptyState
          icon="stocks"
          title="Inventory khali hai — pehle supplier se Buy karein."
          action={buy && <Button label={buy.label} kind="primary" onPress={buy.run} />}
        />
      )}
    </Stack>
  )
}
