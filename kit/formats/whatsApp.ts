import { digitsOf } from '#core/formats/texts.ts'

interface Options {
  /** takes ten digits that begin with 3 for a mobile number whose 0 was left out */
  addsMissingZero?: boolean
}

/** Between two numbers stands what no number contains, or the next one begins with its own 0 or plus. */
const betweenNumbers = /[^\d\s()+.\p{Cf}-]+|(?<=\d{7})\D+(?=[0+])/u

/** The first whole number of a phone field, as it is dialled: +92 (0)300 1234567 is +923001234567. */
export function dialledNumber(phone: string): string {
  const whole = phone.split(betweenNumbers).find((part) => digitsOf(part).length >= 10) ?? phone
  return whole.replace(/[^\d+]/g, '').replace(/^((?:\+|00)?92)0(?=\d{10}$)/, '$1')
}

/** A phone number with its country: the 0 of a number written here becomes 92. Empty when there is none. */
export function phoneForWhatsApp(phone: string, { addsMissingZero }: Options = {}): string {
  const digits = digitsOf(dialledNumber(phone))
  // 0092… and 00971… already name their country
  if (digits.startsWith('00')) return digits.slice(2)
  if (digits.startsWith('0')) return `92${digits.slice(1)}`
  return addsMissingZero && /^3\d{9}$/.test(digits) ? `92${digits}` : digits
}

/** The address that opens WhatsApp with a message written. Without a number the user chooses the chat there. */
export function whatsAppLink(number: string, text: string): string {
  return `https://api.whatsapp.com/send?${number && `phone=${number}&`}text=${encodeURIComponent(text.toWellFormed())}`
}
