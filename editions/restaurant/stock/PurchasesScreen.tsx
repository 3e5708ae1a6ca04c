import { useState } from 'react'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { isWithin } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted, joinInOrder } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useSeenRecord } from '#core/shop/useSeenRecord.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { RowTable } from '#kit/data/RowTable.tsx'
import { FieldButton } from '#kit/fields/FieldButton.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { restaurantCalls } from '../calls.ts'
import { fieldText } from '../forms.ts'
import { Amount } from '../orders/orderViews.tsx'
import { showTextSlip } from '../papers/slipChoosers.tsx'
import { purchaseVoucherText } from '../papers/slipTexts.ts'
import { ModuleOff } from '../settings/ModuleOff.tsx'
import { dayText } from '../times.ts'
import {
  inventoryItems,
  purchaseDue,
  purchasePaid,
  purchaseTotal,
  type RestaurantPurchase,
  restaurantPurchases,
  stockChoices,
} from './stock.ts'

/** With what can be done with the purchase. */
function showVoucher(shop: ShopController, purchase: RestaurantPurchase): Promise<void> {
  const due = purchaseDue(purchase)
  return showTextSlip(shop, 'Purchase voucher', purchaseVoucherText(shop, purchase), 'bill', (close) => {
    const leaveFor = (next: () => Promise<unknown>) => () => {
      close()
      return next()
    }
    return (
      <Stack row wrap gap={8}>
        {due > 0 && (
          <Button
            label={`Payment di (baqi ${money(due)})`}
            icon="cash_out"
            size="small"
            onPress={leaveFor(() => payPurchase(shop, purchase))}
          />
        )}
        <Button
          label="Edit"
          icon="edit"
          size="small"
          onPress={leaveFor(() => openPage(<PurchaseEntryScreen edited={purchase} />))}
        />
        <Button
          label="Delete"
          icon="delete"
          size="small"
          kind="danger"
          onPress={leaveFor(() => deletePurchase(shop, purchase))}
        />
      </Stack>
    )
  })
}

export function PurchasesScreen() {
  const shop = useShopController()
  const purchases = useDocs(restaurantPurchases)
  const sum = (amount: (purchase: RestaurantPurchase) => number) =>
    sumOf(purchases.rows, (purchase) => amount(purchase))
  const month = periodRange('month')
  const add = async () => {
    const saved = await openPage<RestaurantPurchase>(<PurchaseEntryScreen />)
    if (saved) await showVoucher(shop, saved)
  }
  return (
    <ListPage
      title="Purchasing"
      subtitle={() => `${purchases.rows.length} purchases`}
      rows={purchases.rows}
      loadingOlder={!purchases.loaded}
      rowKey={({ uid }) => uid}
      figures={() => (
        <Grid columns={[2, 2]} gap={8}>
          <StatTile
            label="Is mahine"
            value={
              <Money amount={sum((purchase) => (isWithin(month, purchase.createdAt) ? purchaseTotal(purchase) : 0))} />
            }
          />
          <StatTile label="Suppliers ka baqi" valueTone="danger" value={<Money amount={sum(purchaseDue)} />} />
        </Grid>
      )}
      add={{ label: 'Nayi purchase', icon: 'add', run: () => void add() }}
      onOpen={(purchase) => showVoucher(shop, purchase)}
      empty={{ icon: 'purchase', title: 'Abhi koi purchase nahi' }}
      row={(purchase) => (
        <>
          <TwoLineText
            title={purchase.supplier || 'Supplier'}
            sub={dotted(dayText(purchase.createdAt), `${purchase.lines.length} items`, purchase.note)}
          />
          <Amount value={purchaseTotal(purchase)} />
          <PaidPill purchase={purchase} />
        </>
      )}
    >
      <ModuleOff module="purchasing" name="Purchasing" />
    </ListPage>
  )
}

function PaidPill({ purchase }: { purchase: RestaurantPurchase }) {
  const due = purchaseDue(purchase)
  return due > 0 ? <Pill tone="danger">Baqi {amountText(due)}</Pill> : <Pill tone="success">Paid</Pill>
}

function payPurchase(shop: ShopController, purchase: RestaurantPurchase): Promise<unknown> {
  const id = systemSource.newUid()
  return openForm({
    title: 'Payment di',
    subtitle: `${purchase.supplier || 'Supplier'} • baqi ${money(purchaseDue(purchase))}`,
    width: 380,
    values: { amount: fieldText(purchaseDue(purchase)) },
    fields: ({ values, set }) => (
      <NumberField label="Raqam (Rs)" value={values.amount} onChange={(amount) => set({ amount })} />
    ),
    save: async ({ amount }) => refusalOf(await restaurantCalls(shop).payPurchase(purchase.uid, numberIn(amount), id)),
    saved: 'Payment likh di',
  })
}

async function deletePurchase(shop: ShopController, purchase: RestaurantPurchase): Promise<void> {
  const { uid, supplier } = purchase
  const text = `${supplier || 'Supplier'} ki ${money(purchaseTotal(purchase))} ki purchase aur us ka stock hat jaye ga.`
  if (await confirmDelete({ title: 'Purchase delete?', text }))
    accepted(await restaurantCalls(shop).deletePurchase(uid))
}

interface TypedLine {
  id?: string
  s: string
  q: string
  r: string
}

/** Enters a purchase, or corrects one. */
function PurchaseEntryScreen({ edited }: { edited?: RestaurantPurchase }) {
  const shop = useShopController()
  const page = usePage<RestaurantPurchase>()
  const stock = useDocs(inventoryItems)
  const [uid] = useState(() => edited?.uid ?? restaurantPurchases.newId())
  const blank = (): TypedLine => ({ s: stock.rows[0].uid, q: '', r: fieldText(stock.rows[0].rate) })
  /** Another item brings its own rate. */
  const withRate = (line: TypedLine, before = line): TypedLine =>
    line.s === before.s ? line : { ...line, r: fieldText(stock.get(line.s)?.rate ?? 0) }
  const changeLines = (lines: TypedLine[]) => {
    const before = lines.length === values.lines.length ? values.lines : lines
    set({ lines: lines.map((line, at) => withRate(line, before[at])) })
  }
  const typedOf = (purchase: RestaurantPurchase) => ({
    supplier: purchase.supplier,
    paid: fieldText(purchasePaid(purchase)),
    note: purchase.note,
    lines: purchase.lines.map(
      ({ id, s, q, r }): TypedLine => ({ id, s, q: numberFieldText(q), r: numberFieldText(r) }),
    ),
  })
  const [start] = useState(() => typedOf(edited ?? restaurantPurchases.make({}, uid)))
  const { seen, takeIn } = useSeenRecord(edited, () => shop.docs.get(restaurantPurchases, uid), typedOf)
  const [values, setValues] = useState(start)
  const [isSaving, setSaving] = useState(false)
  const set = (change: Partial<typeof start>) => setValues({ ...values, ...change })
  const lines = values.lines.map(({ id, s, q, r }) => ({ id, s, q: numberIn(q), r: numberIn(r) }))
  const total = sumOf(lines, ({ q, r }) => q * r)
  const save = async () => {
    const draft = { supplier: values.supplier.trim(), note: values.note.trim(), paid: numberIn(values.paid), lines }
    const calls = restaurantCalls(shop)
    setSaving(true)
    const answer = await (seen ? calls.changePurchase(uid, draft, seen) : calls.savePurchase(uid, draft)).finally(() =>
      setSaving(false),
    )
    takeIn(answer, values, setValues)
    page.close(accepted(answer))
    return undefined
  }
  // An item that was deleted since keeps its name: the list would show another one in its place.
  const deleted = (edited?.lines ?? []).flatMap(({ s, n, u }) => (stock.get(s) ? [] : { uid: s, name: n, unit: u }))
  const offered = [...stock.rows, ...deleted]
  return (
    <FormPage
      title={edited ? 'Purchase edit' : 'Nayi purchase'}
      isChanged={values !== start}
      summary={<Text size="heading">{money(total)}</Text>}
      saveLabel={isSaving ? 'Saving…' : 'Save purchase'}
      canSave={!isSaving}
      save={save}
    >
      <Card>
        <Stack gap={12}>
          <TextField
            label="Supplier ka naam"
            autoFocus
            value={values.supplier}
            onChange={(supplier) => set({ supplier })}
          />
          {stock.rows.length === 0 ? (
            <InfoBox>Pehle Inventory mein stock items banayein</InfoBox>
          ) : (
            <RowTable
              noun="Item"
              fields={[
                { key: 's', label: 'Item', flex: 2, kind: 'choice', choices: stockChoices(offered) },
                { key: 'q', label: 'Qty', kind: 'number' },
                { key: 'r', label: 'Rate', kind: 'number' },
              ]}
              rows={values.lines}
              blank={blank}
              onChange={changeLines}
            />
          )}
          <Text size="label">
            {joinInOrder(
              values.lines.map(({ s }) => offered.find(({ uid }) => uid === s)?.name),
              ', ',
            )}
          </Text>
          <NumberField
            label="Kitna pay kiya (Rs)"
            suffix={
              <FieldButton
                icon="check"
                label="Poora pay kiya"
                onPress={() => set({ paid: fieldText(roundRupees(total)) })}
              />
            }
            value={values.paid}
            onChange={(paid) => set({ paid })}
          />
          <TextField label="Note" lines={2} value={values.note} onChange={(note) => set({ note })} />
        </Stack>
      </Card>
    </FormPage>
  )
}
