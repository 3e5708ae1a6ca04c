/*
 * Asks for an optional name and mobile number, stores the cart as an estimate and then goes on to
 * sending it. An empty cart is turned away before the form opens. The steps run in order, since
 * the notice needs the number of the saved estimate and the sending needs the estimate itself.
 */
import { saveEstimate } from '../../../core/sales/estimates/cartEstimates.ts'
import type { Estimate } from '../../../core/sales/estimates/estimate.ts'
import { isWalkInName } from '../../../core/sales/sale.ts'
import type { ShopController } from '../../../core/shop/ShopController.ts'
import { TextField } from '../../../kit/fields/TextField.tsx'
import { notice } from '../../../kit/overlays/notice.ts'
import { openForm } from '../../../kit/overlays/openForm.tsx'
import { InfoBox } from '../../../kit/surfaces/InfoBox.tsx'
import { CustomerField } from '../../khata/CustomerField.tsx'
import { sendEstimate } from './sendEstimate.ts'

/** Saves the cart as a numbered quotation and offers its slip to the customer. */
export async function saveCartAsEstimate(shop: ShopController): Promise<void> {
  const { lines, customer } = shop.cart
  if (lines.length === 0) return notice('Cart khali hai')
  // Carries the estimate out of the form's `save` callback to the steps below.
  let saved: Estimate | undefined
  await openForm({
    title: 'Estimate banayein',
    values: { name: isWalkInName(customer) ? '' : customer, phone: '' },
    fields: ({ values, set }) => (
      <>
        <InfoBox>Yeh bill nahi: stock aur khata nahi badlega. Baad mein isi estimate se bill ban sakta hai.</InfoBox>
        <CustomerField label="Customer naam (optional)" value={values.name} onChange={(name) => set({ name })} />
        <TextField label="Mobile (optional)" keys="tel" value={values.phone} onChange={(phone) => set({ phone })} />
      </>
    ),
    save: async ({ name, phone }) => {
      saved = await saveEstimate(shop, name, phone)
      // The message is for a save that gave no estimate, even though the cart had lines when the
      // form opened.
      return saved ? undefined : 'Cart khali hai'
    },
  })
  // Still undefined if the form ended without a save; then nothing is announced or sent.
  if (!saved) return
  notice(`Estimate E-${saved.no} save ho gaya`)
  await sendEstimate(shop, saved)
}
