import { expect, test } from 'vitest'
import { countBytes } from './bytesUnderWay.ts'

const megabyte = 1024 * 1024

test('one caller cannot fill the memory, alone or with others, and what has gone counts no more', () => {
  const half = () => countBytes('a', 32 * megabyte)
  half()
  half()
  expect(half).toThrow('masroof')
  countBytes('a', -32 * megabyte)
  half()
  for (let other = 0; other < 7; other++) countBytes(`b${other}`, 64 * megabyte)
  expect(() => countBytes('c', 1)).toThrow('masroof')
  countBytes('a', -64 * megabyte)
  countBytes('c', 1)
})
