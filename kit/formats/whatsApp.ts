import { digitsOf } from '#core/formats/texts.ts'

interface Options {
  /** takes ten digits that begin with 3 for a mobile number whose 0 was left out */
  addsMissingZero?: boolean
}

/** A phone number with its country: the 0 of a number written here becomes 92. Empty when there is none. */
export function phoneForWhatsApp(phone: string, { addsMissingZero }: Options = {}): string {
  const digits = digitsOf(phone)
  // 0092… and 00971… already name their country
  if (digits.startsWith('00')) return digits.slice(2)
  if (digits.startsWith('0')) return `92${digits.slice(1)}`
  return addsMissingZero && /^3\d{9}$/.test(digits) ? `92${digits}` : digits
}

/** The address that opens WhatsApp with a message written. Without a number the user chooses the chat there. */
export function whatsAppLink(number: string, text: string): string {
  return `https://api.whatsapp.com/send?${number && `phone=${number}&`}text=${encodeURIComponent(text.toWellFormed())}`
}
