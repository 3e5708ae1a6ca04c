import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'

/** The server as its owner runs it, with its port. */
export async function runServer(folder: string, settings: Record<string, string> = {}) {
  const program = spawn(process.execPath, [join(import.meta.dirname, '../server/main.ts')], {
    env: {
      ...process.env,
      TALLIVO_PORT: '0',
      TALLIVO_LISTEN: '127.0.0.1',
      TALLIVO_SERVER_FOLDER: folder,
      ...settings,
    },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const ended = once(program, 'exit')
  const [said] = await once(program.stdout, 'data')
  return {
    program,
    port: Number(/port (\d+)/.exec(String(said))?.[1]),
    async stop() {
      program.kill()
      await ended
    },
  }
}
