import { memoize } from '#core/database/memoize.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { bookPeriods } from '#editions/shared/dashboard/periods.ts'
import { type Report, tableOf } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type EntryProps, openEntry } from '#shell/menu/MenuEntry.ts'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import type { TradeStore } from '../BooksStore.ts'
import { booksEntries } from '../menu.ts'
import { purchaseOpen } from '../parties/aging.ts'
import { payableTotal, supplierName } from '../parties/balances.ts'
import { lineNames } from '../records.ts'
import { placeLabel } from '../stock/stockMove.ts'
import { useGoodsPages, useTrade } from '../useBooks.ts'
import { PurchaseForm } from './PurchaseForm.tsx'
import { goodsTotal, purchaseTotal, type TradePurchase } from './purchase.ts'

const chargesOf = ({ kiraya, mazdoori }: TradePurchase) => kiraya + mazdoori

const totalsOf = memoize((books: TradeStore) =>
  memoize((purchases: readonly TradePurchase[]) => ({
    total: sumOf(purchases, purchaseTotal),
    charges: sumOf(purchases, chargesOf),
    unpaid: sumOf(purchases, (purchase) => purchaseOpen(books, purchase)),
  })),
)

const openNewPurchase = () => openPage(<PurchaseForm />)
const openSuppliers = () => openEntry(booksEntries.sup)

/** The suppliers' bills of a period. With `new` it opens with the form. */
export function PurchasesScreen({ sub }: EntryProps) {
  const books = useTrade()
  const own = useGoodsPages().purchase
  const { words } = books.kind
  useOpenedRecord(sub === 'new' ? sub : undefined, openNewPurchase)
  return (
    <ListPage
      title={words.goods.purchase.title}
      subtitle={(found) => `${found.length} supplier bills • ${money(totalsOf(books)(found).total)}`}
      rows={books.purchases.rows}
      version={books}
      loadingOlder={!books.purchases.loaded}
      rowKey={({ uid }) => uid}
      onOpen={(purchase) => openPage(<PurchaseForm stored={purchase} />)}
      search={{
        hint: `Supplier, bill # ya ${words.item.toLowerCase()}`,
        texts: (purchase) => [
          supplierName(books, purchase.sup),
          purchase.billNo,
          [purchase.truck, lineNames(purchase)],
        ],
      }}
      period={{ dateOf: ({ date }) => date, choices: bookPeriods, start: 'month', chipsOnly: true }}
      figures={(found) => <Figures books={books} purchases={found} />}
      actions={(found, { period }) => [
        { label: 'Suppliers', icon: 'suppliers', run: openSuppliers },
        {
          label: 'PDF / Excel',
          icon: 'pdf',
          run: () => exportReport(books.shop, purchasesReport(books, found, period)),
        },
        ...(own.actions?.(books) ?? []),
      ]}
      add={{ label: 'Naya purchase', icon: 'add', run: openNewPurchase }}
      row={(purchase) => <PurchaseTile books={books} purchase={purchase} />}
      empty={{ icon: 'purchase', title: 'Is dauran koi purchase nahi', notFound: 'Is dauran koi purchase nahi' }}
    />
  )
}

function Figures({ books, purchases }: { books: TradeStore; purchases: readonly TradePurchase[] }) {
  const { total, charges, unpaid } = totalsOf(books)(purchases)
  const isPhone = useIsPhone()
  return (
    <Grid gap={10}>
      <StatTile label="Purchase" value={<Money amount={total} />} />
      <StatTile label="Kiraya + mazdoori" value={<Money amount={charges} />} />
      {!isPhone && <StatTile label="Baqi (in bills)" value={<Money amount={unpaid} />} valueTone="danger" />}
      {!isPhone && (
        <StatTile
          label="Suppliers ko dena"
          value={<Money amount={payableTotal(books)} />}
          valueTone="danger"
          onOpen={openSuppliers}
        />
      )}
    </Grid>
  )
}

function PurchaseTile({ books, purchase }: { books: TradeStore; purchase: TradePurchase }) {
  const { sup, billNo, date, lines, loc, truck } = purchase
  const unpaid = purchaseOpen(books, purchase)
  const count = `${lines.length} ${books.kind.words.items.toLowerCase()}`
  return (
    <>
      <IconBadge icon="purchase" size={36} />
      <TwoLineText
        title={dotted(supplierName(books, sup), billNo)}
        sub={dotted(dateText(date), count, placeLabel(loc), truck)}
        wrapsSub
      />
      <Stack gap={0} align="end">
        <Text size="lineTotal">
          <Money amount={purchaseTotal(purchase)} />
        </Text>
        <Text size="small" tone={isDue(unpaid) ? 'danger' : 'success'} oneLine>
          {isDue(unpaid) ? `Baqi ${money(unpaid)}` : 'Ada'}
        </Text>
      </Stack>
    </>
  )
}

function purchasesReport(books: TradeStore, purchases: readonly TradePurchase[], period: string): Report {
  const { total, charges } = totalsOf(books)(purchases)
  const table = tableOf(purchases, [
    ['Tareekh', ({ date }) => dateText(date), { total: 'Kul' }],
    ['Supplier', ({ sup }) => supplierName(books, sup)],
    ['Bill #', ({ billNo }) => billNo],
    [books.kind.words.goods.purchase.truckColumn, ({ truck }) => truck],
    ['Maal', goodsTotal, 'amount'],
    ['Kiraya + mazdoori', chargesOf, 'sum'],
    ['Kul', purchaseTotal, 'sum'],
    ['Baqi', (purchase) => purchaseOpen(books, purchase), 'sum'],
  ])
  return {
    title: 'Purchase',
    subtitle: `${period} • ${purchases.length} bills`,
    sections: [table],
    summary: [
      ['Purchase', money(total)],
      ['Kiraya + mazdoori', money(charges)],
    ],
  }
}
