import { useMemo } from 'react'
import { imeiUnits } from '../../../core/serials/imeiRecord.ts'
import { useDocs } from '../../../core/shop/useDocs.ts'
import { useShopController } from '../../../core/shop/useShop.ts'
import { KeyValueRow } from '../../../kit/surfaces/KeyValueRow.tsx'
import { Money } from '../../../kit/surfaces/Money.tsx'
import { StatTile } from '../../../kit/surfaces/StatTile.tsx'
import { Text } from '../../../kit/surfaces/Text.tsx'
import { ProfitCard, ReceivableTile, SaleCard, UdhaarCard } from '../../../shell/desktop/KpiCards.tsx'
import { type Reminder, Reminders, useSupplierReminder, useUdhaarReminder } from '../../../shell/desktop/Reminders.tsx'
import { Amount } from '../../../shell/home/Amount.tsx'
import { type HomeAlert, useLowStockAlert, useUdhaarAlert } from '../../../shell/home/homeAlerts.ts'
import { type HiddenProps, ShopHome } from '../../../shell/home/ShopHome.tsx'
import { useDayFigures } from '../../../shell/home/useDayFigures.ts'
import { useToday } from '../../../shell/home/useToday.ts'
import { useMenu } from '../../../shell/menu/useMenu.ts'
import { type MobileDaySummary, summarizeMobileDay } from '../day/mobileDay.ts'
import { repairEntries } from '../repairs/menu.ts'
import { repairJobs } from '../repairs/repairJob.ts'
import { stockEntries } from '../stock/menu.ts'

export function MobileHome({ desktop }: { desktop: boolean }) {
  const pending = usePendingRepairs()
  const repairs: HomeAlert = pending > 0 && {
    icon: 'repair',
    tone: 'info',
    title: `${pending} repair jobs pending hain`,
    target: repairEntries.repairJobs,
  }
  return (
    <ShopHome
      desktop={desktop}
      alerts={[useLowStockAlert(), repairs, useUdhaarAlert()]}
      otherProfit={useMobileDay()?.loadProfit}
      Tiles={MobileTiles}
      Kpis={MobileKpis}
      Panel={MobilePanel}
    />
  )
}

const usePendingRepairs = (): number => useDocs(repairJobs).where('status', 'pending').length

/** Today by line of business; undefined until the bills are loaded. */
function useMobileDay(): MobileDaySummary | undefined {
  const shop = useShopController()
  const today = useToday()
  const figures = useDayFigures()
  // The day's figures are replaced whenever a list that the summary reads has changed.
  return useMemo(() => figures && summarizeMobileDay(shop, today), [shop, today, figures])
}

function MobileTiles({ hidden }: HiddenProps) {
  const { opener } = useMenu()
  const inStock = useDocs(imeiUnits).where('status', 'stock').length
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
      <ProfitCard hidden={hidden} otherProfit={useMobileDay()?.loadProfit} />
      <MobilesCard hidden={hidden} />
      <UdhaarCard hidden={hidden} />
    </>
  )
}

function MobilesCard({ hidden }: HiddenProps) {
  const { opener } = useMenu()
  const units = useDocs(imeiUnits).where('status', 'stock')
  const cost = units.reduce((sum, unit) => sum + unit.purchasePrice, 0)
  return (
    <StatTile
      form="kpi"
      icon="stocks"
      label="Mobiles stock"
      value={units.length}
      sub={<Amount amount={cost} hidden={hidden} />}
      onOpen={opener(stockEntries.imeiStock)}
    />
  )
}

function MobilePanel({ hidden }: HiddenProps) {
  const pending = usePendingRepairs()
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
  const day = useMobileDay()
  const hasServices = useMenu().has(repairEntries.services)
  const rows: [icon: string, label: string, sale: number | undefined, profit: number | undefined][] = [
    ['phone', 'Mobiles', day?.mobilesSale, day?.mobilesProfit],
    ['accessories', 'Accessories', day?.accessoriesSale, day?.accessoriesProfit],
    ['repair', 'Repair', day?.repairSale, day?.repairProfit],
    ['sim', 'Load', day?.loadSale, day?.loadProfit],
  ]
  if (hasServices) rows.push(['service', 'Service', day?.servicesSale, day?.servicesProfit])
  return (
    <>
      <Text as="h2" size="heading">
        Aaj ka hisaab • Cash <Amount amount={day?.cashInHand} hidden={hidden} />
      </Text>
      {rows.map(([icon, label, sale, profit]) => (
        <KeyValueRow
          key={label}
          icon={icon}
          label={label}
          value={
            <>
              <Amount amount={sale} hidden={hidden} />{' '}
              {profit !== undefined && (
                <Text as="span" size="label" tone="success">
                  <Money amount={profit} sign="+" prefix="" hidden={hidden} />
                </Text>
              )}
            </>
          }
        />
      ))}
    </>
  )
}
