import { accepted } from '#core/database/refusal.ts'
import type { DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { LabelValue } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { openBill } from '#editions/generalStore/bills/BillViewScreen.tsx'
import { reportPeriods } from '#editions/shared/reports/PeriodBar.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { FactRows } from '#kit/typography/FactRows.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { AmountCell, ProfitText } from '../forms/rows.tsx'
import { mobileCalls } from '../phoneShop.ts'
import { ServiceEntryScreen } from './ServiceEntryScreen.tsx'
import {
  costModes,
  daysOfService,
  type ServiceRecord,
  serviceLabel,
  serviceNow,
  serviceRecords,
  serviceTotals,
  serviceTypes,
} from './services.ts'

const types: ListFilter<ServiceRecord> = {
  label: 'Service',
  choices: [
    { value: '', label: 'Sab' },
    ...serviceTypes.map((type) => ({
      value: type,
      label: type,
      keeps: (service: ServiceRecord) => service.type === type,
    })),
  ],
}

export function ServicesReportScreen() {
  const shop = useShopController()
  const services = useDocs(serviceRecords)
  const sales = useShop((shop) => shop.sales)
  // a payment changes what is open of the bills
  useShop((shop) => shop.customers)
  return (
    <ListPage
      title="Services"
      rows={services.rows}
      loadingOlder={!sales.loaded}
      rowKey={(service) => service.uid}
      onOpen={(service) => openServiceDetail(shop, service)}
      period={{ dateOf: (service) => daysOfService(shop, service), choices: reportPeriods }}
      search={{
        hint: 'Customer, kaam, mobile ya supplier',
        texts: (one) => [one.customerName, one.phone, [one.type, one.detail, one.device, one.supplierName]],
      }}
      filters={[types]}
      figures={(found, { range }) => <ServiceTotals shop={shop} services={found} period={range} />}
      row={(service) => <ServiceRow service={service} {...serviceNow(shop, service)} />}
      add={{ label: 'Nayi service', icon: 'add', run: () => openPage(<ServiceEntryScreen />) }}
      empty={{ icon: 'service', title: 'Is period mein koi service nahi' }}
    />
  )
}

interface TotalsProps {
  shop: ShopController
  services: readonly ServiceRecord[]
  period: DateRange
}

function ServiceTotals({ shop, services, period }: TotalsProps) {
  const { charges, costs } = serviceTotals(shop, services, period)
  const now = services.map((service) => serviceNow(shop, service))
  const udhaar = sumOf(now, (service) => service.udhaar)
  return (
    <>
      <Grid columns={[3, 3]} gap={8}>
        <StatTile
          label={`Charges (${now.filter(({ isReturned }) => !isReturned).length})`}
          value={<Money amount={charges} />}
        />
        <StatTile label="Kharcha / server" value={<Money amount={costs} />} valueTone="danger" />
        <StatTile label="Munafa" value={<Money amount={charges - costs} />} valueTone={signTone(charges - costs)} />
      </Grid>
      {isDue(udhaar) && <Text tone="danger">Udhaar baqi: {money(udhaar)}</Text>}
    </>
  )
}

interface RowProps {
  service: ServiceRecord
  isReturned: boolean
  udhaar: number
}

function ServiceRow({ service, isReturned, udhaar }: RowProps) {
  const { customerName, device, at, charge, cost, supplierName } = service
  const spent = cost > 0 && `kharcha ${money(cost)}${supplierName && ` (${supplierName})`}`
  return (
    <>
      <TwoLineText
        wrapsSub
        title={serviceLabel(service)}
        sub={dotted(customerName || 'Walk-in', device, dateTimeText(at), spent)}
      />
      <AmountCell amount={charge}>
        {isReturned ? <Pill tone="danger">Bill wapas</Pill> : <ProfitText amount={charge - cost} />}
        {isDue(udhaar) && (
          <Text size="label" tone="danger">
            Baqi {money(udhaar)}
          </Text>
        )}
      </AmountCell>
    </>
  )
}

const detailRows = (service: ServiceRecord, udhaar: number): LabelValue[] => [
  ['Customer', dotted(service.customerName || 'Walk-in', service.phone)],
  ['Mobile / PC', service.device],
  ['Tareekh', dateTimeText(service.at)],
  ['Charges', money(service.charge)],
  ['Mila', money(service.paid)],
  ['Udhaar (customer khata)', isDue(udhaar) ? money(udhaar) : ''],
  ['Kharcha / server', service.cost > 0 ? dotted(money(service.cost), costModes[service.costMode]) : ''],
  ['Supplier / server', service.supplierName],
  ['Munafa', money(service.charge - service.cost)],
  ['Note', service.note],
]

async function openServiceDetail(shop: ShopController, service: ServiceRecord): Promise<void> {
  const { sale, isReturned, mayDelete, udhaar } = serviceNow(shop, service)
  const chosen = await openSheet<'bill' | 'delete'>({
    title: serviceLabel(service),
    icon: 'service',
    content: () => <FactRows facts={detailRows(service, udhaar)} />,
    foot: (close) => (
      <>
        {mayDelete && <Button kind="danger" icon="delete" label="Delete" onPress={() => close('delete')} />}
        {sale && <Button icon="sales_list" label={`Bill ${sale.billNumber}`} autoFocus onPress={() => close('bill')} />}
      </>
    ),
  })
  if (chosen === 'bill' && sale) return openBill(sale)
  const text = `${isReturned ? 'Is ka bill wapas aa chuka hai,' : 'Is ka bill wapas ho jayega'} aur kharche ki entry hat jayegi.`
  if (chosen !== 'delete' || !(await confirmDelete({ title: 'Service delete karein?', text }))) return
  accepted(await mobileCalls(shop).deleteService(service.uid))
  notice('Service delete ho gayi')
}
