import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { errorText } from '#core/formats/texts.ts'

interface RunningInstance {
  pid: number
  address: string
  secret: string
}

/** Where a later start asks the running program to come forward. */
export const comeForwardPath = '/come-forward'

const fileIn = (folder: string) => join(folder, 'running.json')

function isAlive(pid: number): boolean {
  try {
    return process.kill(pid, 0)
  } catch (error) {
    // a process of another user is alive as well
    return (error as NodeJS.ErrnoException).code === 'EPERM'
  }
}

function readInstance(folder: string): RunningInstance | undefined {
  try {
    const instance: RunningInstance = JSON.parse(readFileSync(fileIn(folder), 'utf8'))
    return isAlive(instance.pid) ? instance : undefined
  } catch {
    return undefined
  }
}

/**
 * Finds the program that already runs on this folder and, unless told otherwise, asks it to come forward. Answers its
 * address, or nothing when none runs.
 */
export async function callRunningInstance(folder: string, comeForward = true): Promise<string | undefined> {
  const running = readInstance(folder)
  if (!running) return undefined
  const called = fetch(running.address + comeForwardPath, {
    method: comeForward ? 'POST' : 'GET',
    headers: { Authorization: running.secret },
    signal: AbortSignal.timeout(10_000),
  })
  // the process may have crashed and its id been reused
  const answered = await called.then(
    (answer) => answer.status === 204,
    () => false,
  )
  return answered ? running.address : undefined
}

/** Tells later starts where this program runs. Returns a function that removes the entry. */
export function announceInstance(folder: string, address: string, secret: string): () => void {
  try {
    mkdirSync(folder, { recursive: true })
    writeFileSync(fileIn(folder), JSON.stringify({ pid: process.pid, address, secret }), { mode: 0o600 })
  } catch (error) {
    // A full disk must not keep the shop closed; the page says what to do about it.
    console.error(`Later starts will not find this one: ${errorText(error)}`)
  }
  return () => rmSync(fileIn(folder), { force: true })
}
