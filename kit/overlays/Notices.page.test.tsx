import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { Page } from '../frame/Page.tsx'
import { showInFrame } from '../frame/showInFrame.tsx'
import { useIsPhone } from '../frame/widths.ts'
import { BottomBar } from '../menus/BottomBar.tsx'
import { sharedValue, useShared } from '../sharedValue.ts'
import { layers } from './layers.ts'
import { dismissNotice, notices, warn } from './notice.ts'
import { openSheet } from './openSheet.tsx'

function BesideMenu() {
  return (
    <div style={{ display: 'grid', height: '100%', marginLeft: useIsPhone() ? 0 : 300 }}>
      <Page title="Counter">Bill</Page>
    </div>
  )
}

test('on a phone a notice stands over an open sheet, not on its buttons', async () => {
  await page.viewport(390, 844)
  onTestFinished(showInFrame(<Page title="Counter">Bill</Page>))
  onTestFinished(() => notices.get().forEach(dismissNotice))
  onTestFinished(() => layers.set([]))
  await expect.element(page.getByText('Counter')).toBeVisible()
  warn('Doodh expire ho chuka hai')
  void openSheet({ title: 'Wasooli', content: () => <p>Raqam</p>, foot: () => <button type="button">Save</button> })
  const edge = (role: 'alert' | 'dialog', side: 'top' | 'bottom') =>
    page.getByRole(role).last().element().getBoundingClientRect()[side]
  await expect.element(page.getByRole('button', { name: 'Save' })).toBeVisible()
  await expect.poll(() => edge('alert', 'bottom') <= edge('dialog', 'top')).toBe(true)
})

test('a notice that is clicked away leaves the cursor where somebody types', async () => {
  onTestFinished(showInFrame(<input aria-label="Raqam" />))
  onTestFinished(() => notices.get().forEach(dismissNotice))
  await page.getByLabelText('Raqam').fill('12')
  warn('Doodh expire ho chuka hai')
  await page.getByRole('alert').click()
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
  await expect.element(page.getByLabelText('Raqam')).toHaveFocus()
})

const shopIsOpen = sharedValue(false)

const Shop = () =>
  useShared(shopIsOpen) && (
    <>
      <Page title="Dashboard">Sale</Page>
      <BottomBar commands={[]} main={{ id: 'new', icon: 'add', label: 'Naya bill', open: () => {} }} />
    </>
  )

test('a notice from before the home was there does not cover the raised button of its bar', async () => {
  await page.viewport(390, 844)
  onTestFinished(showInFrame(<Shop />))
  onTestFinished(() => notices.get().forEach(dismissNotice))
  warn('3 tickets overdue')
  await expect.element(page.getByRole('alert')).toBeVisible()
  shopIsOpen.set(true)
  const button = page.getByRole('button', { name: 'Naya bill' })
  await expect.element(button).toBeVisible()
  const raised = () => button.element().firstElementChild!.getBoundingClientRect().top
  const foot = () => page.getByRole('alert').element().closest('button')!.getBoundingClientRect().bottom
  await expect.poll(() => raised() - foot()).toBeGreaterThanOrEqual(0)
})

test('a notice has the whole width when the side menu goes while it is shown', async () => {
  await page.viewport(1366, 800)
  onTestFinished(showInFrame(<BesideMenu />))
  onTestFinished(() => notices.get().forEach(dismissNotice))
  await expect.element(page.getByText('Counter')).toBeVisible()
  warn('Doodh expire ho chuka hai')
  const left = () => page.getByRole('alert').element().closest('[aria-live]')!.getBoundingClientRect().left
  await expect.poll(left).toBeGreaterThan(300)
  await page.viewport(390, 844)
  await expect.poll(left).toBeLessThan(20)
})
