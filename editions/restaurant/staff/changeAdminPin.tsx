import { makeDigest } from '#core/account/digest.ts'
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { restaurantCalls } from '../calls.ts'
import { restaurantSettingsOf } from '../settings/settings.ts'
import { askAdminPin } from './access.ts'
import { isPin } from './staffUser.ts'

/** Even the owner gives the old PIN first: the device may have been left signed in. */
export async function changeAdminPin(shop: ShopController): Promise<void> {
  const { adminPin } = restaurantSettingsOf(shop)
  if (adminPin && !(await askAdminPin('Purana Admin PIN likhein', [adminPin]))) return
  await openForm({
    title: 'Admin PIN',
    subtitle: adminPin ? 'Dono khali chhorne se PIN hat jata hai' : undefined,
    icon: 'lock',
    width: 400,
    values: { pin: '', again: '' },
    fields: ({ values, set }) => (
      <>
        <TextField label="Naya PIN" hidden keys="numeric" value={values.pin} onChange={(pin) => set({ pin })} />
        <TextField label="PIN dobara" hidden keys="numeric" value={values.again} onChange={(again) => set({ again })} />
      </>
    ),
    save: async ({ pin, again }) => {
      if (pin !== again) return 'Dono PIN alag hain'
      if (pin && !isPin(pin)) return 'PIN 4-6 digits'
      accepted(await restaurantCalls(shop).saveRestaurantSettings({ adminPin: pin && (await makeDigest(pin)) }))
      return void notice(pin ? 'Admin PIN set ho gaya' : 'Admin PIN hat gaya')
    },
  })
}
