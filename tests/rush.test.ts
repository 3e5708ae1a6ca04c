import { execFile } from 'node:child_process'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'

/** `npm run rush` plays whole days. */
const args = [join(import.meta.dirname, 'rush.ts'), '--hours', '0.25', '--at-once', '1']

test('three people at one shop never get in each other’s way', async () => {
  const problems = await promisify(execFile)(process.execPath, args).then(
    () => '',
    ({ stdout, message }) => stdout || message,
  )
  expect(problems).toBe('')
})
