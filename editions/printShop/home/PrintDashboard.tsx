/*
 * Builds the home page of the print shop from the khata: figures for a chosen period, notices,
 * upcoming deliveries, the customers who owe and a chart of seven days. Until the khata has loaded
 * it shows a loading page, and for a shop without work a welcome page with first steps. The
 * figures are computed anew on each render; the only state held here is the period. Presses lead
 * on to the menu's pages, mostly through openEntry.
 */
import { useState } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { DashboardPage, DashboardRow, type Figure, FirstRun } from '#editions/shared/dashboard/DashboardPage.tsx'
import { RowsCard, SevenDayChart } from '#editions/shared/dashboard/dashboardCards.tsx'
import { periodLabel } from '#editions/shared/dashboard/periods.ts'
import { SearchButton } from '#editions/shared/shell/KindShell.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { money } from '#kit/formats/money.ts'
import { counted } from '#kit/formats/numberWords.ts'
import { type Period, periodRange } from '#kit/formats/periodRange.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import type { PageAction } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { CustomerRow, showReminderList } from '../khata/customerParts.tsx'
import { type PrintKhata, useKhata } from '../khata/PrintKhata.ts'
import { entries, newOrderAction } from '../menu.ts'
import { byDelivery } from '../orders/dueLabel.ts'
import { OrderRow } from '../orders/OrderTile.tsx'
import { eveningIn } from '../orders/order.ts'
import { openCustomer, openOrder } from '../pages.tsx'
import { rates } from '../rates/rate.ts'
import { datedPeriods, periodFigures } from '../reports/periodFigures.ts'
import { demoAction, hasNoWork, loadStarterData } from '../settings/sampleData.ts'
import { homeNotices } from './homeNotices.ts'

const openJobs = () => openEntry(entries.jobs)

/** Overdue jobs are among them. */
const dueBy = (khata: PrintKhata, end: number) => khata.jobsInHand().filter(({ due }) => due > 0 && due <= end)

export function PrintDashboard() {
  const khata = useKhata()
  const isPhone = useIsPhone()
  const [period, setPeriod] = useState<Period>('today')
  // Called for its effect only; its result is not used. Like the other hooks it has to stay above
  // the early returns below.
  useToday()
  // Has to come before the test for work: a khata that is still loading could look like a shop
  // that has none, and the welcome page would flash up.
  if (!khata.loaded) return <LoadingPage title="Dashboard" />
  if (hasNoWork(khata)) return <Welcome khata={khata} />

  // Used twice, for the count in the figures and for the five rows below. Nothing sorts it here,
  // so the card's promise of the largest debts rests on the order in which the khata gives them.
  const owing = khata.owingCustomers()
  // Asks for "today" as seen from tomorrow evening, so the end is that of tomorrow: on a Monday,
  // the end of Tuesday.
  const endOfTomorrow = periodRange('today', eveningIn(1, Date.now())).end
  const figures = dashboardFigures(khata, period, owing.length)
  const hints = homeNotices(khata).map(({ icon, tone, title, detail, entry }) => ({
    icon,
    tone,
    title,
    text: detail,
    onOpen: () => openEntry(entry),
  }))
  // The jobs are put in delivery order before the cut to eight, so the cut drops those at the end
  // of that order and not arbitrary ones. Orders without a due date, kept as 0, do not appear.
  return (
    <DashboardPage {...{ period, figures, hints }} onPeriod={setPeriod} periods={datedPeriods}>
      {isPhone && <SearchButton />}
      <QuickLinks khata={khata} />
      <DashboardRow>
        <RowsCard
          title="Delivery: aaj aur kal"
          all={{ label: 'Jobs Board', open: openJobs }}
          empty="Kal tak koi delivery nahi"
          rows={byDelivery(dueBy(khata, endOfTomorrow)).slice(0, 8)}
          row={(order) => <OrderRow khata={khata} order={order} />}
          onOpen={openOrder}
        />
        <RowsCard
          title="Sab se zyada baqi"
          all={{ open: () => openEntry(entries.cust) }}
          empty="Kisi ka baqi nahi"
          rows={owing.slice(0, 5)}
          row={(customer) => <CustomerRow khata={khata} customer={customer} />}
          onOpen={openCustomer}
        />
      </DashboardRow>
      <SectionCard title="Pichle 7 din">
        <SevenDayChart
          names={['Kaam', 'Wusool']}
          amountsOf={(day) => {
            const { work, received } = periodFigures(khata, day)
            // The order has to match `names` above: work first, then what was received.
            return [work, received]
          }}
        />
      </SectionCard>
    </DashboardPage>
  )
}

/**
 * Only the first two figures follow the chosen period. The receivable total and the jobs in hand
 * describe the present state and stay the same when the period changes.
 */
function dashboardFigures(khata: PrintKhata, period: Period, owingCount: number): Figure[] {
  const label = periodLabel(period)
  const { work, sqFt, received, cash, bills } = periodFigures(khata, periodRange(period))
  // The small text of the last figure counts overdue jobs too: with one job due yesterday, two
  // today and one tomorrow it says 3.
  return [
    {
      label: `${label} ka kaam`,
      value: <Money amount={work} />,
      sub: `${counted(bills, 'bill')} • ${amountText(sqFt)} sq ft`,
      icon: 'printer',
      // Passes the period on, so the list can open on the same span as the figure that was
      // pressed.
      onOpen: () => openEntry(entries.bills, { sub: period }),
    },
    {
      label: 'Wusool',
      value: <Money amount={received} />,
      sub: `Cash ${money(cash)}`,
      icon: 'payments',
      tone: 'success',
      onOpen: () => openEntry(entries.pay, { sub: period }),
    },
    {
      label: 'Kul baqi',
      value: <Money amount={khata.totalReceivable()} />,
      sub: counted(owingCount, 'customer'),
      icon: 'due_list',
      tone: 'danger',
      onOpen: () => openEntry(entries.cust),
    },
    {
      label: 'Chalte kaam',
      value: khata.jobsInHand().length,
      sub: `${dueBy(khata, periodRange('today').end).length} aaj tak dene hain`,
      icon: 'jobs',
      tone: 'info',
      onOpen: openJobs,
    },
  ]
}

/**
 * Icon, label and action of the first buttons come from the menu's own entries, so a change there
 * shows here as well. The reminder button is added by hand because it opens a list and not a menu
 * entry.
 */
function QuickLinks({ khata }: { khata: PrintKhata }) {
  return (
    <Stack row wrap gap={8}>
      {useMenu()
        .commands([entries.receive, entries.calc])
        .map(({ id, icon, label, open }) => (
          <Button key={id} size="small" icon={icon} label={label} onPress={open} />
        ))}
      <Button size="small" kind="send" icon="whatsapp" label="Yaad dihani" onPress={() => showReminderList(khata)} />
    </Stack>
  )
}

function Welcome({ khata }: { khata: PrintKhata }) {
  // Counts switched-off rates too, unlike the lists that offer rates for an order.
  const hasRates = khata.all(rates).length > 0
  // Offered only while there is no rate at all. The new-order button then turns plain, which
  // leaves the starter rates as the primary step; once rates exist, the new order takes the first
  // place.
  const starter: PageAction = {
    label: 'Shuru ke rates + stock',
    icon: 'rates',
    kind: 'primary',
    run: () => loadStarterData(khata),
  }
  return (
    <FirstRun
      shopName={khata.letterhead.shopName}
      icon="printer"
      text={
        hasRates
          ? 'Rate list tayyar hai. Ab pehla order lein: customer chunein, kaam chunein aur size likhein.'
          : 'Pehle rate list banayein. Flex, sticker aur cards ke aam rates ek button se aa jate hain; baad mein badal lein.'
      }
      actions={hasRates ? [newOrderAction] : [starter, { ...newOrderAction, kind: 'plain' }]}
      more={[{ label: 'Rate List', icon: 'rates', run: () => openEntry(entries.rates) }, demoAction(khata)]}
    />
  )
}
