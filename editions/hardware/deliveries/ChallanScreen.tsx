import { PaperPage } from '#editions/shopTemplate/papers/PaperPage.tsx'
import { useTrade } from '#editions/shopTemplate/useBooks.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { challanPaper } from './deliveryPapers.ts'

interface Props {
  /** empty for a delivery without a bill */
  billId: string
  /** without it, the bill's newest delivery if it has one */
  deliveryId?: string
}

export const challanAction = (props: Props): PageAction => ({
  label: 'Challan / Gate pass (bina rate)',
  icon: 'invoice',
  run: () => void openPage(<ChallanScreen {...props} />),
})

function ChallanScreen({ billId, deliveryId }: Props) {
  const books = useTrade()
  const isPhone = useIsPhone()
  const bill = books.bills.get(billId)
  const delivery = deliveryId ? books.deliveries.get(deliveryId) : books.deliveries.where('bill', billId).at(0)
  const title = isPhone ? 'Delivery Challan' : 'Delivery Challan / Gate Pass'
  if (!bill && !delivery) {
    return (
      <Page title={title}>
        <EmptyState icon="delivery" title="Ye delivery nahi mili" />
      </Page>
    )
  }
  const paper = challanPaper(books, { bill, delivery })
  const { billNo, metaRows, items, paidRows } = paper.receipt
  const subtitle = isPhone ? 'Gate pass • bina rate' : '80mm • 58mm • A4 • bina rate'
  return (
    <PaperPage title={title} subtitle={subtitle} name="Challan" paper={paper}>
      <SectionCard title={billNo} subtitle="Rate / raqam is parchi par nahi">
        {[...metaRows.slice(1), ['Items', `${items.length}`], ...paidRows].map(([label, value]) => (
          <KeyValueRow key={label} label={label} value={value} />
        ))}
      </SectionCard>
    </PaperPage>
  )
}
