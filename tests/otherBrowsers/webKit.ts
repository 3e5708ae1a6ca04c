/*
 * Starts a virtual screen and a WebDriver process on it, and turns the actions of a test into
 * WebDriver requests over HTTP. The order is fixed: the screen gives its number, the driver starts
 * with it, answers its status, and opens the session that the later calls name. Both processes are
 * killed when the test ends.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import type { Readable } from 'node:stream'
import { setTimeout } from 'node:timers/promises'
import { onTestFinished } from 'vitest'
import { patience } from '../openProgram.ts'
import { freePort } from '../wifi/loopback.ts'
import type { OtherBrowser } from './OtherBrowser.ts'

/** Safari's engine, on a screen that nobody sees. */
export async function openWebKit(): Promise<OtherBrowser> {
  // With `-displayfd 3` Xvfb picks a free display itself and writes its number to the fourth
  // stream, so runs side by side do not collide.
  const screen = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1366x900x24', '-nolisten', 'tcp'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  onTestFinished(() => void screen.kill())
  // The number also tells that the screen is ready. "99" and a line break become ":99" below.
  const [display] = await once(screen.stdio[3] as Readable, 'data')
  const port = await freePort()
  const driver = spawn('WebKitWebDriver', [`--port=${port}`], {
    env: { ...process.env, DISPLAY: `:${String(display).trim()}` },
    stdio: 'ignore',
  })
  onTestFinished(() => void driver.kill())
  // Without a body JSON.stringify gives undefined, and fetch sends none, as a GET requires. The
  // driver's own message becomes the error.
  const ask = async (method: string, path: string, body?: object) => {
    const answer = await fetch(`http://127.0.0.1:${port}/${path}`, { method, body: JSON.stringify(body) })
    const { value } = await answer.json()
    if (!answer.ok) throw new Error(value.message)
    return value
  }
  // Until the driver listens, fetch rejects; that counts as not ready yet.
  while (!(await ask('GET', 'status').catch(() => undefined))) await setTimeout(50)
  const { sessionId } = await ask('POST', 'session', { capabilities: {} })
  const call = (path: string, body: object) => ask('POST', `session/${sessionId}/${path}`, body)
  await call('timeouts', { script: patience, pageLoad: patience })
  const act = (id: string, type: string, actions: object[]) => call('actions', { actions: [{ id, type, actions }] })
  return {
    open: (url) => call('url', { url }),
    goBack: () => call('back', {}),
    async run(script) {
      // WebDriver adds its callback as the last argument, here the sole one. An error travels as
      // text and is thrown again on this side, so a failed script rejects instead of waiting for
      // the timeout.
      const body = `const [done] = arguments; (async () => { ${script} })().then((value) => done({ value }), (error) => done({ error: String(error) }))`
      const { value, error } = await call('execute/async', { script: body, args: [] })
      if (error) throw new Error(error)
      return value
    },
    click: (x, y) =>
      act('mouse', 'pointer', [
        { type: 'pointerMove', duration: 0, x, y },
        { type: 'pointerDown', button: 0 },
        { type: 'pointerUp', button: 0 },
      ]),
    // U+E007 is WebDriver's Enter key. "a" and a line break become four actions: both keys go down
    // and up in turn.
    type: (text) =>
      act(
        'keyboard',
        'key',
        [...text.replaceAll('\n', '\uE007')].flatMap((value) => [
          { type: 'keyDown', value },
          { type: 'keyUp', value },
        ]),
      ),
    close: () => ask('DELETE', `session/${sessionId}`),
  }
}
