import { kitServices } from '../kitServices.ts'

const allowed = ['http:', 'https:', 'mailto:', 'tel:', 'whatsapp:']

/** Opens an address in the user's own browser, mail or telephone program; false for any other kind of address. */
export function openOutside(url: string): boolean {
  const target = URL.parse(url)
  if (!target || !allowed.includes(target.protocol)) return false
  kitServices().openOutside(target.href)
  return true
}
