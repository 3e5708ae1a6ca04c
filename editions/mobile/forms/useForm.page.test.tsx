/*
 * Mounts a small form in a real browser and checks that useForm and useSaving together keep a
 * price that is no number away from the store. The shortcut and the button share one save, so both
 * have to meet the same check before store is reached.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { Button } from '#kit/buttons/Button.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { useForm, useSaving } from './useForm.ts'

function Intake({ store }: { store: (price: string) => unknown }) {
  const { values, bind } = useForm(() => ({ price: '' }))
  const [, run] = useSaving()
  const save = () => run(async () => store(values.price))
  useShortcuts(formShortcuts, { 'form.save': save })
  return (
    <>
      <NumberField label="Khareed qeemat" {...bind('price')} />
      <Button label="Save + agla" onPress={save} />
    </>
  )
}

test('a phone is not bought at a price that is no number, by whatever way it is saved', async () => {
  const store = vi.fn()
  onTestFinished(showInFrame(<Intake store={store} />))
  const price = page.getByLabelText('Khareed qeemat')
  await userEvent.fill(price, '85k')
  await userEvent.keyboard('{Control>}s{/Control}')
  await userEvent.click(page.getByRole('button', { name: 'Save + agla' }))
  expect(store).not.toHaveBeenCalled()
  await userEvent.fill(price, '85000')
  await userEvent.keyboard('{Control>}s{/Control}')
  // The save runs on after the key press, so its call is polled for. The exact list also shows
  // that the two tries with "85k" left nothing behind: there is one call, and it gets the typed
  // text "85000".
  await expect.poll(() => store.mock.calls).toEqual([['85000']])
})
