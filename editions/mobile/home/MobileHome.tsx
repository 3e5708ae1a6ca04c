/*
 * Fills the slots of ShopHome with what a phone shop wants to see: units in stock, pending repairs
 * and the day's business by department. The stock figures come from a tally and the repair figure
 * from a count of jobs, each behind one small hook, so the parts that show the same figure agree.
 * The panel takes the day's summary from useMobileDay and its rows from departmentsOf, which the
 * today card uses too. The hidden flag is handed down to the amounts of money, while counts of
 * units and jobs stay readable.
 */
import { unitStock } from '#core/serials/imeiRecord.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop } from '#core/shop/useShop.ts'
import { useUnitSale } from '#editions/generalStore/counter/useUnitSale.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { ProfitCard, ReceivableTile, SaleCard, UdhaarCard } from '#shell/desktop/KpiCards.tsx'
import { type Reminder, Reminders, useSupplierReminder, useUdhaarReminder } from '#shell/desktop/Reminders.tsx'
import { Amount } from '#shell/home/Amount.tsx'
import { type HomeAlert, useLowStockAlert, useUdhaarAlert } from '#shell/home/homeAlerts.ts'
import { type HiddenProps, ShopHome } from '#shell/home/ShopHome.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { useMobileDay } from '../closing/useMobileDay.ts'
import { ProfitText } from '../forms/rows.tsx'
import { repairEntries } from '../repairs/menu.ts'
import { repairJobs } from '../repairs/repairJob.ts'
import { stockEntries } from '../stock/menu.ts'
import { departmentsOf, MobileTodayCard } from './MobileTodayCard.tsx'

export function MobileHome({ desktop }: { desktop: boolean }) {
  const pending = usePendingRepairs()
  // False instead of an alert when no job is pending, so the list of alerts keeps its three places
  // whatever the count is.
  const repairs: HomeAlert = pending > 0 && {
    icon: 'repair',
    tone: 'info',
    title: `${pending} repair jobs pending hain`,
    target: repairEntries.repairJobs,
  }
  // Hooks are called among these props, so nothing above may return early: React needs them in the
  // same order on each render.
  return (
    <ShopHome
      desktop={desktop}
      alerts={[useLowStockAlert(), repairs, useUdhaarAlert()]}
      sellUnit={useUnitSale()}
      Tiles={MobileTiles}
      Cards={MobileTodayCard}
      Kpis={MobileKpis}
      Panel={MobilePanel}
    />
  )
}

/**
 * Read by key: "count" is the number of units and "cost" the money shown under it on the KPI card.
 */
const useStockTotals = () => useShop((shop) => shop.tallies.of(unitStock.totals))

/**
 * A job with a claim is left out although its status is pending too. Of five pending jobs, two of
 * them with a claim, 3 are counted.
 */
const usePendingRepairs = (): number =>
  useDocs(repairJobs)
    .where('status', 'pending')
    .filter(({ claim }) => !claim).length

function MobileTiles({ hidden }: HiddenProps) {
  const { opener } = useMenu()
  const inStock = useStockTotals().get('count')
  const pending = usePendingRepairs()
  return (
    <>
      <StatTile label="Mobiles stock" value={inStock} onOpen={opener(stockEntries.imeiStock)} />
      <StatTile label="Repair pending" value={pending} valueTone="danger" onOpen={opener(repairEntries.repairJobs)} />
      <ReceivableTile hidden={hidden} tone="info" />
    </>
  )
}

function MobileKpis({ hidden }: HiddenProps) {
  return (
    <>
      <SaleCard hidden={hidden} />
      <ProfitCard hidden={hidden} />
      <MobilesCard hidden={hidden} />
      <UdhaarCard hidden={hidden} />
    </>
  )
}

function MobilesCard({ hidden }: HiddenProps) {
  const { opener } = useMenu()
  const totals = useStockTotals()
  return (
    <StatTile
      form="kpi"
      icon="stocks"
      label="Mobiles stock"
      value={totals.get('count')}
      sub={<Amount amount={totals.get('cost')} hidden={hidden} />}
      onOpen={opener(stockEntries.imeiStock)}
    />
  )
}

function MobilePanel({ hidden }: HiddenProps) {
  const pending = usePendingRepairs()
  // The same count as in the alert above, but a reminder names its screen leadsTo where an alert
  // says target. False leaves the reminder out.
  const repairs: Reminder | false = pending > 0 && {
    icon: 'repair',
    tone: 'info',
    title: 'Repair pending',
    text: `${pending} jobs`,
    leadsTo: repairEntries.repairJobs,
  }
  return (
    <>
      <MobileDay hidden={hidden} />
      <Reminders items={[repairs, useSupplierReminder(hidden), useUdhaarReminder(hidden)]} />
    </>
  )
}

function MobileDay({ hidden }: HiddenProps) {
  const day = useMobileDay(useToday())
  const { has, opener } = useMenu()
  // The Service row is dropped when the menu has no such entry; the other four stay in any case.
  // The test compares entries by identity, so departmentsOf has to hand out repairEntries.services
  // itself and not a copy. While day is undefined the rows are already there, with undefined
  // amounts.
  const rows = departmentsOf(day).filter(({ entry }) => entry !== repairEntries.services || has(entry))
  return (
    <>
      <Text as="h2" size="heading">
        Aaj ka hisaab • Cash <Amount amount={day?.cashInHand} hidden={hidden} />
      </Text>
      {rows.map(({ icon, label, sale, profit, entry }) => (
        <KeyValueRow
          key={label}
          icon={icon}
          label={label}
          onOpen={opener(entry)}
          value={
            <>
              <Amount amount={sale} hidden={hidden} />{' '}
              {profit !== undefined && <ProfitText amount={profit} hidden={hidden} />}
            </>
          }
        />
      ))}
    </>
  )
}
