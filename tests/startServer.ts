import { onTestFinished } from 'vitest'
import { runServer } from './runServer.ts'

/** Gives the server's port. It ends with the test. */
export async function startServer(folder: string): Promise<number> {
  const { port, stop } = await runServer(folder)
  onTestFinished(stop)
  return port
}
