import { expect, test } from 'vitest'
import { turns } from './turns.ts'

test('who has nobody in line finds a place there, also when others with many names have filled it', async () => {
  const inTurn = turns({
    atATime: 1,
    mostInAll: 4,
    refuse: () => {
      throw new Error('full')
    },
  })
  const served: string[] = []
  const come = (caller: string) => inTurn(caller, async () => void served.push(caller)).catch(({ message }) => message)
  const answers = ['a', 'a', 'a', 'b', 'b', 'b', 'c'].map(come)
  expect((await Promise.all(answers)).filter(Boolean)).toEqual(['full'])
  expect(served).toContain('c')
})
