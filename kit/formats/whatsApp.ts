import { digitsOf, phonesIn } from '#core/formats/texts.ts'

/**
 * The first whole number of a phone field, as it is dialled: +92 (0)300 1234567 is +923001234567, and 300 1234567 has lost its 0
 * in a spreadsheet.
 */
export const dialledNumber = (phone: string): string =>
  phonesIn(phone)[0]
    .replace(/[^\d+]/g, '')
    .replace(/^((?:\+|00)?92)0(?=\d{10}$)/, '$1')
    .replace(/^(?=3\d{9}$)/, '0')

/** A phone number with its country: the 0 of a number written here becomes 92. Empty when there is none. */
export function phoneForWhatsApp(phone: string): string {
  const digits = digitsOf(dialledNumber(phone))
  // 0092… and 00971… already name their country
  if (digits.startsWith('00')) return digits.slice(2)
  return digits.replace(/^0/, '92')
}

/** The address that opens WhatsApp with a message written. Without a number the user chooses the chat there. */
export function whatsAppLink(number: string, text: string): string {
  return `https://api.whatsapp.com/send?${number && `phone=${number}&`}text=${encodeURIComponent(text.toWellFormed())}`
}
