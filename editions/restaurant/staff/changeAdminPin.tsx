/*
 * Sets, changes or removes the Admin PIN in a form that asks for it twice. `ownerHasPin` opens the
 * form only when no digest stands for the owner yet, while `changeAdminPin` asks for the old PIN
 * first. The settings receive a digest, not the digits.
 */
import { makeDigest } from '#core/account/digest.ts'
import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { restaurantCalls } from '../calls.ts'
import { restaurantSettingsOf } from '../settings/settings.ts'
import { askAdminPin } from './access.ts'
import { adminDigests, isPin, ownerPinFirst } from './staffUser.ts'

/** Asks the owner for a PIN before there is any staff. False when he gives none. */
export async function ownerHasPin(shop: ShopController): Promise<boolean> {
  // A function, because the answer is needed again after the form, which may have been closed
  // without saving. The PIN of an active user with the owner's role counts as well.
  const hasOne = () => adminDigests(shop).length > 0
  if (!hasOne()) await openPinForm(shop, ownerPinFirst, 'Staff ke sath aap apne naam aur is PIN se login karte hain')
  return hasOne()
}

/** Even the owner gives the old PIN first: the device may have been left signed in. */
export async function changeAdminPin(shop: ShopController): Promise<void> {
  const { adminPin } = restaurantSettingsOf(shop)
  // Only the Admin PIN itself opens the way here, not the PIN of a user with the owner's role.
  // When none is set the question is skipped.
  if (adminPin && !(await askAdminPin('Purana Admin PIN likhein', [adminPin]))) return
  await openPinForm(shop, 'Admin PIN', adminPin ? 'Dono khali chhorne se PIN hat jata hai' : undefined)
}

const openPinForm = (shop: ShopController, title: string, subtitle?: string) =>
  openForm({
    title,
    subtitle,
    icon: 'lock',
    width: 400,
    values: { pin: '', again: '' },
    fields: ({ values, set }) => (
      <>
        <TextField label="Naya PIN" hidden keys="numeric" value={values.pin} onChange={(pin) => set({ pin })} />
        <TextField label="PIN dobara" hidden keys="numeric" value={values.again} onChange={(again) => set({ again })} />
      </>
    ),
    // Both entries must agree before the length is judged: '1234' twice passes, '123' twice does
    // not. Two blank entries pass only while a PIN is stored.
    save: async ({ pin, again }) => {
      if (pin !== again) return 'Dono PIN alag hain'
      // without any there is none to take away
      if (pin ? !isPin(pin) : !restaurantSettingsOf(shop).adminPin) return 'PIN 4-6 digits'
      // A blank entry is saved blank and not as a digest, because `adminDigests` takes any text
      // that is not empty for a PIN.
      const refusal = refusalOf(
        await restaurantCalls(shop).saveRestaurantSettings({ adminPin: pin && (await makeDigest(pin)) }),
      )
      return refusal ?? void notice(pin ? 'Admin PIN set ho gaya' : 'Admin PIN hat gaya')
    },
  })
