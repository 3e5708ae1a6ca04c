/*
 * Plays a barcode scanner against real fields and checks which characters stay, which codes reach
 * the screen and whether the end key still acts. `press` moves the shared clock `time` and sends a
 * key with that stamp; `enter` strings such keys together and writes each character that was not
 * swallowed into the focused field. The clock runs on from test to test, because useScans keeps
 * its burst and last typing time at module level and compares them with the next key. Most tests
 * wait for the focus before they type, since the keys go to whatever field has it.
 */
import { useLayoutEffect, useRef, useState } from 'react'
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { NumberField } from '../fields/NumberField.tsx'
import { SearchField } from '../fields/SearchField.tsx'
import { TextField } from '../fields/TextField.tsx'
import { showInFrame } from '../frame/showInFrame.tsx'
import { layers } from '../overlays/layers.ts'
import { notices } from '../overlays/notice.ts'
import { openForm } from '../overlays/openForm.tsx'
import { pickParty } from '../pickers/pickParty.tsx'
import { typeInto } from './focus.ts'
import { pressAt } from './testKeys.ts'
import { useBarcodeField } from './useBarcodeField.ts'
import { useScans } from './useScans.ts'

let unmount = () => {}
afterEach(() => {
  unmount()
  // A form or picker that a test leaves open must not cover the next one.
  layers.set([])
})

/** The scanner's clock. */
let time = 0
/**
 * True when the key may do its work, false when a scan has swallowed it.
 */
function press(key: string, pause: number, held?: KeyboardEventInit): boolean {
  time += pause
  return pressAt(time, key, held)
}

const focused = () => document.activeElement as HTMLInputElement

/** Types a text with so many milliseconds between its keys, and then the key that ends it. */
function enter(text: string, { pause = 5, end = 'Enter', after = 1000 } = {}): void {
  // By default the first key comes 1005 ms after the last: past LONGEST_PAUSE, so a new burst, and
  // past NEW_TEXT, so a new text. With `after: 0` the open burst goes on.
  time += after
  // A dispatched key event inserts no text, so it is written by hand. The field is looked up for
  // each key, as the focus may move.
  for (const character of text) if (press(character, pause)) typeInto(focused(), focused().value + character)
  if (end) press(end, pause)
}

/**
 * Thirteen digits: at 5 ms each, the eighth comes after 35 ms, well under the 7 * 60 = 420
 * allowed, and makes it a barcode.
 */
const known = '8964000110003'
/** printed by the shop itself */
const ownCode = '1203'

/**
 * Takes the two codes it knows, also under a dialog. `push` returns the new length, so a known
 * code gives true, and an unknown one gives false without being recorded.
 */
function Counter({ taken }: { taken: string[] }) {
  const [query, setQuery] = useState('')
  const searchField = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  useScans((code) => [known, ownCode].includes(code) && taken.push(code) > 0, { alsoCovered: true, searchField })
  return <TextField ref={searchField} label="Item" autoFocus value={query} onChange={setQuery} onSubmit={() => {}} />
}

/** A form with a rate of 145 over the counter, where a code may have begun. */
async function openRateForm(begun = '') {
  const taken: string[] = []
  const saved: string[] = []
  unmount = showInFrame(<Counter taken={taken} />)
  await expect.poll(() => focused().dataset.label).toBe('Item')
  // These digits land in the counter's field; when the form then takes the focus, the 145 standing
  // there becomes the text to restore.
  enter(begun, { end: '' })
  void openForm({
    title: 'Cheeni',
    values: { rate: '145' },
    fields: ({ values, set }) => <NumberField label="Rate" value={values.rate} onChange={(rate) => set({ rate })} />,
    save: ({ rate }) => `${saved.push(rate)} saved`,
  })
  // Waiting takes real time but does not move `time`, so a code begun before the form is still the
  // same burst.
  await expect.poll(() => focused().dataset.label).toBe('Rate')
  return { taken, saved }
}

// 1203 at 30 ms ends 120 ms after its first digit, within the 4 * 40 = 160 for a shop's own code.
// Being too short to count as a barcode, it stays in the field until its end key puts 145 back.
test.each([
  [known, 'Enter', 5],
  [ownCode, 'Enter', 30],
  [ownCode, 'Tab', 5],
])('%s and %s, scanned while an amount is typed, reach the counter and leave the amount', async (code, end, pause) => {
  const { taken, saved } = await openRateForm()
  enter(code, { end, pause })
  expect([taken, focused().value, saved]).toEqual([[code], '145', []])
})

// After 2 digits the burst is not yet a barcode when the focus moves, after 10 it is.
test.each([2, 10])('a code after whose first %i digits a form opens leaves the amount in it', async (digits) => {
  const { taken, saved } = await openRateForm(known.slice(0, digits))
  enter(known.slice(digits), { after: 0 })
  expect([taken, focused().value, saved]).toEqual([[known], '145', []])
})

// Without an end key the eighth character alone must clear the amount; the notice needs Enter or
// Tab.
test.each([
  ['89635799', 'Enter'],
  ['AB-204817', 'Enter'],
  ['89635798', 'Tab'],
  ['89635797', ''],
])('the unknown barcode %s, ended by "%s", is no amount and saves nothing', async (code, end) => {
  const { saved } = await openRateForm()
  enter(code, { end })
  expect([focused().value, saved]).toEqual(['145', []])
  if (end) expect(notices.get().at(-1)).toMatchObject({ kind: 'error', text: `Barcode nahi mila: ${code}` })
})

// 250000 and 1500 are quick enough to be offered as codes, but the counter does not know them.
// 12500000 needs 700 ms where a barcode may take 420, and 1203 needs 240 where an own code may
// take 160.
test.each([
  ['250000', 5],
  ['12500000', 100],
  ['1500', 5],
  // no hand is quicker
  [ownCode, 60],
])('%s typed with %i ms between the keys is an amount', async (amount, pause) => {
  const { saved } = await openRateForm()
  typeInto(focused(), '')
  enter(amount, { pause })
  expect(saved).toEqual([amount])
})

test('two amounts typed quickly with a Tab between them are not one barcode', async () => {
  await openRateForm()
  enter('30000', { end: 'Tab' })
  // Had the Tab not ended the burst, the third digit here would be the eighth in a row and be
  // swallowed.
  expect([...'33500'].map((digit) => press(digit, 5))).not.toContain(false)
})

test('a known code takes the unknown one before it out of the search field', async () => {
  unmount = showInFrame(<Counter taken={[]} />)
  await expect.poll(() => focused().dataset.label).toBe('Item')
  enter('89635799')
  expect(focused().value).toBe('89635799')
  // Restoring the earlier text would bring 89635799 back, so the search field is emptied instead.
  enter(known)
  expect(focused().value).toBe('')
})

test("an unknown code is no part of a customer's name", async () => {
  unmount = showInFrame(<TextField label="Customer" opensKhata autoFocus value="Ali" onChange={() => {}} />)
  await expect.poll(() => focused().dataset.label).toBe('Customer')
  // Digits that do not begin with 03 are no mobile number, so a field for a party gives them up.
  enter('89635796')
  expect(focused().value).toBe('Ali')
  expect(notices.get().at(-1)).toMatchObject({ kind: 'error', text: /89635796/ })
  void pickParty({ title: 'Customer', parties: [], create: async (name) => ({ id: name, name }) })
  await expect.poll(() => focused().placeholder).toBe('Customer ka naam ya phone')
  enter('89635796')
  expect(focused().value).toBe('')
})

function NewItem() {
  const [values, setValues] = useState({ name: '', barcode: '' })
  // Builds on the newest state: one Enter both stores the barcode and puts the name back, and
  // neither may undo the other.
  const set = (change: Partial<typeof values>) => setValues((now) => ({ ...now, ...change }))
  const barcode = useBarcodeField((barcode) => set({ barcode }))
  return (
    <>
      <TextField label="Naam" autoFocus value={values.name} onChange={(name) => set({ name })} />
      <TextField label="Barcode" ref={barcode} value={values.barcode} onChange={(barcode) => set({ barcode })} />
    </>
  )
}

test('a new item is scanned while its name is typed, and the code lands in the field for it', async () => {
  unmount = showInFrame(<NewItem />)
  await expect.poll(() => focused().dataset.label).toBe('Naam')
  // Seven letters, one short of a barcode even at this speed.
  enter('Biscuit', { end: '' })
  enter(known)
  await expect.element(page.getByLabelText('Barcode')).toHaveValue(known)
  expect(focused().value).toBe('Biscuit')
})

test('the product that a form is open for keeps its own barcode when the next packet is scanned', async () => {
  unmount = showInFrame(<NewItem />)
  await expect.poll(() => focused().dataset.label).toBe('Naam')
  enter(known)
  await expect.element(page.getByLabelText('Barcode')).toHaveValue(known)
  enter('8964000110010')
  expect(notices.get().at(-1)?.text).toMatch(/^Is item ka barcode pehle se likha hai/)
  const own = page.getByLabelText('Barcode')
  await expect.element(own).toHaveValue(known)
  ;(own.element() as HTMLElement).focus()
  // This time the digits go into the barcode's own field, which must get its old code back.
  enter('8964000110010')
  await expect.element(own).toHaveValue(known)
})

function List({ searched }: { searched: string[] }) {
  const [text, setText] = useState('')
  const search = (code: string) => searched.push(code)
  return <SearchField label="Products" autoFocus value={text} onChange={setText} onSubmit={search} />
}

test.each(['Enter', 'Tab'])('packet after packet, ended by %s, is searched by its own code alone', async (end) => {
  const searched: string[] = []
  unmount = showInFrame(<List searched={searched} />)
  await expect.poll(() => focused().dataset.label).toBe('Products')
  enter('cheeni', { end: '', pause: 150 })
  // At the eighth digit the code replaces "cheeni"; the next packet replaces this one in the same
  // way.
  enter(known, { end })
  enter('8964000110010', { end })
  expect(searched).toEqual([known, '8964000110010'])
  // the end of a text that is being typed is no new one
  for (const key of 'Mobil') if (press(key, 90)) typeInto(focused(), `${focused().value}${key}`)
  // The 300 ms start a new burst but not a new text. "e charge" is quick enough for a barcode, yet
  // "Mobil" stays because the burst continues a text.
  for (const key of 'e charger') if (press(key, key === 'e' ? 300 : 20)) typeInto(focused(), `${focused().value}${key}`)
  expect(focused().value).toMatch(/Mobile charger$/)
  // quick fingers change a quantity at the counter and search on
  for (const key of '++++') press(key, 40)
  typeInto(focused(), '')
  for (const key of 'chai') if (press(key, 40)) typeInto(focused(), focused().value + key)
  expect(focused().value).toBe('chai')
})

function ScannedAtOnce({ taken }: { taken: string[] }) {
  // runs right after the first commit, before React's passive effects
  useLayoutEffect(() => queueMicrotask(() => enter(known)), [])
  return <Counter taken={taken} />
}

// The whole code is pressed before passive effects run, so listening for keys and registering the
// counter must not wait for them.
test('a scan that begins the moment a field has the focus loses no digit', async () => {
  const taken: string[] = []
  unmount = showInFrame(<ScannedAtOnce taken={taken} />)
  await expect.poll(() => focused().dataset.label).toBe('Item')
  expect(taken).toEqual([known])
})

// Counted together, four letters and four digits would make eight characters in 280 ms, a barcode,
// and the last 0 would be swallowed.
test.each([
  ['qqau', { altKey: true }],
  ['ssss', { ctrlKey: true }],
])('"%s" typed quickly with %o and the amount after it are no barcode', async (letters, held) => {
  await openRateForm()
  time += 1000
  for (const letter of letters) press(letter, 40, held)
  typeInto(focused(), '')
  for (const digit of '3000') if (press(digit, 40)) typeInto(focused(), focused().value + digit)
  expect(focused().value).toBe('3000')
})

test('the Space that pressed a button begins no barcode', async () => {
  await openRateForm()
  // Kept in a variable, since after `blur` the active element is no longer this field.
  const field = focused()
  time += 1000
  field.blur()
  press(' ', 10)
  field.focus()
  typeInto(field, '')
  // Seven digits: with the Space before them they would be eight and count as a barcode.
  for (const digit of '2500000') if (press(digit, 10)) typeInto(field, field.value + digit)
  expect(field.value).toBe('2500000')
})

test('words typed and taken back by the quickest hand are no barcode', async () => {
  unmount = showInFrame(<List searched={[]} />)
  await expect.poll(() => focused().tagName).toBe('INPUT')
  enter('chai', { end: '' })
  // Each Backspace drops the burst. Otherwise "chai" and "noor" would add up to eight characters,
  // and "chainoo" would be written into the search field.
  for (const _ of 'chai') {
    press('Backspace', 5)
    typeInto(focused(), focused().value.slice(0, -1))
  }
  for (const letter of 'noor') if (press(letter, 5)) typeInto(focused(), focused().value + letter)
  expect(focused().value).toBe('noor')
})
