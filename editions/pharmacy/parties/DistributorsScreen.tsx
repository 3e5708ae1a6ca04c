import { useMemo, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import type { DateRange } from '#core/formats/dates.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { outputReport } from '#documents/reports/exportReport.ts'
import { untilLoaded } from '#editions/shopTemplate/BooksStore.ts'
import { byBalance } from '#editions/shopTemplate/parties/aging.ts'
import { askToDeletePayment } from '#editions/shopTemplate/parties/askToDeletePayment.ts'
import { payableTotal, supplierBalance } from '#editions/shopTemplate/parties/balances.ts'
import { callActions, deleteAction, KhataPage, PartyGone } from '#editions/shopTemplate/parties/KhataPage.tsx'
import { supplierKhata } from '#editions/shopTemplate/parties/khata.ts'
import { supplierStatement } from '#editions/shopTemplate/parties/khataPapers.ts'
import { lineNames } from '#editions/shopTemplate/records.ts'
import { Chips, type Choice } from '#kit/buttons/Chips.tsx'
import type { Column } from '#kit/data/DataTable.tsx'
import type { Report } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type PharmacyStore, pharmacyCalls } from '../kind.ts'
import { openPurchaseBill, openPurchaseForm } from '../purchases/openPurchase.tsx'
import { hasBills } from '../purchases/purchaseWrites.ts'
import { isPendingClaim, returnTotal } from '../returns/return.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { claimsOn, duesTo, pendingClaims, totalOverdue } from './dues.ts'
import type { Distributor } from './party.ts'
import { showDistributorEditor } from './partyEditors.tsx'
import { Balance, distributorPaymentSheet, showStatement } from './partyParts.tsx'

const openDistributor = (id: string) => openPage(<DistributorKhata id={id} />)

export function DistributorsScreen() {
  const books = usePharmacy()
  const isPhone = useIsPhone()
  const [chosen, choose] = useState('')
  const rows = useMemo(() => byBalance(books.suppliers.rows, (id) => supplierBalance(books, id)), [books])
  return (
    <ListPage
      title="Distributors"
      subtitle={() =>
        `${rows.length} distributors • kul dena ${money(payableTotal(books))} • overdue ${money(totalOverdue(books))}`
      }
      rows={rows}
      loadingOlder={!books.loaded}
      rowKey={({ uid }) => uid}
      search={{
        hint: 'Distributor dhoondein',
        texts: ({ name, phone, salesman, note }) => [name, phone, [salesman, note]],
      }}
      columns={isPhone ? undefined : columnsOf(books)}
      row={(distributor) => <DistributorTile distributor={distributor} />}
      onOpen={({ uid }) => (isPhone ? openDistributor : choose)(uid)}
      selected={chosen}
      preview={({ uid }) => <DistributorKhata key={uid} id={uid} isBeside />}
      add={{ label: 'Naya distributor', icon: 'add', run: () => showDistributorEditor(books) }}
      empty={{ icon: 'distributor', title: 'Abhi koi distributor nahi' }}
    />
  )
}

const columnsOf = (books: PharmacyStore): Column<Distributor>[] => [
  { label: 'Distributor', flex: 2, sortBy: ({ name }) => name, cell: (one) => <Names distributor={one} /> },
  {
    label: 'Dena',
    align: 'right',
    sortBy: ({ uid }) => supplierBalance(books, uid),
    cell: (one) => <Owed distributor={one} />,
  },
]

interface TileProps {
  distributor: Distributor
}

const DistributorTile = ({ distributor }: TileProps) => (
  <>
    <IconBadge icon="distributor" size={38} round />
    <Names distributor={distributor} />
    <Owed distributor={distributor} />
  </>
)

const Names = ({ distributor: { name, phone, terms } }: TileProps) => (
  <TwoLineText title={name} sub={dotted(phone, `Terms ${terms} din`)} />
)

function Owed({ distributor }: TileProps) {
  const books = usePharmacy()
  const { overdue } = duesTo(books, distributor)
  return (
    <Stack gap={0} align="end">
      <Balance amount={supplierBalance(books, distributor.uid)} />
      {books.loaded && (
        <Text size="label" tone={isDue(overdue) ? 'danger' : undefined} oneLine>
          {isDue(overdue) ? `${money(overdue)} overdue` : 'theek'}
        </Text>
      )}
    </Stack>
  )
}

function DistributorKhata({ id, isBeside }: { id: string; isBeside?: boolean }) {
  const books = usePharmacy()
  const { back } = usePage()
  const [tab, setTab] = useState<'' | 'purchases' | 'returns' | 'payments'>('')
  const distributor = books.suppliers.get(id)
  if (!distributor) return <PartyGone name="Distributor" />
  const { name, phone, salesman, terms } = distributor
  const billCount = books.purchases.where('supplier', id).length
  const khata = books.loaded ? supplierKhata(books, id) : undefined
  const tabs: Choice<typeof tab>[] = [
    { value: '', label: 'Khata' },
    { value: 'purchases', label: 'Bills', count: billCount },
    { value: 'returns', label: 'Claims', count: claimsOn(books, id).filter(isPendingClaim).length },
    { value: 'payments', label: 'Payments' },
  ]
  const statement = (days?: DateRange) => ({
    ...supplierStatement(books, distributor, days),
    subtitle: 'Distributor Statement',
  })
  const remove = () => pharmacyCalls(books).deleteDistributor(id)
  return (
    <KhataPage
      isBeside={isBeside}
      title={name}
      subtitle={dotted('Distributor', salesman && `Salesman: ${salesman}`, phone, `Terms ${terms} din`)}
      actions={[
        { label: 'Purchase', icon: 'purchase', run: () => openPurchaseForm({ dist: id }) },
        { label: 'Edit', icon: 'edit', run: () => showDistributorEditor(books, distributor) },
        ...callActions(phone),
        deleteAction({
          title: 'Distributor delete?',
          name,
          refusal: billCount > 0 && hasBills,
          remove,
          done: () => isBeside || back(),
        }),
      ]}
      states={['Aap ne dena hai', 'Advance diya hua']}
      balance={supplierBalance(books, id)}
      figures={books.loaded && <Dues distributor={distributor} />}
      buttons={(days) => [
        { label: 'Statement', icon: 'a4', run: () => showStatement(books, () => statement(days)) },
        { label: 'Excel', icon: 'excel', run: () => distributorKhataExcel(books, distributor) },
        {
          label: 'Payment dein',
          icon: 'money_out',
          kind: 'primary',
          run: () => distributorPaymentSheet(books, distributor),
        },
      ]}
      head={<Chips label="Khata" choices={tabs} value={tab} onChange={setTab} oneLine />}
      rows={khata}
      keeps={(row) => !tab || books[tab].get(row.id) !== undefined}
      sides={['Maal', 'Diye']}
      onOpen={(row) => openRow(books, row.id)}
    />
  )
}

async function openRow(books: PharmacyStore, id: string): Promise<void> {
  const [payment, claim] = [books.payments.get(id), books.returns.get(id)]
  if (payment) return askToDeletePayment(books, payment)
  if (!claim) return openPurchaseBill(id)
  const title = claim.settled ? 'Claim abhi baqi hai?' : 'Claim mil gaya?'
  if (await confirm({ title, text: dotted(money(returnTotal(claim)), lineNames(claim)), yes: 'Haan' }))
    accepted(await pharmacyCalls(books).setClaimSettled(id, !claim.settled))
}

const ages = ['0-30 din', '31-60 din', '60+ din']

function Dues({ distributor }: { distributor: Distributor }) {
  const books = usePharmacy()
  const { aging, overdue, nextPayment } = duesTo(books, distributor)
  return (
    <div>
      {ages.map((label, at) => (
        <KeyValueRow key={label} label={label} value={<Money amount={aging[at]} />} />
      ))}
      {isDue(overdue) && <KeyValueRow label="Overdue" value={<Money amount={overdue} />} tone="danger" />}
      <KeyValueRow label="Claim baqi" value={<Money amount={pendingClaims(books, distributor.uid)} />} />
      {nextPayment > 0 && <KeyValueRow label="Agli payment" value={dateText(nextPayment)} />}
      {distributor.note && <Text size="label">{distributor.note}</Text>}
    </div>
  )
}

async function distributorKhataExcel(books: PharmacyStore, distributor: Distributor): Promise<void> {
  await untilLoaded(books)
  const { uid, name } = distributor
  const { aging } = duesTo(books, distributor)
  const owed = supplierBalance(books, uid)
  const rows = supplierKhata(books, uid).map(({ id, date, title, detail, debit, credit, balance }) => [
    dateText(date),
    `${title} ${detail}`.trim(),
    books.purchases.get(id)?.billNo ?? '',
    debit || '',
    credit || '',
    balance,
  ])
  const report: Report = {
    title: 'Distributor Khata',
    subtitle: name,
    sections: [
      { title: 'Khata', headers: ['Tareekh', 'Tafseel', 'Bill #', 'Maal', 'Diye', 'Baqi'], rows, amounts: [3, 4, 5] },
    ],
    summary: [
      [owed < 0 ? 'Advance diya hua' : 'Dena hai', money(Math.abs(owed))],
      ...ages.map((label, at) => [label, money(aging[at])] as const),
    ],
  }
  await outputReport(books.shop, report, 'excel')
}
