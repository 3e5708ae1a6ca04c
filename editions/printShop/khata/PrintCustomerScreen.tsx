import { useMemo, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { windowRows } from '#editions/shared/ledger/ledger.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { LedgerTable } from '#kit/data/LedgerTable.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { type ChosenPeriod, PeriodChips, wholeTime } from '#kit/fields/PeriodChips.tsx'
import { callPhone } from '#kit/files/openOutside.ts'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { openOrderEditor } from '../editor/PrintOrderEditor.tsx'
import { OrderTiles } from '../orders/OrderTile.tsx'
import { openOrder } from '../pages.tsx'
import { PrintPaymentTile, showPaymentMenu } from '../payments/paymentParts.tsx'
import { takePayment } from '../payments/takePayment.tsx'
import { choicesOf } from '../recordForms.ts'
import { customerInUse, customers, type PrintCustomer } from './customer.ts'
import { ageText, balanceTone, showPrintCustomerForm } from './customerParts.tsx'
import { sendReminder, showStatementMenu } from './khataPapers.ts'
import { type PrintKhata, useKhata } from './PrintKhata.ts'

interface Props {
  khata: PrintKhata
  customer: PrintCustomer
}

/** A customer's khata, bills and payments. */
export function PrintCustomerScreen({ recordId = '' }: EntryProps) {
  const khata = useKhata()
  const page = usePage()
  const customer = khata.get(customers, recordId)
  if (!customer) {
    return (
      <Page title="Customer">
        <EmptyState icon="customers" title="Ye customer ab list mein nahi" />
      </Page>
    )
  }
  const { uid, name, phone, address } = customer
  if (!khata.loaded) return <LoadingPage title={name} />

  async function remove(): Promise<void> {
    if (khata.ordersOf(uid).length + khata.paymentsOf(uid).length > 0) return notice(customerInUse, true)
    if (
      !(await confirmDelete({
        title: 'Customer delete?',
        text: `"${name}" list se hata diya jaye ga.`,
      }))
    )
      return
    accepted(await khata.db.deleteCustomer(uid))
    page.close()
  }
  const call: PageAction[] = phone ? [{ label: 'Call', icon: 'call', run: () => callPhone(phone) }] : []
  return (
    <Page
      title={name}
      subtitle={dotted('Customer', phone, address)}
      actions={[
        ...call,
        { label: 'Edit', icon: 'edit', run: () => showPrintCustomerForm(khata, customer) },
        { label: 'Delete', icon: 'delete', kind: 'danger', run: remove },
      ]}
    >
      <KhataPanes khata={khata} customer={customer} />
    </Page>
  )
}

function KhataPanes(props: Props) {
  const [chosen, choose] = useState(wholeTime)
  return (
    <Panes shares={[1, 2]} stackBelow={660} gap={14}>
      <Stack>
        <Summary {...props} chosen={chosen} />
      </Stack>
      <History {...props} chosen={chosen} onChoose={choose} />
    </Panes>
  )
}

interface PeriodProps extends Props {
  /** the part of the khata that is shown and handed out */
  chosen: ChosenPeriod
}

function Summary({ khata, customer, chosen }: PeriodProps) {
  const { uid, opening, phone, note } = customer
  const balance = khata.balance(uid)
  const age = ageText(khata, uid)
  const hasRoomForTwo = !useNarrowerThan(1200)
  return (
    <Card>
      <Stack>
        <div>
          <Text size="label">{balance >= 0 ? 'IS SE LENE HAIN' : 'IS KO DENE HAIN (advance)'}</Text>
          <Text size="figure" tone={balanceTone(balance)}>
            <Money amount={Math.abs(balance)} />
          </Text>
        </div>
        <Stack row wrap gap={4}>
          <Pill>{khata.openOrders(uid).length} bill baqi</Pill>
          {age && <Pill tone="warning">Purana: {age}</Pill>}
          <Pill>Opening {money(opening)}</Pill>
        </Stack>
        <Grid columns={[3, 3]} gap={6}>
          <StatTile label="Kul kaam" value={amountText(khata.workTotal(uid) + opening)} />
          <StatTile label="Wusool" value={amountText(khata.paidTotal(uid))} />
          <StatTile label="Bills" value={khata.billCount(uid)} />
        </Grid>
        {note && <Text size="label">{note}</Text>}
        <Grid columns={[2, hasRoomForTwo ? 2 : 1]} gap={8}>
          <Button
            icon="ledger"
            label="Statement"
            wide
            onPress={() => showStatementMenu(khata, customer, chosen.days)}
          />
          <Button
            icon="whatsapp"
            kind="send"
            label="Yaad dihani"
            wide
            disabled={!phone}
            onPress={() => sendReminder(khata, customer)}
          />
          <Button icon="add" label="Naya order" wide onPress={() => openOrderEditor({ cust: uid })} />
          <Button
            icon="payments"
            kind="primary"
            label={isDue(-balance) ? 'Lein / wapsi' : 'Payment lein'}
            wide
            onPress={() => takePayment(khata, uid)}
          />
        </Grid>
      </Stack>
    </Card>
  )
}

function History({
  khata,
  customer: { uid },
  chosen,
  onChoose,
}: PeriodProps & { onChoose: (chosen: ChosenPeriod) => void }) {
  const { days } = chosen
  const [view, setView] = useState('khata')
  const [bills, paid] = [khata.ordersOf(uid), khata.paymentsOf(uid)]
  const all = useMemo(() => khata.statementRows(uid), [khata, uid])
  const { rows, opening } = days ? windowRows(all, days) : { rows: all, opening: 0 }
  const views = choicesOf<string>({
    khata: 'Khata',
    bills: `Bills (${bills.length})`,
    payments: `Payments (${paid.length})`,
  })
  const openRow = ({ order }: (typeof rows)[number]) => order && openOrder({ uid: order })
  return (
    <Stack>
      <Segmented label="Kya dekhna hai" wide choices={views} value={view} onChange={setView} />
      {view === 'khata' && <PeriodChips value={chosen} onChange={onChoose} />}
      {view === 'khata' && (
        <Card space="none">
          <LedgerTable rows={rows.toReversed()} carried={opening} debit="Bill" credit="Wusool" onOpen={openRow} />
        </Card>
      )}
      {view === 'bills' && <OrderTiles khata={khata} rows={bills} empty="Abhi koi bill nahi" />}
      {view === 'payments' && (
        <Card space="none">
          {paid.length === 0 && <EmptyState icon="payments" title="Abhi koi payment nahi" />}
          <VirtualList
            label="Payments"
            rows={paid}
            rowKey={(payment) => payment.uid}
            rowHeight={62}
            onOpen={(payment) => showPaymentMenu(khata, payment)}
          >
            {(payment) => (
              <ListRow height={62}>
                <PrintPaymentTile payment={payment} />
              </ListRow>
            )}
          </VirtualList>
        </Card>
      )}
    </Stack>
  )
}
