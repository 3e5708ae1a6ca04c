import { test } from 'vitest'
import { checkSequences, plays } from './checkSequences.ts'

/** `npm run sequences` tries as many more as one likes. */
test.each(Object.entries(plays))('whatever a shopkeeper does in whatever order, the books agree: %s', (_, play) => {
  checkSequences(play, 150, 20260115)
})
