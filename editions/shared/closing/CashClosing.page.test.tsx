import { useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { dayKey } from '#core/formats/dates.ts'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { CashClosing, todayStart } from './CashClosing.tsx'
import type { DrawerCount } from './drawerCount.ts'

function asks(): boolean {
  const event = new Event('beforeunload', { cancelable: true })
  window.dispatchEvent(event)
  return event.defaultPrevented
}

const counted = page.getByLabelText('Galla gin kar likhein (asal cash)')

test('a half-counted drawer is asked about, one whose count was taken out again is not', async () => {
  const drawer = { day: 0, opening: 500, netCash: 0, isClosed: false }
  onTestFinished(showInFrame(<CashClosing title="Closing" {...drawer} onClose={async () => true} />))
  await userEvent.type(counted, '5')
  expect(asks()).toBe(true)
  await userEvent.clear(counted)
  expect(asks()).toBe(false)
})

test('what is typed is compared with what should be there, and stored as it stands', async () => {
  const saved: number[][] = []
  const onClose = async ({ opening, counted, difference }: DrawerCount) =>
    saved.push([opening, counted, difference]) > 0
  const drawer = { day: todayStart(), opening: 0, netCash: 700, isClosed: false, rows: [] }
  onTestFinished(showInFrame(<CashClosing title="Closing" {...drawer} onClose={onClose} />))
  const close = page.getByRole('button', { name: 'Din band karein' })
  await expect.element(close).toBeDisabled()
  await userEvent.fill(counted, '5700')
  await expect.element(page.getByText('Galle mein Rs 5,000 ZYADA hain')).toBeVisible()
  await userEvent.fill(page.getByLabelText(/^Subah galle mein/), '5000')
  await expect.element(page.getByText('Hisaab barabar hai')).toBeVisible()
  await userEvent.click(close)
  await expect.poll(() => saved).toEqual([[5000, 5700, 0]])
})

function AnyDay({ keepsTyped }: { keepsTyped?: boolean }) {
  const [day, onDay] = useState(todayStart)
  const drawer = { opening: 0, netCash: 0, isClosed: false, keepsTyped }
  return <CashClosing title={dayKey(day)} {...drawer} day={day} onDay={onDay} onClose={async () => true} />
}

test('it begins with today, and leads to no later day', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 11, 0, 40) })
  onTestFinished(() => void vi.useRealTimers())
  onTestFinished(showInFrame(<AnyDay />))
  await userEvent.click(page.getByRole('button', { name: 'Pichla din' }))
  await expect.element(page.getByRole('heading', { name: '2026-03-10' })).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Agla din' }))
  await expect.element(page.getByRole('heading', { name: '2026-03-11' })).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'Agla din' })).toBeDisabled()
})

test.each([
  { keepsTyped: true, left: '500' },
  { keepsTyped: false, left: '' },
])('on another day "$left" is left of what was typed, if keepsTyped is $keepsTyped', async ({ keepsTyped, left }) => {
  onTestFinished(showInFrame(<AnyDay keepsTyped={keepsTyped} />))
  await userEvent.fill(counted, '500')
  await userEvent.click(page.getByRole('button', { name: 'Pichla din' }))
  await expect.element(counted).toHaveValue(left)
})
