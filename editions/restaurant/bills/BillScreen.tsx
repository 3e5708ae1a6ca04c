/*
 * Shows one restaurant bill: its head and items on one side, and on the other the payment panel
 * while it is open or a summary once it is not. BillScreen reads the order live from the shop and
 * can switch to another one; BillPage holds the terms being typed and shares them between the head
 * and the payment panel. Actions in the head that send the order out first pass through
 * withTypedTerms, so that what is typed but not yet stored is taken along. The summary can hand
 * the screen to a new bill made from late items.
 */
import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { WorkScene } from '#kit/icons/scenes/WorkScene.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { restaurantCalls } from '../calls.ts'
import { addToBill } from '../counter/cart.ts'
import { NewOrderScreen } from '../counter/NewOrderScreen.tsx'
import {
  isPaidBack,
  lateLines,
  lateTotal,
  lineName,
  linesText,
  lineText,
  orderChange,
  orderSubtotal,
  orderTax,
  orderTotal,
  orderTypes,
  paidTotal,
  placeLabel,
  type RestaurantOrder,
  restaurantOrders,
  typeAndPlace,
} from '../orders/order.ts'
import { orderDisplayStatus, ticketsOfOrder } from '../orders/orderLists.ts'
import { Amount, OrderStatusPill } from '../orders/orderViews.tsx'
import { printOrderBill, showKotPrintChooser } from '../papers/slipChoosers.tsx'
import { assignRiderToOrder } from '../riders/deliveries.tsx'
import { usePermission } from '../staff/access.ts'
import { dayText, timeText } from '../times.ts'
import { choosePayMethod, payBackBill, printUnpaid, removeLine, reprintBill } from './billActions.tsx'
import { type BillTerms, useBillTerms, withTypedTerms } from './billTerms.ts'
import { PaymentPanel } from './PaymentPanel.tsx'

export function BillScreen({ orderId }: { orderId: string }) {
  // A merge hands the screen over to the bill that took this one in.
  const [shownId, show] = useState(orderId)
  // Follows the shown id, not the prop, so after a switch the screen stays with the new bill.
  const order = useShop(({ docs }) => docs.get(restaurantOrders, shownId))
  // The key makes a different bill start a fresh page, so terms typed for one bill do not carry
  // over to the next. An id without an order gives an empty page.
  return order ? <BillPage key={order.uid} order={order} show={show} /> : <Page title="Bill">{null}</Page>
}

function BillPage({ order, show }: { order: RestaurantOrder; show: (orderId: string) => void }) {
  const shop = useShopController()
  const page = usePage()
  // Held here and not in the payment panel because printing and the rider actions in the head need
  // the same typed terms.
  const terms = useBillTerms(order)
  const isOpen = order.status === 'open'
  // An open bill prints with the terms as typed, while a closed one is printed again from the
  // order itself. The page action and the summary's button share this for closed bills.
  const print = () => (isOpen ? printUnpaid(shop, terms) : reprintBill(shop, order))
  return (
    <Page
      title={`Bill #${order.no} • ${placeLabel(order)}`}
      subtitle={dotted(order.customer || orderTypes[order.type].label, order.by)}
      actions={[{ label: 'Print', icon: 'printer', run: print }]}
      noticesAtTitle
    >
      <Panes shares={[4, 3]} stackBelow={700}>
        <Stack gap={12}>
          <BillHead order={order} terms={terms} />
          <BillRounds order={order} />
        </Stack>
        <Stack>
          <Card>
            {isOpen ? (
              <PaymentPanel order={order} terms={terms} close={() => page.close()} show={show} />
            ) : (
              <BillSummary order={order} print={print} show={show} />
            )}
          </Card>
        </Stack>
      </Panes>
    </Page>
  )
}

function BillHead({ order, terms }: { order: RestaurantOrder; terms: BillTerms }) {
  const shop = useShopController()
  // The permission hook stands first so that it runs on every render, whatever the status. A
  // cancelled order takes no rider; a paid one still may.
  const mayAssign = usePermission('riders') && order.status !== 'cancelled'
  // Needs both a rider on the order and the display status 'assigned', so the picture goes away
  // once the status moves on.
  const isOnTheWay = useShop(() => !!order.rider && orderDisplayStatus(shop, order) === 'assigned')
  const { icon } = orderTypes[order.type]
  // The rider is assigned only after withTypedTerms has given a result; if it gives none, the
  // press ends there.
  const assign = async () =>
    (await withTypedTerms(shop, terms)) && assignRiderToOrder(shop, order, 'Pehle Users & Roles mein Rider banayein')
  const printSlip = async () => {
    // The slip is printed from the order that comes back, since the one in this render may lack
    // the terms just typed.
    const sent = await withTypedTerms(shop, terms)
    if (sent) await printOrderBill(shop, sent, { forRider: true })
  }
  return (
    <Card>
      <Stack gap={8}>
        <Stack row gap={12} align="center">
          <IconBadge icon={icon} tone="kind" size={40} />
          <TwoLineText
            title={typeAndPlace(order.type, placeLabel(order))}
            sub={dotted(
              `${dayText(order.createdAt)} ${timeText(order.createdAt)}`,
              order.by,
              order.src === 'qr' && 'QR order',
            )}
          />
          {isOnTheWay && <WorkScene name="onTheWay" width={72} />}
          <OrderStatusPill order={order} />
        </Stack>
        {order.note && <Text size="label">Note: {order.note}</Text>}
        {order.type === 'delivery' && (
          <>
            <TwoLineText wrapsSub title={dotted(order.customer, order.phone)} sub={order.address} />
            <Stack row wrap gap={8}>
              <Button
                label={order.riderName ? `Rider: ${order.riderName}` : 'Rider assign'}
                icon="rider"
                disabled={!mayAssign}
                onPress={assign}
              />
              <Button label="Rider slip" icon="printer" onPress={printSlip} />
            </Stack>
          </>
        )}
      </Stack>
    </Card>
  )
}

/**
 * Lists the items by round and, while the bill is open, lets them be removed, added to or sent to
 * the kitchen printer again. On a closed bill the same lines are shown without these buttons.
 */
function BillRounds({ order }: { order: RestaurantOrder }) {
  const shop = useShopController()
  // Changes just the icon between a bin and a lock. The button can be pressed either way, and
  // removeLine gets the press in both cases.
  const mayDelete = usePermission('delete_item')
  const isOpen = order.status === 'open'
  // Lines may be stored in mixed order, so groups are sorted by round number: lines of rounds 2,
  // 1, 2 show as round 1 with one line and round 2 with two, these in their stored order. The
  // round headings appear when the order has more than one round.
  const rounds = [...Map.groupBy(order.lines, ({ r }) => r)].sort(([a], [b]) => a - b)
  // addToBill decides when the order screen opens and passes it othersWait, which goes on
  // unchanged to NewOrderScreen.
  const addItems = () => addToBill(order, (othersWait) => openPage(<NewOrderScreen othersWait={othersWait} />))
  return (
    <Card>
      <Stack gap={8}>
        {rounds.map(([round, lines]) => (
          <Stack key={round} gap={4}>
            {order.rounds > 1 && <SectionTitle caption>Round {round}</SectionTitle>}
            {lines.map((line) => (
              <Stack key={line.id} row gap={8} align="center">
                <Stack grow>
                  <Text>
                    {lineText(line)}
                    {line.note && `  (${line.note})`}
                  </Text>
                </Stack>
                <Amount value={line.p * line.q} />
                {isOpen && (
                  <Button
                    label={`${lineName(line)} delete`}
                    icon={mayDelete ? 'delete' : 'lock'}
                    iconOnly
                    size="small"
                    kind="quiet"
                    onPress={() => removeLine(shop, order, line)}
                  />
                )}
              </Stack>
            ))}
          </Stack>
        ))}
        {isOpen && (
          <Stack row wrap gap={8}>
            <Button label="Add more items" icon="add" onPress={() => void addItems()} />
            <Button
              label="Reprint KOT"
              icon="printer"
              onPress={() => showKotPrintChooser(shop, ticketsOfOrder(shop, order))}
            />
          </Stack>
        )}
      </Stack>
    </Card>
  )
}

/**
 * show takes the id of the bill the screen should turn to, and print is the same action as in the
 * page's title.
 */
interface SummaryProps {
  order: RestaurantOrder
  print: () => unknown
  show: (orderId: string) => void
}

/**
 * Serves bills that are no longer open, whether paid, paid back or cancelled. Received money and
 * change appear for paid bills, and the amount returned for those paid back. Items that arrived
 * after closing are listed apart with a button to bill them, and the button for returning money is
 * offered while the status is 'paid'.
 */
function BillSummary({ order, print, show }: SummaryProps) {
  // An amount of zero or less gives false, so a bill without discount, tax or delivery has no such
  // rows. Amounts are passed as positive numbers, and the sign is only a mark in front. The total
  // does not go through here and shows even at zero.
  const row = (label: string, amount: number, sign?: '−') =>
    amount > 0 && <KeyValueRow label={label} value={<Money amount={amount} sign={sign} />} />
  const shop = useShopController()
  // The payment method can be changed on the day of payment only: a bill paid at 23:50 offers it
  // until midnight, and the next day the button is gone.
  const today = useToday()
  // Puts the late items on a bill of their own, then turns the screen to it so that it can be paid
  // at once. show waits for the accepted result because the new bill's id comes from it.
  const collect = async () => show(accepted(await restaurantCalls(shop).splitOffLate(order.uid)).uid)
  return (
    <Stack gap={12}>
      {lateLines(order).length > 0 && (
        <InfoBox
          tone="warning"
          icon="warning"
          action={<Button label="In ka bill banayein" size="small" onPress={collect} />}
        >
          {money(lateTotal(order))} ke items doosre device se bill band hone ke baad aaye: {linesText(lateLines(order))}
        </InfoBox>
      )}
      <div>
        {row('Subtotal', orderSubtotal(order))}
        {row('Discount', order.discount, '−')}
        {row('Tax', orderTax(order))}
        {row('Delivery', order.delivery)}
        <KeyValueRow total label="Total" value={<Money amount={orderTotal(order)} />} />
        {order.status === 'paid' && row(`Paid (${order.payMethod})`, order.received)}
        {order.status === 'paid' && row('Wapsi', orderChange(order))}
        {isPaidBack(order) && row(`Wapas diye (${order.payMethod})`, paidTotal(order), '−')}
      </div>
      <Button label="Print bill" icon="printer" kind="primary" wide onPress={print} />
      {order.status === 'paid' && (
        <Stack row wrap gap={8}>
          {order.paidAt >= today.start && (
            <Button
              label="Payment ka tareeqa badlein"
              icon="edit"
              size="small"
              onPress={() => choosePayMethod(shop, order)}
            />
          )}
          <Button
            label="Raqam wapas karein"
            icon="cash_out"
            size="small"
            kind="danger"
            onPress={() => payBackBill(shop, order)}
          />
        </Stack>
      )}
    </Stack>
  )
}
