import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { CashClosing } from './CashClosing.tsx'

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
