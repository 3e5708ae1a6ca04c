import { amountText, quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { bookPeriods } from '#editions/shared/dashboard/periods.ts'
import { reportHead } from '#editions/shopTemplate/BooksStore.ts'
import { purchaseOpen, purchasePaid } from '#editions/shopTemplate/parties/aging.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { recordChoices } from '#kit/fields/namedChoices.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { PharmacyStore } from '../kind.ts'
import { distributorName } from '../parties/dues.ts'
import { Balance } from '../parties/partyParts.tsx'
import { purchasesSection } from '../reports/pharmacyReports.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { openPurchaseBill, openPurchaseForm } from './openPurchase.tsx'
import { type Purchase, purchaseBonus, purchaseTotal } from './purchase.ts'

export function PurchaseBillsScreen() {
  const books = usePharmacy()
  const isPhone = useIsPhone()
  const choices = recordChoices(books.suppliers.rows, 'Sab').map((choice) => ({
    ...choice,
    keeps: choice.value ? ({ dist }: Purchase) => dist === choice.value : undefined,
  }))
  const report = (found: readonly Purchase[], subtitle: string) => ({
    title: 'Purchase Bills',
    subtitle,
    sections: [purchasesSection(books, found)],
  })
  return (
    <ListPage
      title="Purchase Bills"
      subtitle={(found) =>
        `${found.length} bills • ${money(sumOf(found, purchaseTotal))} • baqi ${money(sumOf(found, (purchase) => purchaseOpen(books, purchase)))}`
      }
      rows={books.purchases.rows}
      version={books}
      loadingOlder={!books.purchases.loaded}
      rowKey={({ uid }) => uid}
      onOpen={({ uid }) => openPurchaseBill(uid)}
      period={{ dateOf: ({ date }) => date, choices: bookPeriods, start: 'month', chipsOnly: true }}
      filters={[{ label: 'Distributor', form: 'dropdown', choices }]}
      actions={(found, { period }) => [
        { label: 'Report', icon: 'pdf', run: () => exportReport(books.shop, report(found, period), reportHead(books)) },
      ]}
      add={{ label: 'Naya purchase', icon: 'add', run: () => openPurchaseForm() }}
      columns={isPhone ? undefined : columnsOf(books)}
      row={(purchase) => (
        <>
          <TwoLineText
            wrapsSub
            title={dotted(distributorName(books, purchase.dist), purchase.billNo)}
            sub={dotted(dateText(purchase.date), books.kind.words.khata.purchase(purchase)[1])}
          />
          <Stack gap={0} align="end">
            <Text size="lineTotal">
              <Money amount={purchaseTotal(purchase)} />
            </Text>
            {isDue(purchaseOpen(books, purchase)) && (
              <Text size="label" tone="danger">
                baqi {amountText(purchaseOpen(books, purchase))}
              </Text>
            )}
          </Stack>
        </>
      )}
      empty={{ icon: 'purchase_list', title: 'Abhi koi purchase bill nahi', notFound: 'Is dauran koi bill nahi' }}
    />
  )
}

const columnsOf = (books: PharmacyStore): Column<Purchase>[] => [
  { label: 'Tareekh', cell: ({ date }) => dateText(date) },
  { label: 'Bill #', cell: ({ billNo }) => <b>{billNo || '—'}</b> },
  { label: 'Distributor', flex: 2, cell: ({ dist }) => distributorName(books, dist) },
  { label: 'Items', width: 80, align: 'right', cell: ({ lines }) => lines.length },
  { label: 'Bonus', width: 80, align: 'right', cell: (purchase) => quantityText(purchaseBonus(purchase)) },
  { label: 'Total', align: 'right', cell: (purchase) => <Money amount={purchaseTotal(purchase)} /> },
  { label: 'Diya', align: 'right', cell: (purchase) => <Money amount={purchasePaid(books, purchase)} /> },
  { label: 'Baqi', align: 'right', cell: (purchase) => <Balance amount={purchaseOpen(books, purchase)} /> },
]
