import { dayStart } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { saveWorkbook } from '#documents/workbook/saveWorkbook.ts'
import { openWhatsApp } from '#kit/files/openOutside.ts'
import { displayDate, todayText } from '../access/dates.ts'
import { agencyDisplayName } from './letterhead.ts'

type Row = readonly (string | number)[]

/** Sums leave floating-point noise in the last places. */
const cellText = (cell: string | number) => (typeof cell === 'number' ? String(Number(cell.toFixed(6))) : cell)

/** From the first day to the last in the column of dates; today's for a list without one. */
function periodOf(headers: readonly string[], rows: readonly Row[]): string {
  const column = headers.findIndex((header) => header.endsWith('Date'))
  const days = rows.map((row) => String(row[column] ?? '').slice(0, 10)).filter((day) => dayStart(day) > 0)
  const [first = todayText(), last = first] = [days.sort()[0], days.at(-1)]
  return [...new Set([first, last])].map(displayDate).join(' — ')
}

/**
 * Saves rows as a workbook, "<name>_<today>.xlsx". A spreadsheet program cuts ticket and phone numbers that it reads from
 * separated text. Over them stand the agency, the list and its `period`.
 */
export function exportTourList(
  shop: ShopController,
  name: string,
  headers: readonly string[],
  rows: readonly Row[],
  period = periodOf(headers, rows),
): Promise<boolean> {
  const titleLines = [[`${agencyDisplayName(shop)} — ${name.replaceAll('_', ' ')}`], [period]]
  return saveWorkbook(
    shop,
    [{ name, titleLines, header: headers, rows: rows.map((row) => row.map(cellText)) }],
    `${name}_${todayText()}.xlsx`,
    `Caravo — ${name}`,
  )
}

/** Opens a chat with the message written. Ten digits stay as they are: many of an agency's numbers are foreign. */
export const openTourWhatsApp = (text: string, phone = ''): boolean => openWhatsApp(phone, text, { mayChoose: true })

/** A name as part of a file's name: letters and digits, with "_" for all that stands between. */
export const stemOf = (name: string): string => name.replace(/[^\p{L}\p{M}\p{N}]+/gu, '_')
