import { changedValues } from '#core/database/documents/docFamily.ts'
import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { requireAgencyRight } from '../../access/agencyUser.ts'
import { isCostVisible } from '../../access/Profit.tsx'
import { saveTarget } from '../../posting/batch.ts'
import { type InventoryItem, inventoryItems, isService } from './item.ts'
import { CategoryField, ItemPhotoPicker, itemValuesOf, KindToggle, typedItem, UnitField } from './itemFields.tsx'

type Typed = ReturnType<typeof typedItem> & Record<'sku' | 'barcode' | 'opening', string>

const valuesOf = (typed: Typed) => ({ ...itemValuesOf(typed), sku: typed.sku, barcode: typed.barcode.trim() })

export async function showItemDialog(shop: ShopController, item?: InventoryItem): Promise<void> {
  requireAgencyRight(shop, item ? 'inventory:e' : 'inventory:c')
  const showsCost = !item || isCostVisible(shop)
  const target = saveTarget(inventoryItems, item)
  const start = { ...typedItem(item, showsCost), sku: item?.sku ?? '', barcode: item?.barcode ?? '', opening: '' }
  await openForm({
    title: item ? `Edit — ${item.name}` : '+ Naya Item / Service',
    subtitle: 'Inventory item (stock) ya service (bina stock)',
    icon: 'product',
    width: 600,
    saveLabel: item ? 'Update' : 'Save Item',
    values: start,
    fields: (form) => <ItemFields {...form} isNew={!item} showsCost={showsCost} />,
    save: async (typed) => {
      const values = item ? changedValues(valuesOf(start), valuesOf(typed)) : valuesOf(typed)
      return refusalOf(await agencyCalls(shop).saveInventoryItem(values, target, numberIn(typed.opening)))
    },
  })
}

function ItemFields({ isNew, showsCost, ...form }: FormState<Typed> & { isNew: boolean; showsCost: boolean }) {
  const { values, set } = form
  const field = (key: Exclude<keyof Typed, 'kind'>) => ({
    value: values[key],
    onChange: (text: string) => set({ [key]: text }),
  })
  const isGoods = !isService(values)
  return (
    <>
      <ItemPhotoPicker {...form} />
      <Panes shares={[3, 2]}>
        <TextField label="Naam" required autoFocus hint="e.g. Meningitis Vaccine Card" {...field('name')} />
        <KindToggle {...form} />
      </Panes>
      <Panes>
        <CategoryField {...form} />
        <TextField label="SKU / Code" hint="khud ban jayega" {...field('sku')} />
        <UnitField {...form} />
      </Panes>
      <Panes>
        {showsCost && <NumberField label={isGoods ? 'Buy Rate (cost)' : 'Cost (agar ho)'} {...field('buyRate')} />}
        <NumberField label="Sale Rate" required {...field('saleRate')} />
        {isGoods && <NumberField label="Low stock alert" {...field('lowAlert')} />}
      </Panes>
      <Panes>
        {isNew && isGoods && (
          <NumberField label="Opening stock (qty)" hint="pehle se para saman" {...field('opening')} />
        )}
        <TextField label="Barcode (optional)" {...field('barcode')} />
      </Panes>
    </>
  )
}
