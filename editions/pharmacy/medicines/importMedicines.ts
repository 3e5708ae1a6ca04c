/*
 * Brings medicines in from a spreadsheet in three steps: pick the sheet, confirm a preview of what
 * was read, then add the medicines in slices with progress shown. Nothing is written before the
 * confirmation.
 */
import { dotted } from '#core/formats/texts.ts'
import { countInSlices } from '#core/shop/inSlices.ts'
import { withBulkProgress } from '#documents/background/withProgress.tsx'
import { confirmImport } from '#documents/import/ImportPreview.tsx'
import { pickSheet } from '#documents/import/pickSheet.ts'
import { priceText } from '#kit/formats/money.ts'
import { notice } from '#kit/overlays/notice.ts'
import { type PharmacyStore, pharmacyCalls } from '../kind.ts'
import { formUnitWord } from './medicine.ts'
import { medicineSheet, medicinesOfSheet } from './medicinesOfSheet.ts'

export async function importMedicines(books: PharmacyStore): Promise<void> {
  const sheet = await pickSheet(medicineSheet)
  const rows =
    sheet &&
    (await confirmImport({
      sheet,
      // The present medicines go in as well, so that the sheet is read against what the pharmacy
      // already has.
      read: (rows) => medicinesOfSheet(rows, books.medicines.rows),
      text: ({ length }) => `${length} nayi dawaiyan mili.`,
      describe: ({ medicine: { name, formula, company, form, rate } }) => ({
        title: name,
        detail: dotted(formula, company),
        end: `${priceText(rate)} / ${formUnitWord(form)}`,
      }),
    }))
  // Reached without rows when no sheet was picked or the preview was not confirmed; both end
  // quietly.
  if (!rows) return
  const fresh = rows.map(({ medicine }) => medicine)
  const { addMedicines } = pharmacyCalls(books)
  // The number in the notice is what the slices report, not the length of the list.
  const count = await withBulkProgress('Import ho raha hai', (run) => countInSlices(fresh, run, addMedicines))
  notice(`${count} dawaiyan import ho gayi`)
}
