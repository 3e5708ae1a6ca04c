import type { ShopController } from '#core/shop/ShopController.ts'
import { saveWorkbook } from '#documents/workbook/saveWorkbook.ts'
import { openWhatsApp } from '#kit/files/openOutside.ts'
import { todayText } from '../access/dates.ts'

/** Sums leave floating-point noise in the last places. */
const cellText = (cell: string | number) => (typeof cell === 'number' ? String(Number(cell.toFixed(6))) : cell)

/**
 * Saves rows as a workbook, "<name>_<today>.xlsx". A spreadsheet program cuts ticket and phone numbers that it reads from
 * separated text.
 */
export const exportTourList = (
  shop: ShopController,
  name: string,
  headers: readonly string[],
  rows: readonly (readonly (string | number)[])[],
): Promise<boolean> =>
  saveWorkbook(
    shop,
    [{ name, header: headers, rows: rows.map((row) => row.map(cellText)) }],
    `${name}_${todayText()}.xlsx`,
    `Caravo — ${name}`,
  )

/** Opens a chat with the message written. Ten digits stay as they are: many of an agency's numbers are foreign. */
export const openTourWhatsApp = (text: string, phone = ''): boolean => openWhatsApp(phone, text, { mayChoose: true })

/** A name as part of a file's name: letters and digits, with "_" for all that stands between. */
export const stemOf = (name: string): string => name.replace(/[^\p{L}\p{M}\p{N}]+/gu, '_')
