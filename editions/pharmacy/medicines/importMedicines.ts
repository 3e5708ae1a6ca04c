import { dotted } from '#core/formats/texts.ts'
import { countInSlices } from '#core/shop/inSlices.ts'
import { withBulkProgress } from '#documents/background/withProgress.tsx'
import { confirmImport } from '#documents/import/ImportPreview.tsx'
import { pickSheet } from '#documents/import/pickSheet.ts'
import { notice } from '#kit/overlays/notice.ts'
import { type PharmacyStore, pharmacyCalls } from '../kind.ts'
import { priceText } from './MedicineTile.tsx'
import { type Packing, packingText, unitWord } from './medicine.ts'
import { medicineSheet, medicinesOfSheet } from './medicinesOfSheet.ts'

export async function importMedicines(books: PharmacyStore): Promise<void> {
  const sheet = await pickSheet(medicineSheet)
  if (!sheet) return
  const rows = await confirmImport({
    sheet,
    read: (rows) => medicinesOfSheet(rows, books.medicines.rows),
    text: ({ length }) =>
      `${length} nayi dawaiyan mili. Tadaad, batch aur expiry is file se nahi li jati: purchase bill se aati hain.`,
    describe: ({ medicine }) => ({
      title: medicine.name,
      detail: dotted(pricesText(medicine), medicine.formula, packingText(medicine)),
      end: priceText(medicine.rate),
    }),
  })
  if (!rows) return
  const fresh = rows.map(({ medicine }) => medicine)
  const { addMedicines } = pharmacyCalls(books)
  const count = await withBulkProgress('Import ho raha hai', (run) => countInSlices(fresh, run, addMedicines))
  notice(`${count} dawaiyan import ho gayi`)
}

/** "1 patta Rs. 45 = 1 goli Rs. 4.50", so that a strip's price is not taken for a tablet's. */
const pricesText = (medicine: Packing & { rate: number }): string =>
  medicine.perPatta > 1
    ? `1 patta ${priceText(medicine.rate * medicine.perPatta)} = 1 ${unitWord(medicine, 'goli')} ${priceText(medicine.rate)}`
    : ''
