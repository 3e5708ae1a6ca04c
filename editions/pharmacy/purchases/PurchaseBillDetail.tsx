import { accepted } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { reportHead } from '#editions/shopTemplate/BooksStore.ts'
import { purchaseOpen, purchasePaid } from '#editions/shopTemplate/parties/aging.ts'
import { type Report, tableOf } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import type { PharmacyStore } from '../kind.ts'
import { distributorName } from '../parties/dues.ts'
import { purchaseOwner } from '../photos/photo.ts'
import { PhotoRow, usePhotos } from '../photos/photoCards.tsx'
import { expiryText } from '../stock/expiry.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { openPurchaseForm } from './openPurchase.tsx'
import { boughtText, PurchaseLines } from './PurchaseLines.tsx'
import { lineValue, type Purchase, purchaseTotal, retailValue } from './purchase.ts'

export function PurchaseBillDetail({ id }: { id: string }) {
  const books = usePharmacy()
  const { back } = usePage()
  const shown = usePhotos(purchaseOwner(id))
  const purchase = books.purchases.get(id)
  if (!purchase) {
    return (
      <Page title="Purchase bill">
        <EmptyState icon="purchase_list" title="Ye bill nahi mila" />
      </Page>
    )
  }
  const report = billReport(books, purchase)
  async function remove(): Promise<void> {
    if (!(await confirmDelete({ title: 'Purchase bill delete?', text: 'Is bill ka stock bhi kam ho jayega.' }))) return
    accepted(await books.db.deletePurchase(id))
    back()
  }
  return (
    <Page
      title={`Bill ${purchase.billNo}`}
      subtitle={report.subtitle}
      actions={[
        { label: 'Edit', icon: 'edit', run: () => openPurchaseForm({ stored: purchase }) },
        { label: 'Print / PDF', icon: 'pdf', run: () => exportReport(books.shop, report, reportHead(books)) },
        { label: 'Delete', icon: 'delete', kind: 'danger', run: remove },
      ]}
    >
      <Stack>
        <Grid gap={10}>
          <StatTile label="Bill total" value={<Money amount={purchaseTotal(purchase)} />} />
          <StatTile label="Diya" value={<Money amount={purchasePaid(books, purchase)} />} />
          <StatTile label="Baqi" value={<Money amount={purchaseOpen(books, purchase)} />} valueTone="danger" />
          <StatTile label="Retail par maal" value={<Money amount={retailValue(purchase)} />} />
        </Grid>
        <SectionTitle caption>DAWAIYAN ({purchase.lines.length})</SectionTitle>
        <PurchaseLines lines={purchase.lines} />
        {purchase.note && <InfoBox icon="note">{purchase.note}</InfoBox>}
        {shown.length > 0 && <SectionTitle caption>BILL KI PHOTO</SectionTitle>}
        <PhotoRow shown={shown} />
      </Stack>
    </Page>
  )
}

function billReport(books: PharmacyStore, purchase: Purchase): Report {
  const lines = tableOf(purchase.lines, [
    ['Dawai', ({ name }) => name, { total: 'Kul' }],
    ['Batch', ({ batch }) => batch],
    ['Expiry', ({ exp }) => expiryText(exp)],
    ['Tadaad', (line) => boughtText(books, line)],
    ['Bonus', ({ bonus }) => bonus],
    ['Trade', ({ tpUnit }) => tpUnit],
    ['Disc', ({ disc }) => `${quantityText(disc)}%`],
    ['Raqam', lineValue, 'sum'],
  ])
  return {
    title: `Purchase Bill ${purchase.billNo}`,
    subtitle: dotted(distributorName(books, purchase.dist), dateText(purchase.date)),
    sections: [lines],
    summary: [
      ['Total', money(purchaseTotal(purchase))],
      ['Diya', money(purchasePaid(books, purchase))],
      ['Baqi', money(purchaseOpen(books, purchase))],
    ],
  }
}
