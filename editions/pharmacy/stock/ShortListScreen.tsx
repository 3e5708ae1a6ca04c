/*
 * Gathers the medicines that are short of stock into one order per distributor, and shows, prints
 * or sends these orders. `ordersOf` makes the groups from the books, and the screen keeps just the
 * id of the chosen one, so the groups can be rebuilt when the books change. The quantity to order
 * comes from `reorderQty` wherever it appears, which keeps card, print and message in agreement.
 * Orders without a distributor can be seen and printed but not sent.
 */
import { useMemo, useState } from 'react'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { openWhatsAppChat } from '#editions/shared/papers/paper.tsx'
import { letterhead, reportHead } from '#editions/shopTemplate/BooksStore.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { Cell, ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { money } from '#kit/formats/money.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { PharmacyStore } from '../kind.ts'
import { type Medicine, stockText } from '../medicines/medicine.ts'
import { openMedicineEditor } from '../medicines/medicineEditor.tsx'
import type { Distributor } from '../parties/party.ts'
import { openPurchaseForm } from '../purchases/openPurchase.tsx'
import { usePharmacy } from '../usePharmacy.ts'
import { medicineStock, reorderQty, shortMedicines } from './stock.ts'

/**
 * `short` has at least one medicine, because `ordersOf` makes no order for an empty group.
 */
interface Order {
  /** missing for the medicines that have none */
  distributor?: Distributor
  name: string
  short: Medicine[]
}

/** By the distributor's name; the medicines without one come last. */
function ordersOf(books: PharmacyStore): Order[] {
  // The key is the distributor's object and not its uid. Looking it up below works because a `Map`
  // compares objects by identity, so `get` and `rows` have to hand out the same ones. A medicine
  // whose distributor is not found falls into the `undefined` group.
  const groups = Map.groupBy(shortMedicines(books), ({ dist }) => books.suppliers.get(dist))
  // Walking the suppliers' rows gives the orders their sequence, and the added `undefined` puts
  // the rest at the end. A distributor with nothing short yields an empty array and vanishes.
  return [...books.suppliers.rows, undefined].flatMap((distributor) => {
    const short = groups.get(distributor)
    return short ? { distributor, name: distributor?.name ?? 'Bina distributor', short } : []
  })
}

const countShort = (orders: readonly Order[]): number => sumOf(orders, ({ short }) => short.length)

/**
 * An estimate at the current trade price: 100 pieces to order at a `tp` of 3 make 300.
 */
const orderValue = (books: PharmacyStore, medicine: Medicine) => reorderQty(books, medicine) * medicine.tp

function shortListOrderText(books: PharmacyStore, { short }: Order): string {
  const { shopName, phone } = letterhead(books)
  const lines = short.map(
    (medicine, at) => `${at + 1}. ${medicine.name} — ${stockText(medicine, reorderQty(books, medicine))}`,
  )
  // The licence line depends on the kind of shop and its settings; parts that are missing or empty
  // leave no blank line.
  const foot = [shopName, phone, books.kind.licence?.(books.settings)].filter(Boolean)
  // Splitting and joining replaces every `{shop}`, and inserts the name literally, even if it
  // contains a `$`. The empty strings are the blank lines around the list, which is why only the
  // foot is filtered.
  return [books.settings.orderText.split('{shop}').join(shopName), '', ...lines, '', ...foot].join('\n')
}

const sendOrder = (books: PharmacyStore, order: Order) =>
  openWhatsAppChat(order.distributor?.phone ?? '', shortListOrderText(books, order))

/**
 * Expects at least one order; the screen offers the action only then.
 */
async function sendOneOrder(books: PharmacyStore, orders: readonly Order[]): Promise<void> {
  const options = orders.map(({ name }, at) => ({ key: `${at}`, label: name }))
  // A single order needs no question. The keys are positions as text, and '0' is a truthy string,
  // so the test below stops a cancelled choice but not the first distributor.
  const chosen = orders.length > 1 ? await chooseOption({ title: 'Kis distributor ko?', options }) : '0'
  if (chosen) sendOrder(books, orders[Number(chosen)])
}

function printOrders(books: PharmacyStore, orders: readonly Order[]): Promise<unknown> {
  const headers = ['Dawai', 'Company', 'Stock', 'Kam se kam', 'Mangwana', 'Raqam']
  // Stock, minimum and reorder quantity are all in pieces and pass through the same text function,
  // in the order of the headers.
  const rowOf = (one: Medicine) => [
    one.name,
    one.company,
    ...[medicineStock(books, one.uid), one.minStock, reorderQty(books, one)].map((pieces) => stockText(one, pieces)),
    orderValue(books, one),
  ]
  // Position 5, counted from 0, is 'Raqam', the one column of money.
  const sections = orders.map(({ name, short }) => ({ title: name, headers, rows: short.map(rowOf), amounts: [5] }))
  // The export also carries the orders as plain text, in the wording of the WhatsApp message, with
  // a dashed line between two orders.
  const text = orders.map((order) => shortListOrderText(books, order)).join('\n\n----\n\n')
  const subtitle = `${countShort(orders)} dawaiyan kam`
  return exportReport(books.shop, { title: 'Short List', subtitle, sections }, { text, ...reportHead(books) })
}

export function ShortListScreen() {
  const books = usePharmacy()
  const orders = useMemo(() => ordersOf(books), [books])
  // '*' stands for all. It cannot be the empty string, since `idOf` uses that for the medicines
  // without a distributor.
  const [chosen, setChosen] = useState('*')
  const idOf = ({ distributor }: Order) => distributor?.uid ?? ''
  // Finds nothing for '*', and also when the chosen distributor has nothing short any more; in
  // both cases all orders are shown and the chip falls back to 'Sab'.
  const one = orders.find((order) => idOf(order) === chosen)
  const shown = one ? [one] : orders
  const sendable = shown.filter(({ distributor }) => distributor)
  // Counts all orders, not just those shown, so title and 'Sab' chip stay the same while one
  // distributor is chosen.
  const count = countShort(orders)
  // The more cards there are, the less each shows before its button for all.
  const rowsPerCard = orders.length > 12 ? 2 : 8
  const actions: (PageAction | false)[] = [
    count > 0 && { label: 'Print', icon: 'printer', run: () => printOrders(books, shown) },
    sendable.length > 0 && {
      label: 'WhatsApp par order',
      icon: 'whatsapp',
      kind: 'send',
      // With a distributor chosen, `sendable` holds that one order and the message opens without a
      // question.
      run: () => sendOneOrder(books, sendable),
    },
  ]
  const choices = [
    { value: '*', label: 'Sab', count },
    ...orders.map((order) => ({ value: idOf(order), label: order.name, count: order.short.length })),
  ]
  return (
    <Page
      title="Short List (Kam Stock)"
      subtitle={`${count} dawaiyan kam • distributor-wise order`}
      actions={actions.filter((action) => !!action)}
      band={
        count > 0 && (
          <Chips label="Distributor" choices={choices} value={one ? chosen : '*'} onChange={setChosen} oneLine />
        )
      }
    >
      <Stack>
        {count === 0 && <EmptyState icon="short_list" title="Koi dawai kam nahi" />}
        <Grid columns={[1, one ? 1 : 2]}>
          {shown.map((order) => (
            <OrderCard
              key={idOf(order)}
              order={order}
              most={one ? Infinity : rowsPerCard}
              onAll={() => setChosen(idOf(order))}
            />
          ))}
        </Grid>
        <Text size="label" align="center">
          Kam se kam hadd har dawai par khud set karein (Dawai &gt; Edit)
        </Text>
      </Stack>
    </Page>
  )
}

function OrderCard({ order, most, onAll }: { order: Order; most: number; onAll: () => void }) {
  const books = usePharmacy()
  const { distributor, name, short } = order
  // Sums the whole order, including medicines that `most` keeps off the card.
  const value = sumOf(short, (medicine) => orderValue(books, medicine))
  // Without a distributor there is nobody to buy from or write to, so the card has no buttons.
  const buttons = distributor && (
    <Stack row gap={4}>
      <Button
        size="small"
        icon="purchase"
        iconOnly
        label="Purchase"
        onPress={() => openPurchaseForm({ dist: distributor.uid })}
      />
      <Button
        size="small"
        icon="whatsapp"
        iconOnly
        kind="send"
        label="WhatsApp order"
        onPress={() => sendOrder(books, order)}
      />
    </Stack>
  )
  // Pressing the button for all chooses this distributor. The card then gets `Infinity` as `most`,
  // shows its full list and loses the button. With 13 orders a card starts with 2 rows, with 12 or
  // fewer it starts with 8.
  return (
    <SectionCard
      title={name}
      subtitle={dotted(distributor?.phone, `${short.length} dawaiyan`, `~${money(value)}`)}
      icon="distributor"
      head="tile"
      trailing={buttons}
      flush
    >
      <VirtualList
        label={name}
        rows={short.slice(0, most)}
        rowKey={({ uid }) => uid}
        rowHeight={72}
        onOpen={(medicine) => openMedicineEditor(books, medicine)}
      >
        {(medicine) => <ShortRow medicine={medicine} />}
      </VirtualList>
      {short.length > most && <Button kind="quiet" wide label={`Sab ${short.length} dekhein`} onPress={onAll} />}
    </SectionCard>
  )
}

function ShortRow({ medicine }: { medicine: Medicine }) {
  const books = usePharmacy()
  // Negative stock is shown as empty, which also keeps the bar from getting a negative part. The
  // quantity to order does not use this figure; `reorderQty` works from the books.
  const stock = Math.max(medicineStock(books, medicine.uid), 0)
  // The share of the minimum that is still there: 45 of 150 pieces is 0.3 and still shows as
  // danger, 60 of 150 is 0.4 and shows as a warning.
  const part = stock / medicine.minStock
  return (
    <ListRow height={72}>
      <Stack gap={4} grow>
        <TwoLineText
          title={medicine.name}
          sub={`${stockText(medicine, stock)} / ${stockText(medicine, medicine.minStock)}`}
        />
        <ProgressBar label={medicine.name} part={part} tone={part <= 0.3 ? 'danger' : 'warning'} />
      </Stack>
      <Cell width={86}>
        <Stack gap={0} align="end">
          <Text size="label">Mangwana</Text>
          <Text size="name">{stockText(medicine, reorderQty(books, medicine))}</Text>
        </Stack>
      </Cell>
    </ListRow>
  )
}
