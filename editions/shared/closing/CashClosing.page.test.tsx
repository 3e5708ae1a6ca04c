import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { dayKey } from '#core/formats/dates.ts'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { CashClosing, todayStart, useClosingDay } from './CashClosing.tsx'
import type { DrawerCount } from './drawerCount.ts'

function asks(): boolean {
  const event = new Event('beforeunload', { cancelable: true })
  window.dispatchEvent(event)
  return event.defaultPrevented
}

test('a half-counted drawer is asked about, one whose count was taken out again is not', async () => {
  onTestFinished(
    showInFrame(
      <CashClosing
        title="Closing"
        day={0}
        opening={500}
        netCash={0}
        since={0}
        isClosed={false}
        onClose={async () => true}
      />,
    ),
  )
  await expect.element(page.getByRole('button', { name: 'Din band karein' })).toBeVisible()
  const counted = page.getByLabelText('Galla gin kar likhein (asal cash)')
  await userEvent.type(counted, '5')
  expect(asks()).toBe(true)
  await userEvent.clear(counted)
  expect(asks()).toBe(false)
})

test('who closes the day again counts what is there: what he took out at noon is added, and never leaves less than nothing', async () => {
  const stored = { counted: 6000, deposit: 5000, note: '', at: Date.now() }
  const drawer = { day: todayStart(), opening: 0, netCash: 8000, since: 0, isClosed: true, takesCashOut: true, stored }
  const saved: number[][] = []
  const onClose = async ({ counted, deposit }: DrawerCount) => saved.push([counted, deposit]) > 0
  onTestFinished(showInFrame(<CashClosing title="Closing" {...drawer} onClose={onClose} />))
  const counted = page.getByLabelText('Galla gin kar likhein (asal cash)')
  const save = page.getByRole('button', { name: 'Closing update karein' })
  await expect.element(counted).toHaveValue('1000')
  await userEvent.click(save)
  await userEvent.fill(counted, '3000')
  await expect.element(page.getByText('Hisaab barabar hai')).toBeVisible()
  await userEvent.click(save)
  await userEvent.fill(page.getByLabelText(/^Bank jama/), '4000')
  await userEvent.click(save)
  await userEvent.fill(page.getByLabelText(/^Bank jama/), '2000')
  await userEvent.click(save)
  expect(saved).toEqual([
    [6000, 5000],
    [8000, 5000],
    [8000, 7000],
  ])
})

test('what was taken home before the count is added to it', async () => {
  const drawer = { day: todayStart(), opening: 0, netCash: 8878, since: 0, isClosed: false, takesCashOut: true }
  onTestFinished(showInFrame(<CashClosing title="Closing" {...drawer} onClose={async () => true} />))
  const counted = page.getByLabelText('Galla gin kar likhein (asal cash)')
  await userEvent.fill(counted, '6870')
  await userEvent.fill(page.getByLabelText(/^Bank jama/), '2000')
  await expect.element(page.getByText('Galle mein Rs 8 KAM hain')).toBeVisible()
  await expect.element(page.getByText('Rs 6,870')).toBeVisible()
  await userEvent.fill(counted, '8870')
  await expect.element(page.getByText('Rs 6,870')).toBeVisible()
})

test('at the first closing what is too much lay there in the morning, until another opening is typed', async () => {
  const drawer = { day: todayStart(), opening: 0, netCash: 700, since: 0, isClosed: false, isFirst: true, rows: [] }
  const saved: number[][] = []
  const onClose = async ({ opening, difference }: DrawerCount) => saved.push([opening, difference]) > 0
  onTestFinished(showInFrame(<CashClosing title="Closing" {...drawer} onClose={onClose} />))
  const close = () => userEvent.click(page.getByRole('button', { name: 'Din band karein' }))
  await userEvent.fill(page.getByLabelText('Galla gin kar likhein (asal cash)'), '5700')
  await expect.element(page.getByText('Hisaab barabar hai')).toBeVisible()
  await close()
  await userEvent.fill(page.getByLabelText('Galla gin kar likhein (asal cash)'), '5700')
  await userEvent.fill(page.getByLabelText(/^Subah galle mein/), '0')
  await expect.element(page.getByText('Galle mein Rs 5,000 ZYADA hain')).toBeVisible()
  await close()
  await expect
    .poll(() => saved)
    .toEqual([
      [5000, 0],
      [0, 5000],
    ])
})

test('the cash of this morning is left out of yesterday’s count', async () => {
  const drawer = { day: todayStart() - 43_200_000, opening: 0, netCash: 5000, since: 850, isClosed: false }
  const saved: number[] = []
  const onClose = async ({ counted }: DrawerCount) => saved.push(counted) > 0
  onTestFinished(showInFrame(<CashClosing title="Closing" {...drawer} onClose={onClose} />))
  await userEvent.fill(page.getByLabelText('Galla gin kar likhein (asal cash)'), '5850')
  await expect.element(page.getByText('Hisaab barabar hai')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Din band karein' }))
  await expect.poll(() => saved).toEqual([5000])
})

test('cash that came in before the clock was put back is in the count', async () => {
  const drawer = {
    day: todayStart(),
    opening: 0,
    netCash: 800,
    since: 0,
    isClosed: false,
    lastMove: Date.now() + 7_200_000,
  }
  const counted: number[] = []
  const onClose = async (_: DrawerCount, at: number) => counted.push(at) > 0
  onTestFinished(showInFrame(<CashClosing title="Closing" {...drawer} onClose={onClose} />))
  await userEvent.fill(page.getByLabelText('Galla gin kar likhein (asal cash)'), '800')
  await userEvent.click(page.getByRole('button', { name: 'Din band karein' }))
  await expect.poll(() => counted).toEqual([drawer.lastMove])
})

function OneDay({ isOverdue }: { isOverdue: boolean }) {
  const [day, onDay] = useClosingDay(() => isOverdue)
  const drawer = { opening: 0, netCash: 0, since: 0, isClosed: false }
  return <CashClosing title={dayKey(day)} {...drawer} day={day} onDay={onDay} onClose={async () => true} />
}

test.each([
  ['at night it is the day that has ended', 0, true, '2026-03-10'],
  ['unless nothing is left to count of it', 0, false, '2026-03-11'],
  ['in the morning it is today', 9, true, '2026-03-11'],
])('the day that is closed: %s', async (_, hour, isOverdue, expected) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 11, hour, 40) })
  onTestFinished(() => void vi.useRealTimers())
  onTestFinished(showInFrame(<OneDay isOverdue={isOverdue} />))
  await expect.element(page.getByRole('heading', { name: expected })).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Pichla din' }))
  await userEvent.click(page.getByRole('button', { name: 'Agla din' }))
  await expect.element(page.getByRole('heading', { name: expected })).toBeVisible()
  if (expected === '2026-03-11') return
  await userEvent.click(page.getByRole('button', { name: 'Agla din' }))
  await expect.element(page.getByRole('heading', { name: '2026-03-11' })).toBeVisible()
})
