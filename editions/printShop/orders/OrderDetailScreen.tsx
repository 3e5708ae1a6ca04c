/*
 * Shows a single order and offers what can be done with it: moving its status, taking a payment,
 * sending the ready message, editing, copying or cancelling. The screen looks the order up in the
 * khata and hands it to cards that hold no state of their own. Status changes go through
 * advanceToStatus, while cancelling and its undoing go straight to the database as a change of one
 * flag.
 */
import { accepted } from '#core/database/refusal.ts'
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { StepBar } from '#kit/buttons/StepBar.tsx'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { showOrderBillMenu } from '../bills/billPaper.ts'
import { openOrderEditor } from '../editor/PrintOrderEditor.tsx'
import { customers } from '../khata/customer.ts'
import { balanceTone } from '../khata/customerParts.tsx'
import { type PrintKhata, useKhata } from '../khata/PrintKhata.ts'
import { openCustomer } from '../pages.tsx'
import { takePayment } from '../payments/takePayment.tsx'
import { ProofPhotos } from '../proofs/ProofPhotos.tsx'
import { lineRateText } from '../rates/rateTexts.ts'
import { shortNumberText } from '../records.ts'
import { staffMembers } from '../staff/staffMember.ts'
import { advanceToStatus, sendReadyMessage } from './advanceToStatus.ts'
import { dueLabel } from './dueLabel.ts'
import { isOver, StatePill } from './OrderTile.tsx'
import { isLate, orderGross, orders, orderTax, orderTotal, type PrintOrder } from './order.ts'
import { isPacked, lineAmount, measureText, piecesText, sizeText } from './orderLine.ts'
import { nextStatus, type OrderStatus, statuses, statusStyles } from './status.ts'

interface Props {
  khata: PrintKhata
  order: PrintOrder
}

/**
 * Labels and icons are two lists in the order of statuses. The step bar works with places in these
 * lists, so the place it reports can be turned back into a status through the same array.
 */
const steps = {
  steps: statuses.map((status) => statusStyles[status].label),
  icons: statuses.map((status) => statusStyles[status].icon),
}

/** One order: where it stands, its proofs, its lines and its money. */
export function OrderDetailScreen({ recordId = '' }: EntryProps) {
  const khata = useKhata()
  // Looked up before the loading check, so the loading page can already carry the order's label if
  // the record is there.
  const order = khata.get(orders, recordId)
  if (!khata.loaded) return <LoadingPage title={order ? khata.label(order) : 'Order'} />
  // Decided only after loading, because until then a missing record may simply not have arrived.
  // An id left out becomes an empty text and goes through the same lookup.
  if (!order) {
    return (
      <Page title="Order">
        <EmptyState icon="jobs" title="Ye order nahi mila" />
      </Page>
    )
  }
  // The main actions stand in the header, and the rarer ones, cancelling among them, are behind
  // "Aur".
  return (
    <Page
      title={khata.label(order)}
      subtitle={dotted(khata.customerName(order.cust), khata.customerPhone(order.cust), dateText(order.date))}
      actions={[
        { label: 'Bill print / share', icon: 'printer', kind: 'primary', run: () => showOrderBillMenu(khata, order) },
        { label: 'Edit', icon: 'edit', run: () => openOrderEditor({ order }) },
        { label: 'Aur', icon: 'dots', run: () => orderMoreMenu(khata, order) },
      ]}
    >
      <Panes shares={[2, 1]} stackBelow={660} gap={14}>
        <Stack>
          <StatusCard khata={khata} order={order} />
          <ProofPhotos khata={khata} order={order.uid} />
          <LinesCard lines={order.lines} />
        </Stack>
        <Stack>
          <MoneyCard khata={khata} order={order} />
        </Stack>
      </Panes>
    </Page>
  )
}

function StatusCard({ khata, order }: Props) {
  const { cancelled, status, due } = order
  const { long, tone } = statusStyles[status]
  // A cancelled order gets no next step, which hides the button. The step bar is disabled for it
  // as well, so neither can move it on.
  const next = cancelled ? undefined : nextStatus(status)
  // May find nothing, when no one is assigned or the member is gone; the staff line is then left
  // out.
  const staff = khata.get(staffMembers, order.staff)
  // The step bar and the button share this path, so whatever advanceToStatus does on a change
  // happens for both.
  const move = (to: OrderStatus) => advanceToStatus(khata, order, to)
  // An order without a due time has 0 here and shows no pill. A delivered one shows the plain date
  // and time instead of a label that counts towards the deadline.
  const promise = due > 0 && (
    <Pill tone={isLate(order) ? 'danger' : 'warning'} icon="clock">
      {isOver(order) ? dateTimeText(due) : dueLabel(due)}
    </Pill>
  )
  // For a cancelled order the state pill takes the place of the promised time, and the heading
  // says so too. The step bar still marks the status the order had reached when it was cancelled.
  return (
    <SectionCard title="Kaam ka haal" trailing={cancelled ? <StatePill order={order} /> : promise}>
      <Stack>
        <Text size="title" tone={cancelled ? 'danger' : tone}>
          {cancelled ? 'Order cancel hai' : long}
        </Text>
        <StepBar
          label="Kaam ka haal"
          {...steps}
          step={statuses.indexOf(status)}
          disabled={cancelled}
          onChange={(step) => move(statuses[step])}
        />
        {next && (
          <Button
            kind="accent"
            wide
            icon={statusStyles[next].icon}
            label={statusStyles[next].action}
            onPress={() => move(next)}
          />
        )}
        {staff && <Text size="label">Staff: {staff.name}</Text>}
      </Stack>
    </SectionCard>
  )
}

function LinesCard({ lines }: Pick<PrintOrder, 'lines'>) {
  // Lines are keyed by their place, which will do as the rows hold no state. The name is wrapped
  // in bdi so that one written from right to left doesn't disturb the order of the size beside it.
  // The piece count is left out for packed lines.
  return (
    <SectionCard title="Kaam">
      <Stack>
        {lines.map((line, place) => (
          <Stack key={place} row justify="space-between">
            <TwoLineText
              wrapsSub
              title={
                <>
                  <bdi>{line.name}</bdi> {sizeText(line)}
                </>
              }
              sub={dotted(measureText(line), !isPacked(line) && `x ${piecesText(line)}`, lineRateText(line), line.note)}
            />
            <Text size="heading">{amountText(lineAmount(line))}</Text>
          </Stack>
        ))}
      </Stack>
    </SectionCard>
  )
}

function MoneyCard({ khata, order }: Props) {
  // What is still open on this order. It sets the amount and tone of the last row and decides
  // whether the payment button can be pressed.
  const open = khata.openAmount(order)
  const tax = orderTax(order)
  // The customer's record may be missing although the order still names it. The ready message
  // needs that customer, so its button is then disabled.
  const isKnown = !!khata.get(customers, order.cust)
  // Discount and tax get a row only when they are above zero, so a plain order shows total,
  // receipts and balance. The payment button passes the customer and not the order.
  return (
    <Card>
      <Stack>
        <div>
          <KeyValueRow label="Kul" value={<Money amount={orderGross(order)} />} />
          {order.disc > 0 && <KeyValueRow label="Discount" value={<Money sign="−" amount={order.disc} />} />}
          {tax > 0 && (
            <KeyValueRow label={`Tax ${shortNumberText(order.taxPct)}%`} value={<Money sign="+" amount={tax} />} />
          )}
          <KeyValueRow label="Total" value={<Money amount={orderTotal(order)} />} />
          <KeyValueRow label="Wusool / advance" tone="success" value={<Money amount={khata.paidOn(order)} />} />
          <KeyValueRow label="Baqi" total tone={balanceTone(open)} value={<Money amount={open} />} />
        </div>
        {order.note && (
          <InfoBox tone="neutral" icon="note">
            {order.note}
          </InfoBox>
        )}
        <Button
          kind="send"
          icon="whatsapp"
          wide
          label={'"Order tayyar hai"'}
          disabled={!isKnown}
          onPress={() => sendReadyMessage(khata, order)}
        />
        <Button
          kind="primary"
          icon="payments"
          wide
          label="Payment"
          disabled={!isDue(open)}
          onPress={() => takePayment(khata, order.cust)}
        />
      </Stack>
    </Card>
  )
}

/**
 * Offers either cancelling or its undoing, depending on the order's state when the menu opens. An
 * answer that matches none of the keys does nothing.
 */
async function orderMoreMenu(khata: PrintKhata, order: PrintOrder): Promise<void> {
  const { uid, cust, lines, cancelled } = order
  const chosen = await chooseOption({
    title: khata.label(order),
    options: [
      { key: 'edit', label: 'Order edit karein', icon: 'edit' },
      { key: 'copy', label: 'Copy (naya order)', icon: 'copy' },
      { key: 'customer', label: 'Customer ka khata', icon: 'customers' },
      cancelled
        ? { key: 'undo', label: 'Cancel wapas lein', icon: 'undo' }
        : { key: 'cancel', label: 'Order cancel karein', icon: 'cancelled', danger: true },
    ],
  })
  if (chosen === 'edit') openOrderEditor({ order })
  // Hands over the customer and the lines but no order, so the editor has no existing record to
  // change. Note, discount, tax and due time are not passed along.
  if (chosen === 'copy') openOrderEditor({ cust, lines })
  if (chosen === 'customer') openCustomer({ uid: cust })
  // The change holds the flag alone and no status, so the step the order stood at is not part of
  // it. Unlike cancelling, this runs without a question.
  if (chosen === 'undo') accepted(await khata.db.changeOrder(uid, { cancelled: false }))
  if (chosen === 'cancel') await cancelOrder(khata, order)
}

/**
 * Writes nothing unless the question is answered with yes. The order is flagged, not deleted,
 * which is what lets the menu offer the way back. The text tells the user beforehand what happens
 * to the total and to an advance.
 */
async function cancelOrder(khata: PrintKhata, { uid }: PrintOrder): Promise<void> {
  const text = 'Bill ka total 0 ho jaye ga. Advance customer ke khate mein jama rahe ga.'
  if (await confirm({ title: 'Order cancel?', text, yes: 'Cancel karein', danger: true }))
    accepted(await khata.db.changeOrder(uid, { cancelled: true }))
}
