import { money } from '#kit/formats/money.ts'

/** Why more than there is to pay cannot be taken with a bill: the rest would be in no khata. `entry` is where it is written. */
export const paidTooMuch = (toPay: number, entry: string): string =>
  `Sirf ${money(toPay)} lene hain. Baqi wapas dein, ya customer ke khate mein "${entry}" se likhein.`

/** The same of a supplier's goods. */
export const supplierPaidTooMuch = (toPay: number): string =>
  `Sirf ${money(toPay)} dene hain. Baqi paise supplier ke khate mein "Payment dein" se likhein.`
