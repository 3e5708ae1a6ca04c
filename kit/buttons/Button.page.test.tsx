import { createRoot, type Root } from 'react-dom/client'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { refuseNoNumber } from '../fields/refuseNoNumber.ts'
import { notices } from '../overlays/notice.ts'
import { KitProvider } from '../theme/KitProvider.tsx'
import { Button } from './Button.tsx'
import { Stepper } from './Stepper.tsx'

let root: Root

afterEach(() => root.unmount())

function show(member: React.ReactNode) {
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<KitProvider kind="general">{member}</KitProvider>)
}

test('a second press waits until the first has done its work', async () => {
  let presses = 0
  let finish = () => {}
  show(
    <Button
      label="Confirm Sale"
      onPress={() => {
        presses++
        return new Promise<void>((resolve) => {
          finish = resolve
        })
      }}
    />,
  )
  const button = page.getByRole('button', { name: 'Confirm Sale' })
  await userEvent.dblClick(button)
  expect(presses).toBe(1)
  await expect.element(button).toHaveAttribute('aria-busy')
  await expect.element(button).toHaveFocus()
  finish()
  await expect.element(button).not.toHaveAttribute('aria-busy')
  await userEvent.click(button)
  expect(presses).toBe(2)
  finish()
})

test('a quantity is typed or stepped, and stays within its limits', async () => {
  const change = vi.fn()
  show(<Stepper label="Cheeni" value={2.5} min={1} max={20} onChange={change} />)
  await userEvent.click(page.getByRole('button', { name: 'Cheeni: +' }))
  expect(change.mock.calls).toEqual([[3.5]])
  // a thumb that goes on with Enter counts no more
  await userEvent.keyboard('{Enter}')
  await userEvent.click(page.getByLabelText('Cheeni', { exact: true }))
  await userEvent.keyboard('7.25{Enter}')
  await expect.poll(() => getSelection()?.toString()).toBe('2.5')
  expect(change).toHaveBeenLastCalledWith(7.25)
  await userEvent.keyboard('50{Tab}')
  expect(change).toHaveBeenLastCalledWith(20)
  // as Safari leaves the field when the press ends
  const field = page.getByLabelText('Cheeni', { exact: true }).element() as HTMLInputElement
  field.focus()
  field.setSelectionRange(0, 0)
  field.click()
  await expect.poll(() => getSelection()?.toString()).toBe('2.5')
  // the next press puts the cursor where it is wanted
  field.setSelectionRange(3, 3)
  field.click()
  await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)))
  expect(field.selectionStart).toBe(3)
  field.blur()
  // emptied, it keeps the old quantity
  change.mockClear()
  await userEvent.click(page.getByLabelText('Cheeni', { exact: true }))
  await userEvent.keyboard('{Delete}{Tab}')
  expect(change).not.toHaveBeenCalled()
})

test('of what is only sold whole no half is taken', async () => {
  const change = vi.fn()
  show(<Stepper whole label="Biryani" value={3} onChange={change} />)
  await userEvent.click(page.getByLabelText('Biryani', { exact: true }))
  await userEvent.keyboard('1.5{Tab}')
  expect(change).not.toHaveBeenCalledWith(1.5)
  expect(refuseNoNumber()).toBe('Poora number likhein')
})

test('while a quantity is no number, it stays as it was typed and nothing is sold', async () => {
  const deeds: string[] = []
  let pieces = 1
  show(
    <>
      <Stepper
        label="Cheeni"
        value={1}
        onChange={(value) => {
          pieces = value
        }}
      />
      <Button label="Wapas" onPress={() => deeds.push('back')} />
      <Button kind="primary" label="Sell" onPress={() => deeds.push(`sold ${pieces}`)} />
      <section>
        <Button kind="send" label="Statement" onPress={() => deeds.push('sent')} />
      </section>
    </>,
  )
  const quantity = page.getByLabelText('Cheeni', { exact: true })
  await userEvent.click(quantity)
  await userEvent.keyboard('10+1')
  const sell = page.getByRole('button', { name: 'Sell' })
  await userEvent.click(sell)
  await expect.element(quantity).toHaveFocus()
  await expect.element(quantity).toHaveDisplayValue('10+1')
  expect(notices.get().at(-1)?.text).toBe('Raqam sirf number mein likhein')
  await userEvent.click(page.getByRole('button', { name: 'Wapas' }))
  // hands out what stands in another card
  await userEvent.click(page.getByRole('button', { name: 'Statement' }))
  expect(deeds).toEqual(['back', 'sent'])
  await userEvent.click(quantity)
  await userEvent.keyboard('11')
  await userEvent.click(sell)
  expect(deeds).toEqual(['back', 'sent', 'sold 11'])
})
