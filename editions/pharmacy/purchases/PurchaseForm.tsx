import { useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { pickSheet } from '#documents/import/pickSheet.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { type KeptDrafts, useKeptDraft } from '#editions/shopTemplate/counter/useDraft.ts'
import { khataText, supplierBalance } from '#editions/shopTemplate/parties/balances.ts'
import { paymentMethods } from '#editions/shopTemplate/parties/payment.ts'
import { IntoKhata } from '#editions/shopTemplate/purchases/IntoKhata.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { recordChoices } from '#kit/fields/namedChoices.ts'
import { PhotoField } from '#kit/fields/PhotoField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { changeShared, type SharedValue, sharedValue, useShared } from '#kit/sharedValue.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useToday } from '#shell/home/useToday.ts'
import type { PharmacyStore } from '../kind.ts'
import { showDistributorEditor } from '../parties/partyEditors.tsx'
import { pickPrescriptionPhoto } from '../photos/photoCards.tsx'
import { usePharmacy } from '../usePharmacy.ts'
import { linesOfSheet, purchaseSheet } from './linesOfSheet.ts'
import { openPurchaseBills } from './openPurchase.tsx'
import { type DraftProps, PurchaseEntry } from './PurchaseEntry.tsx'
import { PurchaseLines } from './PurchaseLines.tsx'
import { type Purchase, type PurchaseLine, purchaseBonus, purchaseTotal, retailValue } from './purchase.ts'
import { entryOfLine, openDraft, type PurchaseDraft, type PurchaseOpening, saveDraft } from './purchaseDraft.ts'

const keptBills: KeptDrafts<PurchaseDraft> = new WeakMap()

/** The menu's page, which begins the next bill after each one. */
export function PurchaseTab() {
  const books = usePharmacy()
  const draft = useKeptDraft(keptBills, books.shop, () => openDraft(books))
  // Only a draft with lines is kept.
  const { lines, entry } = useShared(draft)
  const isChanged = lines.length === 0 && entry !== undefined
  return <PurchaseForm draft={draft} isChanged={isChanged} onSaved={() => draft.set(openDraft(books))} />
}

export function PurchasePage({ opening }: { opening: PurchaseOpening }) {
  const books = usePharmacy()
  const { close } = usePage()
  const [first] = useState(() => openDraft(books, opening))
  const [draft] = useState(() => sharedValue(first))
  const isChanged = useShared(draft) !== first
  return <PurchaseForm draft={draft} stored={opening.stored} isChanged={isChanged} onSaved={close} />
}

interface Props extends DraftProps {
  stored?: Purchase
  isChanged: boolean
  onSaved: () => void
}

const formOf = (draft: SharedValue<PurchaseDraft>): FormState<PurchaseDraft> => ({
  values: draft.get(),
  set: (change) => changeShared(draft, change),
})

function PurchaseForm({ draft, stored, isChanged, onSaved }: Props) {
  const books = usePharmacy()
  const isPhone = useIsPhone()
  const { lines, photo, entry } = useShared(draft)
  const form = formOf(draft)
  async function save(): Promise<string | undefined> {
    const answer = await saveDraft(books, draft)
    if (answer !== true) return answer
    notice(`Bill save • ${draft.get().lines.length} dawaiyan stock mein`)
    onSaved()
  }
  const takePhoto = async () => form.set({ photo: (await pickPrescriptionPhoto()) ?? photo })
  const edit = (line: PurchaseLine, at: number) =>
    books.medicines.get(line.med) ? form.set({ entry: entryOfLine(line, at) }) : notice('Dawai ab list mein nahi', true)
  // The line that is being changed has moved or is gone.
  const remove = (at: number) =>
    form.set({ lines: lines.toSpliced(at, 1), entry: entry && entry.at < at ? entry : undefined })
  return (
    <FormPage
      title={stored ? 'Purchase bill edit' : isPhone ? 'Purchase' : 'Purchase — Distributor Bill'}
      subtitle="Distributor bill • naya maal stock mein"
      actions={[
        { label: 'Excel se', icon: 'excel', run: () => importPurchaseLines(books, draft) },
        { label: 'Bill ki photo', icon: 'photo', run: takePhoto },
        { label: 'Purchase bills', icon: 'purchase_list', run: openPurchaseBills },
      ]}
      isChanged={isChanged}
      saveLabel={isPhone ? 'Bill save • stock mein daalein' : 'Save • Stock mein'}
      summary={<KeyValueRow label={`${lines.length} items`} value={<Money amount={purchaseTotal({ lines })} />} />}
      save={save}
    >
      <Stack>
        <BillHead form={form} stored={stored} />
        <PurchaseEntry draft={draft} />
        {lines.length > 0 && <PurchaseLines lines={lines} onOpen={edit} onRemove={remove} />}
        {photo && (
          <PhotoField
            label="Bill ki photo"
            value={photo}
            pick={pickPrescriptionPhoto}
            onChange={(photo) => form.set({ photo })}
          />
        )}
        {lines.length > 0 && <TotalsAndPayment form={form} />}
      </Stack>
    </FormPage>
  )
}

function BillHead({ form, stored }: { form: FormState<PurchaseDraft>; stored?: Purchase }) {
  const books = usePharmacy()
  const { dist } = form.values
  useToday()
  const date = form.values.date || Date.now()
  const distributor = books.suppliers.get(dist)
  const before = supplierBalance(books, dist) - (stored?.dist === dist ? purchaseTotal(stored) - stored.paid : 0)
  const add = async () => form.set({ dist: (await showDistributorEditor(books)) ?? dist })
  const terms =
    distributor &&
    `Payment terms: ${distributor.terms} din (${dateText(date + distributor.terms * dayLength)}) • ${khataText('Pehle ka baqi:', before)}`
  return (
    <Card>
      <Stack gap={8}>
        <Panes shares={[2, 1, 1]} stackBelow={560}>
          <Dropdown
            label="Distributor"
            choices={recordChoices(books.suppliers.rows, 'Distributor chunein')}
            {...bound(form, 'dist')}
          />
          <TextField label="Bill #" isPrivate {...bound(form, 'billNo')} />
          <DateField label="Bill ki tareekh" value={date} onChange={(date) => form.set({ date })} />
        </Panes>
        <Stack row wrap align="center" gap={12}>
          <Button size="small" icon="add" label="Naya distributor" enter="skip" onPress={add} />
          {terms && (
            <Text size="small" tone="muted">
              {terms}
            </Text>
          )}
        </Stack>
      </Stack>
    </Card>
  )
}

function TotalsAndPayment({ form }: { form: FormState<PurchaseDraft> }) {
  const { lines, paid } = form.values
  const [total, retail] = [purchaseTotal({ lines }), retailValue({ lines })]
  const counts = [sumOf(lines, ({ qty }) => qty), purchaseBonus({ lines })].map((count) => quantityText(count))
  return (
    <Panes stackBelow={640}>
      <Card>
        <KeyValueRow label="Qty + bonus" value={counts.join(' + ')} />
        <KeyValueRow label="Disc" value={<Money amount={sumOf(lines, ({ qty, tpUnit }) => qty * tpUnit) - total} />} />
        <KeyValueRow label="Retail par maal" value={<Money amount={retail} />} />
        <KeyValueRow
          label="Andaza profit"
          value={<Money amount={retail - total} />}
          tone={retail < total ? 'danger' : 'success'}
        />
        <KeyValueRow label="Bill total" value={<Money amount={total} />} total />
      </Card>
      <Card>
        <Stack gap={8}>
          <Panes stackBelow={0}>
            <NumberField label="Abhi diya" {...bound(form, 'paid')} />
            <Dropdown label="Kis se" choices={paymentMethods} {...bound(form, 'method')} />
          </Panes>
          <TextField label="Note" {...bound(form, 'note')} />
          <IntoKhata label="Khate mein" total={total} paid={numberIn(paid)} />
        </Stack>
      </Card>
    </Panes>
  )
}

async function importPurchaseLines(books: PharmacyStore, draft: SharedValue<PurchaseDraft>): Promise<void> {
  const sheet = await pickSheet(purchaseSheet)
  if (!sheet) return
  const rows = linesOfSheet(sheet.rows, books.medicines.rows)
  const lines = rows.flatMap(({ line }) => line ?? [])
  formOf(draft).set({ lines: [...draft.get().lines, ...lines] })
  const missing = rows.flatMap(({ line, name }) => (line ? [] : name))
  const notFound = missing.length > 0 && `${missing.length} dawaiyan list mein nahi: ${missing.slice(0, 3).join(', ')}`
  notice(dotted(`${lines.length} lines add hui`, notFound), missing.length > 0)
}
