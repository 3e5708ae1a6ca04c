import { phoneForWhatsApp, whatsAppLink } from '../formats/whatsApp.ts'
import { kitServices } from '../kitServices.ts'
import { notice } from '../overlays/notice.ts'

const allowed = ['http:', 'https:', 'mailto:', 'tel:', 'whatsapp:']

/** Opens an address in the user's own browser, mail or telephone program; false for any other kind of address. */
export function openOutside(url: string): boolean {
  const target = URL.parse(url)
  if (!target || !allowed.includes(target.protocol)) return false
  kitServices().openOutside(target.href)
  return true
}

interface Options {
  /** without a number WhatsApp opens and the user chooses the chat there; else he is told that it is missing */
  mayChoose?: boolean
  addsMissingZero?: boolean
}

/** Opens a chat in WhatsApp with the message written; the user sends it himself. */
export function openWhatsApp(phone: string, text: string, { mayChoose, addsMissingZero }: Options = {}): boolean {
  const number = phoneForWhatsApp(phone, { addsMissingZero })
  if (!number && !mayChoose) {
    notice('Customer ka mobile no. nahi hai.', true)
    return false
  }
  const opened = openOutside(whatsAppLink(number, text))
  if (!opened) notice('WhatsApp nahi khula.', true)
  return opened
}

/** The support team's WhatsApp number, a setting of the build; empty when there is none. */
export const supportNumber: string = import.meta.env.VITE_TALLIVO_SUPPORT ?? ''
