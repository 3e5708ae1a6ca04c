import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { type Browser, chromium, type Page } from 'playwright-core'
import type { ShopController } from '#core/shop/ShopController.ts'
import { patience, programEnv } from '../openProgram.ts'

export type ComputerName = 'main' | 'second' | 'third'

/** Where the shop's computers stand: on loopback, or each in a network namespace. */
export interface TestNetwork {
  /** where the test's internet server listens */
  serverHost: string
  /** The command that starts the program on a computer, and the settings that it needs there. */
  launch(name: ComputerName, command: string[]): { command: string[]; env: NodeJS.ProcessEnv }
  /** "host:port" at which the test reaches a port of that computer's loopback. */
  reach(name: ComputerName, port: number): Promise<string>
  blockDatagrams(isBlocked: boolean): void
  /** Gives the Main device another address. */
  moveMainDevice(): void
}

export async function until<T>(what: string, check: () => T | Promise<T>): Promise<T> {
  for (const end = Date.now() + patience; Date.now() < end; await setTimeout(50)) {
    const result = await check()
    if (result) return result
  }
  throw new Error(`Waited in vain: ${what}`)
}

/** The desktop program with its own window, as a shop runs it. The test drives that window. */
export class Computer {
  readonly name: ComputerName
  page!: Page
  /** all that the program and its page have logged */
  log = ''
  private readonly home: string
  private readonly network: TestNetwork
  private port = 0
  private program?: ChildProcess
  private browser?: Browser

  constructor(name: ComputerName, folder: string, network: TestNetwork) {
    this.name = name
    this.home = join(folder, name)
    this.network = network
  }

  async start(): Promise<void> {
    const debugFile = join(this.home, 'window/DevToolsActivePort')
    rmSync(debugFile, { force: true })
    const { command, env } = this.network.launch(this.name, ['node', join(import.meta.dirname, '../../app/main.ts')])
    const options = `--remote-debugging-port=0 ${env.TALLIVO_BROWSER_OPTIONS ?? ''}`
    const program = spawn(command[0], command.slice(1), {
      env: {
        ...programEnv(this.home, this.port),
        ...env,
        TALLIVO_BROWSER_OPTIONS: options,
        TMPDIR: dirname(this.home),
      },
    })
    this.program = program
    const logged = this.log.length
    for (const stream of [program.stdout, program.stderr]) stream.on('data', (text) => this.note(text))
    const started = await until(`${this.name} starts`, () => {
      if (program.exitCode !== null) throw new Error(this.log)
      return existsSync(debugFile) && this.log.slice(logged).match(/runs at http:\/\/localhost:(\d+)/)?.[1]
    })
    this.port = Number(started)
    const [debugPort, path] = readFileSync(debugFile, 'utf8').split('\n')
    this.browser = await chromium.connectOverCDP(
      `ws://${await this.network.reach(this.name, Number(debugPort))}${path}`,
      { noDefaults: true, timeout: patience },
    )
    const [window] = this.browser.contexts()
    window.setDefaultTimeout(patience)
    this.page = window.pages()[0] ?? (await window.waitForEvent('page'))
    this.page.on('console', (message) => this.note(`${message.text()}\n`))
    await this.page.waitForFunction(exposeShop, undefined, { polling: 100, timeout: patience })
  }

  /** Runs a function in the page, with the page's shop. It is sent as text, so it cannot use the test's variables. */
  withShop<T>(work: (shop: ShopController) => T): Promise<Awaited<T>> {
    return this.page.evaluate(`(${work})(window.shop)`) as Promise<Awaited<T>>
  }

  press(name: string | RegExp): Promise<void> {
    return this.page.getByRole('button', { name }).first().press('Enter')
  }

  /** Saves a copy of the page's database and returns its path. */
  async copyDatabase(): Promise<string> {
    const bytes = await this.withShop(async (shop) => [...(await shop.link.exportFile())].join())
    const path = `${this.home}.sqlite`
    writeFileSync(path, Uint8Array.from(bytes.split(','), Number))
    return path
  }

  /** The beginning of a power cut: the program answers nothing any more, and closes none of its connections. */
  freeze(): void {
    this.program!.kill(process.platform === 'win32' ? 'SIGKILL' : 'SIGSTOP')
  }

  /** A power cut: neither the program nor its window gets to finish anything. */
  async kill(): Promise<void> {
    const session = await this.browser!.newBrowserCDPSession()
    const { processInfo } = await session.send('SystemInfo.getProcessInfo')
    const window = processInfo.find(({ type }) => type === 'browser')!.id
    // The browser leads a process group, to which its helper processes belong.
    process.kill(process.platform === 'win32' ? window : -window, 'SIGKILL')
    await this.stop('SIGKILL')
  }

  async stop(signal: NodeJS.Signals = 'SIGTERM'): Promise<void> {
    const { program } = this
    if (program?.exitCode === null && program.kill(signal)) {
      // A frozen program handles no signal.
      if (process.platform !== 'win32') program.kill('SIGCONT')
      await once(program, 'exit')
    }
    this.program = undefined
  }

  private note(text: unknown): void {
    this.log += text
  }
}

/** Runs in the page. The shop is no global there, so it is taken from the context that React hands to the screens. */
function exposeShop(): boolean {
  const root = Object(document.getElementById('root'))
  const key = Object.keys(root).find((name) => name.startsWith('__reactContainer')) ?? ''
  let fiber = root[key]?.stateNode.current
  while (fiber && !fiber.memoizedProps?.value?.runs) fiber = fiber.child
  Object(window).shop = fiber?.memoizedProps.value
  return Boolean(fiber)
}
