import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { isWithin } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { type RowField, RowTable } from '#kit/data/RowTable.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { FieldButton } from '#kit/fields/FieldButton.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { periodRange } from '#kit/formats/periodRange.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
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
import { restaurantSettings } from '../settings/settings.ts'
import { dayText } from '../times.ts'
import { inventoryItems, purchaseDue, type RestaurantPurchase, restaurantPurchases, stockChoices } from './stock.ts'

const showVoucher = (shop: ShopController, purchase: RestaurantPurchase) =>
  showTextSlip(shop, 'Purchase voucher', purchaseVoucherText(shop, purchase))

export function PurchasesScreen() {
  const shop = useShopController()
  const purchases = useDocs(restaurantPurchases)
  const { purchasing } = useSettings(restaurantSettings)
  const sum = (amount: (purchase: RestaurantPurchase) => number) =>
    sumOf(purchases.rows, (purchase) => amount(purchase))
  const month = periodRange('month')
  const add = async () => {
    const saved = await openPage<RestaurantPurchase>(<PurchaseEntryScreen />)
    if (saved) void showVoucher(shop, saved)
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
            value={<Money amount={sum(({ createdAt, total }) => (isWithin(month, createdAt) ? total : 0))} />}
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
          <Amount value={purchase.total} />
          {isPositive(purchaseDue(purchase)) ? (
            <Pill tone="danger">Baqi {amountText(purchaseDue(purchase))}</Pill>
          ) : (
            <Pill tone="success">Paid</Pill>
          )}
        </>
      )}
    >
      {!purchasing && <InfoBox tone="warning">Purchasing band hai. Settings mein on karein.</InfoBox>}
    </ListPage>
  )
}

interface TypedLine {
  s: string
  q: string
  r: string
}

function PurchaseEntryScreen() {
  const shop = useShopController()
  const page = usePage<RestaurantPurchase>()
  const stock = useDocs(inventoryItems)
  const [uid] = useState(restaurantPurchases.newId)
  const blank = (s = stock.rows[0]?.uid ?? ''): TypedLine => ({ s, q: '', r: fieldText(stock.get(s)?.rate ?? 0) })
  const [start] = useState(() => ({ supplier: '', paid: '', note: '', lines: [blank()] }))
  const [values, setValues] = useState(start)
  const set = (change: Partial<typeof start>) => setValues({ ...values, ...change })
  const lines = values.lines.map(({ s, q, r }) => ({ s, q: numberIn(q), r: numberIn(r) }))
  const total = sumOf(lines, ({ q, r }) => q * r)
  const save = async () => {
    const draft = { supplier: values.supplier.trim(), note: values.note.trim(), paid: numberIn(values.paid), lines }
    return void page.close(accepted(await restaurantCalls(shop).savePurchase(uid, draft)))
  }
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
          choices={stockChoices(stock.rows)}
          value={line.s}
          onChange={(s) => change({ s, r: line.r === blank(line.s).r ? blank(s).r : line.r })}
        />
      ),
    },
    { key: 'q', label: 'Qty', kind: 'number' },
    { key: 'r', label: 'Rate', kind: 'number' },
  ]
  return (
    <FormPage title="Nayi purchase" isChanged={values !== start} saveLabel="Save purchase" save={save}>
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
