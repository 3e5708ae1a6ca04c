import { quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { countInSlices } from '#core/shop/inSlices.ts'
import { withBulkProgress } from '#documents/background/withProgress.tsx'
import { confirmImport } from '#documents/import/ImportPreview.tsx'
import { pickSheet } from '#documents/import/pickSheet.ts'
import { money, priceText } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { type PharmacyStore, pharmacyCalls } from '../kind.ts'
import { expiryText } from '../stock/expiry.ts'
import { type Packing, packingText, stockText, unitFactor, unitWord } from './medicine.ts'
import { firstInStrips, isOwnList, medicineSheet, medicinesOfSheet } from './medicinesOfSheet.ts'

type Sheet = NonNullable<Awaited<ReturnType<typeof pickSheet<keyof typeof medicineSheet.words>>>>
type ImportedMedicine = ReturnType<typeof medicinesOfSheet>[number]

/** Adds the medicines of a list with the stock that it names, which nobody is owed for. */
export async function importMedicines(books: PharmacyStore): Promise<void> {
  const sheet = await pickSheet(medicineSheet)
  const unit = sheet && (await askUnit(sheet))
  if (!unit) return
  const rows = await confirmImport({
    sheet,
    read: (rows) => medicinesOfSheet(rows, books.medicines.rows, unit),
    text: (rows) => {
      const worth = sumOf(rows, ({ opening }) => opening.qty * opening.tp)
      return dotted(`${byMedicine(rows).length} nayi dawaiyan mili`, worth > 0 && `shuru ka stock ${money(worth)}`)
    },
    describe: ({ medicine, opening: { batch, exp, qty } }) => ({
      title: medicine.name,
      detail: dotted(
        pricesText(medicine),
        qty > 0 && stockText(medicine, qty),
        batch,
        exp > 0 && expiryText(exp),
        medicine.formula,
        packingText(medicine),
      ),
      end: priceText(medicine.rate),
    }),
  })
  if (!rows) return
  const { addMedicines } = pharmacyCalls(books)
  const fresh = byMedicine(rows)
  const count = await withBulkProgress('Import ho raha hai', (run) => countInSlices(fresh, run, addMedicines))
  notice(`${count} dawaiyan import ho gayi`)
}

/** A list has a row for each batch. */
const byMedicine = (rows: readonly ImportedMedicine[]) =>
  [...Map.groupBy(rows, ({ medicine }) => medicine.uid).values()].map((batches) => ({
    ...batches[0].medicine,
    openings: batches.map(({ opening }) => opening),
  }))

/** What a list's prices are for. It does not say, and a wrong guess sells strips at ten times their price. */
async function askUnit({ rows, shown }: Sheet): Promise<string | undefined> {
  const example = isOwnList(rows) ? undefined : firstInStrips(rows)
  // the user may still have to say which column has the price
  if (!example || (!example.price && !shown.fields.some(({ isOpen }) => isOpen))) return 'goli'
  const { medicine, price } = example
  const units = ['goli', 'patta', ...(medicine.perDabba > 1 ? ['dabba'] : [])]
  return chooseOption({
    title: 'File ka rate kis ka hai?',
    subtitle: price > 0 ? `${medicine.name}: ${quantityText(price)}` : medicine.name,
    asksForChoice: true,
    options: units.map((unit) => {
      const priceOf = (other: string) => {
        const exact = (price * unitFactor(medicine, other)) / unitFactor(medicine, unit)
        return `1 ${unitWord(medicine, other)} ${price > 0 ? priceText(exact) : ''}`.trim()
      }
      const others = units.filter((other) => other !== unit)
      return { key: unit, label: priceOf(unit), detail: price > 0 ? others.map(priceOf).join(', ') : undefined }
    }),
  })
}

/** "1 patta Rs. 45 = 1 goli Rs. 4.50", so that a strip's price is not taken for a tablet's. */
const pricesText = (medicine: Packing & { rate: number }): string =>
  medicine.perPatta > 1
    ? `1 patta ${priceText(medicine.rate * medicine.perPatta)} = 1 ${unitWord(medicine, 'goli')} ${priceText(medicine.rate)}`
    : ''
