import { useMemo } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { sendPaper } from '#editions/shared/papers/paper.tsx'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { untilLoaded } from '../BooksStore.ts'
import { openPurchase } from '../purchases/PurchaseForm.tsx'
import { useTrade } from '../useBooks.ts'
import { byBalance } from './aging.ts'
import { askToDeletePayment } from './askToDeletePayment.ts'
import { payableTotal, supplierBalance } from './balances.ts'
import { callActions, deleteAction, KhataPage, PartyGone } from './KhataPage.tsx'
import { supplierKhata } from './khata.ts'
import { supplierStatement } from './khataPapers.ts'
import { editSupplier } from './partyForms.tsx'
import { recordPartyPayment } from './recordPartyPayment.tsx'

const openKhata = (id: string) => openPage(<SupplierKhataScreen id={id} />)

/** The suppliers with what the shop owes each. */
export function SuppliersScreen({ recordId }: EntryProps) {
  const books = useTrade()
  const isPhone = useIsPhone()
  const form = isPhone ? 'compact' : 'badge'
  useOpenedRecord(recordId, openKhata)
  const suppliers = useMemo(() => byBalance(books.suppliers.rows, (id) => supplierBalance(books, id)), [books])
  const payable = payableTotal(books)
  const purchases = books.purchases.loaded ? books.purchases.rows.length : '…'
  return (
    <ListPage
      title="Suppliers"
      subtitle={(found) => `${found.length} suppliers • dena ${money(payableTotal(books, found))}`}
      rows={suppliers}
      rowKey={({ uid }) => uid}
      search={{ hint: 'Supplier dhoondein', texts: ({ name, company, phone }) => [name, phone, [company]] }}
      figures={() => (
        <Grid columns={[2, 3]} gap={10}>
          <StatTile
            form={form}
            icon="money_out"
            tone="danger"
            valueTone="danger"
            label="Kul dena"
            value={<Money amount={payable} />}
          />
          <StatTile form={form} icon="suppliers" tone="info" label="Suppliers" value={suppliers.length} />
          {!isPhone && <StatTile form={form} icon="purchase" label="Purchase bills" value={purchases} />}
        </Grid>
      )}
      row={({ uid, name, company, phone }) => (
        <>
          <Avatar name={name} size={38} />
          <TwoLineText title={name} sub={dotted(company, phone)} />
          <Text size="heading" tone={isDue(supplierBalance(books, uid)) ? 'danger' : 'success'}>
            <Money amount={supplierBalance(books, uid)} />
          </Text>
        </>
      )}
      onOpen={({ uid }) => openKhata(uid)}
      add={{ label: 'Naya supplier', icon: 'add', run: () => editSupplier(books) }}
      empty={{ icon: 'suppliers', title: 'Koi supplier nahi' }}
    />
  )
}

function SupplierKhataScreen({ id }: { id: string }) {
  const books = useTrade()
  const { back } = usePage()
  const supplier = books.suppliers.get(id)
  if (!supplier) return <PartyGone name="Supplier" />
  const { name, company, phone } = supplier
  const balance = supplierBalance(books, id)
  const remove = () => books.db.deleteSupplier(id)
  const sendStatement = async (days?: DateRange) => {
    await untilLoaded(books)
    await sendPaper(books.shop, { receipt: supplierStatement(books, supplier, days) }, 'a4')
  }
  return (
    <KhataPage
      title={name}
      subtitle={dotted(company, phone)}
      actions={[
        ...callActions(phone),
        { label: 'Badlein', icon: 'edit', run: () => editSupplier(books, supplier) },
        deleteAction({
          title: 'Supplier delete?',
          name,
          refusal: isDue(Math.abs(balance)) && 'Pehle hisaab clear karein',
          remove,
          done: back,
        }),
      ]}
      states={['AAP NE DENE HAIN', 'HISAAB CLEAR', 'HISAAB CLEAR']}
      balance={balance}
      figures={supplier.note && <Text size="label">{supplier.note}</Text>}
      buttons={(days) => [
        { label: 'Statement', icon: 'a4', run: () => sendStatement(days) },
        { label: 'Payment dein', icon: 'money_out', kind: 'primary', run: () => recordPartyPayment(books, 'sup', id) },
      ]}
      rows={books.loaded ? supplierKhata(books, id) : undefined}
      sides={['Maal', 'Diye']}
      onOpen={({ id }) => {
        const [payment, purchase] = [books.payments.get(id), books.purchases.get(id)]
        if (payment) void askToDeletePayment(books, payment)
        else if (purchase) openPurchase({ stored: purchase })
      }}
    />
  )
}
