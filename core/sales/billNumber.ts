import type { Tx } from '../database/Tx.ts'
import { seriesText } from '../formats/numberText.ts'

const codeLetters = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'

/** The letters that begin this device's bill numbers, made once. */
export function deviceCode(tx: Tx): string {
  const known = tx.getPreference('bill_device_code')
  if (typeof known === 'string' && known) return known
  const random = Number.parseInt(tx.newUid().slice(-6), 16)
  const code = [0, 8, 16].map((bits) => codeLetters[(random >> bits) % codeLetters.length]).join('')
  tx.setPreference('bill_device_code', code)
  return code
}

/** The highest number that stored bills carry behind a device's three letters. The index makes it one step. */
function highestBillSequence(tx: Tx, code: string): number {
  const row = tx.query<{ number: number }>(
    `SELECT CAST(substr(billNumber, 5) AS INTEGER) AS number FROM sales
     WHERE upper(substr(billNumber, 1, 4)) = ? AND substr(billNumber, 5) NOT GLOB '*[^0-9]*'
     ORDER BY CAST(substr(billNumber, 5) AS INTEGER) DESC LIMIT 1`,
    `${code.toUpperCase()}-`,
  )[0]
  return row?.number ?? 0
}

const keptSequence = (tx: Tx): number => Number(tx.getPreference('bill_sequence') ?? 0) || 0

/**
 * The next number for a bill of this device, "K7M-00012": above every stored one of the same letters, and above those
 * of bills that are no longer here. It writes nothing but a new device's letters, since a sale that also changed the
 * preferences' file would take twice as long.
 */
export function nextBillNumber(tx: Tx): string {
  const code = deviceCode(tx)
  const next = Math.max(keptSequence(tx), highestBillSequence(tx, code)) + 1
  return seriesText(`${code}-`, next, 5)
}

/** Before stored bills are replaced or emptied: their numbers are on paper and must not come again. */
export function keepBillSequence(tx: Tx): void {
  tx.setPreference('bill_sequence', Math.max(keptSequence(tx), highestBillSequence(tx, deviceCode(tx))))
}
