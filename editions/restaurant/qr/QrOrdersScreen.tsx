/*
 * Lists the orders guests send from a table's QR page and lets staff punch or reject them, or
 * write a message to guests. The screen only reads documents and calls the operations through
 * restaurantCalls; the status change comes back through useDocs and useShop and moves a card from
 * the pending tab to the history. Punching also passes the saved round on to the kitchen.
 * Rejecting and writing first collect their input in a sheet or form.
 */
import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup } from '#kit/buttons/Chips.tsx'
import { Tabs } from '#kit/buttons/Tabs.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone, useNarrowerThan } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { restaurantCalls } from '../calls.ts'
import { noticeSent, tellKitchen } from '../counter/sendToKitchen.ts'
import { lineText, orderAtTable, orderSubtotal } from '../orders/order.ts'
import { openOrders, pendingQrOrders } from '../orders/orderLists.ts'
import { Amount, StatusPill } from '../orders/orderViews.tsx'
import { ModuleOff } from '../settings/ModuleOff.tsx'
import { diningTables } from '../tables/table.ts'
import { minute, timeSince, useNow } from '../times.ts'
import { customerMessages, type QrTableOrder, qrTableOrders } from './qrOrder.ts'

export function QrOrdersScreen() {
  const shop = useShopController()
  const all = useDocs(qrTableOrders).rows
  const pending = useShop(pendingQrOrders)
  const [tab, setTab] = useState('pending')
  // The rows are ordered newest first, so the cut keeps the latest 60 decided orders. Pending ones
  // are never cut, since each still needs a decision.
  const listed = tab === 'pending' ? pending : all.filter(({ status }) => status !== 'pending').slice(0, 60)
  const tabs = [
    { value: 'pending', label: `Naye (${pending.length})` },
    { value: 'history', label: 'History' },
  ]
  // The width hooks inside this markup run on each render, as nothing returns or branches before
  // them. Putting one behind a condition would break React's order of hooks.
  return (
    <Page
      title="Table Orders (QR)"
      tab={tab}
      actions={[{ label: 'Customers ko message', icon: 'message', run: () => writeCustomerMessage(shop) }]}
      band={
        <Panes>
          <Tabs label="QR orders" choices={tabs} value={tab} onChange={setTab} />
          {!useIsPhone() && (
            <Stack row justify="end">
              <Button label="Customers ko notification" size="small" onPress={() => writeCustomerMessage(shop)} />
            </Stack>
          )}
        </Panes>
      }
    >
      <Stack gap={12}>
        <ModuleOff module="qrOrders" name="QR ordering" />
        {listed.length === 0 && tab === 'pending' && (
          <EmptyState
            icon="qr"
            title="Koi naya QR order nahi."
            text="Customer table ka QR scan kar ke order bhejega to yahan aayega."
          />
        )}
        {listed.length === 0 && tab === 'history' && <EmptyState icon="qr" title="History khali hai" />}
        <Grid columns={[1, useNarrowerThan(1400) ? 2 : 3]} gap={12}>
          {listed.map((order) => (
            <QrOrderCard key={order.uid} order={order} />
          ))}
        </Grid>
      </Stack>
    </Page>
  )
}

function QrOrderCard({ order }: { order: QrTableOrder }) {
  const shop = useShopController()
  // The open order at this table, if there is one. punchQrOrder adds the guest's lines to such an
  // order as a new round, so the card names the bill they will join; without one, a new order is
  // created.
  const bill = useShop(() => orderAtTable(openOrders(shop), order.table))
  const isPending = order.status === 'pending'
  // The order is saved first and the kitchen told second, because the ticket to send is part of
  // the round that the save returns. The operation refuses an order that is no longer pending, so
  // pressing twice, or on two devices, does not punch it again.
  const punch = async () => {
    const round = accepted(await restaurantCalls(shop).punchQrOrder(order.uid))
    const name = `${order.tableName} ka order`
    // Two messages travel with the round: one says that the order was saved, the other that it
    // went to the kitchen. These are separate steps, and the second can fail after the first has
    // succeeded.
    const sent = { ...round, saved: `${name} save ho gaya`, text: `${name} kitchen ko chala gaya` }
    await noticeSent(shop, tellKitchen(shop, sent))
  }
  // Amounts are worked out from the order's own lines, so 2 at 450 shows 900 whatever the menu
  // says now. Reject and Punch exist only while the order is pending; afterwards the card is a
  // record, with the reason if it was rejected.
  return (
    <Card>
      <Stack gap={8}>
        <Stack row gap={8} align="center">
          <Pill tone="kind" large>
            {order.tableName}
          </Pill>
          <TwoLineText
            title={order.customer || 'Customer (QR)'}
            sub={dotted(timeSince(order.createdAt, useNow(minute)), bill && `Bill #${bill.no} khula`)}
          />
          <StatusPill status={order.status} />
        </Stack>
        <div>
          {order.lines.map((line, at) => (
            <KeyValueRow
              key={at}
              label={`${lineText(line)}${line.note && ` (${line.note})`}`}
              value={<Money amount={line.p * line.q} />}
            />
          ))}
        </div>
        {order.note && <Text>Note: {order.note}</Text>}
        {order.reason && <Text tone="danger">Wajah: {order.reason}</Text>}
        <Stack row gap={8} align="center">
          <Stack grow>
            <Amount value={orderSubtotal(order)} />
          </Stack>
          {isPending && <Button label="Reject" kind="danger" onPress={() => rejectQrOrder(shop, order)} />}
          {isPending && <Button label="Punch" icon="kitchen" kind="primary" onPress={punch} />}
        </Stack>
      </Stack>
    </Card>
  )
}

/**
 * The chosen text is stored with the order as its reason, and the card in the history shows it.
 */
const readyReasons = ['Item khatam hai', 'Kitchen band hai', 'Table par waiter aa raha hai', 'Ghalat order']

async function rejectQrOrder(shop: ShopController, order: QrTableOrder): Promise<void> {
  const reason = await openSheet<string>({
    title: `${order.tableName} ka order reject`,
    width: 440,
    content: (close) => <RejectReason close={close} />,
  })
  // Only undefined means that the user backed out. An empty reason still rejects, and the
  // operation then stores "Reject" in its place, so a plain truth test here would ignore that
  // button press.
  if (reason !== undefined) accepted(await restaurantCalls(shop).rejectQrOrder(order.uid, reason))
}

/**
 * Answers through close in three ways: a ready reason rejects at once with its text, the Reject
 * button sends what was typed, even if empty, and Cancel closes without a value.
 */
function RejectReason({ close }: { close: (reason?: string) => void }) {
  const [reason, setReason] = useState('')
  return (
    <Stack gap={12}>
      <ChipGroup label="Wajah">
        {readyReasons.map((ready) => (
          <Chip key={ready} label={ready} onPress={() => close(ready)} />
        ))}
      </ChipGroup>
      <TextField label="Ya apni wajah likhein" lines={2} value={reason} onChange={setReason} />
      <Stack row gap={8} justify="end">
        <Button label="Cancel" kind="quiet" onPress={() => close()} />
        <Button label="Reject" kind="danger-solid" onPress={() => close(reason)} />
      </Stack>
    </Stack>
  )
}

/**
 * Fixed texts: the price and the minutes in them are not read from the menu or the settings, so
 * they have to be kept up by hand.
 */
const readyMessages = [
  'Aap ka order 10 minute mein aa raha hai',
  'Aap ka order READY hai',
  'Aaj ka special: Family Deal Rs 1,899',
  'Kitchen 30 minute ke liye band hai',
  'Bill counter par ada karein, shukriya!',
]

function writeCustomerMessage(shop: ShopController): Promise<unknown> {
  // The id is made once per opened form, not in save, so a repeated save of the same message names
  // the same document instead of a second one.
  const uid = customerMessages.newId()
  // The tables are read when the form opens; one added later appears the next time. The value is
  // the table's uid, from which the operation looks up the name.
  const tables = shop.docs.of(diningTables).rows.map((table) => ({ value: table.uid, label: table.name }))
  return openForm({
    title: 'Customers ko notification',
    subtitle: 'QR menu ke page par nazar aata hai',
    width: 420,
    saveLabel: 'Bhejein',
    values: { target: 'all', text: '' },
    // A ready message replaces what is in the field but sends nothing, so it can still be edited,
    // unlike the ready reasons for a rejection.
    fields: ({ values, set }) => (
      <>
        <Dropdown
          label="Kis ko"
          choices={[{ value: 'all', label: 'Sab tables' }, ...tables]}
          value={values.target}
          onChange={(target) => set({ target })}
        />
        <ChipGroup label="Tayyar messages">
          {readyMessages.map((text) => (
            <Chip key={text} label={text} onPress={() => set({ text })} />
          ))}
        </ChipGroup>
        <TextField label="Message" lines={2} maxLength={300} value={values.text} onChange={(text) => set({ text })} />
      </>
    ),
    // Matches the operation, which trims the text and refuses an empty one; a message of blanks
    // alone is stopped here before it is sent.
    canSave: ({ text }) => text.trim() !== '',
    save: async ({ target, text }) => {
      // The answer is the name of the receiver, "Sab tables" for the target "all", and goes into
      // the notice so staff see whom they reached.
      const name = accepted(await restaurantCalls(shop).sendCustomerMessage(uid, target, text))
      return void notice(`Message bhej diya (${name})`)
    },
  })
}
