import { useMemo } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { purchaseOpen } from '#core/khata/openBills.ts'
import { type PurchaseBill, purchaseBills } from '#core/purchases/purchaseBill.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { reportPeriods } from '#editions/shared/reports/PeriodBar.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { uiText } from '#kit/texts/uiText.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { openPurchaseBill } from './PurchaseBillScreen.tsx'
import { purchaseTitle, showPurchaseBillSheet } from './showPurchaseBillSheet.tsx'

/** All purchases and returns of a period, the newest first. */
export function PurchaseBillsScreen() {
  const shop = useShopController()
  const bills = useDocs(purchaseBills)
  const language = useShop((shop) => shop.prefs.language)
  const rows = useMemo(() => bills.rows.toReversed(), [bills])
  // a payment changes what is open of the bills
  useShop((shop) => shop.suppliers)
  return (
    <ListPage
      title={uiText('purchase_bills', language)}
      rows={rows}
      loadingOlder={!bills.loaded}
      rowKey={(bill) => bill.uid}
      onOpen={(bill) => showPurchaseBillSheet(shop, bill)}
      search={{
        hint: 'Supplier, bill no. ya item se dhoondein',
        texts: (bill) => [
          purchaseTitle(shop, bill),
          bill.supplierName,
          bill.ref,
          [bill.note, ...bill.lines.map((line) => line.n)],
        ],
      }}
      period={{ dateOf: (bill) => bill.at, choices: reportPeriods, start: 'month' }}
      figures={(found) => <Sums shop={shop} bills={found} />}
      actions={() => [{ label: 'Maal wapas', icon: 'return', run: () => openPurchaseBill({ isReturn: true }) }]}
      row={(bill) => <BillRow bill={bill} />}
      add={{ label: 'Naya purchase bill', icon: 'add', run: () => openPurchaseBill() }}
      empty={{ icon: 'purchase_list', title: 'Abhi koi purchase bill nahi' }}
    />
  )
}

function Sums({ shop, bills }: { shop: ShopController; bills: readonly PurchaseBill[] }) {
  const total = sumOf(bills, (bill) => bill.total)
  const open = sumOf(bills, (bill) => purchaseOpen(shop, bill))
  return (
    <Grid columns={[3, 3]}>
      <StatTile label="Khareed" value={<Money amount={total} />} />
      <StatTile label="Diye" value={<Money amount={total - open} />} valueTone="success" />
      <StatTile label="Baqi" value={<Money amount={open} />} valueTone="danger" />
    </Grid>
  )
}

function BillRow({ bill }: { bill: PurchaseBill }) {
  const isReturn = bill.kind === 'return'
  const open = useShop((shop) => purchaseOpen(shop, bill))
  const hasLines = bill.lines.length > 0
  const details = [dateText(bill.at), hasLines ? `${bill.lines.length} items` : 'sirf raqam']
  if (open > 0) details.push(`baqi ${amountText(open)}`)
  return (
    <>
      <IconBadge
        icon={isReturn ? 'return' : hasLines ? 'purchase' : 'sales_list'}
        tone={isReturn ? 'danger' : 'kind'}
      />
      <TwoLineText title={useShop((shop) => purchaseTitle(shop, bill))} sub={details.join(' • ')} wrapsSub />
      <Text size="lineTotal" tone={isReturn ? 'danger' : undefined}>
        <Money amount={bill.total} />
      </Text>
    </>
  )
}
