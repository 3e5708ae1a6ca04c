import { useMemo, useState } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import type { Report } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { counted } from '#kit/formats/numberWords.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { openCustomer } from '../pages.tsx'
import { choicesOf } from '../recordForms.ts'
import { customers, type PrintCustomer } from './customer.ts'
import { ageText, balanceTone, showPrintCustomerForm } from './customerParts.tsx'
import { type PrintKhata, useKhata } from './PrintKhata.ts'

const sortNames = { name: 'Naam se', due: 'Zyada baqi pehle', old: 'Purana udhaar pehle', work: 'Zyada kaam pehle' }
type Sort = keyof typeof sortNames

const allWork = (khata: PrintKhata, { uid, opening }: PrintCustomer) => khata.workTotal(uid) + opening

function sortedCustomers(khata: PrintKhata, sort: Sort): readonly PrintCustomer[] {
  if (sort === 'name') return khata.all(customers)
  const weightOf = {
    due: ({ uid }: PrintCustomer) => khata.balance(uid),
    old: ({ uid }: PrintCustomer) => khata.debtAge(uid) ?? -1,
    work: (customer: PrintCustomer) => allWork(khata, customer),
  }[sort]
  const weighed = khata.all(customers).map((customer) => ({ customer, weight: weightOf(customer) }))
  return weighed.sort((a, b) => b.weight - a.weight).map(({ customer }) => customer)
}

export function PrintCustomersScreen() {
  const khata = useKhata()
  const isPhone = useIsPhone()
  const [sort, setSort] = useState<Sort>('name')
  const rows = useMemo(() => sortedCustomers(khata, sort), [khata, sort])
  const [receivable, owing] = useMemo(() => [khata.totalReceivable(), khata.owingCustomers().length], [khata])
  return (
    <ListPage
      title="Customers / Khata"
      subtitle={() => `${isPhone ? 'Kul' : `${counted(rows.length, 'customer')} • kul`} baqi ${money(receivable)}`}
      rows={rows}
      loadingOlder={!khata.loaded}
      rowKey={({ uid }) => uid}
      onOpen={openCustomer}
      search={{ hint: 'Naam ya phone dhoondein', texts: ({ name, phone }) => [name, phone] }}
      filters={[
        {
          label: 'Tarteeb',
          form: 'dropdown',
          choices: choicesOf(sortNames),
          value: sort,
          onChange: (value) => setSort(value as Sort),
        },
      ]}
      figures={() => (
        <Grid columns={[3, 3]} gap={10}>
          <StatTile label="Customers" value={rows.length} />
          <StatTile label="Baqi wale" value={owing} />
          <StatTile label="Kul baqi" valueTone="danger" value={<Money amount={receivable} />} />
        </Grid>
      )}
      columns={customerColumns(khata)}
      card={(customer) => <CustomerCard khata={khata} customer={customer} />}
      actions={(found) => [
        { label: 'Export', icon: 'share', run: () => exportReport(khata.shop, customersReport(khata, found)) },
      ]}
      add={{ label: 'Naya customer', icon: 'add', run: () => showPrintCustomerForm(khata) }}
      empty={{ icon: 'customers', title: 'Koi customer nahi' }}
    />
  )
}

const customerColumns = (khata: PrintKhata): Column<PrintCustomer>[] => [
  {
    label: 'Customer',
    flex: 3,
    cell: ({ name }) => (
      <Stack row gap={8}>
        <Avatar name={name} size={30} />
        <TwoLineText title={name} />
      </Stack>
    ),
  },
  { label: 'Phone', flex: 1.5, cell: ({ phone }) => phone },
  { label: 'Bills', align: 'right', cell: ({ uid }) => khata.billCount(uid) },
  { label: 'Kul kaam', align: 'right', cell: (customer) => amountText(allWork(khata, customer)) },
  { label: 'Wusool', align: 'right', cell: ({ uid }) => amountText(khata.paidTotal(uid)) },
  {
    label: 'Baqi',
    align: 'right',
    cell: ({ uid }) => (
      <Text size="heading" tone={balanceTone(khata.balance(uid))}>
        {amountText(khata.balance(uid))}
      </Text>
    ),
  },
  { label: 'Purana', align: 'right', cell: ({ uid }) => ageText(khata, uid) || '—' },
]

function CustomerCard({ khata, customer: { uid, name, phone } }: { khata: PrintKhata; customer: PrintCustomer }) {
  const age = ageText(khata, uid)
  return (
    <RecordCard
      leading={<Avatar name={name} />}
      title={name}
      subtitle={dotted(phone, counted(khata.billCount(uid), 'bill'))}
      trailing={
        <Stack gap={0} align="end">
          <Text size="heading" tone={balanceTone(khata.balance(uid))}>
            <Money amount={khata.balance(uid)} />
          </Text>
          {age && <Text size="label">{age} purana</Text>}
        </Stack>
      }
    />
  )
}

function customersReport(khata: PrintKhata, listed: readonly PrintCustomer[]): Report {
  const rows = listed.map((customer) => {
    const { uid, name, phone } = customer
    return [name, phone, allWork(khata, customer), khata.paidTotal(uid), khata.balance(uid), ageText(khata, uid)]
  })
  return {
    title: 'Customers / Udhaar',
    subtitle: dateText(Date.now()),
    summary: [
      ['Customers', String(listed.length)],
      ['Kul baqi', money(khata.totalReceivable(listed))],
    ],
    sections: [{ headers: ['Customer', 'Phone', 'Kul kaam', 'Wusool', 'Baqi', 'Purana'], rows, amounts: [2, 3, 4] }],
  }
}
