/*
 * Brings parts into the catalogue from a spreadsheet and prints shelf labels for them as a PDF. An
 * import goes from picking the sheet through reading and confirming its rows to storing them in
 * slices, and ends early when there is no sheet, nothing new or no consent. A failure while
 * storing or while making the PDF is shown as a notice and not thrown on to the caller.
 */
import { formatDate } from '#core/formats/dates.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { dotted, errorText } from '#core/formats/texts.ts'
import { countInSlices } from '#core/shop/inSlices.ts'
import { withBulkProgress } from '#documents/background/withProgress.tsx'
import { saveFile } from '#documents/files/saveFile.ts'
import { confirmImport, goodRows } from '#documents/import/ImportPreview.tsx'
import { pickSheet } from '#documents/import/pickSheet.ts'
import { makePdf } from '#documents/pdf/makePdf.ts'
import { letterhead } from '#editions/shopTemplate/BooksStore.ts'
import { displayName } from '#editions/shopTemplate/items/item.ts'
import { rackText } from '#editions/shopTemplate/items/itemParts.tsx'
import { priceText } from '#kit/formats/money.ts'
import { notice } from '#kit/overlays/notice.ts'
import type { AutoPartsStore } from '../kind.ts'
import { fitsSummary, fullLabel, type Part, primaryPartNo } from './part.ts'
import { importFailure, type PartRow, partsOfSheet, partsSheet } from './partsOfSheet.ts'

/**
 * A row holds only what the sheet supplied, hence the defaults. The two opening quantities are
 * added, so 8 and 2 read as a stock of 10 in the part's unit; a total or cost of 0 is not
 * mentioned.
 */
const stockText = ({ openG = 0, openD = 0, base = '', cost = 0 }: PartRow['part']) =>
  dotted(openG + openD > 0 && `stock ${quantityText(openG + openD, base)}`, cost > 0 && `laagat ${priceText(cost)}`)

const describe = ({ part: { retail = 0, ...part } }: PartRow) => ({
  title: part.name || '—',
  detail: dotted(part.partNo, part.brand, part.fits?.map(fullLabel).join(', '), stockText(part)),
  end: priceText(retail),
})

/** The page adds up the whole catalogue again after every slice, so small slices make a large import slow. */
const partsPerSlice = 500

/** Makes new parts of the rows of a spreadsheet. What was stored before a failure stays, and a second import skips it. */
export async function importParts(books: AutoPartsStore): Promise<void> {
  const sheet = await pickSheet(partsSheet)
  if (!sheet) return
  // A function and not a result, because the confirmation gets it along with the sheet and can
  // read the rows again. Each call compares with the parts in the books at that moment.
  const read = (rows: typeof sheet.rows) => partsOfSheet(rows, books.items.rows)
  // Checked before the preview, so a sheet without a usable new part ends in a message instead of
  // an empty list.
  if (goodRows(read(sheet.rows)).length === 0) return notice('Koi naya part nahi mila')
  const rows = await confirmImport({ sheet, read, describe, text: ({ length }) => `${length} naye parts mile.` })
  if (!rows) return
  // Each part gets its id here, before the parts are divided into slices.
  const parts = rows.map(({ part }) => ({ ...part, uid: books.kind.families.items.newId() }))
  try {
    // 1,200 parts are stored as slices of 500, 500 and 200.
    const count = await withBulkProgress('Parts import', (run) =>
      countInSlices(parts, run, books.db.addItems, partsPerSlice),
    )
    notice(`${count} parts import ho gaye`)
  } catch (error) {
    notice(importFailure(errorText(error)), true)
  }
}

/** Saves shelf labels of these parts as a PDF file. */
export async function printPartLabels(books: AutoPartsStore, parts: readonly Part[]): Promise<void> {
  if (parts.length === 0) return notice('Koi part nahi')
  const labels = parts.map((part) => {
    const number = primaryPartNo(part)
    // Missing pieces are dropped before joining, so a part with number 4512 but neither brand nor
    // rack prints just '# 4512'. The barcode falls back to the part number when the part has none
    // of its own.
    return {
      name: displayName(part),
      numbers: [number && `# ${number}`, part.brand, rackText(part)].filter(Boolean).join('  '),
      vehicles: fitsSummary(part),
      barcode: part.barcode || number,
      price: priceText(part.retail),
    }
  })
  try {
    const pdf = await makePdf('Part labels', 'partLabels', { shopName: letterhead(books).shopName, labels })
    // Without a PDF nothing is saved and no message appears. The file name carries only the day,
    // so labels printed twice in a day get the same name.
    if (pdf) saveFile(pdf, 'application/pdf', `Part_Labels_${formatDate(Date.now(), 'yyyyMMdd')}.pdf`, 'Part labels')
  } catch (error) {
    notice(`Nahi ho saka: ${errorText(error)}`, true)
  }
}
