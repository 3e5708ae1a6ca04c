import { phoneForWhatsApp } from '../formats/phoneForWhatsApp.ts'
import { whatsAppLink } from '../formats/whatsAppLink.ts'
import { notice } from '../overlays/notice.ts'
import { openOutside } from './openOutside.ts'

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
