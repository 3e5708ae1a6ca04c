import { dialledNumber, phoneForWhatsApp, whatsAppLink } from '../formats/whatsApp.ts'
import { kitServices } from '../kitServices.ts'
import { inform, notice } from '../overlays/notice.ts'

const allowed = ['http:', 'https:', 'mailto:', 'tel:', 'whatsapp:']

/** Opens an address in the user's own browser, mail or telephone program; false for any other kind of address. */
export function openOutside(url: string): boolean {
  const target = URL.parse(url)
  if (!target || !allowed.includes(target.protocol)) return false
  kitServices().openOutside(target.href)
  return true
}

export const callPhone = (phone: string): boolean => openOutside(`tel:${dialledNumber(phone)}`)

interface Options {
  /** without a number WhatsApp opens and the user chooses the chat there; else he is told that it is missing */
  mayChoose?: boolean
}

/** Opens a chat in WhatsApp with the message written; the user sends it himself. */
export function openWhatsApp(phone: string, text: string, { mayChoose }: Options = {}): boolean {
  const number = phoneForWhatsApp(phone)
  if (!number && !mayChoose) {
    notice('Customer ka mobile no. nahi hai.', true)
    return false
  }
  const opened = openOutside(whatsAppLink(number, text))
  if (!opened) notice('WhatsApp nahi khula.', true)
  return opened
}

/** Opens the chat; without a number it puts the message on the clipboard and says `copied`. */
export async function sendOrCopy(phone: string, text: string, copied: string): Promise<void> {
  if (phone.trim()) return void openWhatsApp(phone, text)
  await copyText(text, copied)
}

/** Puts a text on the clipboard and says `copied`. */
export const copyText = (text: string, copied: string): Promise<void> =>
  navigator.clipboard.writeText(text).then(
    () => inform(copied),
    () => notice('Copy nahi ho saka.', true),
  )

/** The support team's WhatsApp number, a setting of the build; empty when there is none. */
export const supportNumber: string = import.meta.env.VITE_TALLIVO_SUPPORT ?? ''
