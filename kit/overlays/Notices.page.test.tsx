import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { Button } from '../buttons/Button.tsx'
import { showFeedbackAnimation, shownCard } from '../feedback/showFeedbackAnimation.ts'
import { Page } from '../frame/Page.tsx'
import { showInFrame } from '../frame/showInFrame.tsx'
import { useIsPhone } from '../frame/widths.ts'
import { BottomBar } from '../menus/BottomBar.tsx'
import { sharedValue, useShared } from '../sharedValue.ts'
import { layers } from './layers.ts'
import { dismissNotice, notice, notices, warn } from './notice.ts'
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
  // one that does not go by itself before a slow browser has clicked it
  notices.set([{ key: 0, text: 'Doodh expire ho chuka hai', kind: 'warning' }])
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

const payment = { kind: 'udhaarReturned', title: 'Udhaar wapas mila!', detail: 'Rs 500' } as const

test('a payment is told once, whichever of its messages comes first, and beside the question about its receipt', async () => {
  onTestFinished(showInFrame(<Page title="Khata">Akram</Page>))
  onTestFinished(() => shownCard.set(undefined))
  onTestFinished(() => layers.set([]))
  notice('Payment received: Rs 500')
  showFeedbackAnimation(payment)
  notice('Payment save ho gayi')
  void openSheet({ title: 'Receipt dein?', content: (close) => <Button label="Rehne dein" onPress={() => close()} /> })
  await expect.element(page.getByText('Rs 500')).toBeVisible()
  expect(page.getByText(/^Payment/).elements()).toEqual([])
  await page.getByRole('button', { name: 'Rehne dein' }).click()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test('a card takes no press from what lies under it, and goes with it', async () => {
  onTestFinished(showInFrame(<Button label="Naya bill" />))
  onTestFinished(() => shownCard.set(undefined))
  // one of its own: that of an earlier test would end this one, too
  shownCard.set({ ...payment })
  await expect.element(page.getByText('Udhaar wapas mila!')).toBeVisible()
  const button = page.getByRole('button', { name: 'Naya bill' }).element()
  const { left, top, width, height } = button.getBoundingClientRect()
  const pressed = document.elementFromPoint(left + width / 2, top + height / 2)!
  expect(button.contains(pressed)).toBe(true)
  // it hears presses from a moment after it is seen
  const afterPress = () => {
    pressed.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
    return page.getByText('Udhaar wapas mila!').elements()
  }
  await expect.poll(afterPress).toEqual([])
})

test('the next step is a press on the message away', async () => {
  onTestFinished(showInFrame(<Page title="Bill">Maal</Page>))
  const deeds: string[] = []
  const print = { label: 'Print', icon: 'printer', run: () => deeds.push('printed') } as const
  const send = { label: 'Bhejein', icon: 'whatsapp', run: () => deeds.push('sent') } as const
  showFeedbackAnimation({ ...payment, next: [print, send] })
  await page.getByRole('button', { name: 'Bhejein' }).click()
  await expect.element(page.getByText('Rs 500')).not.toBeInTheDocument()
  expect(deeds).toEqual(['sent'])
})

test('what somebody has to act on stays until the next key', async () => {
  onTestFinished(showInFrame(<input aria-label="Item" />))
  showFeedbackAnimation({ kind: 'stockOut', title: 'Stock khatam' })
  await new Promise((done) => setTimeout(done, 2200))
  await expect.element(page.getByText('Stock khatam')).toBeVisible()
  // the next item is told beside it
  notice('Added Aata to Cart!')
  await expect.element(page.getByText('Added Aata to Cart!')).toBeVisible()
  await page.getByLabelText('Item').fill('')
  await userEvent.keyboard('a')
  await expect.element(page.getByText('Stock khatam')).not.toBeInTheDocument()
})
