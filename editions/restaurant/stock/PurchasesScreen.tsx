import { useState } from 'react'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { isWithin } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isOverpaid } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useSeenRecord } from '#core/shop/useSeenRecord.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { type RowField, RowTable } from '#kit/data/RowTable.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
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
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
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
  purchaseExcess,
  purchasePaid,
  purchaseTotal,
  type RestaurantPurchase,
  restaurantPurchases,
  stockChoices,
} from './stock.ts'

const showVoucher = (shop: ShopController, purchase: RestaurantPurchase) =>
  showTextSlip(shop, 'Purchase voucher', purchaseVoucherText(shop, purchase))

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
      onOpen={(purchase) => openPurchase(shop, purchase)}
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
  const [due, excess] = [purchaseDue(purchase), purchaseExcess(purchase)]
  if (due > 0) return <Pill tone="danger">Baqi {amountText(due)}</Pill>
  if (excess > 0) return <Pill tone="warning">Zyada diye {amountText(excess)}</Pill>
  return <Pill tone="success">Paid</Pill>
}

/** What can be done with a purchase. */
async function openPurchase(shop: ShopController, purchase: RestaurantPurchase): Promise<void> {
  const due = purchaseDue(purchase)
  const chosen = await chooseOption({
    title: purchase.supplier || 'Supplier',
    subtitle: `${dayText(purchase.createdAt)} • ${money(purchaseTotal(purchase))}`,
    options: [
      { key: 'voucher', label: 'Voucher', icon: 'printer' },
      ...(due > 0 ? [{ key: 'pay', label: `Payment di (baqi ${money(due)})`, icon: 'cash_out' as const }] : []),
      { key: 'edit', label: 'Edit', icon: 'edit' },
      { key: 'delete', label: 'Delete', icon: 'delete', danger: true },
    ],
  })
  if (chosen === 'voucher') await showVoucher(shop, purchase)
  if (chosen === 'pay') await payPurchase(shop, purchase)
  if (chosen === 'edit') await openPage(<PurchaseEntryScreen edited={purchase} />)
  if (chosen === 'delete') await deletePurchase(shop, purchase)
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
  const blank = (s = stock.rows[0]?.uid ?? ''): TypedLine => ({ s, q: '', r: fieldText(stock.get(s)?.rate ?? 0) })
  const typedOf = (purchase: RestaurantPurchase) => ({
    supplier: purchase.supplier,
    paid: fieldText(purchasePaid(purchase)),
    note: purchase.note,
    lines: purchase.lines.map(
      ({ id, s, q, r }): TypedLine => ({ id, s, q: numberFieldText(q), r: numberFieldText(r) }),
    ),
  })
  const [start] = useState(() =>
    edited ? typedOf(edited) : { supplier: '', paid: fieldText(0), note: '', lines: [blank()] },
  )
  const { seen, takeIn } = useSeenRecord(edited, () => shop.docs.get(restaurantPurchases, uid), typedOf)
  const [values, setValues] = useState(start)
  const set = (change: Partial<typeof start>) => setValues({ ...values, ...change })
  const lines = values.lines.map(({ id, s, q, r }) => ({ id, s, q: numberIn(q), r: numberIn(r) }))
  const total = sumOf(lines, ({ q, r }) => q * r)
  const save = async () => {
    const draft = { supplier: values.supplier.trim(), note: values.note.trim(), paid: numberIn(values.paid), lines }
    // a restaurant has no khata in which more than what is rounded up could stand
    if (values.paid !== start.paid && isOverpaid(draft.paid, total))
      return `Kitna pay kiya: is purchase ke sirf ${money(total)} hain. Purana baqi us purchase par "Payment di" se likhein.`
    const calls = restaurantCalls(shop)
    const answer = await (seen ? calls.changePurchase(uid, draft, seen) : calls.savePurchase(uid, draft))
    takeIn(answer, values, setValues)
    page.close(accepted(answer))
    return undefined
  }
  // An item that was deleted since keeps its name: the list would show another one in its place.
  const deleted = (edited?.lines ?? []).flatMap(({ s, n, u }) => (stock.get(s) ? [] : { uid: s, name: n, unit: u }))
  const fields: RowField<TypedLine>[] = [
    {
      key: 's',
      label: 'Item',
      flex: 2,
      // A rate that was only offered follows the item; saved with another item it would become that item's rate.
      draw: (line, change) => (
        <Dropdown
          label="Item"
          hideLabel
          size="small"
          choices={stockChoices([...stock.rows, ...deleted])}
          value={line.s}
          onChange={(s) => change({ s, r: line.r === blank(line.s).r ? blank(s).r : line.r })}
        />
      ),
    },
    { key: 'q', label: 'Qty', kind: 'number', measure: true },
    { key: 'r', label: 'Rate', kind: 'number' },
  ]
  return (
    <FormPage
      title={edited ? 'Purchase edit' : 'Nayi purchase'}
      isChanged={values !== start}
      saveLabel="Save purchase"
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
              fields={fields}
              rows={values.lines}
              blank={() => blank()}
              onChange={(lines) => set({ lines })}
            />
          )}
          <KeyValueRow total label="Total" value={<Money amount={total} />} />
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
