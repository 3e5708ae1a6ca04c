import { refusalOf } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { agencyCalls, useAgency, useFromBooks } from '../../access/agency.ts'
import { requireAgencyRight } from '../../access/agencyUser.ts'
import { EntryDayField } from '../../access/EntryDayField.tsx'
import { isCostVisible } from '../../access/Profit.tsx'
import { findRecord } from '../../access/record.ts'
import { OptionPicker, SupplierPicker } from '../../parties/PartyPicker.tsx'
import { supplierName, suppliers } from '../../parties/supplier.ts'
import { accountOf, inCash, type Way, WayFields } from '../payments/WayFields.tsx'
import { type InventoryItem, inventoryItems, isService, itemStock } from './item.ts'
import { CategoryField, ItemPhotoPicker, itemValuesOf, KindToggle, typedItem, UnitField } from './itemFields.tsx'
import { marginText, stockedItems } from './itemParts.tsx'

type Typed = ReturnType<typeof typedItem> &
  Record<'supplierId' | 'itemId' | 'quantity' | 'date' | 'paidNow' | 'note', string> &
  Way

/** Buys more of an item, or a new one. With `supplierId` the supplier is fixed. */
export async function showBuyStockDialog(
  shop: ShopController,
  { item, supplierId = '' }: { item?: InventoryItem; supplierId?: string } = {},
): Promise<void> {
  requireAgencyRight(shop, 'inventory:c')
  const supplier = findRecord(shop, suppliers, supplierId)
  const key = systemSource.newUid()
  await openForm<Typed>({
    title: `+ Buy (saman)${supplier ? ` — ${supplier.name}` : ''}`,
    subtitle: 'SUPPLIER SE KHAREEDA SAMAN SEEDHA INVENTORY MEIN • KHATE MEIN DENA',
    icon: 'purchase',
    width: 640,
    saveLabel: 'Save Purchase',
    values: {
      ...typedItem(item, isCostVisible(shop)),
      supplierId: supplier?.uid ?? item?.supplier_id ?? '',
      itemId: item?.uid ?? '',
      quantity: '1',
      date: '',
      paidNow: '0',
      ...inCash,
      note: '',
    },
    fields: (form) => <BuyFields {...form} asksSupplier={!supplier} startsAtQuantity={!!item} />,
    save: async (typed) => {
      const { supplierId, itemId, date, mode, note } = typed
      const [quantity, item] = [numberIn(typed.quantity), itemValuesOf(typed)]
      const paidNow = numberIn(typed.paidNow)
      const buy = { key, supplierId, itemId, item, quantity, paidNow, date, mode, account: accountOf(typed), note }
      return refusalOf(await agencyCalls(shop).buyStock(buy))
    },
  })
}

const pickerHint = 'Select karein — search bhi kar sakte hain'

function BuyFields(props: FormState<Typed> & { asksSupplier: boolean; startsAtQuantity: boolean }) {
  const { asksSupplier, startsAtQuantity, ...form } = props
  const { values, set } = form
  const field = (key: Exclude<keyof Typed, 'kind'>) => ({
    value: values[key],
    onChange: (text: string) => set({ [key]: text }),
  })
  return (
    <>
      <ItemPhotoPicker {...form} />
      {asksSupplier && (
        <SupplierPicker
          label="Supplier"
          required
          autoFocus={!startsAtQuantity}
          hint={pickerHint}
          {...field('supplierId')}
        />
      )}
      <Panes shares={[3, 2]}>
        <ItemPicker {...form} autoFocus={!asksSupplier} />
        <KindToggle {...form} />
      </Panes>
      {!values.itemId && (
        <TextField
          label="Naye item ka naam"
          required
          hint="e.g. Saudi SIM Card (10 GB), Meningitis vaccine card"
          {...field('name')}
        />
      )}
      <Panes>
        <CategoryField {...form} />
        <NumberField
          label="Quantity"
          required={!isService(values)}
          autoFocus={startsAtQuantity}
          {...field('quantity')}
        />
        <UnitField {...form} />
      </Panes>
      <Panes>
        <NumberField label="Buy Rate (per pc)" required hint="0" {...field('buyRate')} />
        <NumberField label="Sale Rate (per pc)" required hint="0" {...field('saleRate')} />
        <NumberField label="Low stock alert" {...field('lowAlert')} />
      </Panes>
      <BuyFigures {...values} />
      <Panes>
        <EntryDayField label="Date" {...field('date')} />
        <NumberField label="Abhi kitna diya" {...field('paidNow')} />
        <WayFields way={values} onChange={set} />
      </Panes>
      <TextField label="Detail / Note" hint="optional" {...field('note')} />
      <BuySummary {...values} />
    </>
  )
}

function itemOptions(shop: ShopController) {
  const options = stockedItems(shop).map((item) => ({
    id: item.uid,
    name: item.name,
    detail: [item.sku, isService(item) ? 'service' : `stock ${quantityText(item.stock)}`, money(item.sale_rate)].join(
      ' · ',
    ),
    group: item.category || 'Items',
  }))
  return [{ id: '', name: '+ Naya item' }, ...options.sort((a, b) => a.group.localeCompare(b.group))]
}

function ItemPicker({ values, set, autoFocus }: FormState<Typed> & { autoFocus: boolean }) {
  const { shop } = useAgency()
  const options = useFromBooks(itemOptions)
  function choose(itemId: string) {
    if (itemId === values.itemId) return
    const item = findRecord(shop, inventoryItems, itemId)
    set({ ...typedItem(item, isCostVisible(shop)), itemId, supplierId: values.supplierId || (item?.supplier_id ?? '') })
  }
  return (
    <OptionPicker
      label="Item / Saman"
      required
      hint={pickerHint}
      {...{ options, autoFocus }}
      value={values.itemId}
      onChange={choose}
    />
  )
}

function BuyFigures(typed: Typed) {
  const [quantity, buyRate, saleRate] = [typed.quantity, typed.buyRate, typed.saleRate].map(numberIn)
  const each = saleRate - buyRate
  const tone = signTone(each)
  return (
    <Panes stackBelow={280}>
      <StatTile label="Total Cost" value={money(quantity * buyRate)} />
      <StatTile label="Profit / pc" value={`${money(each)}  (${marginText(buyRate, saleRate)})`} valueTone={tone} />
      <StatTile label="Expected Profit" value={money(quantity * each)} valueTone={tone} />
    </Panes>
  )
}

function BuySummary(typed: Typed) {
  const { shop } = useAgency()
  const [quantity, buyRate, given] = [typed.quantity, typed.buyRate, typed.paidNow].map(numberIn)
  const item = findRecord(shop, inventoryItems, typed.itemId)
  const [stock, total] = [item ? itemStock(shop, item) : 0, quantity * buyRate]
  const owed = `${supplierName(shop, typed.supplierId) || 'Supplier'} ke khate mein ${money(Math.max(0, total - given))} Dena`
  return (
    <InfoBox>
      Save karte hi:{' '}
      {dotted(
        isService(typed) ? 'Service (stock nahi)' : `Stock ${quantityText(stock)} → ${quantityText(stock + quantity)}`,
        given > 0 ? `${owed} (${amountText(total)} − ${amountText(given)})` : owed,
        `Ledger: ${isService(typed) ? 'Cost' : 'Inventory'} Dr / Payable Cr`,
      )}
    </InfoBox>
  )
}
