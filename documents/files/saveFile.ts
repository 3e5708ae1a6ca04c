import { notice } from '../../kit/overlays/notice.ts'
import { fileName } from './fileName.ts'

/** Saves a file among the user's downloads and, with a title, tells him so. False when the browser did not take it. */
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
  if (title) notice(`Downloads mein save: ${title}`)
  return true
}
