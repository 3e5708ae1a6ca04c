import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { AppFrame } from '../frame/AppFrame.tsx'
import { KitProvider } from '../theme/KitProvider.tsx'
import { PartyField } from './PartyField.tsx'
import { pickParty } from './pickParty.tsx'

const parties = [
  { id: 'a', name: 'Site Office', phone: '0300-1112223', balance: -0.4 },
  { id: 'b', name: 'Rashid Hotel', phone: '0301 5556667', balance: 0.6 },
  { id: 'c', name: 'Rashid Tailors' },
]
const create = async (name: string, phone: string) => ({ id: 'new', name, phone })

const choose = vi.fn()

let root: Root
beforeEach(async () => {
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(
    <KitProvider animations={false}>
      <AppFrame>
        <button type="button">Counter</button>
        <PartyField label="Party" hint="Naam" parties={parties} value="" onChange={choose} />
      </AppFrame>
    </KitProvider>,
  )
  await expect.element(page.getByText('Counter')).toBeVisible()
})
afterEach(() => root.unmount())

test.each([
  { keys: 'rashid{ArrowDown}{Enter}', chosen: 'c' },
  { keys: '5556{Enter}', chosen: 'b' },
  { keys: '{ArrowUp}{Enter}', chosen: 'c' },
  { keys: '{Escape}', chosen: undefined },
])('$keys answers $chosen', async ({ keys, chosen }) => {
  const answer = pickParty({ title: 'Customer', parties })
  await expect.element(page.getByPlaceholder('Customer ka naam ya phone')).toHaveFocus()
  await userEvent.keyboard(keys)
  expect((await answer)?.id).toBe(chosen)
})

test('Enter takes who has exactly the typed name, not the first whose name contains it', async () => {
  const people = ['Akbar Ali', 'Ali', 'Ali Raza'].map((name) => ({ id: name, name }))
  const answer = pickParty({ title: 'Customer', parties: people, create })
  await expect.element(page.getByPlaceholder('Customer ka naam ya phone')).toHaveFocus()
  await userEvent.keyboard('ali{Enter}')
  expect((await answer)?.id).toBe('Ali')
})

test.each([
  ['hassan ali', undefined],
  ['alid', undefined],
  ['hassan', 'Ali Hassan'],
  ['ali h', 'Ali Hassan'],
  ['khalid 7654', 'Khalid'],
])('where a new one may be added, Enter after "%s" takes %s', async (typed, name) => {
  const people = [
    { id: 'a', name: 'Khalid', phone: '0300-7654321' },
    { id: 'b', name: 'Ali Hassan' },
  ]
  const answer = pickParty({ title: 'Customer', parties: people, create })
  await expect.element(page.getByPlaceholder('Customer ka naam ya phone')).toHaveFocus()
  await userEvent.keyboard(`${typed}{Enter}`)
  if (!name) {
    // he is seen, and may be the one
    await expect.element(page.getByText(typed === 'alid' ? 'Khalid' : 'Ali Hassan', { exact: true })).toBeVisible()
    await userEvent.click(page.getByText(`Naya: ${typed}`))
  }
  expect((await answer)?.name).toBe(name ?? typed)
})

test('a new name can be added, a known one not again', async () => {
  const answer = pickParty({ title: 'Customer', parties, create })
  const search = page.getByPlaceholder('Customer ka naam ya phone')
  await userEvent.fill(search, 'site office')
  await expect.element(page.getByText('Site Office')).toBeVisible()
  await expect.element(page.getByText(/^Naya:/)).not.toBeInTheDocument()
  await userEvent.fill(search, 'Site')
  await userEvent.fill(page.getByPlaceholder('Phone (optional)'), '0345')
  await userEvent.click(page.getByText('Naya: Site'))
  expect(await answer).toEqual({ id: 'new', name: 'Site', phone: '0345' })
})

test('Enter makes the new one that it offers when nobody matches, but nobody called by a scanned code', async () => {
  const answer = pickParty({ title: 'Customer', parties, create })
  await expect.element(page.getByPlaceholder('Customer ka naam ya phone')).toHaveFocus()
  await userEvent.keyboard('8964000110003{Enter}')
  await userEvent.keyboard('{Control>}a{/Control}Bashir{Enter}')
  expect(await answer).toMatchObject({ name: 'Bashir' })
})

test('what is typed on the field is searched from its first letter', async () => {
  await userEvent.tab()
  await userEvent.tab()
  await expect.element(page.getByRole('button', { name: 'Party' })).toHaveFocus()
  await userEvent.keyboard('tailors')
  await expect.element(page.getByPlaceholder('Naam')).toHaveValue('tailors')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => choose.mock.lastCall).toEqual(['c'])
})
