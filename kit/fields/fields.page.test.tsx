import { useState } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { formatDate } from '#core/formats/dates.ts'
import type { BusinessType } from '#core/kinds.ts'
import { typedNumber } from '../formats/typedNumber.ts'
import { KitProvider } from '../theme/KitProvider.tsx'
import { BalanceField } from './BalanceField.tsx'
import { DateField } from './DateField.tsx'
import { Dropdown } from './Dropdown.tsx'
import { NumberField } from './NumberField.tsx'
import { PhotoField } from './PhotoField.tsx'
import { TextField } from './TextField.tsx'

let root: Root

afterEach(() => root.unmount())

type Draw<Value> = (value: Value, onChange: (value: Value) => void) => React.ReactNode

/** Keeps the value of a field as a screen does. */
function Keeper<Value>({ kept, draw }: { kept: { value: Value }; draw: Draw<Value> }) {
  const [value, setValue] = useState(kept.value)
  return draw(value, (next) => {
    kept.value = next
    setValue(next)
  })
}

/** Draws a field and returns where its value can be read. */
function show<Value>(value: Value, draw: Draw<Value>, kind: BusinessType = 'general') {
  const kept = { value }
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(
    <KitProvider kind={kind}>
      <Keeper kept={kept} draw={draw} />
    </KitProvider>,
  )
  return kept
}

async function pickDay(label: string, day: string) {
  await userEvent.click(page.getByLabelText(label, { exact: true }))
  await userEvent.click(page.getByRole('button', { name: day, exact: true }))
}

test('a picked day keeps the time of day, travel bills get nine o’clock, and hardware shops noon or now', async () => {
  const old = new Date(2024, 4, 3, 14, 25).getTime()
  const field = (value: number, onChange: (value: number) => void) => (
    <DateField label="Tareekh" value={value} onChange={onChange} />
  )
  const kept = show(old, field)
  await pickDay('Tareekh', '9 May 2024')
  await expect.poll(() => kept.value).toBe(new Date(2024, 4, 9, 14, 25).getTime())
  await expect.element(page.getByLabelText('Tareekh', { exact: true })).toHaveFocus()

  for (const [kind, hour] of [
    ['airvane', 9],
    ['hardware', 12],
  ] as const) {
    root.unmount()
    const fixed = show(old, field, kind)
    await pickDay('Tareekh', '9 May 2024')
    await expect.poll(() => fixed.value).toBe(new Date(2024, 4, 9, hour).getTime())
  }

  root.unmount()
  const opened = Date.now()
  const today = show(0, field, 'hardware')
  await pickDay('Tareekh', formatDate(opened, 'd MMMM yyyy'))
  await expect.poll(() => today.value).toBeGreaterThanOrEqual(opened)
  expect(today.value).toBeLessThanOrEqual(Date.now())

  root.unmount()
  const same = show(old, field, 'hardware')
  await pickDay('Tareekh', '3 May 2024')
  await expect.element(page.getByLabelText('Tareekh', { exact: true })).toHaveFocus()
  expect(same.value).toBe(old)
})

test('a date kept as text stays text', async () => {
  const kept = show('2026-03-05', (value, onChange) => (
    <DateField label="Expiry" clearable value={value} onChange={onChange} />
  ))
  await pickDay('Expiry', '31 March 2026')
  await expect.poll(() => kept.value).toBe('2026-03-31')
  await userEvent.click(page.getByRole('button', { name: 'Saaf karein' }))
  expect(kept.value).toBe('')
})

test('in a low window the whole month can be seen', async () => {
  await page.viewport(911, 420)
  show('2026-03-05', (value, onChange) => (
    <div style={{ position: 'fixed', top: 180 }}>
      <DateField label="Expiry" value={value} onChange={onChange} />
    </div>
  ))
  await userEvent.click(page.getByLabelText('Expiry'))
  const lastDay = page.getByRole('button', { name: '31 March 2026' })
  await expect.poll(() => lastDay.element().getBoundingClientRect().bottom).toBeLessThan(420)
  await page.viewport(1366, 800)
})

test('what is no number stays in its field, marked at once', async () => {
  const kept = show('', (value, onChange) => <NumberField label="Raqam" value={value} onChange={onChange} />)
  const field = page.getByLabelText('Raqam')
  await userEvent.type(field, 'Rs. 1,500')
  expect(kept.value).toBe('1500')
  await userEvent.clear(field)
  await userEvent.type(field, '10+1')
  expect(kept.value).toBe('10+1')
  await expect.element(page.getByText('Raqam sirf number mein likhein')).toBeVisible()
  await expect.element(field).toHaveAttribute('aria-invalid')
  await userEvent.fill(field, '-1790')
  await expect.element(page.getByText('Raqam minus ke baghair likhein')).toBeVisible()
  expect(typedNumber(kept.value)).toBeUndefined()
})

test.each([
  ['Disc %', '5%', 5],
  ['Discount', '5%', undefined],
  ['Qty (Kg)', '2.5 kg', 2.5],
  ['Qty (Kg)', '500 g', undefined],
])('in "%s" stands "%s": a number may have the unit of its field, and no other', async (label, typed, number) => {
  const kept = show('', (value, onChange) => <NumberField label={label} value={value} onChange={onChange} />)
  await userEvent.type(page.getByLabelText(label), typed)
  expect(typedNumber(kept.value)).toBe(number)
})

test('a press into a number selects it, and the next one puts the cursor into it', async () => {
  const kept = show('10', (value, onChange) => <NumberField label="Dabbe" value={value} onChange={onChange} />)
  const field = page.getByLabelText('Dabbe')
  await userEvent.click(field)
  await expect.poll(() => getSelection()?.toString()).toBe('10')
  await userEvent.keyboard('25')
  expect(kept.value).toBe('25')
  await userEvent.click(field)
  await userEvent.keyboard('{End}0')
  expect(kept.value).toBe('250')
})

test('a press on the label of a number selects it in Safari, too, which focuses the field after its click', async () => {
  show('10', (value, onChange) => <NumberField label="Dabbe" value={value} onChange={onChange} />)
  const field = (await page.getByLabelText('Dabbe').findElement()) as HTMLInputElement
  field.click()
  field.focus()
  await expect.poll(() => getSelection()?.toString()).toBe('10')
  await userEvent.click(field)
  await userEvent.keyboard('5')
  expect(field.value).toHaveLength(3)
})

test('a phone number from an Urdu keyboard is the same number, and a password stays as it is typed', async () => {
  const phone = show('', (value, onChange) => <TextField label="Phone" keys="tel" value={value} onChange={onChange} />)
  await userEvent.fill(page.getByLabelText('Phone'), '۰۳۰۰-٠٠٠١٢٣٤')
  expect(phone.value).toBe('0300-0001234')
  root.unmount()
  const secret = show('', (value, onChange) => <TextField label="Password" hidden value={value} onChange={onChange} />)
  await userEvent.fill(page.getByLabelText('Password'), '۱۲۳۴')
  expect(secret.value).toBe('۱۲۳۴')
})

test('letters and digits that are typed into the middle of a text stay together', async () => {
  const typed = show('LE-1234', (value, onChange) => (
    <TextField label="Gari" keys="text" capitals value={value} onChange={onChange} />
  ))
  await userEvent.click(page.getByLabelText('Gari'))
  await userEvent.keyboard('{Home}{ArrowRight}{ArrowRight}ab۵۶')
  expect(typed.value).toBe('LEAB56-1234')
})

test.each([
  ['75,5', '75.5'],
  ['1 1/2', '1.5'],
])('"%s" is shown as it was read when the field is left: %s', async (typed, read) => {
  const kept = show('', (value, onChange) => <NumberField label="SAR Rate" value={value} onChange={onChange} />)
  await userEvent.type(page.getByLabelText('SAR Rate'), typed)
  await userEvent.tab()
  await expect.poll(() => kept.value).toBe(read)
})

test('an opening balance is owed or an advance, chosen before or after its sum, or typed with a minus', async () => {
  const kept = show('', (value, onChange) => (
    <BalanceField label="Balance" owed="Lena hai" value={value} onChange={onChange} />
  ))
  const sum = page.getByLabelText('Balance')
  await userEvent.click(page.getByRole('button', { name: 'Advance hai' }))
  await userEvent.type(sum, '2000')
  expect(kept.value).toBe('-2000')
  await userEvent.click(page.getByRole('button', { name: 'Lena hai' }))
  expect(kept.value).toBe('2000')
  await userEvent.clear(sum)
  await userEvent.type(sum, '-500')
  expect(kept.value).toBe('-500')
  await expect.element(sum).toHaveDisplayValue('500')
})

test('a value that is not among the choices shows the first without choosing it', async () => {
  const choices = ['Pcs', 'kg'].map((label) => ({ value: label, label }))
  const kept = show('Bori', (value, onChange) => (
    <Dropdown label="Unit" choices={choices} value={value} onChange={onChange} />
  ))
  await expect.element(page.getByLabelText('Unit')).toHaveDisplayValue('Pcs')
  expect(kept.value).toBe('Bori')
  await userEvent.selectOptions(page.getByLabelText('Unit'), 'kg')
  expect(kept.value).toBe('kg')
})

test('a password is hidden until asked for, and marked as private either way', async () => {
  show('geheim', (value, onChange) => <TextField label="Password" hidden value={value} onChange={onChange} />)
  const field = page.getByLabelText('Password', { exact: true })
  await expect.element(field).toHaveAttribute('type', 'password')
  await userEvent.click(page.getByRole('button', { name: 'Dikhayein' }))
  await expect.element(field).toHaveAttribute('type', 'text')
  await expect.element(field).toHaveAttribute('data-private')
})

test('of two photos that are read at the same time, both are kept', async () => {
  const answers: ((photo: string) => void)[] = []
  const pick = () => new Promise<string>((answer) => answers.push(answer))
  const slots = ['Mobile', 'CNIC']
  const photos = show<Record<string, string>>({}, (value, onChange) =>
    slots.map((slot) => (
      <PhotoField
        key={slot}
        label={slot}
        value={value[slot] ?? ''}
        pick={pick}
        onChange={(photo) => onChange({ ...value, [slot]: photo })}
      />
    )),
  )
  for (const name of slots) await userEvent.click(page.getByRole('button', { name }))
  for (const [at, answer] of answers.entries()) {
    answer('data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==')
    await expect.poll(() => document.images.length).toBe(at + 1)
  }
  expect(Object.keys(photos.value)).toEqual(slots)
})
