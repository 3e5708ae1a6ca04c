/*
 * Checks that bytes held in memory are counted by caller and given back, once through a real HTTP
 * server and otherwise by direct calls. The counts live in the module and outlast a test, so the
 * first two tests give back what they took. The last one leaves bytes held and has to stay last.
 */
import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, test } from 'vitest'
import { answerApi } from './answerApi.ts'
import { countAnswer, countBytes } from './bytesUnderWay.ts'

const megabyte = 1024 * 1024

test('who has gone before his answer was ready leaves none of its bytes behind', async () => {
  const caller = 'guest'
  const answer = randomBytes(megabyte).toString('hex')
  const answered: Promise<void>[] = []
  const server = createServer((request, response) => {
    const leave = () => {
      request.socket.destroy()
      return answer
    }
    answered.push(answerApi(request, response, { headers: {}, compressed: true, caller }, leave))
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const ask = () => fetch(`http://127.0.0.1:${(server.address() as AddressInfo).port}`)
  await Promise.allSettled([ask(), ask(), ask()])
  expect(await Promise.all(answered)).toHaveLength(3)
  // 64 MB is exactly an eighth of 512 MB, so this passes only when nothing is still held: one
  // leftover byte would make it throw.
  countBytes(caller, 64 * megabyte)
  countBytes(caller, -64 * megabyte)
  server.close()
})

test('large answers that nobody reads give way to a smaller one of the same address, and to no larger one', () => {
  const ended: number[] = []
  const answers = Array.from({ length: 9 }, (_, at) => countAnswer('cafe', 7 * megabyte, () => ended.push(at)))
  expect(() => countAnswer('cafe', 7 * megabyte, () => {})).toThrow('masroof')
  // Nine times 7 MB is 63 MB, so 2 MB more would pass the limit of 64 MB. The first answer is
  // larger than the new one and gives way, which leaves 56 + 2 MB.
  answers.push(countAnswer('cafe', 2 * megabyte, () => {}))
  expect(ended).toEqual([0])
  for (const release of answers) release()
  countBytes('cafe', 64 * megabyte)
  countBytes('cafe', -64 * megabyte)
})

test('one caller cannot fill the memory, nor can his many accounts: the next one still gets through', () => {
  const half = () => countBytes('a', 32 * megabyte)
  half()
  half()
  expect(half).toThrow('masroof')
  countBytes('a', -32 * megabyte)
  half()
  // Each of them gets up to an eighth of what is still free, so 448 MB shrink to about 448 ×
  // (7/8)^30, or 8 MB, of which `c` may take 1 MB.
  for (let other = 0; other < 30; other++)
    expect(() => {
      while (true) countBytes(`b${other}`, megabyte / 8)
    }).toThrow('masroof')
  countBytes('c', megabyte)
  countBytes('a', -64 * megabyte)
  countBytes('c', 8 * megabyte)
})
