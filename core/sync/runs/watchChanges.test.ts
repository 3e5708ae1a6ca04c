import { expect, onTestFinished, test, vi } from 'vitest'
import { watchChanges } from './watchChanges.ts'

test('a change is told at once, and a thousand that follow each other a few times a second', async () => {
  vi.useFakeTimers()
  const page = new AbortController()
  onTestFinished(() => {
    page.abort()
    vi.useRealTimers()
  })
  let changes = 0
  const ask = () => new Promise((resolve) => setTimeout(() => resolve(++changes), 10))
  const onNews = vi.fn()
  void watchChanges(ask, async () => {}, onNews, page.signal)
  await vi.advanceTimersByTimeAsync(10)
  expect(onNews).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(onNews.mock.calls.length).toBeGreaterThan(10)
  expect(onNews.mock.calls.length).toBeLessThan(50)
})
