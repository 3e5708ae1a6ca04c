import type { ReactNode } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { bookPeriods } from '#editions/shared/dashboard/periods.ts'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage, type ListPageProps } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { BooksStore } from '../BooksStore.ts'
import { billNumberText } from '../bills/bill.ts'
import { customerName, supplierName } from '../parties/balances.ts'
import type { BooksReturn } from './return.ts'

export const goesToSupplier = ({ kind }: BooksStore, goods: BooksReturn): boolean => goods.kind === kind.supplierSide

/** What came back from customers, and what went back to suppliers. */
export function returnSums(books: BooksStore, returns: readonly BooksReturn[]) {
  const sum = (toSupplier: boolean) =>
    sumOf(returns, (goods) => (goesToSupplier(books, goods) === toSupplier ? books.kind.returnTotal(goods) : 0))
  return { customers: sum(false), suppliers: sum(true) }
}

type Frame<Goods> = Pick<ListPageProps<Goods>, 'title' | 'subtitle' | 'figures' | 'actions' | 'add' | 'children'>

interface Props<Goods> extends Frame<Goods> {
  books: BooksStore
  rows: readonly Goods[]
  /** "Supplier", "Distributor" */
  supplier: string
  /** a further chip after the two sides; what it `keeps` is listed in every period while it is chosen */
  waiting?: ListFilter<Goods>['choices'][number]
  /** the chosen chip; empty for all */
  side: string
  onSide: (value: string) => void
  /** the second line of a row, after the date */
  detail: (goods: Goods) => string
  /** under the amount, in place of how it was settled */
  status?: (goods: Goods) => ReactNode
}

/** The returns of a period, for every kind. Deleting one takes back what it did to stock and khata. */
export function ReturnList<Goods extends BooksReturn>(props: Props<Goods>) {
  const { books, supplier, waiting, side, onSide, detail, status, ...page } = props
  const sides: ListFilter<Goods>['choices'] = [
    { value: '', label: 'Sab' },
    { value: 'cust', label: 'Customer', keeps: (goods) => !goesToSupplier(books, goods) },
    { value: 'sup', label: supplier, keeps: (goods) => goesToSupplier(books, goods) },
    ...(waiting ? [waiting] : []),
  ]
  return (
    <ListPage
      {...page}
      loadingOlder={!books.returns.loaded}
      rowKey={({ uid }) => uid}
      period={
        side === waiting?.value
          ? undefined
          : { dateOf: ({ date }) => date, choices: bookPeriods, start: 'month', chipsOnly: true }
      }
      filters={[{ label: 'Qisam', choices: sides, value: side, onChange: onSide }]}
      row={(goods) => <ReturnTile books={books} goods={goods} detail={detail(goods)} status={status?.(goods)} />}
      rowHeight={68}
      empty={{ icon: 'return', title: 'Is dauran koi wapsi nahi', notFound: 'Is dauran koi wapsi nahi' }}
    />
  )
}

function ReturnTile({
  books,
  goods,
  detail,
  status,
}: {
  books: BooksStore
  goods: BooksReturn
  detail: string
  status: ReactNode
}) {
  const toSupplier = goesToSupplier(books, goods)
  const bill = books.bills.get(goods.bill)
  const party = (toSupplier ? supplierName : customerName)(books, goods.party)
  return (
    <>
      <IconBadge icon={toSupplier ? 'purchase' : 'return'} tone={toSupplier ? 'info' : 'danger'} size={36} round />
      <TwoLineText
        title={dotted(party, bill && billNumberText(books, bill))}
        sub={dotted(dateText(goods.date), detail)}
        wrapsSub
      />
      <Stack gap={0} align="end">
        <Text size="lineTotal">
          <Money amount={books.kind.returnTotal(goods)} hidden={toSupplier && books.hidesCost} />
        </Text>
        {status || (
          <Text size="small" tone="muted" oneLine>
            {books.kind.isSetOff(goods) ? 'Khate mein' : 'Cash wapas'}
          </Text>
        )}
      </Stack>
      <RemoveButton label="Delete" onPress={() => deleteReturn(books, goods)} />
    </>
  )
}

async function deleteReturn(books: BooksStore, goods: BooksReturn): Promise<void> {
  const title = books.kind.words.deleteReturn ?? 'Wapsi delete?'
  const text = 'Stock aur khata wapas pehle jaisa ho jayega.'
  if (!(await confirmDelete({ title, text }))) return
  accepted(await books.db.deleteReturn(goods.uid))
}
