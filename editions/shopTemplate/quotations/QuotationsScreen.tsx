import { sumOf } from '#core/formats/sumOf.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { TradeStore } from '../BooksStore.ts'
import { billNet } from '../bills/bill.ts'
import { openNewSale } from '../counter/openNewSale.tsx'
import { billPartyName } from '../parties/balances.ts'
import { useTrade } from '../useBooks.ts'
import { QuotationPill, QuotationTile, quotationStatuses } from './QuotationTile.tsx'
import { openQuotation } from './QuotationView.tsx'
import { type BooksQuotation, quotationNumberText, quotationStatus } from './quotation.ts'

const statusChoices = Object.entries(quotationStatuses).map(([value, { label }]) => ({
  value,
  label,
  keeps: (quotation: BooksQuotation) => quotationStatus(quotation) === value,
}))

export function QuotationsScreen() {
  const books = useTrade()
  const isPhone = useIsPhone()
  const { rows, loaded } = books.quotations
  return (
    <ListPage
      title="Quotations"
      subtitle={(found) =>
        isPhone ? `${found.length} quotations` : `${books.kind.words.regular} ko andaza • PDF • bill mein badlein`
      }
      rows={rows}
      version={books}
      loadingOlder={!loaded}
      rowKey={(quotation) => quotation.uid}
      onOpen={(quotation) => openQuotation(quotation.uid)}
      search={{
        hint: 'Q #, customer ya site',
        texts: (quotation) => [quotationNumberText(quotation), billPartyName(books, quotation), [quotation.site]],
      }}
      filters={[{ label: 'Status', choices: [{ value: '', label: 'Sab' }, ...statusChoices] }]}
      figures={() => <Figures quotations={rows} showsExpired={!isPhone} />}
      add={{ label: 'Nayi quotation', icon: 'add', run: () => openNewSale({ asQuotation: true }) }}
      columns={isPhone ? undefined : columnsOf(books)}
      row={(quotation) => <QuotationTile books={books} quotation={quotation} />}
      empty={{ icon: 'quotation', title: 'Koi quotation nahi', notFound: 'Koi quotation nahi' }}
    />
  )
}

/** Over all quotations, whatever the list is filtered by. */
function Figures({ quotations, showsExpired }: { quotations: readonly BooksQuotation[]; showsExpired: boolean }) {
  const { open = [], converted = [], expired = [] } = Object.groupBy(quotations, (one) => quotationStatus(one))
  const percent = Math.round((converted.length * 100) / (quotations.length || 1))
  return (
    <Grid columns={[2, 3]}>
      <StatTile label="Khuli quotations" value={open.length} sub={money(sumOf(open, billNet))} />
      <StatTile label="Bill bani" value={converted.length} sub={`${percent}% order mein badli`} valueTone="success" />
      {showsExpired && <StatTile label="Purani" value={expired.length} valueTone="neutral" />}
    </Grid>
  )
}

const columnsOf = (books: TradeStore): Column<BooksQuotation>[] => [
  { label: 'Q #', flex: 2, cell: (quotation) => <b>{quotationNumberText(quotation)}</b> },
  { label: 'Tareekh', flex: 2, cell: (quotation) => dateText(quotation.date) },
  {
    label: 'Customer',
    flex: 4,
    cell: (quotation) => <TwoLineText title={billPartyName(books, quotation)} sub={quotation.site} />,
  },
  { label: books.kind.words.items, flex: 2, cell: (quotation) => quotation.lines.length },
  { label: 'Status', flex: 2, cell: (quotation) => <QuotationPill quotation={quotation} /> },
  { label: 'Total', flex: 2, align: 'right', cell: (quotation) => <Money amount={billNet(quotation)} /> },
]
