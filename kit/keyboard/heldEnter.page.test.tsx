/*
 * Shows two buttons in a frame and holds Enter down, so that real repeated key events run through
 * the page's key handling.
 */
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { Button } from '../buttons/Button.tsx'
import { showInFrame } from '../frame/showInFrame.tsx'

let unmount = () => {}
afterEach(() => unmount())

test('Enter that is held down does not press the button that its first press has brought the focus to', async () => {
  const pressed: string[] = []
  const press = (name: string) => pressed.push(name)
  const next = page.getByRole('button', { name: 'Naya bill' })
  // `push` answers the new length, 1 here, so `&&` goes on to move the focus.
  const save = () => press('save') && (next.element() as HTMLElement).focus()
  unmount = showInFrame(
    <>
      <Button label="Save" autoFocus onPress={save} />
      <Button label="Naya bill" onPress={() => press('next')} />
    </>,
  )
  await expect.element(page.getByRole('button', { name: 'Save' })).toHaveFocus()
  await userEvent.keyboard('{Enter>5/}')
  await expect.element(next).toHaveFocus()
  expect(pressed).toEqual(['save'])
  await userEvent.keyboard('{Enter>3/}')
  // The focus stays on this button between the repeats, so all three go through.
  expect(pressed).toEqual(['save', 'next', 'next', 'next'])
})
