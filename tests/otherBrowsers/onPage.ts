import { vi } from 'vitest'
import { patience } from '../openProgram.ts'
import type { OtherBrowser } from './OtherBrowser.ts'

// What a user does in a browser that our usual test tool does not drive.

async function until<T>(browser: OtherBrowser, what: string, ask: () => Promise<T>) {
  return vi.waitUntil(ask, { timeout: patience, interval: 100 }).catch(async (error) => {
    const shown = await browser.run('return document.body.innerText')
    throw new Error(`${what} is missing in: ${shown}`, { cause: error })
  })
}

/** Waits until the page shows this. */
export const shows = (browser: OtherBrowser, text: string): Promise<unknown> =>
  until(browser, text, () => browser.run(`return document.body.innerText.includes(${JSON.stringify(text)})`))

/** The middle of the button or field whose name begins like this, if nothing covers it. */
function placeOf(name: string): [number, number] | undefined {
  for (const control of document.querySelectorAll<HTMLInputElement>('button, input')) {
    const named = control.ariaLabel ?? (control.labels?.[0] ?? control).textContent
    if (!named.startsWith(name)) continue
    const { left, top, width, height } = control.getBoundingClientRect()
    const [x, y] = [Math.round(left + width / 2), Math.round(top + height / 2)]
    if (control.contains(document.elementFromPoint(x, y))) return [x, y]
  }
}

/** Clicks a button or field once it stands still. */
export async function press(browser: OtherBrowser, name: string): Promise<void> {
  let last: unknown
  const place = await until(browser, name, async () => {
    const before = String(last)
    last = await browser.run(`return (${placeOf})(${JSON.stringify(name)})`)
    return String(last) === before && (last as [number, number] | null)
  })
  if (place) await browser.click(...place)
}

export async function typeInto(browser: OtherBrowser, label: string, text: string): Promise<void> {
  await press(browser, label)
  await browser.type(text)
}
