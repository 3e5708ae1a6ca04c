import { useState } from 'react'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { Button } from '../buttons/Button.tsx'
import { NumberField } from '../fields/NumberField.tsx'
import { SearchField } from '../fields/SearchField.tsx'
import { showInFrame } from '../frame/showInFrame.tsx'
import { layers } from '../overlays/layers.ts'
import { openForm } from '../overlays/openForm.tsx'
import { pickParty } from '../pickers/pickParty.tsx'
import { typeInto } from './focus.ts'
import { pressAt } from './testKeys.ts'

let time = 0
function enterAfter(pause: number): boolean {
  time += pause
  return pressAt(time, 'Enter')
}

let unmount = () => {}
afterEach(() => {
  unmount()
  layers.set([])
})

test('Enter that is held down does not press the button that its first press has brought the focus to', async () => {
  const pressed: string[] = []
  const press = (name: string) => pressed.push(name)
  const next = page.getByRole('button', { name: 'Naya bill' })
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
  expect(pressed).toEqual(['save', 'next', 'next', 'next'])
})

function Bills({ paid }: { paid: string[] }) {
  const [text, setText] = useState('12')
  const openBill = () =>
    openForm({
      title: 'Bill 12',
      values: { cash: '1400' },
      fields: ({ values, set }) => <NumberField label="Cash" value={values.cash} onChange={(cash) => set({ cash })} />,
      save: ({ cash }) => `${paid.push(cash)} paid`,
    })
  return <SearchField label="Bill" autoFocus value={text} onChange={setText} onSubmit={openBill} />
}

test.each([
  { pauses: [5], pays: [] },
  { pauses: [200, 150], pays: [] },
  { pauses: [500], pays: ['1400'] },
])('Enters $pauses ms after the one that found a bill pay $pays', async ({ pauses, pays }) => {
  const paid: string[] = []
  unmount = showInFrame(<Bills paid={paid} />)
  await expect.element(page.getByRole('textbox', { name: 'Bill' })).toHaveFocus()
  enterAfter(1000)
  await expect.element(page.getByLabelText('Cash')).toHaveFocus()
  for (const pause of pauses) enterAfter(pause)
  await expect.poll(() => paid).toEqual(pays)
})

test('who has picked a customer goes on as quickly as he likes', async () => {
  const pressed: string[] = []
  const choose = async () => {
    pressed.push('customer')
    await pickParty({ title: 'Customer', hint: 'Naam', parties: [{ id: 'a', name: 'Ali' }] })
  }
  unmount = showInFrame(<Button label="Customer" autoFocus onPress={choose} />)
  const button = page.getByRole('button', { name: 'Customer' })
  await expect.element(button).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByPlaceholder('Naam')).toHaveFocus()
  typeInto(document.activeElement as HTMLInputElement, 'ali')
  enterAfter(1000)
  await expect.element(button).toHaveFocus()
  expect(enterAfter(150)).toBe(true)
})
