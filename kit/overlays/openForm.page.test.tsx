import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { AppFrame } from '../frame/AppFrame.tsx'
import { KitProvider } from '../theme/KitProvider.tsx'
import { openForm } from './openForm.tsx'

let root: Root

beforeEach(() => {
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(
    <KitProvider animations={false}>
      <AppFrame>
        <button type="button">Naya</button>
      </AppFrame>
    </KitProvider>,
  )
})

afterEach(() => root.unmount())

function openSupplierForm(save: (values: { name: string; phone: string }) => Promise<string | undefined>) {
  return openForm({
    title: 'Supplier',
    values: { name: '', phone: '' },
    fields: ({ values, set }) => (
      <>
        <input aria-label="Name" value={values.name} onChange={(event) => set({ name: event.target.value })} />
        <input aria-label="Phone" value={values.phone} onChange={(event) => set({ phone: event.target.value })} />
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
  expect(await done).toEqual({ name: 'Haji', phone: '0300' })
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})
