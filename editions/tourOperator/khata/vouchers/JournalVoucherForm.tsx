/*
 * Edits a journal voucher as text and reads the numbers out of it on each render. From them come
 * the two totals, the balance check that permits saving and the entry that `save` sends to
 * `saveJournal`. The voucher as the user has seen it goes along, so that the write can compare it
 * with what is stored by then. A success shows a notice and leads back to the list, while a
 * refusal hands its text to the form page.
 */
import { useState } from 'react'
import { isRefused } from '#core/database/refusal.ts'
import { exactText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { onePaisa } from '#core/formats/tolerances.ts'
import { useSeenRecord } from '#core/shop/useSeenRecord.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { type RowField, RowTable } from '#kit/data/RowTable.tsx'
import { ReadOnly } from '#kit/fields/ReadOnly.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { amountInWords } from '#kit/formats/numberWords.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { bound, usePageForm } from '#kit/shapes/usePageForm.ts'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../../access/agency.ts'
import { EntryDayField } from '../../access/EntryDayField.tsx'
import { navigateTo } from '../../access/routes.ts'
import { AccountPicker } from '../../parties/AccountPicker.tsx'
import { saveTarget } from '../../posting/batch.ts'
import {
  type EntryVoucher,
  entryVouchers,
  nextVoucherNumber,
  type VoucherRow,
  voucherTypeChoices,
  voucherTypeLabel,
} from './entryVoucher.ts'

/**
 * Amounts stay text while they are typed, so that a half-typed "12." is not forced into a number.
 */
type TypedRow = Record<keyof VoucherRow, string>

/**
 * A function, so that each blank row is an object of its own.
 */
const blankRow = (): TypedRow => ({ acc: '', desc: '', dr: '', cr: '' })

const rowFields: RowField<TypedRow>[] = [
  {
    key: 'acc',
    label: 'Account',
    flex: 4,
    draw: ({ acc }, change) => (
      <AccountPicker label="Account" hideLabel value={acc} onChange={(acc) => change({ acc })} />
    ),
  },
  { key: 'desc', label: 'Description', flex: 5, wide: true },
  { key: 'dr', label: 'Debit', kind: 'number', flex: 2 },
  { key: 'cr', label: 'Credit', kind: 'number', flex: 2 },
]

/**
 * Gives the form its first values and also brings a stored voucher into the form's shape for
 * `useSeenRecord`. A new voucher starts with two rows, the fewest that `saveJournal` accepts.
 */
const startOf = (voucher?: EntryVoucher) => ({
  type: voucher?.type ?? 'JV',
  /** empty for the day on which it is saved */
  date: voucher?.date ?? '',
  manual_no: voucher?.manual_no ?? '',
  narration: voucher?.narration ?? '',
  rows: voucher?.rows.map((row) => ({ ...row, dr: numberFieldText(row.dr), cr: numberFieldText(row.cr) })) ?? [
    blankRow(),
    blankRow(),
  ],
})

const backToList = () => navigateTo('entryv')

export function JournalVoucherForm({ voucher }: { voucher?: EntryVoucher }) {
  const { shop, calls } = useAgency()
  // Made once per mount, so each press of Save carries the same target and `saveJournal` can
  // answer a repeated save with the earlier result.
  const [target] = useState(() => saveTarget(entryVouchers, voucher))
  const form = usePageForm(() => startOf(voucher))
  const { seen, takeIn } = useSeenRecord(voucher, () => shop.docs.get(entryVouchers, voucher?.uid ?? ''), startOf)
  const { type, date, manual_no, narration } = form.values
  // Unfinished rows stay in here; `saveJournal` drops those without an account or a positive
  // amount.
  const rows = form.values.rows.map(({ acc, desc, dr, cr }) => ({
    acc,
    desc: desc.trim(),
    dr: numberIn(dr),
    cr: numberIn(cr),
  }))
  const [debit, credit] = [sumOf(rows, ({ dr }) => dr), sumOf(rows, ({ cr }) => cr)]
  // Two empty sides are equal as well, so the debit must also be above zero. The tolerance absorbs
  // floating point remainders, such as 0.1 + 0.2 against 0.3.
  const isBalanced = Math.abs(debit - credit) < onePaisa && debit > 0
  // For a new voucher this is a forecast that follows the chosen type. The final number is drawn
  // when the voucher is saved, and differs if another one of that type was saved first.
  const number = voucher?.doc_no ?? nextVoucherNumber(shop, type).doc_no

  async function save() {
    // The total is left out because `saveJournal` works it out from the rows it keeps.
    const entry = { type, date, manual_no: manual_no.trim(), narration: narration.trim(), rows }
    const saved = await calls.saveJournal(entry, target, seen)
    // Runs before the check for a refusal, so it gets refused results too. The latest values are
    // asked for after the wait, as `form.values` here still belongs to the render in which the
    // save began.
    takeIn(saved, form.latest(), form.set)
    if (isRefused(saved)) return saved.refused
    // After a success `saved` is the uid, so the number that was really given is read back; the
    // forecast stands in if the record is not found.
    notice(`✅ Voucher ${shop.docs.get(entryVouchers, saved)?.doc_no ?? number} save ho gaya.`)
    return undefined
  }

  // The type of an existing voucher is read-only, since its number belongs to the series of that
  // type.
  return (
    <FormPage
      title="Entry Journal Voucher"
      actions={[{ label: 'Back', icon: 'back', run: backToList }]}
      isChanged={form.changed.length > 0}
      saveLabel="Save Voucher"
      canSave={isBalanced}
      save={save}
      onSaved={backToList}
      summary={
        <Stack gap={0}>
          <Text size="name" tone={isBalanced ? 'success' : 'warning'}>
            {isBalanced ? '✓ Balanced — save kar sakte hain' : 'Debit aur Credit barabar karein'}
          </Text>
          {debit > 0 && (
            <Text size="small" tone="muted">
              In words: {amountInWords(debit)}
            </Text>
          )}
        </Stack>
      }
    >
      <SectionCard title={`${voucherTypeLabel(type) ?? 'Journal Voucher'}  •  ${number}`} icon="journal" head="band">
        <Stack>
          <Text size="heading">Voucher Details</Text>
          <Panes shares={[1, 1, 2]} stackBelow={600}>
            <EntryDayField label="Entry Date *" {...bound(form, 'date')} />
            <TextField label="Manual Voucher #" hint="Voucher number" {...bound(form, 'manual_no')} />
            <TextField label="Narration" hint="e.g. Office rent November" autoFocus {...bound(form, 'narration')} />
          </Panes>
          <ReadOnly when={voucher !== undefined}>
            <Chips label="Voucher type" choices={voucherTypeChoices} {...bound(form, 'type')} />
          </ReadOnly>
          <Text size="heading">Voucher</Text>
          <RowTable
            noun="Line"
            fields={rowFields}
            rows={form.values.rows}
            onChange={(rows) => form.set({ rows })}
            blank={blankRow}
            addLabel="Add Row"
            atLeast={2}
          />
          <Grid columns={[3, 3]}>
            <StatTile label="Total Debit" value={exactText(debit)} />
            <StatTile label="Total Credit" value={exactText(credit)} />
            <StatTile
              label="Difference"
              value={exactText(debit - credit)}
              valueTone={isBalanced ? 'success' : 'warning'}
            />
          </Grid>
        </Stack>
      </SectionCard>
    </FormPage>
  )
}
