import { say } from '#core/formats/say.ts'
import { notice } from '#kit/overlays/notice.ts'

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
  if (title) notice(say(`Saved in Downloads: ${title}`, `Downloads mein save: ${title}`))
  return true
}

const longest = 120

/**
 * A name that every system takes, whatever a title or a customer's name put into it: no path, no reserved characters, not
 * too long. The ending stays.
 */
export function fileName(wanted: string): string {
  const clean = wanted.replace(/[\p{Cc}\p{Cf}<>:"/\\|?*]+/gu, '-').replace(/^[\s.-]+|[\s.]+$/g, '')
  const ending = /\.[A-Za-z0-9]{1,5}$/.exec(clean)?.[0] ?? ''
  const stem = clean.slice(0, clean.length - ending.length)
  return `${[...stem].slice(0, longest).join('').trim() || 'Tallivo'}${ending}`
}
