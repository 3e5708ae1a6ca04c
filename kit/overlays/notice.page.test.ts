import { expect, test } from 'vitest'
import { dismissNotices, notice, notices, warn } from './notice.ts'

const texts = () => notices.get().map(({ text }) => text)

test('a warning outlasts the good news after it and the change to another page', () => {
  warn('Doodh expire ho chuka hai')
  notice('Added Doodh to Cart!')
  notice('Added Aata to Cart!')
  expect(texts()).toEqual(['Doodh expire ho chuka hai', 'Added Aata to Cart!'])
  dismissNotices()
  expect(texts()).toEqual(['Doodh expire ho chuka hai'])
})
