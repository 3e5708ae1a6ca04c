import { saveFile } from '#documents/files/saveFile.ts'
import { csvText } from '#documents/reports/reportFormats.ts'
import { openWhatsApp } from '#kit/files/openOutside.ts'
import { todayText } from '../access/dates.ts'

/** Sums leave floating-point noise in the last places. */
const cellText = (cell: string | number) => (typeof cell === 'number' ? String(Number(cell.toFixed(6))) : cell)

/** Saves rows for a spreadsheet as "<name>_<today>.csv". */
export function exportTourCsv(
  name: string,
  headers: readonly string[],
  rows: readonly (readonly (string | number)[])[],
): void {
  const text = csvText([headers, ...rows.map((row) => row.map(cellText))])
  saveFile(new Blob([text]), 'text/csv', `${name}_${todayText()}.csv`, `Caravo — ${name}`)
}

/** Opens a chat with the message written. Ten digits stay as they are: many of an agency's numbers are foreign. */
export const openTourWhatsApp = (text: string, phone = ''): boolean => openWhatsApp(phone, text, { mayChoose: true })

/** A name as part of a file's name: letters and digits, with "_" for all that stands between. */
export const stemOf = (name: string): string => name.replace(/[^\p{L}\p{M}\p{N}]+/gu, '_')
