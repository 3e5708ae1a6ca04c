/*
 * Runs `useToday` in a browser page under a faked date and checks the shown day after a visibility
 * event, and again after a hidden `Activity` is shown.
 */
import { Activity } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { dayKey } from '#core/formats/dates.ts'
import { useToday } from './useToday.ts'

const Day = () => <p>{dayKey(useToday().start)}</p>

test('after a night the page is on the new day as soon as it is seen', async () => {
  // Only `Date` is faked, so the waiting in `expect.element` still runs on real timers. Month 11
  // is December.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 26, 21) })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => {
    root.unmount()
    vi.useRealTimers()
  })
  const show = (mode: 'visible' | 'hidden') =>
    root.render(
      <Activity mode={mode}>
        <Day />
      </Activity>,
    )
  show('visible')
  await expect.element(page.getByText('2026-12-26')).toBeVisible()
  vi.setSystemTime(new Date(2026, 11, 27, 9))
  document.dispatchEvent(new Event('visibilitychange'))
  await expect.element(page.getByText('2026-12-27')).toBeVisible()
  // Hiding an `Activity` keeps its state but cleans up its effects, so the next day can only
  // appear once the effect runs again.
  show('hidden')
  await expect.element(page.getByText('2026-12-27')).not.toBeVisible()
  vi.setSystemTime(new Date(2026, 11, 28, 9))
  show('visible')
  await expect.element(page.getByText('2026-12-28')).toBeVisible()
})
