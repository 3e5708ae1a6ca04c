import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { Page } from '../frame/Page.tsx'
import { showInFrame } from '../frame/showInFrame.tsx'
import { useIsPhone } from '../frame/widths.ts'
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
  await expect.element(page.getByText('Counter')).toBeVisible()
  warn('Doodh expire ho chuka hai')
  void openSheet({ title: 'Wasooli', content: () => <p>Raqam</p>, foot: () => <button type="button">Save</button> })
  const edge = (role: 'alert' | 'dialog', side: 'top' | 'bottom') =>
    page.getByRole(role).last().element().getBoundingClientRect()[side]
  await expect.element(page.getByRole('button', { name: 'Save' })).toBeVisible()
  await expect.poll(() => edge('alert', 'bottom') <= edge('dialog', 'top')).toBe(true)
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
