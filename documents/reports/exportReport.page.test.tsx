/*
 * Runs report exports in a real page, with the option sheet and the notices on screen. The shop is
 * a stub with only a business name, so each test must avoid or supply whatever else an output
 * would read from it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { ShopController } from '#core/shop/ShopController.ts'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { kitServices } from '#kit/kitServices.ts'
import { exportReport, outputReport } from './exportReport.ts'

const shop = { prefs: { businessName: 'Rehmat' } } as ShopController
const report = { title: 'Kam stock / order', sections: [{ headers: ['Item'], rows: [['Chai']] }] }
const choose = (name: RegExp) => page.getByRole('button', { name }).click()

let unmount: () => void

beforeEach(() => {
  unmount = showInFrame(<p>Reports</p>)
})

afterEach(() => {
  unmount()
  vi.restoreAllMocks()
})

test('the sheet saves the chosen file and answers which it was', async () => {
  const saved: string[] = []
  // Records the file name instead of downloading; a plain function is needed because `this` is the
  // link.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push(this.download)
  })
  // Not awaited yet: the promise settles only after the click on the next line.
  const done = exportReport(shop, report, { outputs: ['excel'] })
  await choose(/^Excel/)
  expect(await done).toBe('excel')
  // The run " / " in the title becomes a single underscore.
  expect(saved).toEqual([expect.stringMatching(/^Kam_stock_order_[\d-]+\.xlsx$/)])
})

test('an output that fails says so, and is not answered as done', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const done = exportReport(shop, report, { pdf: () => Promise.reject(new Error('font nahi mila')) })
  await choose(/^PDF/)
  expect(await done).toBeUndefined()
  await expect.element(page.getByText('Nahi ho saka: font nahi mila')).toBeVisible()
})

test('WhatsApp gets the report as text, and the print dialog gets it as a PDF', async () => {
  const opened = vi.spyOn(kitServices(), 'openOutside').mockImplementation(() => {})
  expect(await outputReport(shop, report, 'wa')).toBe(true)
  expect(decodeURIComponent(opened.mock.calls[0][0])).toMatch(/Rehmat.*Chai/s)

  // Given here because the stub has no address or phone; the empty logo also counts as given, so
  // the shop's own is not looked up.
  const letterhead = { contact: 'Multan', logo: '' }
  expect(await outputReport(shop, report, 'print', { letterhead })).toBe(true)
  const frame = document.querySelector('iframe')!
  expect(await (await fetch(frame.src)).text()).toMatch(/^%PDF/)
  frame.remove()
})
