/*
 * Shows a form with one switch for each garment field and stores the keys that are on. The stored
 * list also holds keys that belong to the product form, so saving rebuilds only the garment part
 * and carries the others over.
 */
import { refusalOf } from '#core/database/refusal.ts'
import { garmentFields, productFieldSwitches, productFieldSwitchesUid } from '#core/products/productFields.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { productFieldsOf } from '#core/shop/shopOptions.ts'
import { Switch } from '#kit/buttons/Switch.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'

const labels: Record<(typeof garmentFields)[number], string> = {
  brand: 'Company / Brand',
  season: 'Season',
  design: 'Design no. / Fabric',
  mrp: 'Tag price (MRP)',
  gws: 'Wholesale / dozen rate',
  minrate: 'Kam se kam rate',
  rack: 'Rack / jagah',
  urdu: 'Urdu naam',
}

/** Lets the user choose the optional fields of articles. */
export async function openGarmentFields(shop: ShopController): Promise<void> {
  await openForm({
    title: 'Article form ke khane',
    width: 440,
    values: Object.fromEntries(garmentFields.map((key) => [key, productFieldsOf(shop).includes(key)])),
    fields: ({ values, set }) =>
      garmentFields.map((key) => (
        <Switch key={key} label={labels[key]} on={values[key]} onChange={(on) => set({ [key]: on })} />
      )),
    save: async (values) => {
      // the product form's switches are in the same list
      const others = productFieldsOf(shop).filter((key) => !(key in labels))
      // The other keys are read again on saving, not when the form opens, so a change made to them
      // meanwhile is kept. With a stored list of x and brand, turning brand off and rack on writes
      // x and rack.
      const on = [...others, ...garmentFields.filter((key) => values[key])]
      return refusalOf(await shop.db.upsertDoc(productFieldSwitches.write({ on }, productFieldSwitchesUid)))
    },
  })
}
