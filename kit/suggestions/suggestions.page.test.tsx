/*
 * Drives real fields in a browser page to see what the suggestion panel offers, what Enter and the
 * arrows do to the text, and what ends up in the stored preference. Before each test the kit gets
 * one account scope and one provider that knows a single customer; afterwards the page is
 * unmounted and open layers are cleared. Recent texts come about by typing and leaving fields, so
 * the order of steps within a test matters.
 */
import { useState } from 'react'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { NumberField } from '../fields/NumberField.tsx'
import { TextField, type TextFieldProps } from '../fields/TextField.tsx'
import { showInFrame } from '../frame/showInFrame.tsx'
import { configureKit, kitServices } from '../kitServices.ts'
import { layers } from '../overlays/layers.ts'
import { openForm } from '../overlays/openForm.tsx'
import { bound } from '../shapes/usePageForm.ts'

let unmount = () => {}

beforeEach(() => {
  configureKit({
    suggestionScope: () => 'shop-1.general',
    suggestions: [(kinds) => (kinds.has('party') ? [{ text: 'Haji Saleem', detail: '0300', tag: 'Customer' }] : [])],
  })
})

afterEach(() => {
  unmount()
  layers.set([])
})

/**
 * Keeps the value in state, since the field shows what it is handed and typing has to come back to
 * it.
 */
function Field(props: Partial<TextFieldProps> & { label: string }) {
  const [value, setValue] = useState('')
  const Member = props.keys === 'decimal' ? NumberField : TextField
  return <Member {...props} value={value} onChange={setValue} />
}

function Balance({ label }: { label: string }) {
  const [value, setValue] = useState('')
  return <NumberField label={label} allowNegative value={value} onChange={setValue} />
}

function openParty(title: string) {
  return openForm({
    title,
    values: { name: '' },
    fields: (form) => <TextField label="Naam" {...bound(form, 'name')} />,
    save: () => undefined,
  })
}

test('earlier texts belong to the field of their own form, and never lie over its buttons', async () => {
  unmount = showInFrame(<p>Dukaan</p>)
  const customer = openParty('Naya customer')
  await expect.element(page.getByLabelText('Naam')).toHaveFocus()
  // No row is highlighted yet, so Enter records 'Haji' as typed instead of picking Haji Saleem.
  await userEvent.keyboard('Haji{Enter}')
  await customer

  const again = openParty('Naya customer')
  const earlier = page.getByRole('listbox')
  // An empty field offers its recents as soon as it has the focus, so no key is pressed here.
  await expect.element(earlier).toHaveTextContent('Haji')
  const save = page.getByRole('button', { name: 'Save' }).element().getBoundingClientRect()
  const panel = earlier.element().getBoundingClientRect()
  const isAside = panel.left >= save.right || panel.right <= save.left
  expect(isAside || panel.bottom <= save.top || panel.top >= save.bottom).toBe(true)
  await userEvent.click(page.getByRole('button', { name: 'Save' }))
  // An open panel must not put its text into the field by itself: the name is still empty on
  // saving.
  expect(await again).toEqual({ name: '' })

  // The form's title is part of the key for recents, so the same label in another form starts with
  // an empty list.
  void openParty('Naya supplier')
  await expect.element(page.getByLabelText('Naam')).toHaveFocus()
  await expect.element(earlier).not.toBeInTheDocument()
})

test('a record is picked with the arrows, and only for the account that typed it is it remembered', async () => {
  unmount = showInFrame(<Field label="Customer naam" />)
  const field = page.getByLabelText('Customer naam')
  await userEvent.type(field, 'sal')
  await expect.element(page.getByRole('option')).toHaveTextContent('Haji SaleemCustomer • 0300')
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.element(field).toHaveValue('Haji Saleem')
  // Picking the row also recorded its text, which the emptied field now offers as a recent one.
  await userEvent.clear(field)
  await expect.element(page.getByText('PEHLE DHOONDA')).toBeVisible()

  // The scope is read anew at each access to the recents, so the change takes effect while the
  // field keeps its focus.
  configureKit({ suggestionScope: () => 'shop-2.general' })
  // A value that was just ranked is not ranked again, so a letter has to come and go before the
  // empty field asks anew.
  await userEvent.type(field, 'x')
  await userEvent.clear(field)
  await expect.element(page.getByRole('listbox')).not.toBeInTheDocument()
})

test('Enter takes the known party that is meant; a new one is a row of its own, and any other name stays as typed', async () => {
  unmount = showInFrame(
    <Field
      label="Customer naam"
      opensKhata
      offers={[{ text: 'Wali Traders', detail: '0300-1234567' }, 'Haji Saleem', 'Haji Anwar']}
    />,
  )
  const field = page.getByLabelText('Customer naam')
  const enter = async (typed: string) => {
    await userEvent.clear(field)
    await userEvent.type(field, typed)
    return field.element() as HTMLInputElement
  }
  expect((await enter('haji{Enter}')).value).toBe('Haji Saleem')
  expect((await enter('anw{Enter}')).value).toBe('Haji Anwar')
  // The first ArrowDown only confirms the party already highlighted; the second moves on to the
  // new name.
  expect((await enter('anw{ArrowDown}{Enter}')).value).toBe('Haji Anwar')
  expect((await enter('anw{ArrowDown}{ArrowDown}{Enter}')).value).toBe('anw')
  expect((await enter('0300 12{Enter}')).value).toBe('Wali Traders')
  // 'ali' stands inside 'Wali' but begins no word of it, so no row is highlighted and the text
  // stays.
  expect((await enter('ali{Enter}')).value).toBe('ali')
  expect((await enter('Nasreen{Enter}')).value).toBe('Nasreen')
  await enter('haji')
  await expect.element(page.getByRole('option').last()).toHaveTextContent('Naya: haji')
  // From the first row ArrowUp jumps to the last one, which holds the name as typed.
  await userEvent.keyboard('{ArrowUp}{Enter}')
  await expect.element(field).toHaveValue('haji')
  // On return, text that already stands in the field counts as ranked and opens no panel, so Enter
  // cannot turn 'haji' into Haji Saleem.
  field.element().blur()
  await userEvent.click(field)
  await userEvent.keyboard('{Enter}')
  await expect.element(field).toHaveValue('haji')
})

test('secrets and amounts are neither offered anything nor kept', async () => {
  unmount = showInFrame(
    <>
      <Field label="Password" hidden />
      <Field label="Owner PIN" />
      <Field label="Login code" />
      <Field label="Server address" />
      <Field label="Wi-Fi" isPrivate />
      <Field label="Raqam" keys="decimal" />
      <Balance label="Purana udhaar" />
      <Field label="End" />
    </>,
  )
  // Typing into the next field takes the focus from the one before, which is when a field's text
  // would be recorded. 'Wi-Fi' contains no secret word, so it depends on isPrivate.
  for (const label of ['Password', 'Owner PIN', 'Login code', 'Server address', 'Wi-Fi', 'Raqam', 'Purana udhaar']) {
    await userEvent.type(page.getByLabelText(label), '7391')
  }
  await userEvent.click(page.getByRole('button', { name: 'Dikhayein' }))
  // Whatever type the input has after that press, the word in its label still keeps it out.
  await userEvent.type(page.getByLabelText('Password'), '7391{Enter}')
  await userEvent.click(page.getByLabelText('End'))
  // The whole stored text is searched, whichever field or account it belongs to; String also copes
  // with a preference that was never set.
  expect(String(kitServices().preferences.get('sug_recent_v1'))).not.toContain('7391')
})
