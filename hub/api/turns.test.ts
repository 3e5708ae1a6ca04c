/*
 * Checks who is refused and in which order the others are served when one piece of work runs at a
 * time. The calls come in one go, so the first one runs and the rest line up behind it.
 */
import { expect, test } from 'vitest'
import { turns } from './turns.ts'

test.each([
  {
    who: 'has nobody in line, also when others with many addresses have filled it',
    limits: { mostInAll: 4 },
    come: ['a', 'a', 'a', 'b', 'b', 'b', 'c'],
    served: ['a', 'a', 'b', 'c', 'a', 'b'],
  },
  {
    who: 'shares his address with one who has filled it',
    limits: { mostOfOne: 3 },
    come: ['a x', 'a x', 'a x', 'a x', 'a x', 'a y', 'b'],
    served: ['a x', 'a x', 'b', 'a y', 'a x', 'a x'],
  },
])('who $who finds a place in line and is soon served', async ({ limits, come, served }) => {
  const full = () => {
    throw new Error('full')
  }
  const inTurn = turns({ atATime: 1, ...limits, refuse: full })
  const inOrder: string[] = []
  const answers = come.map((caller) => {
    const [address, account] = caller.split(' ')
    return inTurn(address, async () => void inOrder.push(caller), account).catch(({ message }) => message)
  })
  // Served work resolves to undefined, so only refusals pass the filter: the third `b`, when four
  // are waiting in all, and the fifth `a x`, when three wait for its address.
  expect((await Promise.all(answers)).filter(Boolean)).toEqual(['full'])
  expect(inOrder).toEqual(served)
})
