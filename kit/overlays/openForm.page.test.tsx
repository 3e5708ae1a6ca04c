import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { Button } from '../buttons/Button.tsx'
import { Stepper } from '../buttons/Stepper.tsx'
import { DateField } from '../fields/DateField.tsx'
import { NumberField } from '../fields/NumberField.tsx'
import { TextField } from '../fields/TextField.tsx'
import { pickPhoto } from '../files/pickPhoto.ts'
import { showInFrame } from '../frame/showInFrame.tsx'
import { typeInto } from '../keyboard/focus.ts'
import { pressAt } from '../keyboard/testKeys.ts'
import { FormPage } from '../shapes/FormPage.tsx'
import { bound, usePageForm } from '../shapes/usePageForm.ts'
import { confirm } from './confirm.tsx'
import { doubted } from './doubted.tsx'
import { openForm } from './openForm.tsx'

let unmount: () => void

beforeEach(() => {
  unmount = showInFrame(<button type="button">Naya</button>)
})

afterEach(() => unmount())

function openSupplierForm(save: (values: { name: string; phone: string }) => Promise<string | undefined>) {
  return openForm({
    title: 'Supplier',
    values: { name: '', since: '2026-02-14', phone: '' },
    fields: ({ values, set }) => (
      <>
        <TextField label="Name" value={values.name} onChange={(name) => set({ name })} clearable />
        <DateField label="Since" value={values.since} onChange={(since) => set({ since })} clearable />
        <TextField label="Phone" value={values.phone} onChange={(phone) => set({ phone })} />
      </>
    ),
    save,
  })
}

test('a refused save keeps the dialog and the typed text, and saves run one at a time', async () => {
  const saved: string[] = []
  let answer = (_refusal?: string) => {}
  const done = openSupplierForm((values) => {
    saved.push(values.name)
    return new Promise((resolve) => {
      answer = resolve
    })
  })
  await userEvent.type(page.getByLabelText('Name'), 'Haji')
  const save = page.getByRole('button', { name: /^Sav/ })
  await userEvent.dblClick(save)
  expect(saved).toEqual(['Haji'])
  answer('Phone likhein')
  await expect.element(page.getByRole('alert')).toHaveTextContent('Phone likhein')
  await expect.element(page.getByLabelText('Name')).toHaveValue('Haji')

  await userEvent.type(page.getByLabelText('Phone'), '0300')
  await userEvent.click(save)
  answer()
  expect(await done).toMatchObject({ name: 'Haji', phone: '0300' })
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test('who goes back from a question is led to its field, and needs no reason', async () => {
  void openSupplierForm(async () => ((await confirm({ title: 'Ye naam pehle se hai' })) ? undefined : 'Phone likhein'))
  await userEvent.type(page.getByLabelText('Name'), 'Haji')
  await userEvent.click(page.getByRole('button', { name: /^Sav/ }))
  await expect.element(page.getByText('Ye naam pehle se hai')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByLabelText('Phone')).toHaveFocus()
  expect(page.getByRole('alert').elements()).toEqual([])
  await userEvent.click(page.getByRole('button', { name: 'Cancel' }))
})

test('Enter goes through the fields and saves after the last; what a scanner types lands field by field', async () => {
  let refusal: string | undefined = 'Phone ghalat hai'
  const done = openSupplierForm(async () => refusal)
  await expect.element(page.getByLabelText('Name')).toHaveFocus()
  await userEvent.keyboard('Haji{Enter}{Enter}0300{Enter}')
  await expect.element(page.getByRole('alert')).toHaveTextContent('Phone ghalat hai')
  await expect.element(page.getByLabelText('Phone')).toHaveFocus()
  refusal = undefined
  await userEvent.keyboard('{Shift>}{Enter}{Enter}{/Shift}')
  await expect.element(page.getByLabelText('Name')).toHaveFocus()
  await userEvent.keyboard('Saleem{Enter}{Enter}{Enter}')
  expect(await done).toEqual({ name: 'Saleem', since: '2026-02-14', phone: '0300' })
})

test.each([
  ['{Enter}{Enter}', 2],
  ['{Enter}5{Enter}', 5],
])('Enter passes the minus and plus of a quantity and saves: %s', async (keys, quantity) => {
  const done = openForm({
    title: 'Pizza',
    values: { note: '', quantity: 2 },
    fields: ({ values, set }) => (
      <>
        <TextField label="Note" value={values.note} onChange={(note) => set({ note })} />
        <Stepper label="Qty" min={1} value={values.quantity} onChange={(quantity) => set({ quantity })} />
      </>
    ),
    save: () => undefined,
  })
  await expect.element(page.getByLabelText('Note')).toHaveFocus()
  await userEvent.keyboard(keys)
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(await done).toEqual({ note: '', quantity })
})

test('a text of several lines lets Enter out once its last line is empty, and a refusal leads to the field it names', async () => {
  const saved: unknown[] = []
  const done = openForm({
    title: 'Dish',
    values: { name: '', price: '', note: '' },
    fields: (form) => (
      <>
        <TextField label="Naam" {...bound(form, 'name')} />
        <NumberField label="Sale price" {...bound(form, 'price')} />
        <TextField label="Note" lines={3} {...bound(form, 'note')} />
      </>
    ),
    save: (values) => {
      saved.push(values)
      return values.price ? undefined : 'Sale rate likhein'
    },
  })
  await expect.element(page.getByLabelText('Naam')).toHaveFocus()
  await userEvent.keyboard('Karahi{Enter}{Enter}{Enter}')
  await expect.element(page.getByLabelText('Sale price')).toHaveFocus()
  expect(saved).toEqual([{ name: 'Karahi', price: '', note: '' }])
  await userEvent.keyboard('900{Enter}Kam mirch{Enter}Bina pyaaz{Enter}{Enter}')
  expect(await done).toEqual({ name: 'Karahi', price: '900', note: 'Kam mirch\nBina pyaaz' })
})

test('what is typed after a wrong PIN takes its place', async () => {
  const done = openForm({
    title: 'Bill cancel',
    values: { pin: '' },
    fields: ({ values, set }) => <TextField label="PIN" hidden value={values.pin} onChange={(pin) => set({ pin })} />,
    save: ({ pin }) => (pin === '9999' ? undefined : 'PIN ghalat hai'),
  })
  await expect.element(page.getByLabelText('PIN')).toHaveFocus()
  await userEvent.keyboard('1234{Enter}')
  await expect.element(page.getByRole('alert')).toBeVisible()
  await userEvent.keyboard('9999{Enter}')
  expect(await done).toEqual({ pin: '9999' })
})

test.each(['{Enter}{Enter}', '{Control>}s{/Control}'])(
  'what is typed after a wrong amount takes its place: %s',
  async (save) => {
    const done = openForm({
      title: 'Payment di',
      values: { amount: '', note: '' },
      fields: (form) => (
        <>
          <NumberField label="Raqam" {...bound(form, 'amount')} />
          <TextField label="Note" {...bound(form, 'note')} />
        </>
      ),
      save: ({ amount }) => (Number(amount) > 3000 ? 'Raqam 3,000 se zyada hai' : undefined),
    })
    await expect.element(page.getByLabelText('Raqam')).toHaveFocus()
    await userEvent.keyboard(`30000${save}`)
    await expect.element(page.getByRole('alert')).toBeVisible()
    await expect.element(page.getByLabelText('Raqam')).toHaveFocus()
    await userEvent.keyboard(`3000${save}`)
    expect(await done).toMatchObject({ amount: '3000' })
  },
)

test('Escape asks before it drops what was typed', async () => {
  const done = openSupplierForm(async () => undefined)
  await userEvent.type(page.getByLabelText('Name'), 'Haji')
  await userEvent.keyboard('{Escape}')
  await userEvent.click(page.getByRole('button', { name: 'Wapas' }))
  await expect.element(page.getByLabelText('Name')).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await userEvent.click(page.getByRole('button', { name: 'Band karein' }).last())
  expect(await done).toBeUndefined()
})

test('who leaves a question and saves again at once is told why that is refused', async () => {
  const done = openForm({
    title: 'Ginti',
    values: { count: '' },
    fields: (form) => <NumberField label="Count" {...bound(form, 'count')} />,
    save: async ({ count }) => (count ? doubted({ title: 'Itna zyada?', text: '', yes: 'Haan' }) : 'Count likhein'),
  })
  await expect.element(page.getByLabelText('Count')).toHaveFocus()
  await userEvent.keyboard('900{Control>}s{/Control}')
  await expect.element(page.getByRole('button', { name: 'Haan' })).toBeVisible()
  ;(page.getByRole('button', { name: 'Cancel' }).last().element() as HTMLElement).click()
  const field = page.getByLabelText('Count').element() as HTMLInputElement
  // a timer may wait longer than the next key
  for (let turns = 0; turns < 20; turns++) await undefined
  typeInto(field, '')
  pressAt(0, 's', { ctrlKey: true })
  await expect.poll(() => document.querySelector('[role="alert"]')?.textContent).toBe('Count likhein')
  await page.getByRole('button', { name: 'Cancel' }).click()
  expect(await done).toBeUndefined()
})

test('Ctrl+S saves, but not a number that is too large', async () => {
  const done = openForm({
    title: 'Kharcha',
    values: { amount: '99999999999' },
    fields: ({ values, set }) => (
      <NumberField label="Amount" value={values.amount} onChange={(amount) => set({ amount })} />
    ),
    save: () => undefined,
  })
  await expect.element(page.getByLabelText('Amount')).toHaveFocus()
  await userEvent.keyboard('{Control>}s{/Control}')
  await expect.element(page.getByRole('alert')).toHaveTextContent('Ye number bohat bara hai')
  await userEvent.fill(page.getByLabelText('Amount'), '500')
  await userEvent.keyboard('{Control>}s{/Control}')
  expect(await done).toEqual({ amount: '500' })
})

test('a double click opens a form and leaves it open; a later click beside it closes it', async () => {
  const opener = page.getByRole('button', { name: 'Naya' })
  await expect.element(opener).toBeVisible()
  let closed = 0
  opener.element().addEventListener('click', () => openSupplierForm(async () => undefined).then(() => closed++))
  await userEvent.dblClick(opener, { position: { x: 3, y: 3 }, delay: 100 })
  expect(closed).toBe(0)
  await expect.element(page.getByLabelText('Name')).toHaveFocus()
  await userEvent.click(page.getByRole('dialog').element().parentElement!, { position: { x: 3, y: 3 } })
  await expect.poll(() => closed).toBe(1)
})

const PassportPhoto = ({ set }: { set: (change: { photo?: string }) => void }) => (
  <Button label="Photo" onPress={async () => set({ photo: (await pickPhoto({ side: 4, quality: 72 }))?.url })} />
)

function PassportPage({ onSave }: { onSave: (values: { photo?: string }) => void }) {
  const { values, set } = usePageForm((): { photo?: string } => ({}))
  return (
    <FormPage title="Passport" isChanged={false} saveLabel="Save" save={() => onSave(values) as undefined}>
      <PassportPhoto set={set} />
    </FormPage>
  )
}

const passportForms = {
  form: () =>
    openForm<{ photo?: string }>({ title: 'Passport', values: {}, fields: PassportPhoto, save: () => undefined }),
  page: () =>
    new Promise<{ photo?: string }>((saved) => {
      unmount()
      unmount = showInFrame(<PassportPage onSave={saved} />)
    }),
}

test.each(['form', 'page'] as const)(
  'a %s that is saved while its photo is still being read keeps it',
  async (kind) => {
    const picture = await createImageBitmap(new ImageData(4, 4))
    const read = Promise.withResolvers<ImageBitmap>()
    const reading = vi.spyOn(window, 'createImageBitmap').mockReturnValue(read.promise)
    const choosing = vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (
      this: HTMLInputElement,
    ) {
      Object.defineProperty(this, 'files', { value: [new File([], 'passport.jpg')] })
      this.dispatchEvent(new Event('change'))
    })
    const done = passportForms[kind]()
    await userEvent.click(page.getByRole('button', { name: 'Photo' }))
    await expect.poll(() => reading.mock.calls).toHaveLength(1)
    await userEvent.click(page.getByRole('button', { name: 'Save' }))
    read.resolve(picture)
    expect((await done)?.photo).toMatch(/^data:image.jpeg/)
    reading.mockRestore()
    choosing.mockRestore()
  },
)

test('a list is typed in with one key between its records', async () => {
  const stored: string[] = []
  const open = (): Promise<unknown> =>
    openForm({
      title: 'Naya customer',
      values: { name: '' },
      fields: (form) => <TextField label="Name" {...bound(form, 'name')} />,
      save: ({ name }) => void stored.push(name),
      next: open,
    })
  void open()
  for (const name of ['Ali', 'Bilal']) {
    await expect.element(page.getByLabelText('Name')).toHaveFocus()
    await expect.element(page.getByLabelText('Name')).toHaveValue('')
    await userEvent.keyboard(`${name}{Control>}{Enter}{/Control}`)
    await expect.poll(() => stored).toContain(name)
  }
  await userEvent.keyboard('{Escape}')
})
