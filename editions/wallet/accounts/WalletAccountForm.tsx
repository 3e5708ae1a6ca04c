/*
 * The form page on which a wallet account is added, edited or deleted. A new account starts from
 * blank defaults, overlaid with a catalogue entry if one was given; otherwise the entry can be
 * picked from tiles on the page unless the account is known to be unlisted. Amounts are held as
 * text while they are typed and turned back into money on saving. Saving then either creates the
 * account or sends its changes, and the page closes only if that was not refused.
 */
import { useState } from 'react'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { readFields } from '#core/database/field.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Switch } from '#kit/buttons/Switch.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { moneyIn, numberFieldText } from '#kit/formats/typedNumber.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { hasKeyboard } from '#kit/keyboard/focus.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { bound, usePageForm } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { walletCalls } from '../data.ts'
import type { CatalogueEntry } from './bankCatalogue.ts'
import { CatalogueTiles } from './CatalogueTiles.tsx'
import { argbOf, initialsCode, newAccountId, type WalletAccount, walletAccounts } from './walletAccount.ts'

/**
 * Only these four values come from the catalogue, so picking a tile leaves a number or balance
 * already typed as it is. The colour is converted to the form in which accounts store it.
 */
const fromCatalogue = ({ code, name, kind, colour }: CatalogueEntry) => ({ code, name, kind, color: argbOf(colour) })

/**
 * Takes the starting value of every field but the name from the field definitions, so a new
 * account follows their defaults.
 */
const blank = readFields(walletAccounts.fields, { name: '' }) as WalletAccount

interface Props {
  edited?: WalletAccount
  /** a new account's entry of the catalogue */
  bank?: CatalogueEntry
  /** a new account for which the catalogue has no entry */
  isUnlisted?: boolean
}

/** Adds an account or edits one. */
export function WalletAccountForm({ edited, bank, isUnlisted = false }: Props) {
  const shop = useShopController()
  const page = usePage()
  // Made once when the page opens and kept over renders, so that saving again after a refusal
  // sends the same id and not a second account.
  const [uid] = useState(newAccountId)
  const form = usePageForm(() => {
    // An edited account wins over everything else. For a new one the order of the spreads matters,
    // as the catalogue entry must replace the blank values.
    const start = edited ?? { ...blank, ...(bank && fromCatalogue(bank)) }
    return {
      ...start,
      openingBalance: numberFieldText(start.openingBalance),
      lowAlert: numberFieldText(start.lowAlert),
    }
  })
  const { values, set } = form

  async function save() {
    const name = values.name.trim()
    // A returned text is the reason for not saving. This one comes before any call is made, so a
    // name of spaces alone never reaches the data.
    if (!name) return 'Account ka naam likhein / chunein.'
    // A code from the catalogue stays even if the name is changed afterwards; only an account
    // without one gets a code from the initials of its name. The amounts must be numbers again
    // here, since the edit below compares them with the stored account.
    const account = {
      ...values,
      name,
      code: values.code || initialsCode(name),
      number: values.number.trim(),
      openingBalance: moneyIn(values.openingBalance),
      lowAlert: moneyIn(values.lowAlert),
    }
    const calls = walletCalls(shop)
    const refused = refusalOf(
      await (edited
        ? calls.editWalletAccount(edited.uid, changedValues(edited, account))
        : calls.addWalletAccount(uid, account)),
    )
    // On a refusal the page stays open with what was typed, and the reason goes back to the form
    // page.
    if (!refused) page.close()
    return refused
  }

  async function remove() {
    const text = 'Purani transactions rahengi, sirf account list se hatega.'
    // Stops for a new account, which has nothing to delete, and when the user does not confirm.
    if (!edited || !(await confirmDelete({ title: 'Account delete?', text }))) return
    accepted(await walletCalls(shop).deleteWalletAccount(edited.uid))
    page.close()
  }

  // The tiles mark an entry by comparing its name with the name field, so typing over a picked
  // name removes the mark. With a keyboard, the focus starts on the name for an unlisted account
  // and on the number when the bank is already known.
  return (
    <FormPage
      title={edited ? 'Account edit' : 'Naya Account'}
      actions={edited && [{ label: 'Delete', icon: 'delete', kind: 'danger', run: remove }]}
      isChanged={form.changed.length > 0}
      saveLabel="Account save karein"
      save={save}
    >
      <Panes stackBelow={800} gap={14}>
        {!edited && !bank && !isUnlisted && (
          <SectionCard title="Wallet ya bank chunein">
            <CatalogueTiles isMarked={({ name }) => name === values.name} onPick={(bank) => set(fromCatalogue(bank))} />
          </SectionCard>
        )}
        <Card>
          <Stack>
            <TextField
              label="Account naam (apna bank bhi likh sakte hain)"
              autoFocus={isUnlisted && hasKeyboard()}
              {...bound(form, 'name')}
            />
            <TextField
              label="Account / mobile number"
              keys="tel"
              isPrivate
              autoFocus={bank && hasKeyboard()}
              {...bound(form, 'number')}
            />
            <NumberField label="Shuru ka balance (opening)" allowNegative {...bound(form, 'openingBalance')} />
            <NumberField label="Kam balance alert (is se kam ho to warning)" {...bound(form, 'lowAlert')} />
            <Text size="label">
              {'Charges ab har account ke bajaye "Charges Table" se lagte hain (Menu > Charges Table).'}
            </Text>
            {edited && (
              <Switch
                label="Account chalu hai"
                detail="Band account nayi entry mein nahi aata"
                on={values.active}
                onChange={(active) => set({ active })}
              />
            )}
          </Stack>
        </Card>
      </Panes>
    </FormPage>
  )
}
