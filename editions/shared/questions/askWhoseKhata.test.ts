import { expect, test, vi } from 'vitest'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { askWhoseKhata } from './askWhoseKhata.ts'

vi.mock('#kit/overlays/chooseOption.tsx')

const parties = ['Bilal Ahmed', 'Bilal Traders', 'Imran Khan', 'Imran Khan'].map((name) => ({ name }))

test.each([
  ['bilal', ['Bilal Ahmed', 'Bilal Traders'], 'is Bilal Ahmed', 'Bilal Ahmed'],
  ['Bilal', ['Bilal Ahmed', 'Bilal Traders'], undefined, undefined],
  // nobody could say which of the two
  ['Imran', [], 'new', 'Imran'],
  ['Imran', undefined, 'new', 'Imran'],
  ['Bilal Ahmed', undefined, 'new', 'Bilal Ahmed'],
])('"%s" is asked about with %j, and "%s" means %s', async (typed, offered, answer, name) => {
  vi.mocked(chooseOption).mockReset().mockResolvedValue(answer)
  expect(await askWhoseKhata(parties, typed)).toBe(name)
  const [asked] = vi.mocked(chooseOption).mock.calls
  expect(asked?.[0].options.map(({ label }) => label).slice(0, -1)).toEqual(offered)
})
