import { useMemo, useState } from 'react'
import { dotted } from '#core/formats/texts.ts'
import {
  DashboardPage,
  DashboardRow,
  FirstRun,
  type Hint,
  PhoneHome,
} from '#editions/shared/dashboard/DashboardPage.tsx'
import { RowsCard, TableCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { letterhead } from '#editions/shopTemplate/BooksStore.ts'
import { periodTotals } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { SalesChart } from '#editions/shopTemplate/dashboard/SalesChart.tsx'
import { fromBills, profitFigure, saleFigure } from '#editions/shopTemplate/dashboard/saleFigures.tsx'
import { payableTotal, receivableTotal } from '#editions/shopTemplate/parties/balances.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { type Period, periodRange } from '#kit/formats/periodRange.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { type MenuEntry, openEntry } from '#shell/menu/MenuEntry.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { openPharmacyCounter } from '../counter/openSale.tsx'
import { isEmptyPharmacy, type PharmacyStore } from '../kind.ts'
import { openMedicine } from '../medicines/MedicineDetail.tsx'
import { ExpiryPill } from '../medicines/MedicineTile.tsx'
import { type Medicine, stockText } from '../medicines/medicine.ts'
import { openMedicineEditor } from '../medicines/medicineEditor.tsx'
import { entries } from '../menu.ts'
import { totalOverdue } from '../parties/dues.ts'
import { medicineSales } from '../reports/sales.ts'
import { medicineStock, reorderQty, shortMedicines, valueOfBatches } from '../stock/stock.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { badgesOf, expiringTitle, watchedOnceLoaded } from './alerts.ts'

export function PharmacyDashboard() {
  const books = usePharmacy()
  const isPhone = useIsPhone()
  if (isEmptyPharmacy(books)) return <NewPharmacy />
  return isPhone ? <OnPhone /> : <Wide />
}

function hintsOf(books: PharmacyStore): (Hint | false)[] {
  const [watched, short] = [watchedOnceLoaded(books), shortMedicines(books)]
  const expired = watched.filter(({ days }) => days < 0).length
  return [
    watched.length > 0 && {
      icon: 'expiry',
      tone: 'danger',
      title: `${watched.length} ${expiringTitle(books)}`,
      button: 'Dekhein',
      text: dotted(
        expired > 0 && `${expired} expire ho chuki`,
        `maal ${money(valueOfBatches(watched))}`,
        'wapas karein',
      ),
      onOpen: () => openEntry(entries.exp),
    },
    short.length > 0 && {
      icon: 'short_list',
      tone: 'warning',
      title: `${short.length} dawaiyan kam reh gayi`,
      button: 'Short list',
      text: 'Short list tayyar — distributor ko WhatsApp par order bhejein',
      onOpen: () => openEntry(entries.short),
    },
  ]
}

function Wide() {
  const books = usePharmacy()
  const { opener } = useMenu()
  const today = useToday()
  const [period, setPeriod] = useState<Period>('today')
  // biome-ignore lint/correctness/useExhaustiveDependencies: five years of bills are added up only when they change
  const totals = useMemo(
    () => periodTotals(books, periodRange(period, today.start)),
    [books.bills, books.returns, period, today],
  )
  const owed = receivableTotal(books)
  return (
    <DashboardPage
      period={period}
      onPeriod={setPeriod}
      figures={[
        { ...saleFigure(books, period, totals), onOpen: opener(entries.bills) },
        { ...profitFigure(books, totals), onOpen: opener(entries.rep) },
        {
          icon: 'due_list',
          tone: 'warning',
          label: 'Udhaar (lena)',
          value: <Money amount={owed.total} />,
          sub: `${owed.count} customers`,
          onOpen: opener(entries.cust),
        },
        {
          icon: 'distributor',
          tone: 'info',
          valueTone: 'danger',
          label: 'Distributors (dena)',
          value: <Money amount={payableTotal(books)} />,
          sub: books.loaded && `${money(totalOverdue(books))} overdue`,
          onOpen: opener(entries.dist),
        },
      ]}
      hints={hintsOf(books)}
    >
      <DashboardRow>
        <SectionCard title="Sale aur Profit" subtitle="pichle 7 din">
          <SalesChart />
        </SectionCard>
        <ExpiringCard />
      </DashboardRow>
      <DashboardRow>
        <ShortCard />
        <BestSellers />
      </DashboardRow>
    </DashboardPage>
  )
}

const nameCell = ({ name, company }: Medicine) => <TwoLineText title={name} sub={company} />

function ExpiringCard() {
  const books = usePharmacy()
  return (
    <TableCard
      title="Expire hone wali"
      all={{ open: useMenu().opener(entries.exp) }}
      empty={books.loaded ? 'Koi batch expire hone wala nahi' : '…'}
      rows={watchedOnceLoaded(books).slice(0, 5)}
      onOpen={({ medicine }) => openMedicine(medicine.uid)}
      columns={[
        { label: 'Dawai', flex: 2, cell: ({ medicine }) => nameCell(medicine) },
        { label: 'Batch', cell: ({ batch }) => batch.text },
        { label: 'Expiry', width: 88, cell: ({ batch }) => <ExpiryPill exp={batch.exp} /> },
        { label: 'Stock', flex: 1.3, cell: ({ medicine, batch }) => stockText(medicine, batch.stock) },
        { label: 'Maal', flex: 1.2, align: 'right', cell: ({ value }) => <Money amount={value} /> },
      ]}
    />
  )
}

function ShortCard() {
  const books = usePharmacy()
  // A medicine without a minimum is never short, not even when there is none.
  const gone = books.medicines.rows.filter(({ uid }) => medicineStock(books, uid) <= 0).length
  return (
    <TableCard
      title="Kam stock"
      subtitle="short list"
      all={{ open: useMenu().opener(entries.short) }}
      empty={gone > 0 ? `${gone} dawaiyan khatam • "Kam se kam" likhein to yahan aayen gi` : 'Koi dawai kam nahi'}
      rows={shortMedicines(books).slice(0, 6)}
      onOpen={({ uid }) => openMedicine(uid)}
      columns={[
        { label: 'Dawai', flex: 1.5, cell: nameCell },
        {
          label: 'Stock',
          flex: 1.2,
          cell: (one) => (
            <Text tone={medicineStock(books, one.uid) > 0 ? 'warning' : 'danger'}>
              {stockText(one, medicineStock(books, one.uid))}
            </Text>
          ),
        },
        { label: 'Kam se kam', flex: 1.2, cell: (one) => stockText(one, one.minStock) },
        { label: 'Mangwana', align: 'right', cell: (one) => <b>{stockText(one, reorderQty(books, one))}</b> },
      ]}
    />
  )
}

function BestSellers() {
  const books = usePharmacy()
  const sold = books.bills.loaded ? medicineSales(books, periodRange('week')) : []
  const best = sold
    .flatMap(({ medicine, pieces }) => (medicine && pieces > 0 ? { medicine, pieces } : []))
    .sort((a, b) => b.pieces - a.pieces)
  return (
    <RowsCard
      title="Sab se zyada biki (is hafte)"
      empty={books.bills.loaded ? 'Is hafte koi sale nahi' : '…'}
      rows={best.slice(0, 6)}
      onOpen={({ medicine }) => openMedicine(medicine.uid)}
      row={({ medicine, pieces }, at) => (
        <>
          <Pill tone="kind">{at + 1}</Pill>
          <TwoLineText title={medicine.name} sub={dotted(medicine.company, money(pieces * medicine.rate))} />
          <Text size="name">{stockText(medicine, pieces)}</Text>
        </>
      )}
    />
  )
}

function OnPhone() {
  const books = usePharmacy()
  const today = useToday()
  const totals = periodTotals(books, today)
  const { shopName, address } = letterhead(books)
  const badges = badgesOf(books)
  return (
    <PhoneHome
      title={shopName}
      subtitle={books.kind.licence?.(books.settings) || address}
      main={{ label: `Aaj ki sale • ${dateText(today.start)}`, value: fromBills(books, totals.sale) }}
      beside={{ label: 'Profit', value: fromBills(books, totals.profit) }}
      figures={[
        { label: 'Bills', value: books.loaded ? totals.bills : '…' },
        { label: 'Udhaar aaj', value: fromBills(books, totals.udhaar) },
        { label: 'Online / Card', value: fromBills(books, totals.other) },
      ]}
      actions={[
        { label: 'Nayi Sale', icon: 'add', kind: 'primary', run: () => openEntry(entries.sale) },
        { label: 'Scan karein', icon: 'scan', run: () => openPharmacyCounter({ startsWithScan: true }) },
      ]}
      hints={hintsOf(books)}
      tiles={[
        entries.sale,
        { ...entries.formula, label: 'Formula Search' },
        entries.pur,
        entries.meds,
        { ...entries.exp, ...badges.expiry },
        { ...entries.short, ...badges.short },
        entries.dist,
        { ...entries.cust, label: 'Udhaar' },
        { ...entries.ret, label: 'Return' },
        entries.parchi,
        entries.rep,
        entries.set,
      ]}
    />
  )
}

function NewPharmacy() {
  const books = usePharmacy()
  const button = (entry: MenuEntry, label = entry.label): PageAction => ({
    label,
    icon: entry.icon,
    run: () => openEntry(entry),
  })
  return (
    <FirstRun
      shopName={letterhead(books).shopName}
      icon="medical"
      text="Pehle apni dawaiyan darj karein ya distributor ka bill banayein. Phir sale, expiry aur khata yahin nazar aaye ga."
      actions={[
        { label: 'Nayi dawai', icon: 'add', kind: 'primary', run: () => openMedicineEditor(books) },
        button(entries.pur, 'Purchase bill'),
        button(entries.demo, 'Demo data dekhein'),
      ]}
      more={[button(entries.cust), button(entries.set)]}
    />
  )
}
