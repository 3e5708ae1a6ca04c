import { useMemo, useState } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { byBalance } from '#editions/shopTemplate/parties/aging.ts'
import { customerBalance, customerPayments, receivableTotal } from '#editions/shopTemplate/parties/balances.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import type { PharmacyStore } from '../kind.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { CustomerKhata } from './CustomerKhata.tsx'
import { customerKinds, nextMonthlyDate, type PharmacyCustomer } from './party.ts'
import { showCustomerEditor } from './partyEditors.tsx'
import { Balance, CustomerTile } from './partyParts.tsx'
import { isDueThisWeek, reminderSheet } from './reminders.tsx'

const openCustomer = (id: string) => openPage(<CustomerKhata id={id} />)

export function CustomersScreen({ recordId, sub }: EntryProps) {
  const books = usePharmacy()
  const isPhone = useIsPhone()
  const [chosen, choose] = useState('')
  useOpenedRecord(recordId, isPhone ? openCustomer : choose)
  const rows = useMemo(() => byBalance(books.customers.rows, (id) => customerBalance(books, id)), [books])
  const owed = receivableTotal(books)
  const choices: ListFilter<PharmacyCustomer>['choices'] = [
    { value: 'all', label: 'Sab' },
    { value: 'due', label: 'Udhaar wale', keeps: ({ uid }) => isDue(customerBalance(books, uid)) },
    { value: 'month', label: 'Har mahine', keeps: ({ regular }) => regular.length > 0 },
    { value: 'clinic', label: 'Clinic / Doctor', keeps: ({ kind }) => kind === 'clinic' },
  ]
  return (
    <ListPage
      title="Customers / Udhaar"
      subtitle={() =>
        `${owed.count} customers par udhaar • kul lena ${money(owed.total)} • ${rows.filter(isDueThisWeek).length} ki dawai is hafte`
      }
      rows={rows}
      rowKey={({ uid }) => uid}
      search={{ hint: 'Naam ya phone', texts: ({ name, phone }) => [name, phone] }}
      filters={[{ label: 'Qisam', choices, counted: true, start: sub }]}
      actions={() => [{ label: 'Sab ko reminder', icon: 'whatsapp', run: () => reminderSheet(books) }]}
      add={{ label: 'Naya customer', icon: 'add', run: () => showCustomerEditor(books) }}
      columns={isPhone ? undefined : columnsOf(books)}
      row={(customer) => <CustomerTile books={books} customer={customer} />}
      onOpen={({ uid }) => (isPhone ? openCustomer : choose)(uid)}
      selected={chosen}
      preview={({ uid }) => <CustomerKhata key={uid} id={uid} isBeside />}
      empty={{ icon: 'customers', title: 'Abhi koi customer nahi' }}
    />
  )
}

function columnsOf(books: PharmacyStore): Column<PharmacyCustomer>[] {
  const balanceOf = ({ uid }: PharmacyCustomer) => customerBalance(books, uid)
  const lastPaid = ({ uid }: PharmacyCustomer) =>
    books.payments.loaded ? dateText(customerPayments(books, uid)[0]?.date ?? 0) : '…'
  const kindOf = ({ kind }: PharmacyCustomer) => customerKinds.find(({ value }) => value === kind) ?? customerKinds[0]
  return [
    {
      label: 'Naam',
      flex: 2.4,
      sortBy: ({ name }) => name,
      cell: ({ name, phone, note }) => <TwoLineText title={name} sub={dotted(phone, note)} />,
    },
    {
      label: 'Qisam',
      cell: (one) => <Pill tone={one.kind === 'clinic' ? 'violet' : 'kind'}>{kindOf(one).label}</Pill>,
    },
    {
      label: 'Agli dawai',
      sortBy: (one) => nextMonthlyDate(one) || Infinity,
      cell: (one) => dateText(nextMonthlyDate(one)),
    },
    { label: 'Pichli payment', cell: lastPaid },
    { label: 'Udhaar', align: 'right', sortBy: balanceOf, cell: (one) => <Balance amount={balanceOf(one)} /> },
  ]
}
