import { lowStockProducts } from '#core/products/stock/stockFigures.ts'
import { useShop } from '#core/shop/useShop.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { ReceivableTile, SaleCard, UdhaarCard } from '#shell/desktop/KpiCards.tsx'
import {
  type Reminder,
  Reminders,
  useLowStockNames,
  useSupplierReminder,
  useUdhaarReminder,
} from '#shell/desktop/Reminders.tsx'
import { Amount } from '#shell/home/Amount.tsx'
import { useLowStockAlert, useUdhaarAlert } from '#shell/home/homeAlerts.ts'
import { type HiddenProps, ShopHome } from '#shell/home/ShopHome.tsx'
import { useDayFigures } from '#shell/home/useDayFigures.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { closingEntries } from '../closing/menu.ts'
import { useUnitSale } from '../counter/useUnitSale.ts'
import { productEntries } from '../products/menu.ts'
import { HomeAlertsList } from './HomeAlertsList.tsx'
import { TodaySummaryCard } from './TodaySummaryCard.tsx'
import { useExpiring } from './useExpiring.ts'

const parts = { Tiles: StoreTiles, Kpis: StoreKpis }

export function GeneralStoreHome({ desktop }: { desktop: boolean }) {
  const alerts = [useLowStockAlert(), useUdhaarAlert()]
  return (
    <ShopHome
      desktop={desktop}
      {...parts}
      alerts={alerts}
      sellUnit={useUnitSale()}
      Cards={GeneralCards}
      Panel={GeneralPanel}
    />
  )
}

/** The home of the kinds that have no figures of their own. */
export function PlainStoreHome({ desktop }: { desktop: boolean }) {
  const alerts = [useLowStockAlert(), useUdhaarAlert()]
  return <ShopHome desktop={desktop} {...parts} alerts={alerts} sellUnit={useUnitSale()} Panel={PlainPanel} />
}

function GeneralCards({ hidden }: HiddenProps) {
  return (
    <>
      <TodaySummaryCard hidden={hidden} />
      <HomeAlertsList />
    </>
  )
}

function StoreTiles({ hidden }: HiddenProps) {
  const { opener } = useMenu()
  const galla = useDayFigures()?.expected
  const low = useShop(lowStockProducts).length
  return (
    <>
      <StatTile
        label="Galla (aaj)"
        value={<Amount amount={galla} hidden={hidden} />}
        onOpen={opener(closingEntries.dayClosing)}
      />
      <ReceivableTile hidden={hidden} tone="danger" />
      <StatTile label="Stock kam" value={`${low} items`} valueTone="info" onOpen={opener(productEntries.reorder)} />
    </>
  )
}

function StoreKpis({ hidden }: HiddenProps) {
  return (
    <>
      <GallaCard hidden={hidden} />
      <SaleCard hidden={hidden} />
      <LowStockCard />
      <UdhaarCard hidden={hidden} />
    </>
  )
}

function GallaCard({ hidden }: HiddenProps) {
  const { opener } = useMenu()
  const galla = useDayFigures()?.expected
  return (
    <StatTile
      form="kpi"
      icon="cash_in"
      label="Galla (aaj)"
      value={<Amount amount={galla} hidden={hidden} />}
      sub="cash in hand"
      onOpen={opener(closingEntries.dayClosing)}
    />
  )
}

function LowStockCard() {
  const { opener } = useMenu()
  const low = useShop(lowStockProducts).length
  return (
    <StatTile
      form="kpi"
      icon="stocks"
      label="Stock kam"
      value={`${low} items`}
      sub="mangwana hai"
      onOpen={opener(productEntries.reorder)}
    />
  )
}

function GeneralPanel({ hidden }: HiddenProps) {
  return (
    <>
      <StoreDay hidden={hidden} />
      <Reminders items={useStoreReminders(hidden)} />
    </>
  )
}

function PlainPanel({ hidden }: HiddenProps) {
  return (
    <>
      <StoreDay hidden={hidden} />
      <Reminders items={[...useStoreReminders(hidden), useUdhaarReminder(hidden)]} />
    </>
  )
}

function StoreDay({ hidden }: HiddenProps) {
  const { opener } = useMenu()
  const figures = useDayFigures()
  const amount = (value: number | undefined) => <Amount amount={value} hidden={hidden} />
  return (
    <>
      <Text as="h2" size="heading">
        Galla hisaab • {figures?.bills ?? '…'} bill
      </Text>
      <KeyValueRow icon="sale" label="Sale" value={amount(figures?.sales)} />
      <KeyValueRow icon="profit" label="Munafa" tone={signTone(figures?.profit)} value={amount(figures?.profit)} />
      <KeyValueRow icon="due_list" label="Udhaar diya" tone="danger" value={amount(figures?.udhaarGiven)} />
      <KeyValueRow icon="cash_in" label="Wasooli" value={amount(figures?.collected)} />
      <KeyValueRow
        icon="expense"
        label="Kharcha + supplier"
        value={<Amount amount={figures?.spent} sign="−" hidden={hidden} />}
      />
      <KeyValueRow
        total
        icon="closing"
        label="Galla (aaj)"
        tone="primary"
        value={amount(figures?.expected)}
        onOpen={opener(closingEntries.dayClosing)}
      />
    </>
  )
}

function useStoreReminders(hidden: boolean): (Reminder | false)[] {
  const { expired, soon, days } = useExpiring()
  const low = useLowStockNames()
  return [
    expired > 0 && {
      icon: 'warranty',
      tone: 'danger',
      title: 'Expire ho chuke',
      text: `${expired} items`,
      leadsTo: productEntries.expiry,
    },
    soon > 0 && {
      icon: 'warranty',
      tone: 'warning',
      title: 'Expiry qareeb',
      text: `${soon} items ${days} din mein`,
      leadsTo: productEntries.expiry,
    },
    low !== '' && {
      icon: 'stocks',
      tone: 'warning',
      title: 'Stock khatam',
      text: low,
      brief: true,
      leadsTo: productEntries.reorder,
    },
    useSupplierReminder(hidden),
  ]
}
