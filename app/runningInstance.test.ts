/*
 * Plays the running program and its later start in one process; the address and secret pass
 * between them through a temporary folder. The announced pid is the test's own and so counts as
 * alive, which leaves the outcome to what the address answers.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { announceInstance, callRunningInstance } from './runningInstance.ts'
import { startHost } from './startHost.ts'

const folder = mkdtempSync(join(tmpdir(), 'tallivo-instance-'))
const comeForward = vi.fn(async () => {})
const answer = async (_: unknown, response: { end(text: string): unknown }) => void response.end('here')
const host = await startHost({ port: 0, secret: 'right', comeForward, page: answer, api: answer })

afterAll(() => {
  host.close()
  rmSync(folder, { recursive: true })
})

test('a later start brings the running program forward, and nobody else can', async () => {
  expect(await callRunningInstance(folder)).toBeUndefined()
  announceInstance(folder, host.address, 'wrong')
  expect(await callRunningInstance(folder)).toBeUndefined()
  expect(comeForward).not.toHaveBeenCalled()

  const forget = announceInstance(folder, host.address, 'right')
  // With false a GET goes out instead of a POST: it finds the address but calls nobody forward.
  expect(await callRunningInstance(folder, false)).toBe(host.address)
  expect(comeForward).not.toHaveBeenCalled()
  expect(await callRunningInstance(folder)).toBe(host.address)
  expect(comeForward).toHaveBeenCalledOnce()

  forget()
  expect(await callRunningInstance(folder)).toBeUndefined()
})

test('what an ended program left behind does not stop the next start', async () => {
  // The pid check passes here, so it is the failed request that has to give undefined.
  announceInstance(folder, 'http://localhost:9', 'right')
  expect(await callRunningInstance(folder)).toBeUndefined()
})
