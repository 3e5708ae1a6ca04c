import { afterEach, expect, test } from 'vitest'
import { NumberField } from '../fields/NumberField.tsx'
import { showInFrame } from '../frame/showInFrame.tsx'
import { openForm } from '../overlays/openForm.tsx'
import { typeInto } from './focus.ts'
import { useScans } from './useScans.ts'

let unmount = () => {}
afterEach(() => unmount())

/** By the scanner's clock, however busy this computer is. */
let time = 0
function press(key: string): void {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
  time += 5
  Object.defineProperty(event, 'timeStamp', { value: time })
  document.activeElement!.dispatchEvent(event)
}

/** All in one go, as no finger does. */
function scan(code: string): void {
  for (const character of code) {
    press(character)
    const field = document.activeElement as HTMLInputElement
    typeInto(field, field.value + character)
  }
  press('Enter')
}

function Counter({ take }: { take: (code: string) => boolean }) {
  useScans(take, { alsoCovered: true })
  return null
}

test('a code scanned while an amount is typed reaches the counter and leaves the amount', async () => {
  const taken: string[] = []
  unmount = showInFrame(<Counter take={(code) => code.startsWith('896') && taken.push(code) > 0} />)
  const saved = openForm({
    title: 'Cheeni',
    values: { rate: '145' },
    fields: ({ values, set }) => <NumberField label="Rate" value={values.rate} onChange={(rate) => set({ rate })} />,
    save: () => undefined,
  })
  const rate = () => document.activeElement as HTMLInputElement
  await expect.poll(() => rate().dataset.label).toBe('Rate')
  scan('8964000110003')
  expect(taken).toEqual(['8964000110003'])
  expect(rate().value).toBe('145')

  // what the counter does not know stays where it was typed
  typeInto(rate(), '')
  scan('250000')
  expect(await saved).toEqual({ rate: '250000' })
})
