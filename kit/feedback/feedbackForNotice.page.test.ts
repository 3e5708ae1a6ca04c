import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { feedbackForNotice } from './feedbackForNotice.ts'
import { shownCard, shownToast } from './showFeedbackAnimation.ts'

let now = 0

beforeEach(() => {
  // each test begins long after the last toast
  now += 100_000
  vi.spyOn(performance, 'now').mockImplementation(() => now)
  shownCard.set(undefined)
  shownToast.set(undefined)
})

afterEach(() => vi.restoreAllMocks())

test.each([
  ['Product delete nahi ho sakta', undefined, undefined],
  ['Backup file save ho gaya', 'backupDone', 'Backup ho gaya'],
  ['Restore ho gaya: 120 records', 'backupDone', 'Restore ho gaya'],
  ['Bill deleted, khata mehfooz', 'deleted', 'Bill deleted, khata mehfooz'],
  ['Customer saved', 'saved', 'Customer saved'],
  ['Logged in successfully!', undefined, undefined],
  ['Job #1 save • customer ko PKR 500 wapas dein', undefined, undefined],
  ['Picture copied (and saved). Open WhatsApp and press Ctrl+V to send it.', undefined, undefined],
])('%s is shown as %s', (notice, kind, title) => {
  expect(feedbackForNotice(notice)).toBe(kind !== undefined)
  const shown = shownCard.get() ?? shownToast.get()
  expect([shown?.kind, shown?.title]).toEqual([kind, title])
})

test('toasts in quick succession give way to the plain notice, a backup never does', () => {
  expect(feedbackForNotice('Customer saved')).toBe(true)
  now += 1000
  expect(feedbackForNotice('Supplier saved')).toBe(false)
  expect(feedbackForNotice('Backup tayyar hai')).toBe(true)
  now += 1000
  expect(feedbackForNotice('Supplier saved')).toBe(true)
})
