import { isDue } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'

/** What becomes of the part of a bill that was not handed over. */
export type RestOfCash = 'none' | 'udhaar' | 'discount'

/**
 * Asks what becomes of the rest when the cash handed over is less than the bill. No cash typed means the whole amount.
 * Undefined when the user did not go on.
 */
export async function askRestOfCash(total: number, given: number): Promise<RestOfCash | undefined> {
  const rest = total - given
  if (given <= 0 || !isDue(rest)) return 'none'
  return chooseOption<RestOfCash>({
    title: `${money(rest)} kam diye`,
    subtitle: `Bill ${money(total)} • diye ${money(given)}`,
    // often a digit is missing, and an Enter too many must not make that his udhaar
    asksForChoice: true,
    options: [
      { key: 'udhaar', label: `${money(rest)} udhaar (khate mein)`, icon: 'ledger' },
      { key: 'discount', label: `${money(rest)} discount dein`, icon: 'percent' },
    ],
  })
}
