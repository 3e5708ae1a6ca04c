/*
 * Lets the Admin set, change or remove a password that hides ticket cost and profit from staff,
 * and lets staff show them again by typing it. A hook picks the one toolbar button that fits the
 * feature switch, the role, whether a password is set and whether cost is visible now. The
 * settings' `md_pass` is compared as a digest, not as the typed text. Unlocking and hiding both
 * work through `costVisibleTo` in the staff session: the first writes a key made from the user and
 * the digest, the second empties it.
 */
import { makeDigest, matchesDigest } from '#core/account/digest.ts'
import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import type { PageAction } from '#kit/frame/Page.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { agencyCalls } from './agency.ts'
import { requireAgencyUser } from './agencyUser.ts'
import { useCostVisible } from './Profit.tsx'
import { agencySettings } from './settings.ts'
import { changeStaffSession, mdPasswordKey } from './staffSession.ts'
import { useAccess } from './useAccess.ts'
import { useFeature } from './useFeatures.ts'

/**
 * Applies when a password is set; unlocking only compares.
 */
const leastLength = 4

/** The toolbar's button: the Admin sets the password with it, staff show and hide cost and profit. */
export function useMdPasswordAction(): PageAction | undefined {
  const shop = useShopController()
  const { isAdmin } = useAccess()
  const isSet = useSettings(agencySettings).md_pass !== ''
  const isVisible = useCostVisible()
  // The last hook call, with no return before it: React needs the same hooks in the same order at
  // every render, so no early return may move above this line.
  if (!useFeature('tk_md')) return undefined
  // Asked before `isVisible`, so the Admin gets the dialog for setting the password and not the
  // buttons for showing and hiding.
  if (isAdmin)
    return {
      label: isSet ? 'MD Password ✓' : 'Set MD Password',
      icon: 'lock',
      run: () => showSetMdPasswordDialog(shop, isSet),
    }
  // Without a password there is nothing for staff to unlock, so they get no button.
  if (!isSet) return undefined
  return isVisible
    ? { label: 'Profit Visible', icon: 'unlock', run: hideCost }
    : { label: 'MD Password', icon: 'lock', run: () => showMdUnlockDialog(shop) }
}

function hideCost(): void {
  changeStaffSession({ costVisibleTo: '' })
  notice('Profit dobara chhup gaya.')
}

const showMdUnlockDialog = (shop: ShopController) =>
  openForm({
    title: 'MD Password',
    subtitle: 'Cost aur profit dekhne ke liye MD password likhein',
    icon: 'lock',
    width: 420,
    saveLabel: 'Unlock',
    values: { password: '' },
    fields: ({ values, set }) => (
      <TextField label="Password" hidden value={values.password} onChange={(password) => set({ password })} />
    ),
    save: async ({ password }) => {
      // Read when the form is saved, not when it opens, so a password changed in between is the
      // one that counts. The same value then goes into the session key.
      const { md_pass } = settingsOf(shop, agencySettings)
      if (!(await matchesDigest(password, md_pass))) return 'MD password ghalat hai.'
      // `void` makes the result undefined, since a returned text is a refusal.
      return void changeStaffSession({ costVisibleTo: mdPasswordKey(requireAgencyUser(shop), md_pass) })
    },
  })

const showSetMdPasswordDialog = (shop: ShopController, isSet: boolean) =>
  openForm({
    title: isSet ? 'Change MD Password' : 'Set MD Password',
    subtitle: 'Password lagne ke baad staff ko ticket cost / profit nazar nahi aayega',
    icon: 'lock',
    width: 460,
    saveLabel: 'Save Password',
    values: { password: '', again: '' },
    fields: ({ values, set }) => (
      <>
        <InfoBox>
          Admin ko hamesha profit nazar aata hai. Staff "MD Password" button se password daal kar dekh sakta hai. Khaali
          chhor kar save karein to password hat jayega.
        </InfoBox>
        <TextField label="New MD Password" hidden value={values.password} onChange={(password) => set({ password })} />
        <TextField label="Confirm Password" hidden value={values.again} onChange={(again) => set({ again })} />
      </>
    ),
    save: async ({ password, again }) => {
      if (password !== again) return 'Dono password match nahi karte.'
      // An empty password passes, because that is how the Admin removes it; "abc" is refused and
      // "abcd" is long enough.
      if (password && password.length < leastLength) return `Kam az kam ${leastLength} characters.`
      // An empty password skips `makeDigest` and goes on as it is: its digest would be a text that
      // is not empty, and `isSet` would take it for a password.
      return refusalOf(await agencyCalls(shop).setMdPassword(password && (await makeDigest(password))))
    },
  })
