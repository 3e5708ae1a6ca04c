/*
 * Two forms for udhaar rules: one sets the limit of a single customer, the other the shop's
 * defaults, reminder text and expiry warning. A customer's own limit and the shop's are stored
 * apart, so removing the first lets the second apply again. The settings form remembers the values
 * it opened with and compares them on saving, so that what the user left alone is not written. In
 * both forms the refusal of the database, if there is one, goes back to the form as the result of
 * save.
 */
import { changedValues } from '#core/database/documents/docFamily.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { creditLimitOf, hasOwnCreditLimit } from '#core/khata/creditLimit.ts'
import type { Customer } from '#core/khata/party.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf, traitsOf } from '#core/shop/shopOptions.ts'
import { shopSettings, shopSettingsUid } from '#core/shop/shopSettings.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn, wholeIn } from '#kit/formats/typedNumber.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { openCounterSettings } from '../counter/openCounterSettings.tsx'

/** Gives a customer a limit of his own, or the shop's again. */
export async function showCreditLimitDialog(shop: ShopController, customer: Customer): Promise<void> {
  const { defaultLimit } = settingsOf(shop)
  // The field is filled for a limit of the customer's own. If he just follows the shop's, it stays
  // blank, and the shop's limit is shown on the second button instead.
  await openForm({
    title: `${customer.name} ki udhaar limit`,
    subtitle: `Abhi baqi: ${money(customer.balanceToGet)}`,
    icon: 'due_list',
    width: 440,
    values: { limit: hasOwnCreditLimit(shop, customer) ? String(creditLimitOf(shop, customer)) : '' },
    fields: ({ values, set }) => (
      <NumberField label="Limit (0 = koi limit nahi)" value={values.limit} onChange={(limit) => set({ limit })} />
    ),
    // A typed 0 is stored as a limit of his own and means no limit for this customer, even when
    // the shop has one.
    save: async ({ limit }) => refusalOf(await shop.db.setCustomerCreditLimit(customer.id, numberIn(limit))),
    otherSave: {
      label: defaultLimit > 0 ? `Default (${money(defaultLimit)})` : 'Default',
      // Called without a number, which differs from 0: his own limit is taken away and the shop's
      // counts again.
      save: async () => refusalOf(await shop.db.setCustomerCreditLimit(customer.id)),
    },
  })
}

/** The shop's udhaar limit, reminders and expiry warning. */
export async function showUdhaarSettings(shop: ShopController): Promise<void> {
  const { defaultLimit, blockOverLimit, remindDays, expiryDays, reminderText } = settingsOf(shop)
  // The starting point for the comparison in save. It is limited to the settings this form edits,
  // so others cannot slip into the changes.
  const opened = { defaultLimit, blockOverLimit, remindDays, expiryDays, reminderText }
  // Numbers are kept as text while typing. A shop limit of 0 is shown as a blank field, as the
  // label says that blank means none.
  await openForm({
    title: 'Udhaar aur expiry settings',
    icon: 'due_list',
    values: {
      limit: defaultLimit > 0 ? String(defaultLimit) : '',
      blockOverLimit,
      remind: String(remindDays),
      expiry: String(expiryDays),
      reminderText,
    },
    fields: ({ values, set }) => (
      <>
        <NumberField
          label="Har customer ki udhaar limit (khali = koi nahi)"
          value={values.limit}
          onChange={(limit) => set({ limit })}
        />
        <Switch
          label="Limit se zyada par bill na bane"
          detail="Band ho to sirf warning aati hai"
          on={values.blockOverLimit}
          onChange={(blockOverLimit) => set({ blockOverLimit })}
        />
        <NumberField
          label="Kitne din purana udhaar reminder mein aaye"
          value={values.remind}
          onChange={(remind) => set({ remind })}
        />
        <NumberField
          label="Expiry se kitne din pehle warning"
          value={values.expiry}
          onChange={(expiry) => set({ expiry })}
        />
        <TextField
          label="Reminder message ({name} {amount} {shop})"
          lines={4}
          isPrivate
          value={values.reminderText}
          onChange={(reminderText) => set({ reminderText })}
        />
        {traitsOf(shop).hasFullCounter && (
          <Button
            icon="adjust"
            label="Counter aur bill ki settings"
            enter="skip"
            onPress={() => openCounterSettings(shop)}
          />
        )}
      </>
    ),
    // The three number fields are taken out because they have names of their own in the form. What
    // remains in others, the switch and the reminder text, already has the names of the settings;
    // a new field must either use such a name or be taken out here too.
    save: async ({ limit, remind, expiry, ...others }) => {
      // Turns the typed texts back into numbers under the names used by the settings, so that they
      // compare with opened like for like. Without this, the text "15" would differ from the
      // number 15.
      const typed = {
        defaultLimit: numberIn(limit),
        remindDays: wholeIn(remind, 15, 1, 365),
        expiryDays: wholeIn(expiry, 30, 1, 365),
      }
      const changes = changedValues(opened, { ...others, ...typed })
      // Written under one fixed uid, so the settings stay a single document that is updated and
      // not added to.
      return refusalOf(await shop.db.upsertDoc(shopSettings.write(changes, shopSettingsUid)))
    },
    saved: 'Settings save ho gayin',
  })
}
