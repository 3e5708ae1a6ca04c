import { expect, onTestFinished, test, vi } from 'vitest'
import { dismissNotices, notice, notices, warn } from './notice.ts'

const texts = () => notices.get().map(({ text }) => text)

test('what is long stands until it is read, and a warning until the next key', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const long = 'Ghalat '.repeat(20)
  notice('Ghalat PIN', true)
  notice(long, true)
  warn('Customer ko Rs 500 wapas dein')
  vi.advanceTimersByTime(6_000)
  expect(texts()).toEqual([long, 'Customer ko Rs 500 wapas dein'])
  vi.advanceTimersByTime(600_000)
  expect(texts()).toEqual(['Customer ko Rs 500 wapas dein'])
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Shift' }))
  expect(texts()).toEqual([])
})

test('a warning outlasts the good news after it and the change to another page', () => {
  warn('Doodh expire ho chuka hai')
  notice('Added Doodh to Cart!')
  notice('Added Aata to Cart!')
  expect(texts()).toEqual(['Doodh expire ho chuka hai', 'Added Aata to Cart!'])
  dismissNotices()
  expect(texts()).toEqual(['Doodh expire ho chuka hai'])
})
