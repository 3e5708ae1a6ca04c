/*
 * Collects what a user types about the chart of accounts and hands it to the agency calls, then
 * reports how it went. The three forms build their starting values from the head or account they
 * are opened on, trim the name on saving, and give back the result of refusalOf, so a refusal
 * reaches the open form. The two deletions ask first and run the call after a yes. Deletions and
 * seeding have no form to return to, so they pass the answer through accepted and then show a
 * notice.
 */
import { accepted, refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { todayText } from '../../access/dates.ts'
import { type LedgerAccount, natureOf } from '../../posting/accounts.ts'
import { type Head, type HeadGroup, nextAccountCode } from './accountTree.ts'

/** A head of a section, or with a parent a sub head of that head. */
export const showHeadForm = (shop: ShopController, { title, groups }: HeadGroup, parent?: Head) =>
  openForm({
    title: parent ? 'Add Level 2 Head' : 'Add Sub Head Level 1',
    subtitle: parent ? 'Under the selected Level 1 head' : `HEAD: ${title}`,
    width: 600,
    saveLabel: 'Save Head',
    values: { name: '', head: parent?.group ?? groups[0] },
    // The group can be picked for a first-level head in a section with several groups. A sub head
    // starts with its parent's group and shows no dropdown, so it stays in the same group as the
    // head above it.
    fields: ({ values, set }) => (
      <>
        <TextField label="Head Name" required value={values.name} onChange={(name) => set({ name })} />
        {!parent && groups.length > 1 && (
          <Dropdown
            label="Account Group"
            choices={textChoices(groups)}
            value={values.head}
            onChange={(head) => set({ head })}
          />
        )}
      </>
    ),
    // Level and parent both follow from the same argument, so they agree: with a parent it is
    // level 2 and the parent's id, without one level 1 and an empty parent. A name of blanks is
    // trimmed to an empty one, which addAccountHead refuses.
    save: async ({ name, head }) =>
      refusalOf(
        await agencyCalls(shop).addAccountHead({
          head,
          level: parent ? 2 : 1,
          name: name.trim(),
          parent: parent?.id ?? '',
        }),
      ),
  })

const natures = textChoices<LedgerAccount['nature']>(['Dr', 'Cr'])

/**
 * Code and nature are suggestions worked out from the head, and the user may change both. What is
 * typed here is checked again by createAccount, since another account may take the suggested code
 * while the form is open.
 */
export const showAccountForm = (shop: ShopController, under: Head) =>
  openForm({
    title: 'Create Account',
    subtitle: `Under: ${under.name}`,
    width: 600,
    saveLabel: 'Create Account',
    values: {
      name: '',
      code: nextAccountCode(shop, under),
      nature: natureOf(under.group),
      opening: '',
      date: todayText(),
    },
    // The numeric keys and the length of four help with typing. The rule of exactly four digits is
    // enforced in createAccount.
    fields: ({ values, set }) => (
      <>
        <TextField
          label="Account Name"
          required
          hint="City Bank — Current Account"
          value={values.name}
          onChange={(name) => set({ name })}
        />
        <Grid columns={[2, 2]}>
          <TextField
            label="Account Code"
            required
            keys="numeric"
            maxLength={4}
            isPrivate
            value={values.code}
            onChange={(code) => set({ code })}
          />
          <Dropdown label="Nature" choices={natures} value={values.nature} onChange={(nature) => set({ nature })} />
          <NumberField
            label="Opening Balance (Rs.)"
            hint="0"
            value={values.opening}
            onChange={(opening) => set({ opening })}
          />
          <DateField label="Opening Date" anyYear value={values.date} onChange={(date) => set({ date })} />
        </Grid>
        <InfoBox>Opening balance Owner Capital (3001) ke against ledger mein post hoga.</InfoBox>
      </>
    ),
    // The head gives two fields: its group goes as head, its own id as l2. Under a head of group
    // Assets with id v:rcv, the call carries head Assets and l2 v:rcv.
    save: async ({ name, code, nature, opening, date }) => {
      const account = { code: code.trim(), name: name.trim(), nature, opening: numberIn(opening), date }
      return refusalOf(await agencyCalls(shop).createAccount({ ...account, head: under.group, l2: under.id }))
    },
  })

/**
 * The name is the one thing that can change here. The code stands in the subtitle for reference,
 * and the record is found by its id.
 */
export const showRenameForm = (shop: ShopController, { id, code, name }: LedgerAccount) =>
  openForm({
    title: 'Edit Account',
    subtitle: `Code ${code}`,
    saveLabel: 'Update',
    values: { name },
    fields: ({ values, set }) => (
      <TextField label="Account Name" required value={values.name} onChange={(name) => set({ name })} />
    ),
    save: async ({ name }) => refusalOf(await agencyCalls(shop).renameAccount(id, name.trim())),
  })

/**
 * Deletes by code, while renaming goes by id. Answering no ends the function before any call is
 * made.
 */
export async function confirmDeleteAccount(shop: ShopController, { code, name }: LedgerAccount): Promise<void> {
  if (!(await confirmDelete({ title: `Account ${code} — ${name} delete karein?` }))) return
  accepted(await agencyCalls(shop).deleteAccount(code))
  notice('🗑️ Account delete ho gaya.')
}

export async function confirmDeleteHead(shop: ShopController, { id, name }: Head): Promise<void> {
  if (!(await confirmDelete({ title: `Head "${name}" delete karein?` }))) return
  accepted(await agencyCalls(shop).deleteAccountHead(id))
  notice('🗑️ Head delete ho gaya.')
}

/**
 * Asks nothing beforehand, because seeding adds missing heads and leaves the present ones alone.
 * The call answers how many were added, and 0 gets its own message.
 */
export async function seedHeads(shop: ShopController): Promise<void> {
  const added = accepted(await agencyCalls(shop).seedAccountHeads())
  notice(added === 0 ? 'Default accounts pehle se mojood hain ✓' : `✅ ${added} default heads add ho gaye.`)
}
