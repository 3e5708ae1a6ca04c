/*
 * Fills the shared trade dashboard with the figures, tiles and list of an auto-parts shop. The
 * shop's mode steers most of it: outside 'retail' the running dealer orders are gathered once and
 * feed both the list and the deliveries banner, while a retail shop gets a short list of bills
 * instead. The banner, the scan action and the link to all bills lead to menu entries, whereas a
 * bill row opens that bill itself.
 */
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { RowsCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { openBill } from '#editions/shopTemplate/bills/BillView.tsx'
import { billNet, billNumberText } from '#editions/shopTemplate/bills/bill.ts'
import { DeliveriesCard } from '#editions/shopTemplate/dashboard/DeliveriesCard.tsx'
import { TradeDashboard } from '#editions/shopTemplate/dashboard/TradeDashboard.tsx'
import { isRunning } from '#editions/shopTemplate/deliveries/delivery.ts'
import { billOpen } from '#editions/shopTemplate/parties/aging.ts'
import { billPartyName, customerName } from '#editions/shopTemplate/parties/balances.ts'
import { tradeBadges } from '#editions/shopTemplate/shell/tradeShell.tsx'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import type { autoParts } from '../kind.ts'
import { entries } from '../menu.ts'
import { openClaims } from './alerts.ts'

export function AutoPartsDashboard() {
  const books = useBooks<typeof autoParts>()
  const hasDealers = books.settings.mode !== 'retail'
  const badges = tradeBadges(books)
  // Stays empty in a retail shop even if the books still hold running orders. That also keeps the
  // banner away, since it needs a length above 0.
  const running = hasDealers ? books.deliveries.rows.filter(isRunning) : []
  // The numbers are positions in the `steps` of the kind's delivery, so both must change together.
  // Running orders at steps 0, 0 and 2 read as 2 packing, 0 bilty and 1 on the road.
  const atStep = (wanted: number) => running.filter(({ step }) => step === wanted).length
  const orders = (
    <DeliveriesCard
      title="Dealer orders"
      empty="Koi order nahi chal raha"
      deliveries={running}
      whom={({ cust }) => customerName(books, cust)}
      detail={({ site, driver, salesman }) => dotted(site, driver, salesman && `salesman ${salesman}`)}
    />
  )
  // Tiles that don't apply are passed as a falsy value in their place instead of being cut from
  // the array. What stands after a spread entry wins, so 'Khata' replaces the menu's own label on
  // this page alone.
  return (
    <TradeDashboard
      receivable={{
        label: hasDealers ? 'Dealers / Mechanic (lena)' : 'Mechanic / Udhaar (lena)',
        short: 'Lene hain',
        parties: 'parties',
      }}
      list={hasDealers ? orders : <LatestBills />}
      action={{ label: 'Scan karein', icon: 'scan', run: () => openEntry(entries.scan) }}
      deliveries={
        running.length > 0 && {
          icon: 'delivery',
          tone: 'info',
          title: `${running.length} dealer orders chal rahe hain`,
          text: `${atStep(0)} packing mein • ${atStep(1)} bilty • ${atStep(2)} raste mein`,
          onOpen: () => openEntry(entries.del),
        }
      }
      sendsOrder
      tiles={[
        entries.sale,
        entries.scan,
        entries.fit,
        { ...entries.items, ...badges.short },
        hasDealers && { ...entries.del, ...badges.deliveries },
        entries.newPurchase,
        { ...entries.cust, label: 'Khata' },
        { ...entries.quo, label: 'Quotation', ...badges.quotations },
        { ...entries.ret, label: 'Wapsi / Claim', badge: openClaims(books) },
        books.settings.godam && entries.godam,
        entries.rep,
        entries.set,
      ]}
      tool={entries.fit}
    />
  )
}

/**
 * Takes the first five rows in the order the books keep them, without sorting. Cancelled bills are
 * not left out: they use up one of the five places and are marked 'Cancel'. The badge turns red
 * when `isDue` holds for the open amount of the bill, and is green otherwise.
 */
function LatestBills() {
  const books = useBooks()
  return (
    <RowsCard
      title="Taaza bills"
      empty="Abhi koi bill nahi"
      all={{ open: () => openEntry(entries.bills) }}
      rows={books.bills.rows.slice(0, 5)}
      onOpen={({ uid }) => openBill(uid)}
      row={(bill) => (
        <>
          <IconBadge icon="sales_list" tone={isDue(billOpen(books, bill)) ? 'danger' : 'success'} size={34} round />
          <TwoLineText
            title={`${billNumberText(books, bill)} • ${billPartyName(books, bill)}`}
            sub={dotted(dateText(bill.date), `${bill.lines.length} parts`, bill.cancelled && 'Cancel')}
          />
          <Text size="heading">
            <Money amount={billNet(bill)} />
          </Text>
        </>
      )}
    />
  )
}
