import { useState } from 'react'
import { refusalOf } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { recordChoices } from '#kit/fields/namedChoices.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { bound, usePageForm } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { type PharmacyStore, pharmacyCalls } from '../kind.ts'
import { formUnitWord, type Medicine, piecesText, stockText } from '../medicines/medicine.ts'
import { pickMedicine } from '../medicines/pickMedicine.tsx'
import { entries } from '../menu.ts'
import { batchName, type MedicineBatch, pieceCost } from '../stock/batches.ts'
import { batchChoices } from '../stock/openStockAdjust.tsx'
import { batchesInStock } from '../stock/stock.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { returnReasons, returns } from './return.ts'

interface ClaimLine {
  medicine: Medicine
  batch: MedicineBatch
  base: number
}

const claimValue = ({ medicine, batch, base }: ClaimLine) => base * pieceCost(batch, medicine)

export function DistributorReturnScreen() {
  const books = usePharmacy()
  const { close } = usePage()
  const [uid] = useState(returns.newId)
  const form = usePageForm(() => ({ party: '', reason: 'damage', note: '', lines: [] as ClaimLine[] }))
  const { party, reason, note, lines } = form.values
  async function add(): Promise<void> {
    const medicine = await pickMedicine(books, 'Dawai add karein')
    const line = medicine && (await askBatch(books, medicine, lines))
    if (line) form.set({ lines: [...lines, line], party: party || (books.suppliers.get(line.batch.dist)?.uid ?? '') })
  }
  async function save(): Promise<string | undefined> {
    if (!party) return 'Distributor chunein'
    const picked = lines.map(({ medicine, batch, base }) => ({ med: medicine.uid, batch: batch.key, base }))
    const refused = refusalOf(
      await pharmacyCalls(books).addClaim(uid, { party, reason, note: note.trim(), lines: picked }),
    )
    if (refused) return refused
    notice('Return bill ban gaya • stock se nikal gaya')
    close()
  }
  return (
    <FormPage
      title="Distributor ko wapas"
      subtitle="Kharab / tooti / expiry dawai claim ke sath wapas"
      actions={[{ label: 'Expiry list', icon: 'expiry', run: () => openEntry(entries.exp) }]}
      isChanged={lines.length > 0}
      summary={<Text size="heading">Claim: {money(sumOf(lines, claimValue))}</Text>}
      saveLabel="Return bill save"
      canSave={lines.length > 0}
      save={save}
    >
      <Stack>
        <Panes>
          <Dropdown
            label="Distributor"
            choices={recordChoices(books.suppliers.rows, 'Distributor chunein')}
            {...bound(form, 'party')}
          />
          <Dropdown label="Wajah" choices={returnReasons} {...bound(form, 'reason')} />
        </Panes>
        <Card>
          <Stack>
            {lines.map((line, at) => (
              <Stack key={at} row align="center">
                <TwoLineText
                  title={line.medicine.name}
                  sub={`Batch ${batchName(line.batch)} • ${stockText(line.medicine, line.base)}`}
                />
                <Text size="name">
                  <Money amount={claimValue(line)} />
                </Text>
                <Button
                  kind="quiet"
                  size="small"
                  icon="close"
                  iconOnly
                  label={`${line.medicine.name} hatayein`}
                  onPress={() => form.set({ lines: lines.toSpliced(at, 1) })}
                />
              </Stack>
            ))}
            <Button icon="add" label="Dawai add karein" onPress={add} />
          </Stack>
        </Card>
        <TextField label="Note (optional)" {...bound(form, 'note')} />
      </Stack>
    </FormPage>
  )
}

/** Asks from which batch, and how many of the pieces that are not on the claim yet. */
async function askBatch(
  books: PharmacyStore,
  medicine: Medicine,
  lines: readonly ClaimLine[],
): Promise<ClaimLine | undefined> {
  const claimed = (key: string) =>
    sumOf(lines, (line) => (line.medicine.uid === medicine.uid && line.batch.key === key ? line.base : 0))
  const rests = batchesInStock(books, medicine.uid).map((batch) => ({
    ...batch,
    stock: batch.stock - claimed(batch.key),
  }))
  const batches = rests.filter(({ stock }) => stock > 0)
  if (batches.length === 0) return void notice(`${medicine.name} ka stock khatam hai`, true)
  const typed = await openForm({
    title: medicine.name,
    saveLabel: 'Add',
    values: { at: 0, qty: '' },
    fields: (form) => (
      <>
        <Dropdown label="Batch" choices={batchChoices(medicine, batches)} {...bound(form, 'at')} />
        <NumberField whole label={`Kitni ${formUnitWord(medicine.form)}`} autoFocus {...bound(form, 'qty')} />
      </>
    ),
    save({ at, qty }) {
      if (numberIn(qty) <= 0) return 'Tadaad likhein'
      return numberIn(qty) > batches[at].stock
        ? `Is batch mein sirf ${piecesText(medicine, batches[at].stock)} hain`
        : undefined
    },
  })
  return typed && { medicine, batch: batches[typed.at], base: numberIn(typed.qty) }
}
