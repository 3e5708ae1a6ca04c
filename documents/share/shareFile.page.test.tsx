/*
 * Runs shareFile in a browser page with a made-up share sheet and checks its outcome, the files
 * saved and what the user is told. Each test first sets what the sheet will answer, and the names
 * of downloads gather in one shared list that is emptied before every test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { shareFile } from './shareFile.ts'

let unmount: () => void
const saved: string[] = []

beforeEach(() => {
  unmount = showInFrame(<p>Bill</p>)
  saved.length = 0
  // Downloads go through a click on a link, so replacing the click records the file name and keeps
  // the browser from really saving.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push(this.download)
  })
})

afterEach(() => {
  unmount()
  vi.restoreAllMocks()
  // Restoring mocks does not remove properties defined on navigator. Deleting them brings back the
  // browser's own, and works only because they were defined as configurable.
  for (const name of ['share', 'canShare']) Reflect.deleteProperty(navigator, name)
})

/** What the system's share sheet does, one answer for each time it is asked. */
function shareSheet(...answers: (string | undefined)[]): void {
  // An error name makes the share fail with it; undefined, or no answer left, makes it succeed.
  const share = async () => {
    const name = answers.shift()
    if (name) throw new DOMException('', name)
  }
  Object.defineProperties(navigator, {
    share: { value: share, configurable: true },
    canShare: { value: () => true, configurable: true },
  })
}

const picture = new Blob(['x'], { type: 'image/png' })

test('a cancelled share does nothing else, and the next one works', async () => {
  shareSheet('AbortError', undefined)
  expect(await shareFile(picture, 'bill.png', 'Bill')).toBe('cancel')
  expect(await shareFile(picture, 'bill.png', 'Bill')).toBe('shared')
  expect(saved).toEqual([])
})

test('a share that needs a press of the user gets one', async () => {
  shareSheet('NotAllowedError', undefined)
  const outcome = shareFile(picture, 'bill.png', 'Bill')
  await page.getByRole('button', { name: 'Share karein' }).click()
  expect(await outcome).toBe('shared')
})

// Focus starts on the button that agrees, so Shift and Tab step back to the one that declines.
// Declining still saves the file, while Escape saves nothing.
test.each([
  ['{Escape}', 'cancel', []],
  ['{Shift>}{Tab}{/Shift}{Enter}', 'saved', ['bill.pdf']],
])('where that question is answered with %s, the outcome is "%s"', async (keys, expected, files) => {
  shareSheet('NotAllowedError')
  const outcome = shareFile(new Blob(['x'], { type: 'application/pdf' }), 'bill.pdf', 'Bill')
  await expect.element(page.getByRole('button', { name: 'Share karein' })).toHaveFocus()
  await userEvent.keyboard(keys)
  expect(await outcome).toBe(expected)
  expect(saved).toEqual(files)
})

test.each([
  [picture, 'bill.png', /Ctrl\+V/],
  [new Blob(['x'], { type: 'application/pdf' }), 'bill.pdf', /seedha share nahi hota/],
])('without a share sheet the file is saved and the user told how to send it', async (file, name, told) => {
  // The undefined value hides the browser's own canShare, so sharing counts as unsupported. The
  // picture then takes the clipboard way and the PDF the plain saving one.
  Object.defineProperty(navigator, 'canShare', { value: undefined, configurable: true })
  vi.spyOn(navigator.clipboard, 'write').mockResolvedValue()
  expect(await shareFile(file, name, 'Bill')).toBe('saved')
  expect(saved).toEqual([name])
  await expect.element(page.getByText(told)).toBeVisible()
})
