import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { onTestFinished } from 'vitest'

/** The server as its owner runs it, with its port. It ends with the test. */
export async function startServer(folder: string): Promise<number> {
  const program = spawn('node', [join(import.meta.dirname, '../server/main.ts')], {
    env: { ...process.env, TALLIVO_PORT: '0', TALLIVO_LISTEN: '127.0.0.1', TALLIVO_SERVER_FOLDER: folder },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const ended = once(program, 'exit')
  onTestFinished(async () => {
    program.kill()
    await ended
  })
  const [said] = await once(program.stdout, 'data')
  return Number(/port (\d+)/.exec(String(said))?.[1])
}
