/*
 * Opens a form with the shop's name, address, phone and currency, filled from the preferences.
 * Typing changes only the form's own values; the preferences are written in one call when the user
 * saves.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { uiText } from '#kit/texts/uiText.ts'

/** Edits the shop's details that are printed at the top of bills and pages. */
export async function editShopProfile({ prefs }: ShopController): Promise<void> {
  // Read once, before the form opens, so a later change to the preferences does not overwrite what
  // is being typed.
  const { businessName, businessAddress, businessPhone, currencySymbol, language } = prefs
  await openForm({
    title: uiText('business_details', language),
    subtitle: 'Is device ke har bill aur receipt par yehi chhapta hai',
    values: { name: businessName, address: businessAddress, phone: businessPhone, currency: currencySymbol },
    fields: ({ values, set }) => (
      <>
        <TextField label="Shop ka naam" value={values.name} onChange={(name) => set({ name })} />
        <TextField label="Address" value={values.address} onChange={(address) => set({ address })} />
        <TextField label="Phone" keys="tel" value={values.phone} onChange={(phone) => set({ phone })} />
        <TextField
          label="Currency"
          help="Har raqam se pehle: Rs, PKR"
          maxLength={6}
          value={values.currency}
          onChange={(currency) => set({ currency })}
        />
      </>
    ),
    save: async (values) => {
      // The names on the left follow the order of the list on the right, so both must change
      // together.
      const [name, address, phone, currency] = [values.name, values.address, values.phone, values.currency].map(
        (text) => text.trim(),
      )
      // Trimming comes first, so a currency of blanks also falls back to PKR, while " Rs " is
      // saved as "Rs".
      await prefs.saveBusinessProfile(name, address, phone, currency || 'PKR')
      return undefined
    },
    saved: uiText('saved_successfully', language),
  })
}
