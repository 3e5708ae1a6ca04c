import { dotted } from '#core/formats/texts.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { tellRefusal } from '#kit/fields/leadToField.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { refuseNoNumber } from '#kit/fields/refuseNoNumber.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { priceText } from '#kit/formats/money.ts'
import { useScans } from '#kit/keyboard/useScans.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { changeShared, type SharedValue, useShared } from '#kit/sharedValue.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import {
  formUnitWord,
  type Medicine,
  packingText,
  profitText,
  saleUnits,
  stockText,
  unitChoice,
  unitWord,
} from '../medicines/medicine.ts'
import { medicineByCode } from '../medicines/medicineSearch.ts'
import { MedicineFinder } from '../medicines/pickMedicine.tsx'
import { otherExpiry } from '../stock/batches.ts'
import { parseExpiry } from '../stock/expiry.ts'
import { batchesOf, medicineStock } from '../stock/stock.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { type PurchaseLine, tradePrice } from './purchase.ts'
import {
  addEntry,
  inUnit,
  type LineEntry,
  lineOfEntry,
  newEntry,
  type PurchaseDraft,
  rateChange,
} from './purchaseDraft.ts'

export interface DraftProps {
  draft: SharedValue<PurchaseDraft>
}

const plurals: Record<string, string> = { dabba: 'Dabbe', patta: 'Patte' }

/** The search for a medicine, and once one is chosen the fields of its line. */
export function PurchaseEntry({ draft }: DraftProps) {
  const books = usePharmacy()
  const { entry } = useShared(draft)
  const medicine = books.medicines.get(entry?.med ?? '')
  const choose = (chosen: Medicine) => changeShared(draft, { entry: newEntry(chosen) })
  useScans((code) => {
    // While a line is typed, a scan may be its batch number.
    const found = medicine ? undefined : medicineByCode(books, code)
    if (found) choose(found)
    return found !== undefined
  })
  if (!entry || !medicine) {
    return (
      <SectionCard title="Nayi line">
        <MedicineFinder books={books} hint="Naam likhein ya scan karein..." onPick={choose} isForPurchase />
      </SectionCard>
    )
  }
  return <EntryFields key={`${entry.med}/${entry.at}`} draft={draft} entry={entry} medicine={medicine} />
}

function EntryFields({ draft, entry, medicine }: DraftProps & { entry: LineEntry; medicine: Medicine }) {
  const books = usePharmacy()
  const setEntry = (next: LineEntry | undefined) => changeShared(draft, { entry: next })
  const form = { values: entry, set: (change: Partial<LineEntry>) => setEntry({ ...entry, ...change }) }
  const units = saleUnits(medicine)
    .reverse()
    .map((unit) => unitChoice(medicine, unit))
  const word = unitWord(medicine, entry.unit)
  const isKnownBatch = entry.at < 0 && entry.batch.trim() !== ''
  const kept = isKnownBatch && otherExpiry(batchesOf(books, entry.med, true), entry.batch, parseExpiry(entry.expiry))
  function add(): void {
    const problem = refuseNoNumber() ?? addEntry(books, draft)
    if (problem) tellRefusal(problem)
  }
  return (
    <SectionCard
      title={`${entry.at < 0 ? 'Nayi line' : `Line edit (${entry.at + 1})`} — ${medicine.name}`}
      subtitle={`${packingText(medicine)} • stock ${stockText(medicine, medicineStock(books, medicine.uid))}`}
    >
      <Stack>
        {units.length > 1 && (
          <Chips
            label="Unit"
            choices={units}
            value={entry.unit}
            onChange={(unit) => setEntry(inUnit(entry, medicine, unit))}
          />
        )}
        <Grid columns={[2, 7]} gap={8}>
          <TextField label="Batch #" capitals isPrivate autoFocus {...bound(form, 'batch')} />
          <TextField label="Expiry" hint="MM/YYYY" keys="text" isPrivate {...bound(form, 'expiry')} />
          <NumberField label={plurals[entry.unit] ?? unitChoice(medicine, entry.unit).label} {...bound(form, 'qty')} />
          <NumberField label="Bonus (muft)" {...bound(form, 'bonus')} />
          <NumberField label={`Trade / ${word}`} {...bound(form, 'tpUnit')} />
          <NumberField label="Disc %" {...bound(form, 'disc')} />
          <NumberField label={`Retail / ${formUnitWord(medicine.form)}`} onSubmit={add} {...bound(form, 'rate')} />
        </Grid>
        {kept && (
          <InfoBox tone="warning" icon="warning">
            {kept}
          </InfoBox>
        )}
        <Margin
          line={lineOfEntry(entry, medicine, draft.get().lines[entry.at])}
          medicine={medicine}
          before={draft.get().before}
        />
        <Stack row gap={8} justify="end">
          <Button label="Cancel" enter="skip" onPress={() => setEntry(undefined)} />
          <Button kind="primary" icon="add" label={entry.at < 0 ? 'Line add karein' : 'Line update'} onPress={add} />
        </Stack>
      </Stack>
    </SectionCard>
  )
}

interface MarginProps {
  line: PurchaseLine
  medicine: Medicine
  before: readonly PurchaseLine[]
}

function Margin({ line, medicine, before }: MarginProps) {
  const [trade, change] = [tradePrice(line), rateChange(usePharmacy(), line, before)]
  const profit = profitText(trade > 0 ? line.rate : 0, trade) + (line.bonus > 0 ? ' (bonus ke sath zyada)' : '')
  return (
    <>
      {(trade > 0 || line.rate > 0) && (
        <Text size="small" tone={line.rate > 0 && line.rate < trade ? 'danger' : 'success'}>
          {dotted(`Trade ${formUnitWord(medicine.form)} ${priceText(trade)}`, `Retail ${priceText(line.rate)}`, profit)}
        </Text>
      )}
      {change && (
        <InfoBox tone="warning" icon="warning">
          {medicine.name} ka retail rate purane se {line.rate > medicine.rate ? 'zyada' : 'kam'} hai ({change}). Save
          par poochega.
        </InfoBox>
      )}
    </>
  )
}
