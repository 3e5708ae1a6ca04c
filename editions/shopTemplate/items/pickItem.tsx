import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { nameOrBarcode } from '#core/products/nameOrBarcode.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { SearchList } from '#kit/pickers/SearchList.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { TradeStore } from '../BooksStore.ts'
import { totalQty } from '../stock/stock.ts'
import { openItemForm } from './ItemForm.tsx'
import { categoryOf, type StockItem } from './item.ts'
import { CategoryBadge } from './itemParts.tsx'
import { itemTexts, searchItems } from './itemSearch.ts'

/** An item, or the text that a new one is to be named by. */
type Found = StockItem | string

/** Lets the user search for an item; with `offersNew`, for a purchase, he may also add one. */
export async function pickItem(
  books: TradeStore,
  { title = `${books.kind.words.item} chunein`, offersNew = false } = {},
): Promise<StockItem | undefined> {
  const { words } = books.kind
  const find = (text: string): Found[] => {
    const items = searchItems(books, text, '', 40)
    if (!offersNew) return items
    // Enter takes the first row: after a search or a scan that has to be the item.
    return text ? [...items, text] : ['', ...items]
  }
  const picked = await openSheet<Found>({
    title,
    width: 520,
    content: (close) => (
      <SearchList
        hint={words.goods.pickerSearch}
        find={find}
        texts={(found) => (typeof found === 'string' ? [] : itemTexts(books.kind, found))}
        foundKey={(found) => (typeof found === 'string' ? '' : found.uid)}
        row={(found) => <FoundRow books={books} found={found} />}
        onPick={close}
        none={() => `Koi ${words.item.toLowerCase()} nahi mila`}
      />
    ),
  })
  if (typeof picked !== 'string') return picked
  return openItemForm({ inPurchase: true, ...nameOrBarcode(picked) })
}

function FoundRow({ books, found }: { books: TradeStore; found: Found }) {
  const { kind } = books
  if (typeof found === 'string') {
    return (
      <>
        <IconBadge icon="add" size={32} />
        <TwoLineText title={`Naya ${kind.words.item.toLowerCase()} banayein`} sub={found} />
      </>
    )
  }
  const stock = `stock ${quantityText(totalQty(books, found.uid), found.base)}`
  const sub = dotted(kind.itemNumbers(found)[0], found.brand, categoryOf(kind, found.cat).label, stock)
  return (
    <>
      <CategoryBadge books={books} item={found} size={32} />
      <TwoLineText title={kind.lineName(found)} sub={sub} wrapsSub />
    </>
  )
}
