import { expect, test } from 'vitest'
import { withNewer } from './savedMeanwhile.ts'

const [oil, plug, belt] = ['oil', 'plug', 'belt'].map((item) => ({ item, qty: 1 }))
const two = { ...oil, qty: 2 }
const three = { ...oil, qty: 3 }
const dear = { ...oil, rate: 900 }

test.each([
  ['a line that somebody added joins those typed here', [oil, plug], [oil], [oil, belt], [oil, plug, belt]],
  ['a line that somebody removed goes, unless it was changed here', [two, plug], [oil, plug], [], [two]],
  ['a line that only somebody else changed is as they have it', [oil, plug], [oil], [two], [two, plug]],
  [
    'a line in which they changed different things has both',
    [belt, two],
    [belt, oil],
    [belt, dear],
    [belt, { ...dear, qty: 2 }],
  ],
  [
    'a line in which both changed the same stands there twice',
    [two, plug],
    [oil, plug],
    [three, plug],
    [two, three, plug],
  ],
  ['of equal lines each counts', [oil, oil, plug], [oil, oil], [oil], [oil, plug]],
  [
    'lines that only the form numbers are the same',
    [{ ...oil, key: 7 }],
    [{ ...oil, key: 9 }],
    [oil, belt],
    [{ ...oil, key: 7 }, belt],
  ],
])('%s', (_, typed, seen, newer, shown) => {
  const form = (lines: object[], note: string, site: string) => ({ lines, head: { note, site } })
  expect(withNewer(form(typed, 'typed', 'old'), form(seen, 'old', 'old'), form(newer, 'old', 'new'))).toEqual(
    form(shown, 'typed', 'new'),
  )
})
