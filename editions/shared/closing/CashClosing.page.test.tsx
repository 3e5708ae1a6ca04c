import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { CashClosing, todayStart } from './CashClosing.tsx'
import type { DrawerCount } from './drawerCount.ts'

function asks(): boolean {
  const event = new Event('beforeunload', { cancelable: true })
  window.dispatchEvent(event)
  return event.defaultPrevented
}

test('a half-counted drawer is asked about, one whose count was taken out again is not', async () => {
  onTestFinished(
    showInFrame(
      <CashClosing title="Closing" day={0} opening={500} netCash={0} isClosed={false} onClose={async () => true} />,
    ),
  )
  await expect.element(page.getByRole('button', { name: 'Din band karein' })).toBeVisible()
  const counted = page.getByLabelText('Galla gin kar likhein (asal cash)')
  await userEvent.type(counted, '5')
  expect(asks()).toBe(true)
  await userEvent.clear(counted)
  expect(asks()).toBe(false)
})

test('who closes the day again is told to count what he has taken out, and never leaves less than nothing', async () => {
  const stored = { counted: 6000, deposit: 5000, note: '', at: Date.now() }
  const drawer = { day: todayStart(), opening: 0, netCash: 8000, isClosed: true, takesCashOut: true, stored }
  const saved: number[] = []
  const onClose = async ({ counted, deposit }: DrawerCount) => saved.push(counted - deposit) > 0
  onTestFinished(showInFrame(<CashClosing title="Closing" {...drawer} onClose={onClose} />))
  await expect.element(page.getByText(/5,000 bhi ginti mein jorein/)).toBeVisible()
  const counted = page.getByLabelText('Galla gin kar likhein (asal cash)')
  for (const cash of ['3000', '8000']) {
    await userEvent.fill(counted, cash)
    await userEvent.click(page.getByRole('button', { name: 'Closing update karein' }))
  }
  expect(saved).toEqual([3000])
})

test('who took cash home at noon is told to add it to what he counts in the evening', async () => {
  const drawer = { day: todayStart(), opening: 0, netCash: 8878, isClosed: false, takesCashOut: true }
  onTestFinished(showInFrame(<CashClosing title="Closing" {...drawer} onClose={async () => true} />))
  const counted = page.getByLabelText('Galla gin kar likhein (asal cash)')
  await userEvent.fill(counted, '6870')
  await userEvent.fill(page.getByLabelText(/^Bank jama/), '2000')
  await expect.element(page.getByText(/2,000 ginti mein bhi jorein/)).toBeVisible()
  await userEvent.fill(counted, '8870')
  await expect.element(page.getByText(/6,870/)).toBeVisible()
  expect(page.getByText(/ginti mein bhi jorein/).elements()).toEqual([])
})

test('cash that came in before the clock was put back is in the count', async () => {
  const drawer = { day: todayStart(), opening: 0, netCash: 800, isClosed: false, lastMove: Date.now() + 7_200_000 }
  const counted: number[] = []
  const onClose = async (_: DrawerCount, at: number) => counted.push(at) > 0
  onTestFinished(showInFrame(<CashClosing title="Closing" {...drawer} onClose={onClose} />))
  await userEvent.fill(page.getByLabelText('Galla gin kar likhein (asal cash)'), '800')
  await userEvent.click(page.getByRole('button', { name: 'Din band karein' }))
  await expect.poll(() => counted).toEqual([drawer.lastMove])
})
