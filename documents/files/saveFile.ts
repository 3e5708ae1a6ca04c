import { notice } from '../../kit/overlays/notice.ts'
import { fileName } from './fileName.ts'

/**
 * Saves a file where the browser keeps the user's downloads. False when it could not be handed over.
 */
export function saveFile(content: Blob | Uint8Array<ArrayBuffer>, mimeType: string, name: string, title = ''): boolean {
  const address = URL.createObjectURL(new Blob([content], { type: mimeType }))
  const link = Object.assign(document.createElement('a'), { href: address, download: fileName(name) })
  try {
    link.click()
  } catch {
    URL.revokeObjectURL(address)
    return false
  }
  // the browser reads it after this function has ended
  setTimeout(() => URL.revokeObjectURL(address), 60_000)
  if (title) notice(`${title}: Downloads mein save ho gaya`)
  return true
}
